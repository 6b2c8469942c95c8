#pragma once
#include <string>

#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class AbilityBase;
class CharacterDetails;

// The ability that a node gives to all who wait there.
class PanelPopupAbilityNode : public PopUpBase {
public:
    static void Open(const CharacterDetails& details, const AbilityBase& ability, const std::string& info);

protected:
    WIDGET(SceneObject, objAbility);
    WIDGET(UILabel, labelInfo);
};
