#pragma once
#include <string>

#include "core/CharacterTypes.h"
#include "engine/widgets/Widgets.h"

class EntryEligibilty;

// One rule about the robots that may enter a node or an event: a name, a rarity, a class, a show or a gender.
class PanelMenuNodeSelectObjectRequirement : public engine::UIView {
public:
    // Shows what the first rule allows, or with `each` what every rule allows: names, rarities, classes, shows or
    // genders. Returns the number of tiles.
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
    WIDGET(UILabel, labelOrMore);  // shown if robots with more stars may enter, too

    void Show(const std::string& sprite, int stars, bool withCharacter);
};
