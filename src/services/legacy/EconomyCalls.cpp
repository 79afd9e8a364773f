#include "services/legacy/MorvaneService.h"

#include "api/ApiClient.h"
#include "services/hub/ServiceHub.h"
#include "services/legacy/CallParts.h"
#include "services/legacy/CustomizationManager.h"
#include "settings/Dal.h"
#include "shell/LoaderHold.h"

namespace Dravelin {

const MorvaneService::Balance MorvaneService::Balance::Gems{&LoginData::Gem, "UpdateGem", "gem", false, false};
const MorvaneService::Balance MorvaneService::Balance::Keys{&LoginData::Key, "UpdateKey", "key"};
const MorvaneService::Balance MorvaneService::Balance::Cups{&LoginData::Cup, "UpdateCup", "cup", true};

namespace {

constexpr Notice Trouble{Notices::ConnectionTrouble.text, 3, true};
constexpr int NotSent = -1;
constexpr int NotUnderstood = -10;
constexpr int AvatarGroup = 0;

} // namespace

void MorvaneService::ConvertGemToKey(int gem, int key, BalanceCallback onFinish) {
    const auto convert = [this, gem, key](BalanceCallback report) {
        const LoginData& account = CachedAccount();
        if (account.Gem < gem) {
            Notice{"الماس کافی ندارید", 2}.Show();
            return report(false, false);
        }
        const qint64 gems = qint64(account.Gem) - gem;
        const qint64 keys = qint64(account.Key) + key;
        if (!std::in_range<int>(gems) || !std::in_range<int>(keys))
            return report(false, false);
        SendGemKey(int(gems), int(keys), [report](bool valid, bool ok) {
            if (ok)
                Notice{"تبدیل الماس به کلید انجام شد!", 2}.Show();
            report(valid, ok);
        });
    };
    QueueBalanceChange(convert, std::move(onFinish));
}

void MorvaneService::UpdateGemKey(int gem, int key, BalanceCallback onFinish) {
    QueueBalanceChange([=, this](BalanceCallback report) { SendGemKey(gem, key, std::move(report)); },
                       std::move(onFinish));
}

void MorvaneService::InGemTurn(std::function<void(GemTurn)> call, Action otherwise) {
    if (!IsActive())
        return otherwise();
    // The loader stays up while the turn is awaited, so that nobody asks for the same again.
    WithGemTurn([self = QPointer(this), call, otherwise, owner = AccountMark(), round = m_gemRound,
                 loader = LoaderHold()](GemTurn turn) {
        if (!self || round != self->m_gemRound)
            return;
        if (owner.Find())
            call(std::move(turn));
        else
            otherwise();
    });
}

void MorvaneService::RenewAccount(Callback<bool> onFinish) {
    getBaseData([onFinish, owner = AccountMark()](std::optional<LoginData> fresh) {
        onFinish(fresh && owner.Renew(std::move(*fresh)));
    });
}

void MorvaneService::QueueBalanceChange(BalanceChange change, BalanceCallback onFinish) {
    const auto readAndChange = [this, change, onFinish](GemTurn turn) {
        const BalanceCallback report = [onFinish, turn](bool valid, bool ok) { onFinish(valid, ok); };
        // The cached balance may lack what a lost answer has moved, and the backend takes whole totals.
        RenewAccount([change, report](bool isRead) {
            if (isRead)
                return change(report);
            Trouble.Show();
            report(false, false);
        });
    };
    InGemTurn(readAndChange, [onFinish] { onFinish(false, false); });
}

void MorvaneService::ChangeBalance(const Balance& balance, int count, BalanceCallback onFinish) {
    if (count == 0 && !balance.sendsNoChange)
        return onFinish(true, true);
    QueueBalanceChange([=, this](BalanceCallback report) { ChangeInTurn(balance, count, std::move(report)); },
                       std::move(onFinish));
}

void MorvaneService::ChangeInTurn(const Balance& balance, int count, BalanceCallback onFinish) {
    const qint64 total = qint64(CachedAccount().*balance.field) + count;
    if ((count < 0 && total < 0 && !balance.mayGoBelowZero) || !std::in_range<int>(total))
        return onFinish(false, false);
    SendBalance(balance, int(total), [=, owner = AccountMark()](bool ok) {
        if (ok)
            owner.Change([&](LoginData& cached) { cached.*balance.field = int(total); });
        onFinish(true, ok);
    });
}

void MorvaneService::PayInTurn(int gems, BalanceCallback onFinish) {
    const auto pay = [=, this](BalanceCallback report) { ChangeInTurn(Balance::Gems, -gems, std::move(report)); };
    RenewAccount([=](bool) {
        pay([=](bool isValid, bool isPaid) {
            if (!isValid || isPaid)
                return onFinish(isValid, isPaid);
            // The same total again, so nothing is taken twice if only the answer was lost.
            pay(onFinish);
        });
    });
}

void MorvaneService::SendBalance(const Balance& balance, int total, Callback<bool> onFinish) {
    Call(CallKind::Telling(Trouble),
         MethodAddress(
             balance.method,
             {{"username", CachedAccount().Username}, {balance.queryName, total}, {"TokenUser", Dal::GetTokenDB()}}),
         Reply::Marker(onFinish), InDoubt(onFinish, false));
}

void MorvaneService::SendGemKey(int gem, int key, BalanceCallback onFinish) {
    const auto use = [=, owner = AccountMark()](bool ok) {
        if (ok) {
            owner.Change([&](LoginData& cached) {
                cached.Gem = gem;
                cached.Key = key;
            });
        }
        onFinish(true, ok);
        if (!ok)
            Notice{"خطا در تبدیل الماس به کلید؛ مجددا اقدام نمایید!", 2}.Show();
    };
    Call(CallKind::Telling({"خطا در ارتباط اینترنتی؛ مجددا اقدام نمایید!", 2}),
         MethodAddress(
             "UpdateGemKey",
             {{"username", CachedAccount().Username}, {"gem", gem}, {"key", key}, {"TokenUser", Dal::GetTokenDB()}}),
         Reply::Marker(use), InDoubt(onFinish, false, false));
}

void MorvaneService::RefreshBalance() {
    Forget(ReadBalanceAsync());
}

Task<> MorvaneService::ReadBalanceAsync() {
    constexpr double LongestPause = 60;
    const Scope reading = m_balanceReading.Begin({});
    const AccountMark owner;
    for (double pause = 5;; pause = std::min(2 * pause, LongestPause)) {
        // It must not bring back the gems of before a change, but the player's calls need not wait for it either.
        GemTurn turn = co_await reading(NextGemTurn());
        const quint64 count = GemTurnCount();
        turn.reset();
        const auto account = owner.Find();
        if (!account || !ServiceHub::Instance->Api())
            co_return;
        // Without the loader, since nobody has asked for it.
        const ApiResult<QString> answer = co_await reading(
            ServiceHub::Instance->Api()->SendLegacyAsync("GET", BaseDataAddress(), {}, true, reading.Token()));
        const auto fresh = ParseRecord<LoginData>(answer.ValueOrDefault());
        if (fresh && count == GemTurnCount()) {
            if (fresh->LoginOk && fresh->ID == account->ID)
                owner.Change([&](LoginData& cached) {
                    cached.Gem = fresh->Gem;
                    cached.Key = fresh->Key;
                    cached.Cup = fresh->Cup;
                    cached.AchivementModelStr = fresh->AchivementModelStr;
                });
            co_return;
        }
        co_await Delay(pause, reading.Token());
    }
}

void MorvaneService::UpdateCustomizationNew(int category, int idItem, Callback<int> onFinish) {
    const auto buy = [=, this](GemTurn turn) {
        const Callback<int> report = [onFinish, turn](int code) { onFinish(code); };
        const auto use = [=, this](const QString& reply) {
            const std::optional<int> code = Reply::Integer(reply);
            report(code.value_or(NotUnderstood));
            if (!code)
                RefreshBalance();
        };
        Call(CallKind::Telling(Trouble),
             MethodAddress("UpdateCustomizationNew", {{"TokenUser", Dal::GetTokenDB()},
                                                      {"usernameSender", CachedAccount().Username},
                                                      {"category", category},
                                                      {"idItem", idItem}}),
             Reply::Text(use), InDoubt(report, NotSent));
    };
    InGemTurn(buy, [onFinish] { onFinish(NotSent); });
}

void MorvaneService::UpdateCustomization(const QString& customizationServer, Callback<bool> onFinish,
                                         int updateAvatarID) {
    const Dravelin::UpdateCustomization body{CachedAccount().Username, customizationServer, Dal::GetTokenDB(),
                                             updateAvatarID};
    Call({.noToken = Trouble, .noAnswer = Trouble, .isPost = true}, "UpdateCustomization", Reply::Marker(onFinish),
         Answering(onFinish, false), {.body = ToJson(body)});
}

void MorvaneService::GetCustomizationServer(ListCallback<Customize> onFinish) {
    const QPointer catalogue = CustomizationManager::instance;
    const auto use = [catalogue, onFinish](const QList<CustomizeServer>& rows) {
        QList<Customize> items;
        for (const CustomizeServer& row : rows) {
            const QString picture = catalogue ? catalogue->PictureAt(row.Category, row.source) : QString();
            items.append({row.price, row.Category, picture, row.isActive, row.isMultySelect, row.idItem});
        }
        onFinish(items);
    };
    Call(CallKind::Telling(Notices::ConnectionTrouble),
         MethodAddress("GetCustomizationList", {{"page", catalogue ? catalogue->CurentPageAvatars : 1}}),
         Reply::RecordOrEmpty<QList<CustomizeServer>>(use), Answering(onFinish, {}));
}

QList<Customize> MorvaneService::GenerateBuyAvatars(const QList<CustomizeConfig>& owned) {
    const QPointer catalogue = CustomizationManager::instance;
    QList<Customize> items;
    for (const CustomizeConfig& row : owned)
        items.append({.Category = AvatarGroup,
                      .source = catalogue ? catalogue->PictureOfItem(AvatarGroup, row.idItem) : QString(),
                      .isActive = row.isActive,
                      .idItem = row.idItem});
    return items;
}

} // namespace Dravelin
