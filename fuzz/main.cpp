/*
 * Joins libFuzzer to one of the Readers. LLVMFuzzerInitialize runs once before the first input: it
 * takes the reader's name off the arguments, points `reader` at the matching entry and, unless a
 * file is named, adds a corpus folder filled with seeds. LLVMFuzzerTestOneInput then hands every
 * input to that reader, so it relies on `reader` being set.
 */
#include "core/Json.h"
#include "fuzz/Readers.h"

#include <QDir>

#include <iostream>

namespace Dravelin {
namespace {

constexpr const char* ChosenReader = "DRAVELIN_FUZZ_READER";

const Reader* reader = nullptr;

[[noreturn]] void ShowUsage() {
    std::cerr << "fuzz READER [-max_total_time=SECONDS], or fuzz READER FILE to read a find again\nReaders:";
    for (const Reader& each : Readers())
        std::cerr << ' ' << each.name;
    std::cerr << std::endl;
    std::exit(2);
}

/// The folder in which the search goes on from where it last ended, with the seeds in it.
QByteArray PrepareCorpus() {
    const QDir folder(QFileInfo("/proc/self/exe").canonicalPath() + "/../corpus/" + reader->name);
    folder.mkpath(".");
    const QByteArrayList seeds = reader->seeds();
    for (qsizetype index = 0; index < seeds.size(); ++index) {
        QFile file(folder.filePath(QString("seed-%1").arg(index)));
        if (!file.open(QFile::WriteOnly) || file.write(seeds[index]) != seeds[index].size())
            throw std::runtime_error("The seeds could not be written.");
    }
    return QDir::cleanPath(folder.path()).toLocal8Bit();
}

} // namespace

void Expect(bool condition, std::source_location where) {
    if (condition)
        return;
    std::cerr << where.file_name() << ':' << where.line() << ": this does not hold." << std::endl;
    std::abort();
}

} // namespace Dravelin

using namespace Dravelin;

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    // Static, because the fuzzer goes on using these pointers after this function has returned.
    static std::vector<char*> arguments(*argv, *argv + *argc);
    // The fuzzer starts itself anew for some tasks, with the arguments that are left.
    if (!qEnvironmentVariableIsSet(ChosenReader)) {
        if (arguments.size() < 2)
            ShowUsage();
        // The name leaves the arguments, so a process started anew can learn it only from the
        // environment.
        qputenv(ChosenReader, arguments[1]);
        arguments.erase(arguments.begin() + 1);
    }
    const auto found = std::ranges::find(Readers(), qgetenv(ChosenReader).toStdString(), &Reader::name);
    if (found == Readers().end())
        ShowUsage();
    reader = &*found;

    static QByteArray corpus;
    static QByteArray findsPrefix;
    // A find to read again does not begin with a dash, so it brings in neither corpus nor seeds.
    if (std::ranges::all_of(arguments | std::views::drop(1), [](const char* text) { return *text == '-'; })) {
        corpus = PrepareCorpus();
        // The path has no slash at its end, so finds land beside the corpus folder, not in it.
        findsPrefix = "-artifact_prefix=" + corpus + '-';
        arguments.insert(arguments.end(), {findsPrefix.data(), corpus.data()});
    }
    *argc = int(arguments.size());
    arguments.push_back(nullptr);
    *argv = arguments.data();
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    try {
        // A copy of its own, so that the address sanitizer sees where it ends.
        reader->read(QByteArray(reinterpret_cast<const char*>(data), qsizetype(size)));
    } catch (const JsonError&) {
    }
    return 0;
}
