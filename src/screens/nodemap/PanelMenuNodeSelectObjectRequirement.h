#pragma once
#include <string>

#include "core/CharacterTypes.h"
#include "engine/widgets/Widgets.h"

class EntryEligibilty;

// One thing that a node or an event asks of the robots that enter: a name, a rarity, a class, a show or a gender.
class PanelMenuNodeSelectObjectRequirement : public engine::UIView {
public:
    // Fills the grid with all that the first rule allows, or each one, and with who may fight there; says how much that
    // is.
    static int ShowRules(const EntryEligibilty& rules, engine::UIGrid& grid, eFightGender fighters = eFightGender::MIX,
                         bool each = false);

    void EnableRequirement(eCharacterNames id);
    void EnableRequirement(eRarity rarity, bool overdrive);
    void EnableRequirement(const std::string& sprite);

private:
    WIDGET(UITexture, textureRequirementCharacter);
    WIDGET(UISprite, spriteRequirement);
    WIDGET(UIGrid, gridRequirementStars);
    WIDGETS(UISprite, spriteRequirementStars);
    WIDGET(UILabel, labelOrMore);  // stars

    void Show(const std::string& sprite, int stars, bool withCharacter);
};
