#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/Warehouse.h"
#include "progression/tutorial/LessonEvents.h"
#include "progression/tutorial/LessonOrder.h"
#include "screens/frame/UIManager.h"
#include "screens/loot/PanelMenuLoot.h"
#include "screens/loot/PanelMenuLootSelectObject.h"
#include "screens/store/PanelPopupStoreItemInfo.h"
#include "screens/tutorial/ShownScreen.h"
#include "screens/tutorial/TutorialManager.h"
#include "ui/PopupManager.h"

using Overlay = PanelTutorialEvents;
using Progress = PanelTutorialProgressEvents;

namespace {

PlayerData& Player() { return *PlayerData::Instance; }

int Held(GachaType type) {
    auto held = Player().m_PlayerInventory->m_ItemsInventory->GetGacha(type);
    return held ? held->Quantity() : 0;
}

// Makes `robot` the content of a loot case. If the case has a second group of robots, it is filled with `others`.
void FillCase(GachaType type, eCharacterNames robot, const std::vector<eCharacterNames>& others) {
    auto gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type);
    if (!gacha || gacha->m_GachaOption.empty() || gacha->m_GachaOption[0].m_ItemCategory != eItemCategory::CHARACTERS)
        return;
    GachaItems& robots = gacha->m_GachaOption[0].m_GachaItem;
    if (robots.size() == 1) robots[0]->m_subType1 = Number(robot);
    if (gacha->m_GachaOption.size() != 2 || others.empty()) return;
    GachaItems& shown = gacha->m_GachaOption[1].m_GachaItem;
    shown.clear();
    const eRarity rarity = GameVariables::Instance().TutorialData.Tutorial_CharRarity_2;
    for (eCharacterNames name : others)
        shown.push_back(Make<GachaItem>(eItemCategory::CHARACTERS, Number(name), Number(rarity), 1));
}

}  // namespace

void TutorialManager::UpdateFTUECharacter() {
    const TUTORIAL_DATA& data = GameVariables::Instance().TutorialData;
    const std::vector<eCharacterNames>& some = data.FTUERandomCharList;
    std::vector<eCharacterNames> first{data.TutorialChar_2_1};
    first.insert(first.end(), some.begin(), some.end());
    FillCase(GachaType::FTUE1, data.TutorialChar_2_1, first);
    FillCase(GachaType::FTUE2, LessonOrder::SecondRobot(), some);
}

// Gives the player the first two robots, each from a loot case. If the tutorial was interrupted, it continues with the
// robot that is still missing.
Routine TutorialManager::DelayedMenuTutorialLoot_1() {
    co_await BeginMenuTutorial(eTutorial::LOOT_1);
    UpdateFTUECharacter();
    const TUTORIAL_DATA& data = GameVariables::Instance().TutorialData;
    if (Player().m_ownedCharacters.empty()) {
        co_await Say("k_TUT_LOOT_1_1");
        co_await DelayedMenuTutorialLootBuy(GachaType::FTUE1, {data.Tutorial_CostType, double(data.Tutorial_CostAmt)});
        co_await DelayedMenuTutorialLootOpen(GachaType::FTUE1);
        co_await Say("k_TUT_LOOT_1_4");
    }
    if (Player().m_ownedCharacters.size() < 2) {
        co_await DelayedMenuTutorialLootBuy(GachaType::FTUE2,
                                            {data.Tutorial_CostType2, double(data.Tutorial_CostAmt2)});
        co_await DelayedMenuTutorialLootOpen(GachaType::FTUE2);
    }
    co_await Say("k_TUT_LOOT_1_5");
    Player().m_teamSystem->m_storyModeTeam.SetTeamEditable(true);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    EndMenuTutorial();
    LessonOrder::GiveFirstRobots();  // in case the loot cases held something else
    UIManager::Instance->GetMenuTutorialActive();
}

