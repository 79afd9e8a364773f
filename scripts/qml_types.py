"""Describes the client's QML modules for qmllint, with the types they get from C++.

The classes register themselves at run time, which no tool of Qt can read. So this adds to what moc knows of them what
Qt's own registration macros would have put there.
"""

import json
import re
import shutil
import subprocess
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

# How a class is registered: its name, its name in QML as the last group, and what describes it.
REGISTRATIONS = [
    (r"^(?:QML_COMPONENT|QML_TYPE)\((\w+)\)", {}),
    (r"^QML_SINGLETON_TYPE\((\w+)\)", {"QML.Singleton": "true"}),
    (r'qmlRegisterType<(\w+)>\(DRAVELIN_QML_MODULE, 1, 0, "(\w+)"', {}),
    (r'qmlRegisterSingletonType<(\w+)>\(DRAVELIN_QML_MODULE, 1, 0, "(\w+)"', {"QML.Singleton": "true"}),
    (r'qmlRegisterUncreatableType<(\w+)>\(\s*DRAVELIN_QML_MODULE, 1, 0, "(\w+)"', {"QML.Creatable": "false"}),
    (r'qmlRegisterUncreatableMetaObject\((\w+)::staticMetaObject,[^"]*"(\w+)"', {"QML.Creatable": "false"}),
]


def bare_type(name, kind):
    """A class of Qt, of which only the name matters."""
    return {"className": name, "qualifiedClassName": name, kind: True}


def ask_qt(what):
    return subprocess.run(["qtpaths6", "--query", what], check=True, capture_output=True, text=True).stdout.strip()


# A type of properties that Qt describes nowhere.
IMAGE = {**bare_type("QImage", "gadget"), "classInfos": [{"name": "QML.Element", "value": "anonymous"}]}


class Folder:
    """A folder of src, which is a QML module or would be one if it had scenes."""

    def __init__(self, path):
        self.path = path
        arguments = (path / "CMakeLists.txt").read_text()
        self.module = self._module(path.name, arguments)
        used = re.search(r"USES ([a-z_ ]+)", arguments)
        self.uses = used[1].split() if used else []
        self.headers = [file for file in path.rglob("*.h") if re.search(r"^\s*Q_(OBJECT|GADGET)$", file.read_text(), re.M)]

    @staticmethod
    def _module(name, arguments):
        given = re.search(r"MODULE (\w+)", arguments)
        return f"Dravelin.{given[1] if given else name.capitalize()}"

    def registered(self):
        """The names of the classes that it offers to scenes, with what describes them."""
        classes = {}
        for file in self.path.rglob("*.cpp"):
            for pattern, properties in REGISTRATIONS:
                for match in re.finditer(pattern, file.read_text(), re.M):
                    classes[match[1]] = {"QML.Element": match[match.lastindex], **properties}
        return classes


def qualify(entry, names):
    """Writes the types that a class, property or operation names as Qt's tools expect them."""
    for key, value in entry.items():
        if isinstance(value, list):
            for part in value:
                if isinstance(part, dict):
                    qualify(part, names)
        elif key in ("type", "returnType"):
            value = re.sub(r"[\w:]+", lambda name: names.get(name[0], name[0]), value)
            entry[key] = re.sub(r"^QList<(.*)\*>$", r"QQmlListProperty<\1>", value)


def known_base(name, names, declared):
    """The nearest base class that moc describes or Qt has; templates lie between, which moc passes over."""
    name = name.split("<")[0]
    while name not in names and name in declared:
        name = declared[name]
    return names.get(name, name)


def instance_access(owner):
    """The attached type behind `Class.instance`."""
    return {
        "className": f"{owner}Access",
        "qualifiedClassName": f"{owner}Access",
        "object": True,
        "properties": [{"name": "instance", "type": f"{owner}*", "constant": True, "index": 0}],
        "superClasses": [{"access": "public", "name": "QObject"}],
        "classInfos": [{"name": "QML.Element", "value": "anonymous"}],
    }


