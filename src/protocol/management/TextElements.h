#pragma once

#include <QStringView>

namespace Dravelin {

/// The length of a text as its reader counts: a letter and the marks on it are one, and so is a character of two units.
/// Whoever limits what is typed must count like those who check it.
qsizetype CountTextElements(QStringView text);

} // namespace Dravelin
