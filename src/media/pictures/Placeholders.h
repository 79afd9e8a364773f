#pragma once

#include <QImage>
#include <QObject>

namespace Dravelin {

/// The client's own pictures, which stand in while a delivered one is missing. A singleton in QML.
class Placeholders : public QObject {
    Q_OBJECT
    Q_PROPERTY(QImage avatar READ Avatar CONSTANT)
    Q_PROPERTY(QImage frame READ Frame CONSTANT)
    Q_PROPERTY(QImage tombstone READ Tombstone CONSTANT)
    Q_PROPERTY(QImage role READ Role CONSTANT)
    Q_PROPERTY(QImage scenario READ Scenario CONSTANT)
    Q_PROPERTY(QImage background READ Background CONSTANT)
    Q_PROPERTY(QImage chair READ Chair CONSTANT)

public:
    static QImage Avatar() { return Named("avatar"); }
    static QImage Frame() { return Named("frame"); }
    static QImage Tombstone() { return Named("tombstone"); }
    static QImage Role() { return Named("role"); }
    static QImage Scenario() { return Named("scenario"); }
    static QImage Background() { return Named("background"); }
    static QImage Chair() { return Named("chair"); }

private:
    static QImage Named(const QString& name);
};

} // namespace Dravelin
