#include "scenarios/details/InteractionDetailsFormatter.h"

#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/catalog/ScenarioId.h"
#include "scenarios/catalog/ScenarioPresentationNames.h"
#include "scenarios/details/DetailRows.h"
#include "scenarios/details/ReceivedMessages.h"

namespace Dravelin::NewScenariosClient {
namespace {

using namespace ScenarioId;

constexpr const char* Clockwise = "ساعتگرد";
constexpr const char* Counterclockwise = "پادساعتگرد";
constexpr const char* Real = "جنگی";
constexpr const char* Fake = "مشقی";
constexpr const char* Yes = "بله";
constexpr const char* No = "خیر";

class Formatter {
public:
    Formatter(const InteractionProjection& projection, const ScenarioCatalogState& catalog)
        : m_scenario(projection.Scenario.Id), m_catalog(catalog) {
        WriteTable(projection.PublicState);
        WritePublicDetails(DetailValue(projection.PublicState.Details));
        if (projection.Private)
            WritePrivate(projection.Private->Domain);
    }

    InteractionDetailsDocument document;

private:
    QString RoleName(std::optional<int> roleId) const {
        const auto* role = roleId ? m_catalog.TryGetRole(m_scenario, *roleId) : nullptr;
        return role ? role->Name : QString();
    }
    static void AddForSeat(DetailRows& rows, const QString& label, int seat, const QString& text) {
        if (Seats::IsPlayer(seat) && !text.isEmpty())
            rows.Add(label, SeatName(seat) + ": " + text);
    }

    void WriteTable(const InteractionPublicState& table);
    void WritePublicDetails(DetailValue details);
    void WriteRevealedRoles(DetailValue roles);
    void WriteCard(DetailValue card);
    void WriteOffices(DetailValue details);
    void WriteFacts(DetailValue facts);

    void WritePrivate(const InteractionDomain& domain);
    void WritePrivateDetails(DetailValue details);
    void WriteActions(DetailValue actions);
    void WriteResults(DetailValue results);
    void WriteInquiries(DetailValue inquiries);
    void WriteShahname(DetailValue details);
    void WriteZive(DetailValue details);

