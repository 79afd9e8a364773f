#include "shell/UIManager.h"

#include "api/RegistrationRequest.h"
#include "engine/platform/Platform.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "ui/Toast.h"
#include "ui/text/PersianDates.h"

#include <QRegularExpression>
#include <unicode/uchar.h>

namespace Dravelin {

QML_COMPONENT(UIManager)

namespace {

constexpr int SmsWaitSeconds = 180;
constexpr int UnusableUsername = -2;

bool IsKeycapBase(char32_t point) {
    return point == '#' || point == '*' || (point >= '0' && point <= '9');
}

bool IsRegionalIndicator(char32_t point) {
    return u_hasBinaryProperty(UChar32(point), UCHAR_REGIONAL_INDICATOR);
}

bool IsEmojiByItself(char32_t point) {
    if (!u_hasBinaryProperty(UChar32(point), UCHAR_EMOJI) || IsKeycapBase(point) || IsRegionalIndicator(point))
        return false;
    UVersionInfo age;
    u_charAge(UChar32(point), age);
    return age[0] <= 13;
}

bool IsFlag(char32_t first, char32_t second) {
    const QString pair = QString::fromUcs4(std::array{first, second}.data(), 2);
    // Sark's flag, the only newer one, came with version 16.
    return pair != u"\U0001F1E8\U0001F1F6" &&
           u_stringHasBinaryProperty(reinterpret_cast<const UChar*>(pair.utf16()), int32_t(pair.size()),
                                     UCHAR_RGI_EMOJI_FLAG_SEQUENCE);
}

} // namespace

UIManager::UIManager() = default;
UIManager::~UIManager() = default;

void UIManager::OnCreated() {
    if (GameState::instance)
        connect(GameState::instance, &GameState::accountChanged, this, &UIManager::RefreshAllPageInfo);
}

void UIManager::ShowMessageOnLoginPanel(const QString& message) {
    setText(txtLoginMessage, message);
    setValue(txtLoginMessage, "isGoodNews", false);
}

void UIManager::SetBgGame(int Hour) {
    const bool isNight = Hour != 1;
    setOpacity(imgDayGame, isNight ? 0 : 1);
    setOpacity(imgNightGame, isNight ? 1 : 0);
    emit daylightChanged(isNight);
}

void UIManager::BindMainUIText() {
    if (GameState::instance)
        setText(txtCreatRoomPrice, QString::number(GameState::instance->baseINFO.GemCreateRoom));
    emit mainTextsChanged();
}

void UIManager::RefreshAllPageInfo() {
    BindMainUIText();
    emit pageInfoChanged();
}

void UIManager::SetAutoGain(bool state) {
    if (!trySetSoftwareBoost(state)) {
        if (GameState::instance)
            GameState::instance->AutoGainDefault = state;
        Dal::SetAutoGainIndex(state ? 1 : 0);
    }
    emit autoGainChanged(state);
}

std::optional<RegistrationRequest> UIManager::GetRegisterData() {
    ShowMessageOnRegisterPanel({});

    RegistrationRequest form;
    form.Username = textOf(txtRegisterUsername);
    form.Password = textOf(txtRegisterPassword);
    form.DisplayName = textOf(txtRegisterName);
    form.Mobile = RegistrationRequest::NormalizeDigits(textOf(txtRegisterNumber));
    form.IsMan = isChecked(tgRegisterMan);
    form.Age = RegistrationRequest::NormalizeDigits(textOf(txtAge)).toInt();
    form.GroupCode = textOf(txtCodeGroup);
    form.DeviceId = Platform::Current().device->Identifier();

    std::optional<QString> error = form.ValidateForm(textOf(txtRegisterRefral));
    // The rooms and the quick match part their fields by these, and would not know such a player.
    static const QRegularExpression separators("[|^,]");
    if (!error && form.Username.contains(separators))
        error = RegistrationRequest::Message(UnusableUsername);
    if (!error && checkEmoji(form.DisplayName))
        error = "نام نمایشی شامل نویسهٔ غیرمجاز است.";
    if (!error)
        return form;
    ShowMessageOnRegisterPanel(*error);
    return std::nullopt;
}

void UIManager::BackToChangeNumber() {
    if (!Dal::OkToSmsTime(SmsWaitSeconds)) {
        Toast::Instance->ShowToast(
            QString("لطفا %1 ثانیه دیگر اقدام نمایید!").arg(Dal::GetReaminingSmsTime(SmsWaitSeconds)), 3, true);
        return;
    }
    show(panelRegister);
    hide(panelRegisterFinall);
}

QString UIManager::RemoveTag(const QString& input) {
    static const QRegularExpression tag("<.*?>");
    return QString(input).remove(tag);
}

bool UIManager::checkEmoji(const QString& input) {
    constexpr char32_t EmojiStyle = 0xFE0F;
    constexpr char32_t Keycap = 0x20E3;

    const QList<uint> points = input.toUcs4();
    for (qsizetype index = 0; index < points.size(); ++index) {
        const char32_t point = points[index];
        const char32_t next = points.value(index + 1);
        const bool keycapFollows = next == Keycap || (next == EmojiStyle && points.value(index + 2) == Keycap);
        if (IsEmojiByItself(point) || (IsKeycapBase(point) && keycapFollows) ||
            (IsRegionalIndicator(point) && IsFlag(point, next)))
            return true;
    }
    return false;
}

QString UIManager::PersianDate(const QDateTime& time) {
    return InPersianCalendar(time, "yyyy/MM/dd\t\tHH:mm:ss");
}

} // namespace Dravelin
