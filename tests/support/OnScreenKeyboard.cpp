#include "tests/support/OnScreenKeyboard.h"

#include "engine/scene/Stage.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <private/qinputmethod_p.h>
#include <qpa/qplatforminputcontext.h>

namespace Dravelin {

class OnScreenKeyboard::Context : public QPlatformInputContext {
public:
    explicit Context(const qreal& share) : m_share(share) {}

    void Compose(const QString& word) { Send(m_word = word, {}); }
    bool isValid() const override { return true; }
    QRectF keyboardRect() const override {
        const QSizeF window = Stage::Current().Window()->size();
        const bool isUp = QInputMethod::queryFocusObject(Qt::ImEnabled, {}).toBool();
        const qreal height = isUp ? m_share * window.height() : 0;
        return QRectF(0, window.height() - height, window.width(), height);
    }
    void commit() override {
        if (!m_word.isEmpty())
            Send({}, std::exchange(m_word, {}));
    }

private:
    static void Send(const QString& composed, const QString& committed) {
        QInputMethodEvent event(composed, {});
        event.setCommitString(committed);
        QCoreApplication::sendEvent(qGuiApp->focusObject(), &event);
    }

    const qreal& m_share;
    QString m_word;
};

OnScreenKeyboard::OnScreenKeyboard() : m_context(std::make_unique<Context>(share)) {
    QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = m_context.get();
}

OnScreenKeyboard::~OnScreenKeyboard() {
    QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = nullptr;
}

void OnScreenKeyboard::Compose(const QString& word) {
    m_context->Compose(word);
}

qreal OnScreenKeyboard::Top() const {
    return m_context->keyboardRect().top();
}

} // namespace Dravelin
