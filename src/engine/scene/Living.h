#pragma once

#include <QList>

namespace Dravelin {

/// A member that keeps its owner on the list of the living objects of its class, in the order of their construction.
template <class T>
class Living {
public:
    explicit Living(T* owner) : m_owner(owner) { s_all += owner; }
    ~Living() { s_all.removeOne(m_owner); }
    Q_DISABLE_COPY_MOVE(Living)

    /// A copy, which holds still while objects are made. One that was destroyed is there until it is freed.
    static const QList<T*> All() { return s_all; }

private:
    static inline QList<T*> s_all;
    T* m_owner;
};

} // namespace Dravelin
