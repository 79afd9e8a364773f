#include "clans/members/MemberTexts.h"

#include "protocol/records/ClanFeatures.h"
#include "ui/Toast.h"

namespace Dravelin::Clans {

QString RankTitle(int rank) {
    switch (rank) {
    case ClanMembership::Creator: return "سازنده گروه";
    case ClanMembership::Leader: return "لیدر";
    case ClanMembership::CoLeader: return "کولیدر";
    case ClanMembership::Vip: return "وی آی پی";
    case ClanMembership::SeniorMember: return "کاربر ارشد";
    case ClanMembership::OrdinaryMember: return "عضو عادی";
    default: return "بدون عنوان";
    }
}

QString AvatarKey(const QString& number) {
    bool isNumber;
    const int avatar = number.toInt(&isNumber);
    return "avatar/" + (isNumber ? QString::number(avatar) : "invalid");
}

void ShowCode(int code, CodeTexts texts) {
    const auto found = std::ranges::find(texts, code, &std::pair<int, const char*>::first);
    if (found != texts.end())
        Toast::Show(found->second);
}

void ShowRemovalNotice(int code) {
    ShowCode(code, {{1, "درخواست انجام شد!"},
                    {-10, "گروه بسته است!!"},
                    {-7, "شما عضویت و یا درخواستی در این گروه ندارید!"},
                    {-5, "دسترسی لازم برای اینجام این کار را ندارید!"},
                    {-2, "خطا در فرآیند!"},
                    {-1, "مشکل در فرآیند؛ مجدد تلاش کنید..."}});
}

} // namespace Dravelin::Clans
