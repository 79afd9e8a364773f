#pragma once

#include <QObject>
#include <QPointer>
#include <QQmlParserStatus>

namespace Dravelin {

/// Lets a page fill references of a controller that is declared elsewhere. Every property declared here is written
/// to the target's property of the same name, once, before any created hook of the scene runs.
///
///     References { target: UIManager.instance; property Item txtLoginMessage: message }
class References : public QObject, public QQmlParserStatus {
    Q_OBJECT
    Q_INTERFACES(QQmlParserStatus)
    Q_PROPERTY(QObject* target MEMBER m_target)

protected:
    void classBegin() override {}
    void componentComplete() override;

private:
    QPointer<QObject> m_target;
};

} // namespace Dravelin
