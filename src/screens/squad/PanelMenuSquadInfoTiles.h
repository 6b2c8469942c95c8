#pragma once
#include <functional>

#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "player/items/ItemInfo.h"

class CharacterDetails;
enum class eCharOutFitIDs : int;
struct CharacterRankUp;

// A material for overdrive or skills, with the number that the player has, or the reason why the robot can't use it.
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

// The robot in one of its outfits or in its original look.
class PanelMenuSquadInfoOutfitObject : public engine::UIView {
public:
    // `locked`: the player doesn't own the outfit. `active`: the robot on the stage wears it now.
    void EnableOutfit(const CharacterDetails& robot, eCharOutFitIDs outfit, bool locked, bool active);
    void DisableOutfit() { Object().SetActive(false); }
    HANDLER(OnButton_Select) { onSelect(_id); }
    std::function<void(eCharOutFitIDs)> onSelect;

private:
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelName);
    WIDGET(UISprite, spriteActive);
    WIDGET(SceneObject, objSelected);
    WIDGET(SceneObject, objLocked);

    eCharOutFitIDs _id{};
};

class PanelMenuSquadInfoRankObject : public engine::UIView {
public:
    void EnableRank(const CharacterRankUp& rank, const CharacterDetails& character);
    void DisableRank() { Object().SetActive(false); }
    bool IsMissing() const { return Object().IsActive() && objInvalid->IsActive(); }
    void Get();  // opens the store, or says where the material can be won
    HANDLER(OnButton_Select);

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
