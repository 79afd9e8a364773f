/*
 * Drives the real client from its first scene through login to the main page and back out. The
 * settings must be on the device before Launch, which the constructor sees to; Relaunch keeps
 * them. The steps rest on Expect, which runs the client until a condition holds and otherwise
 * saves a picture and throws. Reach adds that no loader is up, and Tap that the element is
 * enabled.
 */
#include "tests/support/walk/ClientWalk.h"

#include "app/startup/Scenes.h"
#include "app/startup/SettingsFile.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"

namespace Dravelin {

ClientWalk::ClientWalk() {
    UseDevice(SettingsFile());
    keyboard.share = 0;
}

Json ClientWalk::SettingsFile() const {
    Json settings = servers->clientSettings;
    settings["api"] = ToJson(PatientApiOptions());
    return settings;
}

void ClientWalk::UseDevice(const Json& settings) {
    ApplySettings(settings);
    Dal::setFirstRun(1);
    // No index can be above the largest int, so every message counts as seen.
    Dal::SetLastMessageBoardIndex(std::numeric_limits<int>::max());
}

void ClientWalk::Launch() {
    ShowFirstScene(*stage);
    Expect("the main scene", [] { return !UIManager::instance.isNull(); });
}

void ClientWalk::Relaunch() {
    stage->Quit();
    Restart();
    Launch();
}

void ClientWalk::LaunchToLogin() {
    Launch();
    Reach("login");
}

void ClientWalk::SubmitLogin(const QString& username, const QString& password) {
    Fill("loginUsername", username);
    Fill("loginPassword", password);
    Click("login");
}

// After the text is entered, a keyboard over half the window is put up and the focused item must
// lie wholly between the window's top and the keyboard's. The keyboard is taken away again, so the
// next step has the full window.
void ClientWalk::Fill(const QString& field, const QString& text) {
    TestStage::Fill(field, text);
    keyboard.share = 0.5;
    Advance(0.3);
    const QQuickItem* filled = stage->Window()->activeFocusItem();
    // The item's own rectangle is turned into scene coordinates, where it can be compared with the
    // keyboard's top.
    const QRectF place = filled->mapRectToScene(filled->boundingRect());
    if (place.top() < 0 || place.bottom() > keyboard.Top()) {
        Picture("covered-" + field);
        throw std::runtime_error("The keyboard covers the field " + field.toStdString());
    }
    keyboard.share = 0;
    Advance(0.3);
}

void ClientWalk::LaunchToMainPage() {
    LaunchToLogin();
    SubmitLogin();
    ReachMainPage();
}

// The extra 0.3 seconds let what starts along with the page get under way before the test goes on.
void ClientWalk::ReachMainPage() {
    Reach("quickMatch");
    Advance(0.3);
}

void ClientWalk::SignOut() {
    Key(Qt::Key_F5);
    Click("confirmSignOut");
    Reach("login");
}

// Before the UIManager exists there is nothing to work with, so that counts as loading too.
bool ClientWalk::IsLoading() {
    const UIManager* ui = UIManager::instance;
    return !ui || ui->GetLoaderVisible() || isShown(ui->panelStartLoader);
}

QQuickItem* ClientWalk::Reach(const QString& nameOrText) {
    Expect(nameOrText, [&] { return !IsLoading() && FindShown(nameOrText); });
    return FindShown(nameOrText);
}

// An element can be shown while still disabled, hence the second wait. It is looked up afresh on
// each check, as it may be replaced or hidden meanwhile.
void ClientWalk::Tap(const QString& nameOrText) {
    Reach(nameOrText);
    Expect(nameOrText + " in use", [&] {
        const QQuickItem* element = FindShown(nameOrText);
        return element && element->isEnabled();
    });
    Click(nameOrText);
}

void ClientWalk::Expect(const QString& what, const std::function<bool()>& condition) {
    if (RunUntil(condition))
        return;
    // A benchmark is no test.
    const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
    const QString picture = QString("stuck-") + (test ? test->name() : "benchmark");
    // Names of parameterised tests hold a slash, which would point into a folder: "Plays/2"
    // becomes "stuck-Plays-2".
    Picture(QString(picture).replace('/', '-'), 0);
    throw std::runtime_error(("The client never got to: " + what + "; see the picture " + picture).toStdString());
}

} // namespace Dravelin
