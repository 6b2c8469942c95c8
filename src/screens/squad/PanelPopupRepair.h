#pragma once
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "screens/squad/SquadLook.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
class PanelMenuItemTeamObject;
class StoreDataItem;
class TimedBoost;
enum class eHealKitType : int;

ENUM(eItemsState, NONE = -1, BOOST, HEAL_REVIVE, VERSUS_BOOST, CURRENCY)

class PanelPopupRepairObject : public engine::UIView {
public:
    void EnableKit(const ItemInfo& item, Callback<> chosen);
    void Select(bool selected) { engine::TweenAlpha::Begin(&spriteSelect->Object(), 0.125f, selected ? 1 : 0); }

    HANDLER(OnButton_Select) { _chosen(); }

private:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteBadge);
    WIDGET(UILabel, labelAmount);
    WIDGET(UILabel, labelCount);
    WIDGET(UISprite, spritePrice);
    WIDGET(UISprite, spriteSelect);

    Callback<> _chosen;
};

// A tile for one kind of boost. It shows how long the running boost of this kind still lasts.
class PanelMenuItemSelectBoostObject : public engine::UIView {
public:
    // If `boost` is null, no such boost is running, and `icon` is shown pale.
    void EnableBoost(const std::string& icon, Ptr<TimedBoost> boost);

private:
    WIDGET(UISprite, spriteType);
    WIDGET(UILabel, labelTimer);

    Routine DelayedUpdateBoost();
    std::string _icon;
    Ptr<TimedBoost> _boost;
};

// The popup for repairs and boosts. The chosen item shows its effect before it is used, and missing items can be bought
// here.
class PanelPopupRepair : public PopUpBase {
public:
    // `robot` is the robot to repair, and may be null if the popup is about boosts. `rating` chooses which rating the
    // cards of the team show.
    void ShowPopup(const Ptr<CharacterDetails>& robot, eItemsState state = eItemsState::HEAL_REVIVE,
                   eSquadState rating = eSquadState::INFO);
    // Offers repairs only for the robots in `offered`, and selects `robot` first.
    void ShowPopup(std::vector<Ptr<CharacterDetails>> offered, const Ptr<CharacterDetails>& robot,
                   eSquadState rating = eSquadState::INFO);

    void ChooseKit(eHealKitType type);  // does nothing if the popup doesn't offer this kit
    const CharacterDetails* ChosenRobot() const { return _robot.Get(); }
    SceneObject* NextStep() const { return IsAboutKits() ? buttonUse.Get() : buttonPage.Get(); }
    HANDLER(OnButton_Use);
    HANDLER(OnButton_Buy);
    HANDLER(OnButton_Free);
    HANDLER(OnButton_All);  // repairs several robots at once
    HANDLER(OnButton_Add) { SetAmount(_amount + 1); }
    HANDLER(OnButton_Subtract) { SetAmount(_amount - 1); }
    HANDLER(OnButton_Page);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, buttonPage);
    WIDGET(UILabel, labelPage);
    WIDGET(UIGrid, gridRobots);
    WIDGET(UILabel, labelKit);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIGrid, gridKits);
    WIDGET(UILabel, labelWait);
    WIDGET(UIGrid, gridBoosts);
    WIDGET(UIGrid, gridBoostsActive);
    WIDGET(UILabel, labelEmpty);
    WIDGET(UILabel, labelLimit);
    // On the page of boosts, in an event where the number of items is limited: how many the player has used.
    WIDGET(UILabel, labelBoostLimit);
    WIDGET(SceneObject, objAmount);
    WIDGET(UILabel, labelAmount);
    WIDGET(UIWidget, buttonLess);
    WIDGET(UIWidget, buttonMore);
    WIDGET(SceneObject, buttonUse);
    WIDGET(SceneObject, buttonBuy);
    WIDGET(UILabel, labelBuy);
    WIDGET(UILabel, labelRisen);
    WIDGET(UISprite, spriteBuy);
    WIDGET(UIWidget, buttonFree);
    WIDGET(SceneObject, buttonAll);
    WIDGET(UILabel, labelAll);
    WIDGET(UILabel, labelOwnKits);
    WIDGET(UISprite, spriteAll);

    void InitializePanel() override;
    void Appear() override;

    void Refresh();
    std::string WhatIsWhole() const;
    void ShowWait();
    Routine DelayedUpdateWait();
    bool IsAboutKits() const { return _state == eItemsState::HEAL_REVIVE; }
    std::vector<Ref<PanelPopupRepairObject>>& Tiles() { return IsAboutKits() ? kitObjects : boostObjects; }
    void LoadItems();
    void ShowItems();
    void LoadActive();
    std::vector<Ptr<CharacterDetails>> Team() const;
    void TurnToWhoIsHurt();
    void LoadTeam();
    void Choose(std::size_t index);
    int Most() const;
    void SetAmount(int amount);
    void ShowEffect();
    void ShowPrice();
    void ShowBought();
    Ptr<StoreDataItem> ForAFilm() const;
    void UseKit();
    void AfterRepair();
    void ShowPlan();
    std::string BoostInfo(const ItemInfo& boost) const;
    const ItemInfo* Chosen() const { return _chosen < _items.size() ? &_items[_chosen] : nullptr; }

    eItemsState _state = eItemsState::HEAL_REVIVE;
    eSquadState _rating = eSquadState::INFO;
    Ptr<CharacterDetails> _robot;
    std::vector<Ptr<CharacterDetails>> _team, _offered;
    std::vector<ItemInfo> _items;  // each `Quantity` is how many of the item the player owns
    std::size_t _chosen = 0;
    int _amount = 1;
    std::vector<Ref<PanelPopupRepairObject>> kitObjects, boostObjects;
    std::vector<Ref<PanelMenuItemSelectBoostObject>> activeObjects;
    std::vector<Ref<PanelMenuItemTeamObject>> teamObjects;
};
