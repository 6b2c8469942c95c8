#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
enum class eHealKitType : int;
class OwnedHealReviveKit;
class PanelMenuSquadCardObject;

// One kind of kit, how much it repairs and how many there are.
class PanelPopupRepairObject : public engine::UIView {
public:
    void EnableKit(const Ptr<OwnedHealReviveKit>& kit, Callback<> chosen);
    void DisableKit() { Object().SetActive(false); }
    void Select(bool selected) { spriteSelect->SetEnabled(selected); }

    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelAmount);
    WIDGET(UILabel, labelCount);
    WIDGET(UISprite, spriteSelect);

private:
    Callback<> _chosen;
};

// A hurt robot and the kits that help it. The chosen one shows beforehand what it would do.
class PanelPopupRepair : public PopUpBase {
public:
    void ShowPopup(const Ptr<CharacterDetails>& robot);

    void ChooseKit(eHealKitType type);  // if it helps the robot
    SceneObject* UseButton() const { return buttonUse.Get(); }
    HANDLER(OnButton_Use);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridRobots);
    WIDGET(UILabel, labelKit);
    WIDGET(UIGrid, gridKits);
    WIDGET(UILabel, labelEmpty);
    WIDGET(SceneObject, buttonUse);

private:
    void Refresh();
    void Choose(std::size_t index);
    void ShowRobots(const std::vector<Ptr<CharacterDetails>>& robots, const OwnedHealReviveKit* kit);

    Ptr<CharacterDetails> _robot;
    std::vector<Ptr<OwnedHealReviveKit>> _kits;
    Ptr<OwnedHealReviveKit> _chosen;
    std::vector<Ref<PanelPopupRepairObject>> kitObjects;
    std::vector<Ref<PanelMenuSquadCardObject>> robotObjects;
};
