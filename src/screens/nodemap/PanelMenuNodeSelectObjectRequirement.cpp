#include "screens/nodemap/PanelMenuNodeSelectObjectRequirement.h"

#include "core/CharacterTypes.h"
#include "engine/widgets/Layout.h"
#include "progression/EntryEligibilty.h"
#include "robots/CharMasterCollection.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"

LAYOUT_CLASS(PanelMenuNodeSelectObjectRequirement);

void PanelMenuNodeSelectObjectRequirement::Show(const std::string& sprite, int stars, bool withCharacter) {
    Object().SetActive(true);
    SetActive(textureRequirementCharacter, withCharacter);
    SetActive(spriteRequirement, !withCharacter && stars == 0);
    SetActive(labelOrMore, false);
    spriteRequirement->SetSprite(sprite);
    RobotHead::ShowStars(stars, *gridRequirementStars, spriteRequirementStars, sprite);
}

void PanelMenuNodeSelectObjectRequirement::EnableRequirement(eCharacterNames id) {
    auto robot = CharMasterCollection::Instance().GetCharacterOfLowestRarity(id, true, 1);
    textureRequirementCharacter->SetPicture(
        SquadLook::Portrait(robot ? robot->GetCharacterTexture() : CharacterDetails::GetNoneCharacterTexture()));
    Show("", 0, true);
}

// Shows no portrait, because an empty one beside the stars would seem to ask for one certain robot.
void PanelMenuNodeSelectObjectRequirement::EnableRequirement(eRarity rarity, bool overdrive) {
    Show(SquadLook::GetRaritySprite(rarity, overdrive), SquadLook::GetStars(rarity), false);
}

void PanelMenuNodeSelectObjectRequirement::EnableRequirement(const std::string& sprite) { Show(sprite, 0, false); }

// True if the list has heroes, and at least three neighbouring numbers of stars, up to five or more. One tile then says
// "3 stars or more". Heroes have an emblem instead of stars.
static bool IsOrMore(std::vector<eRarity> rarities) {
    if (std::erase(rarities, eRarity::HERO) < 1) return false;
    for (std::size_t i = 1; i < rarities.size(); ++i)
        if (SquadLook::GetStars(rarities[i]) != SquadLook::GetStars(rarities[i - 1]) + 1) return false;
    return rarities.size() > 2 && rarities.back() >= eRarity::STAR_5;
}

int PanelMenuNodeSelectObjectRequirement::ShowRules(const EntryEligibilty& rules, engine::UIGrid& grid,
                                                    eFightGender fighters, bool each) {
    SceneObject& holder = grid.Object();
    std::size_t count = 0;
    auto add = [&](auto... what) {
        if (count == holder.ChildCount()) engine::Layout::Make<PanelMenuNodeSelectObjectRequirement>(holder);
        holder.Child(count++)->Get<PanelMenuNodeSelectObjectRequirement>()->EnableRequirement(what...);
    };
    auto isShown = [&] { return each || count == 0; };
    for (eCharacterNames id : rules.characterList) add(id);
    if (isShown() && IsOrMore(rules.rarityList)) {
        add(rules.rarityList.front(), false);
        SetActive(holder.Child(count - 1)->Get<PanelMenuNodeSelectObjectRequirement>()->labelOrMore, true);
    } else if (isShown()) {
        for (eRarity rarity : rules.rarityList) add(rarity, false);
    }
    if (isShown())
        for (eCharacterColors type : rules.colorList) add(SquadLook::GetTypeSprite(type));
    if (isShown())
        for (eShowType show : rules.showTypeList) add(SquadLook::GetShowSprite(show));
    if (isShown())
        for (eMoveGender gender : rules.moveGender) add(SquadLook::GetGenderSprite(gender));
    if (isShown())
        for (eRarity rarity : rules.overDriveList) add(rarity, true);
    if (fighters != eFightGender::MIX && rules.moveGender.empty()) add(SquadLook::GetGenderSprite(fighters));
    for (std::size_t i = count; i < holder.ChildCount(); ++i) holder.Child(i)->SetActive(false);
    grid.Reposition();
    return int(count);
}