    const int m_scenario;
    const ScenarioCatalogState& m_catalog;
    DetailRows m_public{document.Public};
    DetailRows m_private{document.Private};
};

void Formatter::WriteTable(const InteractionPublicState& table) {
    m_public.Seats("حاضران در دفاعیه", table.Defenders);
    m_public.Seats("داوطلبان", table.Volunteers);
    const QMap<int, int>& votes = table.Ui ? table.Ui->Votes : table.Votes;
    for (auto vote = votes.begin(); vote != votes.end(); ++vote) {
        QString text = QString::number(*vote);
        if (table.Ui && table.Ui->VotersByTarget.contains(vote.key())) {
            const QList<int> voters = table.Ui->VotersByTarget.value(vote.key());
            text += "; رأی دهندگان: " + (voters.isEmpty() ? "هیچ کس" : SeatNumbers({voters.begin(), voters.end()}));
        }
        AddForSeat(m_public, "آرا", vote.key(), text);
    }
    for (auto side = table.RevealedSides.begin(); side != table.RevealedSides.end(); ++side)
        AddForSeat(m_public, "ساید اعلام‌شده", side.key(), SideName(*side, m_scenario));
}

void Formatter::WritePublicDetails(DetailValue details) {
    switch (m_scenario) {
    case Motekhases:
        m_public.Pair("دوئل اعلام‌شده", details["Duel"]["First"], details["Duel"]["Second"]);
        m_public.VoterChoices("آرای دوئل", details["Duel"]["Votes"]);
        break;
    case Kapo:
        m_public.Seat("معتمد اعلام‌شده", details["Trustee"]);
        m_public.Seats("تارگت‌های معتمد", details["Targets"].Seats());
        m_public.Votes("رأی اعتماد", details["Votes"]);
        WriteFacts(details["Facts"]);
        break;
    case Jarah:
    case Dentist:
    case Elclasico: {
        m_public.Seat("انتخاب‌کننده مهمان دفاعیه", details["GuestChooser"]);
        m_public.Seat("سخنران مهمان دفاعیه", details["GuestSpeaker"]);
        m_public.Seat("گزارش جاری درباره", details["Report"]["Target"]);
        const DetailValue gun = details["Gun"];
        if (!gun["Actor"].Seat().isEmpty() && !gun["Target"].Seat().isEmpty())
            m_public.Add("شلیک اعلام‌شده",
                         gun["Actor"].Seat() + " به " + gun["Target"].Seat() + " شلیک کرد.");
        m_public.Flag("نوع تفنگ اعلام‌شده", gun["Real"], Real, Fake);
        WriteRevealedRoles(details["RevealedRoles"]);
        if (m_scenario == Elclasico)
            WriteCard(details["Card"]);
        break;
    }
    case Darbar:
        m_public.Pair("تارگت‌های تفنگ", details["Hearing"]["First"], details["Hearing"]["Second"]);
        m_public.Votes("آرای دوئل", details["Hearing"]["Votes"]);
        break;
    case Faramason:
        m_public.Seat("بازیکن ساکتِ اعلام‌شده", details["SilentTarget"]);
        WriteFacts(details["Facts"]);
        break;
    case Namayande: WriteOffices(details); break;
    case Shahname:
        m_public.Seat("هدف اعلان‌شده نشان سایه", details["ShadowTarget"]);
        m_public.Seats("مدافعان مراسم", details["Defenders"].Seats());
        WriteFacts(details["Facts"]);
        break;
    case Zive: {
        // Only Hercules is ever revealed.
        constexpr int Hercules = 8;
        for (const auto& [seat, role] : details["RevealedRoles"].BySeat())
            if (role.Number() == Hercules)
                AddForSeat(m_public, "نقش اعلام‌شده", seat, "هرکول");
        m_public.Seats("مدافعان زیو", details["Midday"]["Defenders"].Seats());
        m_public.Seat("آغاز رأی خروج", details["Midday"]["Origin"]);
        m_public.Flag("جهت رأی", details["Midday"]["Clockwise"], Clockwise, Counterclockwise);
        break;
    }
    }
}

void Formatter::WriteRevealedRoles(DetailValue roles) {
    for (const auto& [seat, role] : roles.BySeat())
        AddForSeat(m_public, "نقش اعلام‌شده", seat, RoleName(role.Number()));
}

void Formatter::WriteCard(DetailValue card) {
    if (!card.IsObject())
        return;
    const bool isRevealed = card["Revealed"].Flag() == true;
    const QString name = isRevealed ? card["Name"].Text() : QString();
    QList<int> pictures;
    for (const DetailValue layer : card["ImageLayers"].Entries(8))
        if (const int id = layer.Number().value_or(-1); id >= 0)
            pictures += id;
    m_public.Add("کارت حرکت آخر", name.isEmpty() ? "کارت هنوز آشکار نشده است." : name, pictures);
    if (isRevealed && !card["Outcome"].Text().isNull())
        m_public.Seat("هدف اعلام‌شده کارت", card["Target"]);
}

void Formatter::WriteOffices(DetailValue details) {
    for (const DetailValue office : details["Offices"].Records()) {
        const std::optional<int> index = office["Index"].Number();
        if (index != 0 && index != 1)
            continue;
        const QString name = "نماینده " + QString::number(*index + 1);
        m_public.Seat(name, office["Holder"]);
        m_public.Seat("تارگت " + name, office["Target"]);
        m_public.Seat("کاور تارگت " + name, office["Cover"]);
    }
    m_public.Seats("نامزدهای انتخابات", details["Election"]["Candidates"].Seats());
    m_public.VoterChoices("آرای انتخابات", details["Election"]["Votes"]);
    m_public.Seats("داوطلبان کاور", details["Volunteers"].Seats());
    m_public.VoterChoices("آرای خروج", details["ExitVotes"]);
}

void Formatter::WriteFacts(DetailValue facts) {
    for (const DetailValue fact : facts.Records()) {
        const QString sentence = FactSentence(m_scenario, fact);
        m_public.Add("اعلان ثبت‌شده", sentence);
        document.OmittedUnknownRecords += sentence.isEmpty();
    }
}

void Formatter::WritePrivate(const InteractionDomain& domain) {
    for (auto role = domain.KnownRoles.begin(); role != domain.KnownRoles.end(); ++role)
        AddForSeat(m_private, "نقش شناخته‌شده", role.key(), RoleName(*role));

    const bool isHanibal = m_scenario == Hanibal;
    const DetailValue details(domain.Details);
    if (!isHanibal && !details.IsObject())
        return;
    WriteActions(isHanibal ? DetailValue(domain.Actions) : details["Actions"]);
    WriteResults(isHanibal ? DetailValue() : details["Results"]);
    WriteInquiries(isHanibal ? DetailValue(domain.InquiryResults) : details["Inquiries"]);
    if (m_scenario == Kapo)
        WriteInquiries(details["RoleInformation"]);
    m_private.Seat("گزارش جاری درباره", (isHanibal ? DetailValue(domain.Report) : details["Report"])["Target"]);
    WritePrivateDetails(details);
}

void Formatter::WriteActions(DetailValue actions) {
    for (const DetailValue action : actions.Records()) {
        const QString ability = action[action["Ability"].Text().isNull() ? "AbilityId" : "Ability"].Text();
        const auto title = ScenarioPresentationNames::TryGetAbilityName(m_scenario, ability);
        if (!title) {
            ++document.OmittedUnknownRecords;
            continue;
        }
        QStringList parts;
        const auto add = [&](const char* caption, const QString& text) {
            if (!text.isEmpty())
                parts += caption + text;
        };
        const auto addFlag = [&](const char* caption, DetailValue flag, const char* ifTrue, const char* ifFalse) {
            if (const auto value = flag.Flag())
                add(caption, *value ? ifTrue : ifFalse);
        };
        add("مجری: ", action["Actor"].Seat());
        add("هدف: ", action["Target"].Seat());
        add("آغاز: ", action["Origin"].Seat());
        if (m_scenario == Hanibal)
            addFlag("", action["Clockwise"], Clockwise, Counterclockwise);
        add("بازیکن دوم: ", action["Other"].Seat());

        const DetailValue guess = action[action["Role"] ? "Role" : "Guess"];
        const auto* role = guess.Number() ? m_catalog.TryGetRole(m_scenario, *guess.Number())
                                          : m_catalog.TryGetRoleToken(m_scenario, guess.Text());
        add("حدس ثبت‌شده: ", role ? role->Name : QString());
        if (const auto code = action["Code"].Number(); code == 1 || code == 2)
            add("کد: ", QString::number(*code));
        if (m_scenario == Namayande && (ability == u"shot" || ability == u"namayande.shot"))
            addFlag("خنثی‌سازی: ", action["Defuse"], Yes, No);
        m_private.Add("انتخاب ثبت‌شده — " + *title, parts.join("؛ "));
    }
}

void Formatter::WriteResults(DetailValue results) {
    for (const DetailValue result : results.Records()) {
        const QString sentence = ResultSentence(m_scenario, result, m_catalog);
        const QString recipient = result["Recipient"].Seat();
        m_private.Add("پیام دریافت‌شده" + (recipient.isEmpty() ? "" : " — " + recipient), sentence);
        document.OmittedUnknownRecords += sentence.isEmpty();
    }
}

void Formatter::WriteInquiries(DetailValue inquiries) {
    for (const DetailValue inquiry : inquiries.Records()) {
        const auto verdict = inquiry[m_scenario == Hanibal ? "IsDeraz" : "Positive"].Flag();
        const QString target = inquiry["Target"].Seat();
        const QString method = inquiry["Method"].Text();
        const bool isBlood = method == u"inquiry-blood";
        if (!verdict || target.isEmpty() || (m_scenario == Shahname && !isBlood && method != u"inquiry-shadow"))
            continue;
        QString label = "نتیجه استعلام";
        if (m_scenario == Shahname)
            label += isBlood ? " خون" : " سایه";
        if (const int night = inquiry["Night"].Number().value_or(0); night >= 1)
            label += " شب " + QString::number(night);
        const InteractionDetailRow row{label, target + ": " + (*verdict ? "مثبت" : "منفی")};
        if (!document.Private.contains(row))
            m_private.Add(row.Label, row.Text);
    }
}

void Formatter::WritePrivateDetails(DetailValue details) {
    switch (m_scenario) {
    case Motekhases:
        m_private.Mark("گلوله برفی", details["Snowball"], "گلوله برفی در اختیار شماست.");
        m_private.Gift("قابلیت دوئل", details["Gift"]);
        m_private.Seat("حریف ثبت‌شده دوئل", details["Gift"]["Opponent"]);
        break;
    case Kapo:
        for (const DetailValue trade : details["TradeSelections"].Records()) {
            m_private.Seat("قربانی ثبت‌شده سوداگری", trade["Sacrifice"]);
            m_private.Seat("هدف ثبت‌شده سوداگری", trade["Target"]);
        }
        m_private.Seat("تارگت اول معتمد", details["TrusteeTargets"]["FirstTarget"]);
        m_private.Seat("تارگت دوم معتمد", details["TrusteeTargets"]["SecondTarget"]);
        m_private.Seat("انتخاب وارث", details["HeirTarget"]);
        m_private.Mark("لینک کدخدا", details["InLink"], "شما به لینک کدخدا اضافه شدید.");
        m_private.Flag("ترتیب ثبت‌شده گلوله‌ها", details["BulletOrder"], "جنگی، سپس مشقی",
                       "مشقی، سپس جنگی");
        break;
    case Jarah:
    case Dentist: m_private.Gift("تفنگ دریافتی", details["Gift"]); break;
    case Darbar:
        m_private.Gift("شمشیر دریافتی", details["Sword"]);
        m_private.Gift("تفنگ دریافتی", details["Gun"]);
        m_private.Seat("تارگت اول تفنگ", details["Gun"]["First"]);
        m_private.Seat("تارگت دوم تفنگ", details["Gun"]["Second"]);
        break;
    case Faramason:
        m_private.Seats("اعضای شناخته‌شده لینک", details["LinkMembers"].Seats());
        m_private.Seat("رهبر لینک", details["LinkLeader"]);
        m_private.Mark("سکوت", details["Silent"], "در این روز ساکت هستید.");
        for (const DetailValue gun : details["Guns"].Records()) {
            m_private.Gift("تفنگ", gun);
            m_private.Flag("نوع تفنگِ مجاز به مشاهده", gun["Real"], Real, Fake);
            m_private.Flag("وضعیت دستکاری تفنگ", gun["Sabotaged"], "دستکاری شده", "دستکاری نشده");
        }
        break;
    case Namayande: {
        m_private.Gift("استعلام راهنما", details["InquiryGift"]);
        m_private.Gift("تیر سرباز", details["BulletGift"]);
        const std::vector<DetailValue> deltas = details["Betrayal"]["Deltas"].Entries(2);
        for (size_t index = 0; index < deltas.size(); ++index)
            if (const auto delta = deltas[index].Number())
                m_private.Add("تغییر رأی ثبت‌شده نماینده " + QString::number(index + 1),
                              QString::number(*delta));
        break;
    }
    case Shahname: WriteShahname(details); break;
    case Elclasico:
        for (const DetailValue gun : details["Guns"].Records())
            m_private.Gift("تفنگ مورنو", gun);
        m_private.Mark("کارت حرکت آخر", details["Card"]["Submitted"], "انتخاب کارت ثبت شده است.");
        m_private.Mark("کارت حرکت آخر", details["Card"]["Resolved"], "مرحله اجرای کارت پایان یافته است.");
        break;
    case Zive: WriteZive(details); break;
    }
}

void Formatter::WriteShahname(DetailValue details) {
    if (const DetailValue feather = details["Feather"]; feather.IsObject()) {
        const QString choice = feather["Choice"].Text();
        const QString decision = choice == u"Keep"             ? "نگه‌داشتن"
                                 : choice == u"Drop"           ? "ردکردن"
                                 : choice == u"Transfer"       ? "انتقال"
                                 : choice == u"TransferIntent" ? "انتقال؛ در انتظار انتخاب مقصد"
                                                               : "";
        if (!decision.isEmpty() && feather["DecisionRecorded"].Flag() == true)
            m_private.Add("تصمیم ثبت‌شده پر", decision);
        else
            m_private.Add("پر دریافتی", choice == u"TransferIntent" ? decision : "هنوز تصمیمی ثبت نشده است.");
        m_private.Seat("مقصد ثبت‌شده پر", feather["Destination"]);
    }
    m_private.Seat("هدف نشان سایه", details["Shadow"]["Target"]);
    m_private.Flag("تصمیم ثبت‌شده ضربه سایه", details["Shadow"]["Decision"], Yes, No);
    m_private.Seat("بازیکن انتخاب‌شده برای تشخیص رستم", details["Guess"]["Target"]);
    m_private.Flag(
        "نتیجه تشخیص رستم", details["Guess"]["Correct"],
        "رستم را درست تشخیص دادید؛ ضربه سایه غیرفعال و پیوند مرگ فعال شد.",
        "تشخیص شما اشتباه بود؛ رستم می‌تواند درباره اجرای ضربه سایه تصمیم بگیرد.");
    m_private.Seat("هدف ثبت‌شده کمان", details["Bow"]["Target"]);
    m_private.Seats("دوئل مطرح‌شده در انجمن", details["Council"]["Pair"].Seats());
    m_private.Mark("رأی انجمن", details["Council"]["Recorded"], "رأی شما ثبت شده است.");
}

void Formatter::WriteZive(DetailValue details) {
    if (const QList<int> hint = details["Hint"].Seats(); hint.size() == 2 && hint[0] != hint[1])
        m_private.Seats("فرشته و شیطان", hint);

    const DetailValue draft = details["Draft"];
    m_private.Seat("مدافع اول در پیشنهاد شما", draft["First"]);
    m_private.Seat("مدافع دوم در پیشنهاد شما", draft["Second"]);
    m_private.Seat("آغاز رأی در پیشنهاد شما", draft["Origin"]);
    m_private.Flag("جهت رأی در پیشنهاد شما", draft["Clockwise"], Clockwise, Counterclockwise);

    if (const std::vector<DetailValue> plans = details["Plans"].Entries(3); plans.size() == 2) {
        for (size_t index = 0; index < plans.size(); ++index) {
            const DetailValue plan = plans[index];
            const QStringList seats{plan["First"].Seat(), plan["Second"].Seat(), plan["Origin"].Seat()};
            if (const auto clockwise = plan["Clockwise"].Flag(); clockwise && !seats.contains(QString()))
                m_private.Add("طرح شماره " + QString::number(index + 1),
                              QString("%1 و %2، آغاز از %3، %4")
                                  .arg(seats[0], seats[1], seats[2], *clockwise ? Clockwise : Counterclockwise));
        }
        if (const auto chosen = details["ChosenOption"].Number(); chosen == 0 || chosen == 1)
            m_private.Add("انتخاب ثبت‌شدهٔ زیو", "طرح شماره " + QString::number(*chosen + 1));
    }

    const std::optional<int> gun = details["Gift"]["Status"].Number();
    m_private.Add("تفنگ زیو",
                  gun == 1   ? "تا آغاز رأی‌گیری ورود به دفاعیه قابل شلیک است."
                  : gun == 2 ? "شلیک شده است."
                  : gun == 4 ? "مهلت شلیک پایان یافته است."
                             : "");
    const DetailValue inquiry = details["Inquiry"];
    const QString first = inquiry["First"].Seat();
    const QString second = inquiry["Second"].Seat();
    if (!first.isEmpty() && !second.isEmpty())
        m_private.Flag("نتیجه استعلام رابط", inquiry["SameSide"],
                       first + " و " + second + " هم‌ساید هستند.",
                       first + " و " + second + " هم‌ساید نیستند.");
}

} // namespace

InteractionDetailsDocument InteractionDetailsFormatter::Format(const InteractionProjection& projection,
                                                               const ScenarioCatalogState& catalog) {
    return Formatter(projection, catalog).document;
}

} // namespace Dravelin::NewScenariosClient
