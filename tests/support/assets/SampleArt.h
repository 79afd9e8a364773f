#pragma once

#include <QColor>
#include <QTemporaryDir>

namespace Dravelin {

QByteArray PngOf(const QImage& picture);
QByteArray FlatPng(QColor colour, int side = 8);
/// One flat layer that moves from the middle to the right by half its side.
QByteArray SampleEmoji(double seconds);
/// A portrait with gradients and edges, which costs about as much to decode as real art. Each seed gives another.
QImage SamplePortrait(int seed, int side);

/// A folder of art for the asset host to publish.
class SampleArt {
public:
    /// `name` is a key with its extension.
    void Put(const QString& name, const QByteArray& content) const;
    QString Folder() const { return m_folder.path(); }

private:
    QTemporaryDir m_folder;
};

} // namespace Dravelin
