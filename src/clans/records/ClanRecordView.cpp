#include "clans/records/ClanRecordView.h"

#include "clans/client/ClanNames.h"
#include "clans/records/ClanReadableText.h"
#include "ui/text/InteractionText.h"

#include <QHash>

namespace Dravelin::Clans {

namespace {

struct Reward {
    enum { Diamonds = 1, Quotas = 3, Honour = 4 };

    int RewardType = 0;
    qint64 Amount = 0;
    std::optional<QString> Title;
    RECORD(RewardType | AtLeast(0), Amount | AtLeast(0), Title | UpTo(1000))
};

QString Minutes(qint64 seconds) {
    return GroupedNumber(seconds / 60);
}

/// Who did it ("Actor"), or to whom it was done ("Target").
QString Person(const ClanRow& row, const std::string& side) {
    if (const auto userId = row.OptionalNumber(side + "UserId"))
        return MemberName(row.Text(side + "DisplayName"), *userId);
    return side == "Actor" ? "سیستم" : "";
}

QString StyledName(const QString& name) {
    return InteractionText::ToStyledText(InteractionText::RichName(name), true);
}

/// Whoever did it, and to whom if there was anybody.
QString People(const ClanRow& row) {
    const QString target = Person(row, "Target");
    return Person(row, "Actor") + (target.isEmpty() ? "" : " ← " + target);
}

QString Date(const std::optional<QDateTime>& date) {
    return date ? date->toLocalTime().toString("yyyy/MM/dd HH:mm") : "تاریخ ثبت نشده";
}

QString Event(const QString& code) {
    static const QHash<QString, QString> texts{
        {"QuotaReturned", "بازگشت سهمیه"},
        {"MemberTransfer", "انتقال الماس به عضو"},
        {"QuotaRetired", "حذف سهمیه"},
        {"VipAssigned", "اعطای کاربر ویژه"},
        {"AchievementClaimed", "دریافت دستاورد"},
        {"MemberRemoved", "اخراج عضو"},
        {"ClanDeleted", "حذف کلن"},
        {"System", "واریز سیستم به خزانه"},
        {"MemberLeft", "خروج عضو"},
        {"MemberDeposit", "واریز عضو به خزانه"},
        {"QuotaEarnedTenure", "دریافت سهمیه قدمت"},
        {"QuotaEarnedDaily", "دریافت سهمیه فعالیت روزانه"},
    };
    return texts.value(code, "رویداد کلن: " + code);
}

/// The picture of an achievement's stage.
QString ArtworkOf(const QString& code) {
    static const QString series = "clan.minutes.";
    constexpr int stages = 12;
    const int stage = code.startsWith(series) ? code.mid(series.size()).toInt() : 0;
    return stage >= 1 && stage <= stages ? QString("clan-achievement-card/%1").arg(stage) : QString();
}

void ShowAchievement(ClanRecordView& view, const ClanRow& row, bool isReceived) {
    view.heading = row.Text("Title");
    view.artwork = ArtworkOf(row.Text("Code"));
    view.isClaimed = isReceived || row.OptionalNumber("ClaimId");
    QString detail;
    if (view.isClaimed) {
        detail = "دریافت شده\n" + Date(row.Date("ClaimedAtUtc"));
    } else {
        const qint64 progress = row.Number("Progress"), required = row.Number("RequiredValue");
        view.progress = std::min(1.0, double(progress) / double(required));
        view.canClaim = row.Flag("CanClaim");
        detail = GroupedNumber(progress) + " / " + GroupedNumber(required) + " دقیقه";
    }
    for (const Reward& reward : ClanAnswers.Member<QList<Reward>>(row.Data, "Rewards")) {
        const QString title = reward.Title.value_or(QString());
        if (reward.RewardType == Reward::Quotas && reward.Amount > 0)
            detail += "\nپاداش: " + GroupedNumber(reward.Amount) + " سهمیه ویژه";
        else if (reward.RewardType == Reward::Honour && !title.isEmpty())
            detail += "\nعنوان: " + title;
        else if (reward.RewardType == Reward::Diamonds && isReceived && reward.Amount > 0)
            detail += "\nپاداش: " + GroupedNumber(reward.Amount) + " الماس";
        else if (reward.RewardType == Reward::Diamonds && !view.isClaimed && reward.Amount > 0)
            view.diamonds = GroupedNumber(reward.Amount);
    }
    view.detail = ClanReadableText::DisplaySource(detail, false);
}

void ShowSpecialUser(ClanRecordView& view, const ClanRow& row) {
    static const QString states[] = {"ویژه موقت", "اعطای تثبیت شده", "بازپس گرفته شده"};
    view.heading = StyledName(MemberName(row.Text("DisplayName"), row.UserId));
    view.artwork = "achievement-card/0/13";
    view.state = int(std::min<qint64>(row.Number("State"), std::ssize(states) - 1));
    const QString source = row.Text("SourceType");
    const QString origin = source == "LegacyReferral" ? SourceName(source) : Date(row.Date("GrantedAtUtc"));
    const QString former = row.Flag("IsCurrentMember") ? "" : "\nعضو فعلی نیست";
    view.detail = ClanReadableText::DisplaySource(
        states[view.state] + '\n' + origin + former + '\n' + NumberOf(row.UserId), false);
}

QString EventDetail(const ClanRow& row) {
    QString detail = People(row);
    if (const QString achievement = row.Text("AchievementTitle"); !achievement.isEmpty())
        detail += '\n' + achievement;
    if (const auto amount = row.OptionalNumber("Amount"))
        detail += " • " + GroupedNumber(*amount);
    return detail + '\n' + Date(row.Date("CreatedAtUtc"));
}

QString QuotaStatus(const ClanRow& row) {
    if (row.Flag("IsAvailable"))
        return "قابل تخصیص";
    switch (row.Number("State")) {
    case 0: return "قفل تا " + Date(row.Date("AvailableAfterUtc"));
    case 1: return "تخصیص موقت";
    case 2: return "مصرف شده";
    default: return "حذف شده";
    }
}

QString DayDetail(const ClanRow& row) {
    return "بازی: " + GroupedNumber(row.Number("GameCount")) + " • زمان: " + Minutes(row.Number("GameSeconds")) +
           " دقیقه\nبازی واجد شرایط: " + GroupedNumber(row.Number("QualifiedGames")) +
           " • امتیاز روز: " + (row.Flag("ActivityPointAwarded") ? "۱" : "۰");
}

QString ActivityDetail(const ClanRow& row) {
    return "بازی: " + GroupedNumber(row.Number("PlayCount")) +
           " • گردانندگی: " + GroupedNumber(row.Number("GodCount")) +
           "\nزمان بازی: " + Minutes(row.Number("PlaySeconds")) + " • گردانندگی: " + Minutes(row.Number("GodSeconds")) +
           " دقیقه" + (row.Flag("IsCurrentMember") ? "" : " • عضو پیشین");
}

void ShowLine(ClanRecordView& view, const QString& heading, const QString& detail) {
    view.heading = heading;
    // The marks keep Latin names in this order. Set before, they would cost such names their colours.
    view.detail = "\u200F" + ClanReadableText::StyledSource(detail).replace(u'←', "\u200F←").replace(u'•', "\u200F•");
}

} // namespace

ClanRecordView ClanRecordView::Of(const ClanRow& row, ClanSection section) {
    ClanRecordView view{.key = row.Key, .id = row.Id, .userId = row.UserId};
    switch (section) {
    case ClanSection::Achievements: ShowAchievement(view, row, false); break;
    case ClanSection::Received: ShowAchievement(view, row, true); break;
    case ClanSection::Assignments: ShowSpecialUser(view, row); break;
    case ClanSection::Events: ShowLine(view, Event(row.Text("EventType")), EventDetail(row)); break;
    case ClanSection::Treasury: {
        const auto amount = ClanAnswers.Member<qint64>(row.Data, "Amount");
        ShowLine(view,
                 (amount > 0 ? "واریز به خزانه: " : "انتقال به عضو: ") + GroupedNumber(amount).remove('-') + " الماس",
                 People(row) + '\n' + Date(row.Date("CreatedAtUtc")));
        break;
    }
    case ClanSection::Quotas:
        ShowLine(view, "سهمیه " + NumberOf(row.Id) + " • " + SourceName(row.Text("SourceType")),
                 QuotaStatus(row) + "\nتعداد بازگشت: " + QString::number(row.Number("ReturnCount")));
        break;
    case ClanSection::Daily: ShowLine(view, row.Key, DayDetail(row)); break;
    case ClanSection::Activity:
        ShowLine(view, StyledName(MemberName(row.Text("DisplayName"), row.UserId)) + " &nbsp;" + NumberOf(row.UserId),
                 ActivityDetail(row));
        break;
    case ClanSection::Overview: break;
    }
    return view;
}

QList<ClanRecordView> OverviewRows(const ClanStats& stats) {
    const auto number = [](std::optional<double> value) {
        if (!value)
            return QString("بدون داده");
        QString text = QString::number(*value, 'f', 2);
        while (text.endsWith('0'))
            text.chop(1);
        return text.endsWith('.') ? text.chopped(1) : text;
    };
    const std::pair<const char*, QString> lines[] = {
        {"موجودی خزانه (الماس)", QString::number(stats.TreasuryDiamonds)},
        {"مجموع سهمیه‌ها", QString::number(stats.AchievementQuotaTotal)},
        {"سهمیه‌های مانده", QString::number(stats.AchievementQuotaRemaining)},
        {"سهمیه‌های قابل تخصیص", QString::number(stats.AvailableQuotaCount)},
        {"سهمیه‌های قفل شده", QString::number(stats.LockedQuotaCount)},
        {"تعداد بازی", QString::number(stats.GameCount)},
        {"زمان بازی (دقیقه)", Minutes(stats.GameSeconds)},
        {"روزهای فعال", QString::number(stats.ActiveDays)},
        {"پیروزی شهر", QString::number(stats.CityWins)},
        {"پیروزی دراز", QString::number(stats.DerazWins)},
        {"پیروزی مستقل", QString::number(stats.IndependentWins)},
        {"میانگین بازی در روز فعال", number(stats.GamesPerActiveDay)},
        {"میانگین مدت بازی", number(stats.AverageGameMinutes)},
        {"میانگین رضایت", number(stats.RatingAverage)},
        {"تعداد رأی", number(stats.RatingVoteCount)},
        {"امتیاز فعالیت روزانه", QString::number(stats.DailyActivityPoints)},
        {"پیشرفت سهمیه روزانه از ۳۰", number(stats.PointsTowardNextDailyQuota)},
        {"حد نصاب بعدی روز فعال", QString::number(stats.NextTenureActiveDay)},
    };
    QList<ClanRecordView> rows;
    for (const auto& [label, value] : lines)
        rows.append({.key = QString::number(rows.size() + 1), .heading = label, .detail = value});
    return rows;
}

} // namespace Dravelin::Clans
