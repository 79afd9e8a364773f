#include "interaction/offers/GenericOfferPresenter.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(GenericOfferPresenter)

void GenericOfferPresenter::Initialize(InteractionClientController&) {}

void GenericOfferPresenter::Refresh() {}

bool GenericOfferPresenter::Activate(const QString&, std::optional<int>) {
    return false;
}

void GenericOfferPresenter::ClearLocalInput() {}

} // namespace Dravelin::NewScenariosClient
