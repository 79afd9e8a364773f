#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

class KeyboardWalk : public RoomsClient {
protected:
    /// Goes by Tab to the element with that name or text, and presses Enter there.
    void Choose(const QString& nameOrText) {
        const QQuickItem* wanted = Reach(nameOrText);
        QSet<QQuickItem*> passed;
        for (QQuickItem* focused = nullptr; !focused || !(focused == wanted || focused->isAncestorOf(wanted));
             passed += focused) {
            Key(Qt::Key_Tab);
            focused = stage->Window()->activeFocusItem();
            if (passed.contains(focused))
                throw std::runtime_error(("Tab does not reach " + nameOrText).toStdString());
        }
        Key(Qt::Key_Return);
    }
};

TEST_F(KeyboardWalk, LeadsFromTheLoginIntoAQuickMatchAndOut) {
    LaunchToLogin();
    Type(Local::AccountStore::ReadyUsername);
    Key(Qt::Key_Tab);
    Type(Local::AccountStore::ReadyPassword);
    Key(Qt::Key_Return);
    ReachMainPage();

    Choose("quickMatch");
    Reach("quickMatch0");
    Key(Qt::Key_Escape);
    EXPECT_FALSE(FindShown("quickMatch0"));
    Key(Qt::Key_Return);
    Choose("quickMatch3");
    Expect("a seat", [] { return Network().isJoined(); });

    Choose("openChat");
    Reach("chatInput");
    Key(Qt::Key_Escape);
    Key(Qt::Key_Return);
    EXPECT_TRUE(FindShown("chatInput"));
    Key(Qt::Key_Escape);
    Key(Qt::Key_Escape);
    Choose("leaveRoom");
    ReachMainPage();
}

} // namespace
} // namespace Dravelin
