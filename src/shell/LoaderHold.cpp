#include "shell/LoaderHold.h"

#include "shell/UIManager.h"

namespace Dravelin {

namespace {

int holdCount = 0;

void ShowLoaderWhileHeld() {
    if (UIManager::instance)
        setShown(UIManager::instance->PanelLoader, holdCount > 0);
}

} // namespace

LoaderHold::LoaderHold() {
    ++holdCount;
    ShowLoaderWhileHeld();
}

LoaderHold::~LoaderHold() {
    --holdCount;
    ShowLoaderWhileHeld();
}

} // namespace Dravelin
