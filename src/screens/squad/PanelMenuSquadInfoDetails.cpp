#include "screens/squad/PanelMenuSquadInfoDetails.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/SaveChanges.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/widgets/UIRoot.h"
#include "fight/audio/AudioManager.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "progression/NightlyRepair.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelMenuSquadInfoUpgradeObject.h"
#include "screens/squad/PanelPopUpAbility.h"
#include "screens/squad/PanelPopupClassInfo.h"
#include "screens/squad/PanelPopupMoves.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squad/PanelPopupSynergy.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelMenuSquadInfoDetails);

void PanelMenuSquadInfoDetails::OnButton_Class() {
    if (_character) PanelPopupClassInfo::Open(_character->m_characterColors);
}

void PanelMenuSquadInfoDetails::OnButton_Show() {
    if (_character)
        PanelTooltipEvents::AttemptShowTooltip(
            &spriteShow->Object(), 1,
            Localize("k_UI_LEAGUE_BADGE", RobotTexts::GetShowTypeName(_character->m_ShowType)), 32, 360, 0.6f, 2);
}

using SubNavigation = PanelMenuSubNavigationEvents;

void PanelMenuSquadInfoDetails::InitializePanel() {
    panelInfo = Object().GetInParents<PanelMenuSquadInfo>();
    panelRightItems->SetActive(true);
    panelRightOutfits->SetActive(true);
    Place();
    for (int i = 0; i < INIT_LEVELUP; ++i) GetLevelUpObject(i);
    for (int i = 0; i < INIT_ITEMS; ++i) GetItemObject(i);
    MakeRankUpObjects();
    MakeOutfitObjects();
    OnLevelUpItemSelectEvent.Add(this, &PanelMenuSquadInfoDetails::OnLevelUpItemSelect);
    OnLevelUpItemRefreshEvent.Add(this, &PanelMenuSquadInfoDetails::RefreshLevelUp);
    OnItemSelectEvent.Add(this, &PanelMenuSquadInfoDetails::OnItemSelect);
    auto refresh = [this] {
        RefreshItems();
        ShowDamage();
    };
    OnItemsRefreshEvent.Add(this, refresh);
    NightlyRepair::OnRepaired.Add(this, refresh);
    OnRankUpItemRefreshEvent.Add(this, [this] {
        RefreshRankUp();
        RefreshUpgradeProjected(false);
    });
    PlayerInventory::OnInventoryChangedEvent.Add(this, [this] {
        if (!Active() || upgradeExperience > 0) return;  // keeps the materials that the player has chosen
        RefreshLevelUp();
        RefreshRankUp();
        RefreshItems();
        RefreshUpgradeProjected(false);
    });
    UIRoot::OnResize.Add(this, &PanelMenuSquadInfoDetails::Place);

    auto* touch = areaUnit->Object().GetOrAdd<engine::UICollider>();
    touch->OnPress.Add(this, [this](bool pressed) {
        if (characterBase) characterBase->EnableRotation(!pressed);
    });
    touch->OnDrag.Add(this, [this](glm::vec2 way) {
        if (characterBase) characterBase->SetRotation(way);
        MenuManagerEvents::OnCameraLookEvent(way.y * -0.12f, 0);
    });
    touch->OnDoubleClick.Add(this, [] { MenuManagerEvents::OnCameraPinEvent(); });
    Input::OnWheel.Add(this, [this, touch](float notches) {
        if (Active() && engine::UICollider::Find(Input::Pointer()) == touch)
            MenuManagerEvents::OnCameraLookEvent(0, notches);
    });
}

void PanelMenuSquadInfoDetails::Place() {
    for (auto state : {eSquadDetailsState::UPGRADE, eSquadDetailsState::ITEMS, eSquadDetailsState::OUTFITS})
        SlideSection(state, false, 0);
    Slide(Active() && Init(), 0);
}

void PanelMenuSquadInfoDetails::Slide(bool shown, float seconds) {
    float x = (shown ? WIDTH_SIDE : -WIDTH_SIDE) / 2 - UIRoot::Screen().x / 2;
    TweenPosition::Begin(widgetLeft.Get(), seconds, {x, widgetLeft->transform.LocalPosition().y, 0});
    SlideSection(_state, shown, seconds);
}

void PanelMenuSquadInfoDetails::SlideSection(eSquadDetailsState state, bool shown, float seconds) {
    SceneObject* section = SectionOf(state);
    float x = UIRoot::Screen().x / 2 - (shown ? WIDTH_SIDE : -WIDTH_SIDE) / 2;
    TweenPosition::Begin(section, seconds, {x, section->transform.LocalPosition().y, 0});
}

void PanelMenuSquadInfoDetails::InitCharacter(const Ptr<CharacterDetails>& character) {
    PanelMenuSquadInfoEvents::OnRobotShown(*character);
    _character = character;
    outfitActive = character->m_eAppliedOutFit;
    if (_characterOwned && PlayerData::Instance->MarkSeen(character->Info()))
        SaveChanges::Changed(SaveChanges::MY_PLAYER);
    RefreshUpgradeProjected(true);
}

bool PanelMenuSquadInfoDetails::FindAgain() {
    PlayerData& player = *PlayerData::Instance;
    if (!_characterOwned || !_character || std::ranges::count(player.AllCharacters(), _character)) return true;
    auto robot = player.GetOwnedCharacterDetails(_character->m_eNames, _character->m_characterRarity);
    if (robot) InitCharacter(robot);
    return bool(robot);
}