// Shows the popup with which the store sells things, but takes no money.
Routine TutorialManager::DelayedMenuTutorialLootBuy(GachaType gacha, Currency price) {
    if (Held(gacha) > 0) co_return;
    Ref<PanelPopupStoreItemInfo> popup = &PopupManager::Open<PanelPopupStoreItemInfo>();
    popup->ShowPopupOverride({eItemCategory::GACHA, Number(gacha), 0}, price);
    popup->enterSaysYes = popup->restrictBackbutton = true;  // Enter gets the case, and Escape doesn't refuse it
    Overlay::OnTutorialHideEvent(true, false, false);
    while (popup && popup->InTransition()) co_await NextFrame();
    Overlay::OnChangePanelDepth(true);
    for (bool points = false; popup; co_await NextFrame()) {  // points at the popup only while nothing covers it
        if (points == (PopupManager::Instance->ActivePopup() == popup.Get())) continue;
        points = !points;
        Overlay::OnTutorialInputEvent(points ? "Default" : "", popup->CostButton()->transform.Position(), false);
    }
    Overlay::OnTutorialInputEvent("", glm::vec3(0), false);
    Overlay::OnChangePanelDepth(false);
    Player().m_PlayerInventory->m_ItemsInventory->AddGacha(gacha, 1);
}

Routine TutorialManager::DelayedMenuTutorialLootOpen(GachaType gacha) {
    UIManager::Instance->ShowLootClaim(gacha);
    auto screen = [] { return ShownScreen<PanelMenuLoot>(UIManager::Instance->_pnlMenuLoot); };
    while (!screen()) co_await NextFrame();
    Ref<PanelMenuLoot> loot = screen();
    Ref<PanelMenuLootSelectObject> tile = loot->GetLootSelectObject(gacha);
    if (!tile) co_return;  // a catalogue from the service may lack that case

    auto robots = [] { return int(Player().m_ownedCharacters.size()); };
    Progress::OnProgressInitEvent(Localize("k_TUT_LOOT_1_COUNT"), robots(), 2);
    Progress::OnProgressEnableEvent(true, false);
    constexpr float BelowCase = -493, AwayFromSkip = -255, Height = 150;
    Overlay::OnTutorialHeightEvent(BelowCase, Height);  // the text stands below the button
    Hint("k_TUT_LOOT_1_3");
    PointAt(tile->Object(), "Drag");
    LessonEvents::OnCaseWaits(gacha);
    SceneObject* button = loot->Object().FindChild("buttonOpen");
    Overlay::OnTutorialWidgetEvent(button, true, false);
    bool dragged = false;
    _tapped = false;
    PanelMenuLootEvents::OnLootSelectEvent.Add(this, [this](GachaType) { _tapped = true; });
    while (!loot->LootActive()) {
        if (loot->LootDragActive() != dragged) {
            dragged = !dragged;
            Overlay::OnTutorialHideEvent(dragged, false, false);
            Overlay::OnTutorialInputEvent(dragged ? "" : "Drag", tile->transform().Position(), false);
        }
        if (!dragged && (std::exchange(_tapped, false) || ConfirmPressed(tile->Object()))) loot->OnButton_GachaOpen();
        co_await NextFrame();
    }
    PanelMenuLootEvents::OnLootSelectEvent.RemoveAll(this);
    Release(tile->Object());
    Overlay::OnTutorialWidgetEvent(button, false, false);
    Overlay::OnTutorialHideEvent(true, false, true);
    // Moves the hidden text box away, because its button still takes touches.
    Overlay::OnTutorialHeightEvent(AwayFromSkip, Height);
    Progress::OnProgressEnableEvent(false, false);
    Overlay::OnTutorialBlockEvent(false);  // lets the player's taps through, which continue the animation
    while (loot->LootActive()) co_await NextFrame();
    Overlay::OnTutorialHeightEvent(BelowCase, Height);
    Overlay::OnTutorialBlockEvent(true);
    Progress::OnProgressEnableEvent(true, false);
    Progress::OnProgressUpdateEvent(robots());
    co_await Seconds(0.75);
    Progress::OnProgressEnableEvent(false, false);
}