def complete(header, description, registered):
    """Adds what moc cannot know of a header's classes."""
    instances = re.findall(r"^\s*SCENE_INSTANCE\((\w+),", header.read_text(), re.M)
    for each in list(description["classes"]):
        infos = dict(registered.get(each["className"], {"QML.Element": "anonymous"}))
        if "QML.Creatable" in infos and "gadget" in each:
            each["namespace"] = each.pop("gadget")
        if each["className"] in instances:
            access = instance_access(each["qualifiedClassName"])
            description["classes"].append(access)
            infos["QML.Attached"] = access["className"]
        each.setdefault("classInfos", []).extend({"name": name, "value": value} for name, value in infos.items())


def describe_modules(source, output):
    """Makes `output` an import path for qmllint, with a copy of every scene. Gives the copies with their originals."""
    shutil.rmtree(output, ignore_errors=True)
    tools = ask_qt("QT_HOST_LIBEXECS")
    folders = {path.parent.name: Folder(path.parent) for path in sorted(source.glob("*/CMakeLists.txt"))}

    def run_moc(header):
        made = output / "moc" / header.relative_to(source)
        made.parent.mkdir(parents=True, exist_ok=True)
        subprocess.run([f"{tools}/moc", "--include", source.parent / "cmake/MocInterfaces.h", f"-I{source}",
                        "--output-json", "-o", made, header], check=True)
        return json.loads(Path(f"{made}.json").read_text())

    headers = [header for folder in folders.values() for header in folder.headers]
    with ThreadPoolExecutor() as pool:
        described = dict(zip(headers, pool.map(run_moc, headers)))
    classes = [each for file in described.values() for each in file["classes"]]
    names = {each["className"]: each["qualifiedClassName"] for each in classes}
    # Scenes read them as numbers, but qmllint 6.4 lacks the first and 6.8 the second.
    names["qint64"] = names["qreal"] = "double"
    declared = dict(match for file in source.rglob("*.h")
                    for match in re.findall(r"^class (\w+)(?: final)? : public (\w+)", file.read_text(), re.M))
    for each in classes:
        qualify(each, names)
        for base in each.get("superClasses", []):
            base["name"] = known_base(base["name"], names, declared)

    for folder in folders.values():
        registered = folder.registered()
        for header in folder.headers:
            complete(header, described[header], registered)

    # The registrar leaves out a base class that it cannot find, and repeats those that it does. Qt 6.8's wants the classes
    # of other folders once each, in order, from a named file.
    classes = [each for file in described.values() for each in file["classes"]]
    bases = {base["name"] for each in classes for base in each.get("superClasses", [])} - set(names.values())
    known = {each["qualifiedClassName"]: each for each in classes + [bare_type(base, "object") for base in bases]}

    copies = {}
    for folder in folders.values():
        made = output / folder.module.replace(".", "/")
        made.mkdir(parents=True, exist_ok=True)
        types = [described[header] for header in folder.headers]
        if not folder.uses:
            types.append({"classes": [IMAGE], "inputFile": "qimage.h"})
        (made / "types.json").write_text(json.dumps(types))
        own = {each["qualifiedClassName"] for file in types for each in file["classes"]}
        others = [known[name] for name in sorted(known.keys() - own)]
        (made / "others.json").write_text(json.dumps([{"classes": others, "inputFile": "types.h"}]))
        subprocess.run([f"{tools}/qmltyperegistrar", f"--generate-qmltypes={made}/plugins.qmltypes",
                        f"--import-name={folder.module}", "--major-version=1", "--minor-version=0",
                        f"--foreign-types={made}/others.json", "-o", made / "types.cpp", made / "types.json"], check=True)

        written = (made / "plugins.qmltypes").read_text()
        written = re.sub(r'    Component \{ (file: "types.h"; )?name: "Q\w+"; .* \}\n', "", written)
        (made / "plugins.qmltypes").write_text(written)

        lines = [f"module {folder.module}", "typeinfo plugins.qmltypes", "depends QtQuick"]
        lines += [f"depends {folders[name].module}" for name in folder.uses]
        for scene in sorted(folder.path.rglob("*.qml")):
            singleton = "singleton " if scene.read_text().startswith("pragma Singleton") else ""
            lines.append(f"{singleton}{scene.stem} 1.0 {scene.relative_to(folder.path)}")
            copy = made / scene.relative_to(folder.path)
            copy.parent.mkdir(parents=True, exist_ok=True)
            shutil.copyfile(scene, copy)
            copies[copy] = scene
        (made / "qmldir").write_text("\n".join(lines) + "\n")
    return copies