void PanelMenuSquadInfoDetails::PrepareEnablePanel(bool instant) {
    if (!_character) return;
    SubNavigation::OnSubNavigationNavEvent(Number(_state), GetSubNavigation(),
                                           [this](int page) { return OnAttemptSubNavigation(page); });
    RefreshCharacter();
    Slide(true, instant ? 0 : delayOn);
    if (!instant) UISounds::Play(AUDIO_TWEEN);
    RefreshLevelUp();
    RefreshRankUp();
    RefreshItems();
    RefreshOutfits();
    RefreshUpgradeProjected(false);
    bool invites = !std::exchange(stateLevelUp, false) && !instant && _characterOwned && !TutorialEvents::Active() &&
                   !upgradeMaxed && !upgradeRank;
    ShowOnStage();
    float chance = GameVariables::Instance().m_GameVOData.LevelUpVoProbabilityOnUpgradeScreen;
    if (invites && Random::Show.Range(0.1f, 100.0f) <= chance && AudioManager::Instance())
        AudioManager::Instance()->PlayVO(eAudioSource::VOICE_COMM2, "Level_Up_Your_Robot", false, false, 0);
}

void PanelMenuSquadInfoDetails::PrepareDisablePanel(bool instant) {
    Slide(false, instant ? 0 : delayOff);
    if (!Init() || !_character) return;
    if (!instant) UISounds::Play(AUDIO_TWEEN);
    TakeBackChips();
    if (stateLevelUp) return;
    RefreshLevelUp();
    RefreshUpgradeProjected(false);
    MenuManagerEvents::OnUnitPlayerPreviewEvent(SquadInfo(), eMenuView::NONE, {});
}

void PanelMenuSquadInfoDetails::ShowOnStage() {
    SquadInfo robot = _character->Info();
    robot.Outfit = outfitActive;
    MenuManagerEvents::OnUnitPlayerPreviewEvent(robot, eMenuView::SQUAD,
                                                {this, &PanelMenuSquadInfoDetails::OnUnitPreview});
}

void PanelMenuSquadInfoDetails::OnUnitPreview(MenuCharacterBase* base) {
    characterBase = base;
    _shownHealth = 1;
    ShowDamage();
}

SceneObject* PanelMenuSquadInfoDetails::SectionOf(eSquadDetailsState state) const {
    return state == eSquadDetailsState::ITEMS     ? panelRightItems.Get()
           : state == eSquadDetailsState::OUTFITS ? panelRightOutfits.Get()
                                                  : panelRightUpgrade.Get();
}

std::vector<std::string> PanelMenuSquadInfoDetails::GetSubNavigation() {
    return {Localize("k_SQUAD_NAV_UPGRADE"), Localize("k_SQUAD_NAV_ITEMS"), Localize("k_SQUAD_NAV_OUTFITS")};
}

bool PanelMenuSquadInfoDetails::OnAttemptSubNavigation(int index) {
    ChangeState(eSquadDetailsState(index), !Active());
    return Number(_state) == index;
}

void PanelMenuSquadInfoDetails::ChangeState(eSquadDetailsState newState, bool instant) {
    if (newState == _state || newState == eSquadDetailsState::NONE) return;
    SlideSection(_state, false, instant ? 0 : delayOff);
    SlideSection(newState, true, instant ? 0 : delayOn);
    _state = newState;
    if (Active() && _character && outfitActive != _character->m_eAppliedOutFit)  // the outfit was only tried on
        outfitActive = _character->m_eAppliedOutFit, ShowOnStage();
    RefreshOutfits();
    RefreshUpgradeProjected(false);
}

void PanelMenuSquadInfoDetails::OnButton_Moves() {
    if (!_character) return;
    PopupManager::Open<PanelPopupMoves>().ShowPopup(*_character, StatsOf(*_character).damage);
}

void PanelMenuSquadInfoDetails::OnButton_Abilities() {
    if (!_character) return;
    if (auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopUpAbility>("PanelPopupAbility", "", {}))
        popup->ShowPopup(_character);
}

void PanelMenuSquadInfoDetails::OnButton_Synergy() {
    if (!_character) return;
    PopupManager::Open<PanelPopupSynergy>().ShowPopup(_character);
}

void PanelMenuSquadInfoDetails::OnButton_Repair() {
    if (!_character) return;
    PopupManager::Open<PanelPopupRepair>().ShowPopup(_character, eItemsState::HEAL_REVIVE, eSquadState::ALL);
}

void PanelMenuSquadInfoDetails::OnButton_OverDriveInfo() {
    PopupManager::Ask(
        "PanelPopupOk", "OverDriveInfo",
        {.title = Localize("k_OVERDRIVE_INFO_HEADER"),
         .body = Localize("k_OVERDRIVE_INFO_TEXT", GameVariables::Instance().CharData.OVERDRIVE_LEVEL_PERCENT),
         .center = Localize("k_BUTTON_OK"),
         .closeButton = true},
        {this, [](const std::string&, PopupButtonClick button, PopUpBase* popup) {
             if (button != PopupButtonClick::CloseButtonClick) PopupManager::Instance->DeactivatePopup(popup);
         }});
}
