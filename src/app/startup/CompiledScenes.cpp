#include "app/startup/CompiledScenes.h"

#include <QDir>
#include <QStandardPaths>

#include <link.h>
#include <span>

namespace Dravelin {

namespace {

size_t Padded(size_t size) {
    return (size + 3) / 4 * 4;
}

/// The linker's hash of the program, with its scenes; empty when it wrote none. A time stamp would not do: packages may
/// give the files of all their versions the same one.
QByteArray BuildId() {
    QByteArray id;
    const auto readProgram = [](dl_phdr_info* program, size_t, void* result) {
        for (const auto& segment : std::span(program->dlpi_phdr, program->dlpi_phnum)) {
            if (segment.p_type != PT_NOTE)
                continue;
            auto* note = reinterpret_cast<const char*>(program->dlpi_addr + segment.p_vaddr);
            for (const char* const end = note + segment.p_memsz; note < end;) {
                const auto& head = *reinterpret_cast<const ElfW(Nhdr)*>(note);
                const char* const owner = note + sizeof head;
                const char* const content = owner + Padded(head.n_namesz);
                if (head.n_type == NT_GNU_BUILD_ID && QByteArrayView(owner) == "GNU")
                    *static_cast<QByteArray*>(result) = QByteArray(content, head.n_descsz);
                note = content + Padded(head.n_descsz);
            }
        }
        // The program comes first, and its libraries do not matter.
        return 1;
    };
    dl_iterate_phdr(readProgram, &id);
    return id;
}

} // namespace

void KeepCompiledScenes() {
    const QString build = QString::fromLatin1(BuildId().toHex());
    if (build.isEmpty()) {
        qputenv("QML_DISABLE_DISK_CACHE", "1");
        return;
    }
    QDir cache(QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/qmlcache");
    if (!cache.exists(build))
        cache.removeRecursively();
    qputenv("QML_DISK_CACHE_PATH", QFile::encodeName(cache.filePath(build)));
}

} // namespace Dravelin
