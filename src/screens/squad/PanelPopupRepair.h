#pragma once
#include "economy/ItemInfo.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
class PanelMenuItemTeamObject;
enum class eHealKitType : int;

// One kind of thing to use: what it does, and how many there are, or what one costs.
class PanelPopupRepairObject : public engine::UIView {
public:
    void EnableKit(const ItemInfo& item, Callback<> chosen);
    void DisableKit() { Object().SetActive(false); }
    void Select(bool selected) { spriteSelect->SetEnabled(selected); }

    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelAmount);
    WIDGET(UILabel, labelCount);
    WIDGET(UISprite, spritePrice);
    WIDGET(UISprite, spriteSelect);

private:
    Callback<> _chosen;
};

// What helps the squad, where it is needed: kits for robots that are hurt, and boosts. The chosen thing shows
// beforehand what it would do; what is missing can be bought here.
class PanelPopupRepair : public PopUpBase {
public:
    void ShowPopup(const Ptr<CharacterDetails>& robot);
    static void ShowCashBoosts();  // nothing else

    void ChooseKit(eHealKitType type);  // if it helps the robot
    SceneObject* UseButton() const { return buttonUse.Get(); }
    HANDLER(OnButton_Use);
    HANDLER(OnButton_Buy);
    HANDLER(OnButton_All);  // makes the whole squad fit, whatever it takes
    HANDLER(OnButton_Add);
    HANDLER(OnButton_Subtract);
    HANDLER(OnButton_Page);  // from kits to boosts and back

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, buttonPage);
    WIDGET(UILabel, labelPage);
    WIDGET(UIGrid, gridRobots);
    WIDGET(UILabel, labelKit);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIGrid, gridKits);
    WIDGET(UIGrid, gridBoosts);
    WIDGET(UILabel, labelEmpty);
    WIDGET(UILabel, labelLimit);
    WIDGET(SceneObject, objAmount);
    WIDGET(UILabel, labelAmount);
    WIDGET(SceneObject, buttonUse);
    WIDGET(SceneObject, buttonBuy);
    WIDGET(UILabel, labelBuy);
    WIDGET(UISprite, spriteBuy);
    WIDGET(SceneObject, buttonAll);
    WIDGET(UILabel, labelAll);
    WIDGET(UISprite, spriteAll);

    void Appear() override { Refresh(); }

private:
    void Refresh();
    void LoadItems();
    void LoadTeam();
    void Choose(std::size_t index);
    void SetAmount(int amount);
    void ShowEffect();
    void UseKit();
    void AfterRepair();
    void ShowPlan();
    std::string BoostInfo(const ItemInfo& boost) const;
    const ItemInfo* Chosen() const { return _chosen < _items.size() ? &_items[_chosen] : nullptr; }

    Ptr<CharacterDetails> _robot;  // none: it is about cash
    std::vector<Ptr<CharacterDetails>> _team;
    std::vector<ItemInfo> _items;  // their quantity says how many are held
    std::size_t _chosen = 0;
    int _amount = 1;
    bool _boosts = false;
    std::vector<Ref<PanelPopupRepairObject>> kitObjects, boostObjects;
    std::vector<Ref<PanelMenuItemTeamObject>> teamObjects;
};
