#pragma once

#include "engine/scene/Component.h"

// Components that do nothing by themselves: a scene marks an element with one, and keeps settings or references in it.

namespace Dravelin {

class TextBinder : public Component {
    Q_OBJECT
    ELEMENT(txt)
};

class Rotator : public Component {
    Q_OBJECT
};

/// The user search and the panel of connected peers, with their lists.
class PanelNotEss : public Component {
    Q_OBJECT
    ELEMENT(panelSerach)
    ELEMENT(list)
    ELEMENT_AS(peersPanel, PeersPanel)
    ELEMENT(list2)
    ELEMENT(list2Game)
};

/// Names two scroll views of which one lies inside the other.
class UiScrolMovToAnotherScrole : public Component {
    Q_OBJECT

public:
    enum directionMove { TopDown = 0, LeftRight = 1 };
    Q_ENUM(directionMove)

    SETTING_AS(directionMove, movDirection, MovDirection, LeftRight)
    ELEMENT_AS(curentRect, CurentRect)
    ELEMENT_AS(anotherRect, AnotherRect)
    SETTING(bool, routeToParent, false)
};

} // namespace Dravelin
