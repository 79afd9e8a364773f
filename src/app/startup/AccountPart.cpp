#include "app/startup/AccountPart.h"

namespace Dravelin {

QML_COMPONENT(AccountPart)

namespace {

QList<AccountPart*> waiting;

} // namespace

AccountPart::AccountPart() {
    waiting += this;
}

AccountPart::~AccountPart() {
    waiting.removeOne(this);
}

bool AccountPart::MakeNext() {
    if (waiting.isEmpty())
        return false;
    AccountPart* next = waiting.takeFirst();
    next->Publish(next->item, instantiate(next->source, next->element(), next->given));
    return true;
}

} // namespace Dravelin
