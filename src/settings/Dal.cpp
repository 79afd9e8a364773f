#include "settings/Dal.h"

#include "core/Time.h"
#include "settings/ProfileManager.h"

namespace Dravelin {

QString Dal::GetUserIdentifire() {
    return Stored::UserIdentifire.ReadOrStore(ProfileManager::GenerateUserIdentity());
}

QString Dal::GetNewUserIdentifire() {
    const std::optional<QString> old = Stored::UserIdentifire.Read();
    QString identity;
    do {
        identity = ProfileManager::GenerateUserIdentity();
    } while (identity == old);
    SetNewUserIdentifire(identity);
    return identity;
}

void Dal::SetLoginData(std::optional<LoginData> loginData) {
    if (loginData)
        loginData->Password.clear();
    Stored::LoginData.Write(WriteRecord(loginData));
}

int Dal::GetReaminingSmsTime(int delaySeconds) {
    const std::optional<QDateTime> sent = Stored::LastSmsTime.Read();
    return sent ? int(Time::UtcNow().msecsTo(sent->addSecs(delaySeconds)) / 1000) : 0;
}

} // namespace Dravelin
