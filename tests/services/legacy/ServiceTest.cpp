#include "tests/services/legacy/ServiceTest.h"

#include "settings/Dal.h"
#include "ui/Toast.h"

namespace Dravelin {

ServiceTest::ServiceTest() {
    QString elements;
    QString references;
    const QMetaObject& type = UIManager::staticMetaObject;
    for (int index = type.propertyOffset(); index < type.propertyCount(); ++index) {
        const QString name = type.property(index).name();
        if (!name.startsWith("txt") && !name.startsWith("panel") && name != "tgRegisterMan")
            continue;
        elements +=
            QString("Text { id: %1_; visible: false; property bool checked; property bool isGoodNews }\n").arg(name);
        references += QString("%1: %1_\n").arg(name);
    }
    game = addComponent<RecordingGame>(stage->DesignArea());
    Load(QString(R"(
        import Dravelin.Services
        import Dravelin.Shell
        import Dravelin.Ui
        Item {
            Text { id: notice }
            Toast { txt: notice }
            ServiceHub {}
            CustomizationManager {}
            Item { MorvaneService {} }
            UIManager { %1 }
            %2
        })")
             .arg(references, elements));
    service = MorvaneService::instance;
    ui = UIManager::instance;
}

void ServiceTest::SignIn() {
    const QString token = servers->Accounts().IssueToken(servers->Accounts().Ready());
    game->CashUserData = std::make_shared<LoginData>(OnServer());
    Cached().LoginOk = true;
    Cached().Token = token;
    Dal::SetTokenDB(token);
    Dal::SetLoginData(Cached());
}

void ServiceTest::Answer(const QString& method, const QString& reply) {
    Https().SetFault("services/" + method, Local::Fault::Status(200, reply), 1);
}

void ServiceTest::Hold(const QString& method, const Action& start) {
    Https().SetFault("services/" + method, Local::Fault::Late());
    start();
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() > 0; }));
}

void ServiceTest::Release() {
    Https().ClearFaults();
    Https().ReleaseLateAnswers();
    Settle();
}

// A call that has its answer starts the next request within a frame or two.
void ServiceTest::Settle() {
    constexpr int enoughFrames = 5;
    int quietFrames = 0;
    ASSERT_TRUE(WaitFor([&] {
        quietFrames = BackgroundWork::Any() ? 0 : quietFrames + 1;
        return quietFrames > enoughFrames;
    }));
    EXPECT_FALSE(ui->GetLoaderVisible());
}

QString ServiceTest::Notice() const {
    return textOf(Toast::Instance->txt);
}

void ServiceTest::ClearNotice() {
    setText(Toast::Instance->txt, {});
}

} // namespace Dravelin
