#include "clans/members/MemberTexts.h"

#include "protocol/records/ClanFeatures.h"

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

QString RemovalNotice(int code) {
    switch (code) {
    case 1: return "درخواست انجام شد!";
    case -10: return "گروه بسته است!!";
    case -7: return "شما عضویت و یا درخواستی در این گروه ندارید!";
    case -5: return "دسترسی لازم برای اینجام این کار را ندارید!";
    case -2: return "خطا در فرآیند!";
    case -1: return "مشکل در فرآیند؛ مجدد تلاش کنید...";
    default: return {};
    }
}

} // namespace Dravelin::Clans
