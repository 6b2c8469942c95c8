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

// One kind of thing to use: what it does, and how many there are, or what one costs.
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

// A kind of boost: the one that runs, and how long it still does.
class PanelMenuItemSelectBoostObject : public engine::UIView {
public:
    void EnableBoost(const std::string& icon, Ptr<TimedBoost> boost);  // none: the kind's own icon, pale

private:
    WIDGET(UISprite, spriteType);
    WIDGET(UILabel, labelTimer);

    Routine DelayedUpdateBoost();
    std::string _icon;
    Ptr<TimedBoost> _boost;
};

// What helps the squad, where it is needed: kits for robots that are hurt, and boosts. The chosen thing shows
// beforehand what it would do; what is missing can be bought here. It is a popup and no page of its own: who closes it
// is back where he needed it. Kits for one robot and for its squad stand side by side, those that help the chosen one:
// with a tab for each nobody could compare them.
class PanelPopupRepair : public PopUpBase {
public:
    // The robot is needed for kits: without one, boosts stand alone. Its rating is that of the page where it is opened.
    void ShowPopup(const Ptr<CharacterDetails>& robot, eItemsState state = eItemsState::HEAL_REVIVE,
                   eSquadState rating = eSquadState::INFO);
    // Where not the whole squad counts, as before a fight for some of it, those stand there for whom it matters.
    void ShowPopup(std::vector<Ptr<CharacterDetails>> offered, const Ptr<CharacterDetails>& robot,
                   eSquadState rating = eSquadState::INFO);

    void ChooseKit(eHealKitType type);  // if it helps the robot
    const CharacterDetails* ChosenRobot() const { return _robot.Get(); }
    SceneObject* NextStep() const { return IsAboutKits() ? buttonUse.Get() : buttonPage.Get(); }  // of a repair
    HANDLER(OnButton_Use);
    HANDLER(OnButton_Buy);
    HANDLER(OnButton_Free);  // for a film
    HANDLER(OnButton_All);   // makes the whole squad fit, whatever it takes
    HANDLER(OnButton_Add) { SetAmount(_amount + 1); }
    HANDLER(OnButton_Subtract) { SetAmount(_amount - 1); }
    HANDLER(OnButton_Page);  // from kits to boosts and back

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, buttonPage);
    WIDGET(UILabel, labelPage);
    WIDGET(UIGrid, gridRobots);
    WIDGET(UILabel, labelKit);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIGrid, gridKits);
    WIDGET(UILabel, labelWait);  // what happens without a kit
    WIDGET(UIGrid, gridBoosts);
    WIDGET(UIGrid, gridBoostsActive);
    WIDGET(UILabel, labelEmpty);
    WIDGET(UILabel, labelLimit);
    WIDGET(UILabel, labelBoostLimit);  // where running boosts stand in its place
    WIDGET(SceneObject, objAmount);
    WIDGET(UILabel, labelAmount);
    WIDGET(UIWidget, buttonLess);
    WIDGET(UIWidget, buttonMore);
    WIDGET(SceneObject, buttonUse);
    WIDGET(SceneObject, buttonBuy);
    WIDGET(UILabel, labelBuy);
    WIDGET(UILabel, labelRisen);  // the price, and until when
    WIDGET(UISprite, spriteBuy);
    WIDGET(UIWidget, buttonFree);
    WIDGET(SceneObject, buttonAll);
    WIDGET(UILabel, labelAll);
    WIDGET(UILabel, labelOwnKits);  // that go with it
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
    std::vector<ItemInfo> _items;  // their quantity says how many are held
    std::size_t _chosen = 0;
    int _amount = 1;
    std::vector<Ref<PanelPopupRepairObject>> kitObjects, boostObjects;
    std::vector<Ref<PanelMenuItemSelectBoostObject>> activeObjects;
    std::vector<Ref<PanelMenuItemTeamObject>> teamObjects;
};
