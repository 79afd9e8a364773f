#pragma once

#include <QByteArray>
#include <QString>

#include <functional>

/// Saves and shares the pictures that the assistant has sent, one at a time. Main thread only.
namespace Dravelin::Assistant::UlmarChatImageActions {

constexpr qsizetype MaximumPngBytes = 32 * 1024 * 1024;

/// Called once, with a text for the player; at once for what is refused.
using Completed = std::function<void(bool success, const QString& message)>;

void Save(const QByteArray& png, const QString& fileName, Completed completed);
void Share(const QByteArray& png, const QString& fileName, Completed completed);

/// A plain name that leads to no other folder.
QString NormalizeFileName(const QString& suggested);

} // namespace Dravelin::Assistant::UlmarChatImageActions
