#pragma once

#include <QPointer>

#include <functional>

namespace Dravelin {

/// What a lower folder asks of a higher one, which may not be there:
///
///     Question<bool()> isInRoom{false};                          // the lower folder's, with the answer of nobody
///     player->isInRoom.AnswerBy(this, [this] { return … });      // the higher folder's
///     if (isInRoom())
///
/// The last to answer is asked, for as long as it lives. Main thread only.
template <class Signature>
class Question;

template <class T, class... Arguments>
class Question<T(Arguments...)> {
public:
    using Answer = std::function<T(Arguments...)>;

    explicit Question(T ofNobody = {}) : m_ofNobody(std::move(ofNobody)) {}

    void AnswerBy(QObject* owner, Answer answer) {
        m_owner = owner;
        m_answer = std::move(answer);
        m_hasOwner = true;
    }
    /// For an answer that needs nobody.
    Question& operator=(Answer answer) {
        m_answer = std::move(answer);
        m_hasOwner = false;
        return *this;
    }

    T operator()(Arguments... arguments) const {
        const bool isAnswered = m_answer && (!m_hasOwner || m_owner);
        return isAnswered ? m_answer(std::forward<Arguments>(arguments)...) : m_ofNobody;
    }

private:
    T m_ofNobody;
    Answer m_answer;
    QPointer<QObject> m_owner;
    bool m_hasOwner = false;
};

} // namespace Dravelin
