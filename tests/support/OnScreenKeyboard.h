#pragma once

#include <QString>

#include <memory>

namespace Dravelin {

/// A phone's keyboard: covers the lower part of the window while a field has the focus, and composes a word before it
/// puts it into the field.
class OnScreenKeyboard {
public:
    OnScreenKeyboard();
    ~OnScreenKeyboard();

    void Compose(const QString& word);
    /// Its upper edge in the window.
    qreal Top() const;

    /// What it takes of the window.
    qreal share = 0.5;

private:
    class Context;
    std::unique_ptr<Context> m_context;
};

} // namespace Dravelin
