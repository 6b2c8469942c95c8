#pragma once
#include <functional>

#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "player/items/ItemInfo.h"

class CharacterDetails;
enum class eCharOutFitIDs : int;
struct CharacterRankUp;

// The tiles in the lists of a robot's page.

// An overdrive or skill material: how many the player has, or why the robot can't take it.
class PanelMenuSquadInfoItemObject : public engine::UIView {
public:
    void EnableItem(const CharacterDetails& details, const ItemInfo& info);
    void LoadItem(const CharacterDetails& details, int amount, int required);
    void DisableItem() { Object().SetActive(false); }
    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteIconOverlay);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelTier);
    WIDGET(UILabel, labelAmount);
    WIDGET(SceneObject, objActive);
    WIDGET(UILabel, labelActive);
    WIDGET(SceneObject, objInactive);
    WIDGET(SceneObject, objValid);
    WIDGET(SceneObject, objInvalid);

    bool ShowLimit(const CharacterDetails& details);
    ItemInfo _info;
};

// One look of a robot, its own or an outfit, as it stands in it. All are of one robot: frames of its rarity would say
// the same of each.
class PanelMenuSquadInfoOutfitObject : public engine::UIView {
public:
    // locked: the player doesn't have it yet; active: the robot on the stage tries it on
    void EnableOutfit(const CharacterDetails& robot, eCharOutFitIDs outfit, bool locked, bool active);
    void DisableOutfit() { Object().SetActive(false); }
    HANDLER(OnButton_Select) { onSelect(_id); }
    std::function<void(eCharOutFitIDs)> onSelect;

private:
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelName);
    WIDGET(UISprite, spriteActive);
    WIDGET(SceneObject, objSelected);
    WIDGET(SceneObject, objLocked);  // what he owns and doesn't wear needs no sign

    eCharOutFitIDs _id{};
};

// A material that the next rank needs: how many there are, and how many it takes.
class PanelMenuSquadInfoRankObject : public engine::UIView {
public:
    void EnableRank(const CharacterRankUp& rank, const CharacterDetails& character);
    void DisableRank() { Object().SetActive(false); }
    bool IsMissing() const { return Object().IsActive() && objInvalid->IsActive(); }
    void Get();                // where it is sold; else it is said where it comes from
    HANDLER(OnButton_Select);  // says what it is

private:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteIconOverlay);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelAmount);
    WIDGET(SceneObject, objValid);
    WIDGET(SceneObject, objInvalid);

    ItemInfo _info;
    int _missing = 0;
};
