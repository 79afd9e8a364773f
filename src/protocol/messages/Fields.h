#pragma once

#include <QStringList>
#include <QVarLengthArray>

#include <optional>

namespace Dravelin {

/// The fields of one message, as views into its text.
using Fields = QVarLengthArray<QStringView, 8>;

/// Splits `text` at every separator. Returns what stands before the first; the rest goes into `fields`.
QStringView SplitFields(QStringView text, char16_t separator, Fields& fields);
QStringList ToStringList(const Fields& fields);

/// Decimal digits with an optional minus sign, within 32 bits.
std::optional<int> ParseInteger(QStringView field);
/// "True" or "False", in any letter case.
std::optional<bool> ParseFlag(QStringView field);

/// What stands behind the last field that a shape names.
enum class FurtherFields { Refused, PassedOver };

/// Whether the fields are those of `shape`, which has one letter a field: t any text, b a flag, i an integer, n one
/// that is not negative, s a seat, p a port. The fields after a [ may be left out; * stands for any number of texts.
/// After a ! further fields are always refused.
bool FitsShape(const Fields& fields, const char* shape, FurtherFields further = FurtherFields::Refused);

/// Appends the separator and a value. A text loses that separator and the caret of the message around it.
void AppendField(QString& message, char16_t separator, QStringView text);
void AppendField(QString& message, char16_t separator, const char* text);
void AppendField(QString& message, char16_t separator, const QStringList& texts);
void AppendField(QString& message, char16_t separator, int number);
void AppendField(QString& message, char16_t separator, bool flag);

} // namespace Dravelin
