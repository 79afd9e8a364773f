#include "services/legacy/CustomizationManager.h"

#include "account/CustomizationSessionCoordinator.h"
#include "services/hub/ServiceHub.h"
#include "services/legacy/CallParts.h"
#include "services/legacy/MorvaneService.h"

namespace Dravelin {

QML_COMPONENT(CustomizationManager)

namespace {

constexpr int EmojiGroup = 3;
constexpr int Accepted = 1;
constexpr Notice Failed{"خطا در عملیات مجددا اقدام نمایید!"};
constexpr Notice NotRenewed{"خطا بروزرسانی، برنامه را بسته و مجددا باز نمایید تا آیتم نمایش داده شود!!"};

Notice NoticeFor(int code) {
    switch (code) {
    case Accepted: return {"فعال‌سازی تایید شد در حال بروزکردن!!"};
    case -5: return {"الماس کافی ندارید!"};
    case -1:
    case -2:
    case -3:
    case -4:
    case -10: return Failed;
    default: return {};
    }
}

void ReadAccountAgain(const AccountMark& owner) {
    MorvaneService::instance->getBaseData([owner](std::optional<LoginData> account) {
        if (!owner.Find())
            return;
        if (!account || !owner.Renew(*account))
            NotRenewed.Show();
    });
}

/// The main page and the table draw the player from the session's owned items, not from the account.
Task<> ReadLooksAgainAsync(AccountMark owner) {
    CustomizationSessionCoordinator* items = ServiceHub::Instance ? ServiceHub::Instance->Customization() : nullptr;
    if (const SessionPtr session = items ? items->Session() : nullptr) {
        const ApiResult<bool> refreshed = co_await items->RefreshAsync(session);
        if (session->IsEnded() || !MorvaneService::instance)
            co_return;
        if (refreshed.IsFailure())
            NotRenewed.Show();
    }
    ReadAccountAgain(owner);
}

} // namespace

CustomizationManager::CustomizationManager() : ImageBinds(CustomizationPictures()) {
    for (const CustomizeImage& picture : std::as_const(ImageBinds)) {
        if (picture.idImage == 0)
            ImageMisses.append(picture);
        if (picture.Category == EmojiGroup)
            CustomizesCustom.append({EmojiGroup, QString("emoji-playback/%1").arg(picture.idImage), picture.idImage});
    }
}

QString CustomizationManager::PictureOfItem(int category, int idItem) const {
    const auto bound = std::ranges::find_if(ImageBinds, [&](const CustomizeImage& picture) {
        return picture.Category == category && picture.idImage == idItem;
    });
    return bound == ImageBinds.end() ? Placeholder(category) : bound->source;
}

QString CustomizationManager::PictureAt(int category, int place) const {
    return place >= 0 && place < ImageBinds.size() ? ImageBinds[place].source : Placeholder(category);
}

QString CustomizationManager::Placeholder(int category) const {
    const auto placeholder = std::ranges::find(ImageMisses, category, &CustomizeImage::Category);
    return placeholder == ImageMisses.end() ? QString() : placeholder->source;
}

void CustomizationManager::SetActiveCustomization(int category, int id, bool /*isMultiselect*/, bool isBuy,
                                                  std::function<void(bool)> onFinishAll) {
    const Callback<bool> report = std::move(onFinishAll);
    const auto item = std::ranges::find_if(std::as_const(Customizes), [&](const Customize& listed) {
        return listed.Category == category && listed.idItem == id;
    });
    if (item == Customizes.cend() || !MorvaneService::instance) {
        Failed.Show();
        return report(false);
    }
    if (item->price > 0 && !isBuy && CachedAccount().Gem < item->price) {
        Notice{"الماس ناکافی!"}.Show();
        return report(false);
    }

    MorvaneService::instance->UpdateCustomizationNew(category, id, [report, owner = AccountMark()](int code) {
        if (!owner.Find())
            return;
        NoticeFor(code).Show();
        report(code == Accepted);
        if (code == Accepted)
            Forget(ReadLooksAgainAsync(owner));
    });
}

} // namespace Dravelin
