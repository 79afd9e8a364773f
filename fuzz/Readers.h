#pragma once

#include <QByteArrayList>

#include <source_location>
#include <span>

namespace Dravelin {

/// Code that reads what comes from outside. An input must neither break it nor make an Expect fail; a JsonError is an
/// answer like any other.
struct Reader {
    const char* name;
    void (*read)(const QByteArray& input);
    /// Where the search begins: a few good inputs that differ in kind.
    QByteArrayList (*seeds)();
};

std::span<const Reader> Readers();

/// Ends the program, and so makes the input a find, unless the condition holds.
void Expect(bool condition, std::source_location where = std::source_location::current());

} // namespace Dravelin
