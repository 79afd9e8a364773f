#include "game/actions/Ability.h"

#include <algorithm>

namespace Dravelin {
namespace {

using enum Ability::Tone;
using Type = MessageGameType;
using Use = Ability::Use;

constexpr Ability abilities[] = {
    {Type::FireDeraz, "شلیک دراز", "dangerous", Harm},
    {Type::FireTakTirAndaz, "تک‌تیر", "center_focus_strong", Harm},
    {Type::FireTakavar, "شلیک تکاور", "military_tech", Harm},
    {Type::QueryKaragah, "استعلام", "search", Inquiry},
    {Type::QueryKhabarnegar, "خبرگیری", "photo_camera", Inquiry},
    {Type::RescuePezeshk, "نجات", "medical_services", Help},
    {Type::HostageGerugangir, "گروگان", "link", Trick},
    {Type::NegotitateMozakerekonande, "مذاکره", "forum", Trick},
    {Type::Natoii, "ناتویی", "psychology", Harm},
    {Type::GuardNegahban, "نگهبانی", "shield", Help},
    {Type::GrantGunReal, "تفنگ جنگی", "card_giftcard", Harm},
    {Type::GrantGunFake, "تفنگ مشقی", "toys", Trick},
    {Type::FireRoozReal, "شلیک روز", "flare", Harm, Use::DayShot},
    // Whoever holds a gun must not see whether it is loaded.
    {Type::FireRoozFake, "شلیک روز", "flare", Harm, Use::DayShot},
    {Type::Chalenge, "چالش", "flash_on", Trick, Use::Talk},
    {Type::Support, "حمایت", "favorite", Help, Use::Talk},
    {Type::Hate, "اتهام", "gps_fixed", Harm, Use::Talk},
    {Type::ReaserchMohamghegh, "تحقیق", "biotech", Inquiry},
    {Type::InquestBazpors, "بازپرسی", "gavel", Inquiry},
    {Type::NegativeShayad, "شیادی", "theater_comedy", Trick},
    {Type::YakoozaCityGodFather, "جذب شهروند", "person_add", Trick},
    {Type::YakoozaDerazGodFather, "فدا کردن یار", "person_remove", Harm},
    {Type::NostradamoosSelect, "پیش‌گویی", "visibility", Inquiry},
    {Type::ConstantinLivePlayer, "احیا", "volunteer_activism", Help},
    {Type::JurnalistReport, "گزارش", "article", Inquiry},
    {Type::FireHerfei, "شلیک حرفه‌ای", "track_changes", Harm},
    {Type::DisableMatador, "مهار", "block", Trick},
    {Type::LastCardSelct, "حرکت آخر", "style", Fate},
    {Type::Silencer, "سکوت", "volume_off", Trick},
    {Type::FaceOff, "جعل هویت", "switch_account", Trick},
    {Type::KhalSelah, "خلع سلاح", "remove_moderator", Trick},
    {Type::Relive, "آب حیات", "opacity", Help},
    {Type::MagicJack, "نفرین", "auto_awesome", Trick},
    {Type::WakeUpOcean, "بیدار کردن", "alarm", Help},
    {Type::DisableShobadeBaz, "شعبده", "auto_fix_high", Trick},
    {Type::PlantBombGozar, "بمب‌گذاری", "local_fire_department", Harm},
    {Type::FireZudiac, "شلیک قاتل", "all_out", Harm},
    {Type::NatoiiSherlook, "حدس شرلوک", "fingerprint", Inquiry},
};

} // namespace

QVariantMap Ability::Look() const {
    return {{"title", QString::fromUtf8(title)}, {"emblem", QString::fromUtf8(emblem)}, {"tone", int(tone)}};
}

std::span<const Ability> Ability::All() {
    return abilities;
}

const Ability* Ability::Find(MessageGameType type) {
    const auto* found = std::ranges::find(abilities, type, &Ability::type);
    return found == std::end(abilities) ? nullptr : found;
}

bool IsCompletedInPanel(MessageGameType type) {
    return type == Type::Natoii || type == Type::NatoiiSherlook || type == Type::PlantBombGozar;
}

} // namespace Dravelin
