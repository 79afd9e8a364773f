#include "interaction/offers/OfferOptions.h"

#include "ui/text/InteractionText.h"

namespace Dravelin::NewScenariosClient {

QVariantMap SeatOption(int seat, const QString& text) {
    return {{"value", seat}, {"text", text}, {"imageId", -1}};
}

QVariantMap ChoiceOption(const InteractionOption& option) {
    return {{"value", option.Id},
            {"text", InteractionText::PlainFromRight(option.Text)},
            {"imageId", option.ImageId.value_or(-1)}};
}

int SecondsIn(int milliseconds) {
    return int((qint64(milliseconds) + 999) / 1000);
}

QString SecondsText(int seconds) {
    return QString::number(seconds) + " ثانیه";
}

} // namespace Dravelin::NewScenariosClient
