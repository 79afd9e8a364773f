#pragma once

#include "tests/support/OnScreenKeyboard.h"
#include "tests/support/local/LocalServersTest.h"

namespace Dravelin {

/// The whole real client, set up by the local servers' own settings file and worked by pointer and keys. The device
/// has seen the tutorial and the message board unless the test takes that back. Every step throws, saying what it was
/// waiting for, when the client does not get there.
class ClientWalk : public LocalServersTest {
public:
    ClientWalk();

    /// What the program finds in its settings file.
    Json SettingsFile() const;
    /// Gives the device these settings, and a past in which the tutorial was seen.
    void UseDevice(const Json& settings);

    /// Shows the first scene, as the program does.
    void Launch();
    /// Quits, and launches again on the same device.
    void Relaunch();
    void LaunchToLogin();
    /// Fills in the login panel and presses its button.
    void SubmitLogin(const QString& username = Local::AccountStore::ReadyUsername,
                     const QString& password = Local::AccountStore::ReadyPassword);
    /// Fills in a field, and throws when an on-screen keyboard would cover it.
    void Fill(const QString& field, const QString& text);
    /// From the launch to the main page of the ready account.
    void LaunchToMainPage();
    /// What begins with that page has then begun, too.
    void ReachMainPage();
    /// From anywhere, by the key.
    void SignOut();

    /// Whether a loader holds back all input.
    static bool IsLoading();
    /// Lets time pass until an element with that name or text is shown and no loader is up.
    QQuickItem* Reach(const QString& nameOrText);
    /// Reaches the element, and clicks it once it can be used.
    void Tap(const QString& nameOrText);
    /// Lets time pass until the condition holds; `what` names it in the error.
    void Expect(const QString& what, const std::function<bool()>& condition);

    OnScreenKeyboard keyboard;

    /// The ready account as the servers keep it.
    Local::Account& ServerAccount() { return servers->Accounts().Ready(); }
};

} // namespace Dravelin
