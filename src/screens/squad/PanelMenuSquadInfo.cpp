#include "screens/squad/PanelMenuSquadInfo.h"

#include "config/Localization.h"
#include "engine/scene/Loop.h"
#include "fight/audio/AudioManager.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/Contender.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerData.h"
#include "progression/MapPosition.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/PanelGamePlayerObject.h"
#include "screens/frame/MainButton.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/store/StoreOffers.h"
#include "ui/Gains.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelMenuSquadInfo);

using Effect = LockerRoomController::eLockerRoomVFX;
using Menu = UIManager::MenuState;

Event<eCharacterNames, eRarity, bool> PanelMenuSquadInfoEvents::OnSquadInfoSelectEvent;
Event<int> PanelMenuSquadInfoEvents::OnLevelUpItemSelectEvent;
Event<const ItemInfo&> PanelMenuSquadInfoEvents::OnItemSelectEvent;
Event<> PanelMenuSquadInfoEvents::OnLevelUpItemRefreshEvent, PanelMenuSquadInfoEvents::OnRankUpItemRefreshEvent,
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent;

namespace {

struct {
    Ptr<CharacterDetails> robot;
    Menu from = Menu::NULL_;
    bool isAway = true;
} asked;
Ptr<CharacterDetails> afterFight;
const bool registered = (engine::OnReset([] { afterFight = nullptr; }), true);

void Block(bool block) {
    if (!UIManager::Instance) return;
    if (block) UIManager::Instance->ShowBlocker();
    else UIManager::Instance->HideBlocker();
}

void Speak(const std::string& line, float delay = 0) {
    if (auto* audio = AudioManager::Instance()) audio->PlayVO(eAudioSource::VOICE_COMM2, line, false, false, delay);
}

void PlayUnlock() {
    if (auto* audio = AudioManager::Instance()) audio->PlaySoundAtPoint(0, "Combat_Unlock_Upgrade", {0, 0, 0}, 0);
}

void Cheer(const CharacterDetails& robot) {
    MenuManagerEvents::OnUnitAnimEvent(eMenuUnitAnim::OnUpgrade, robot.m_characterColors);
}

}  // namespace

void PanelMenuSquadInfo::ShowSquad(const Ptr<CharacterDetails>& character) {
    if (UIManager::StateMenu() == Menu::SQUAD && UIManager::Instance)
        if (auto* here = dynamic_cast<PanelMenuSquadInfo*>(UIManager::Instance->_pnlMenuSquadInfo.Get()))
            return here->TurnTo(character);
    asked = {character, UIManager::StateMenu(), MapPosition::Current().isAway};
    UIManager::OnMenuUITransitionEvent(Menu::SQUAD);
}

void PanelMenuSquadInfo::TurnTo(const Ptr<CharacterDetails>& character) {
    if (_state == eSquadInfoState::DETAILS && panelDetails->Character() == character)
        return panelDetails->ChangeState(eSquadDetailsState::UPGRADE, true);
    ChangeState(eSquadInfoState::SELECT, true);
    SetSquad(_stateMenu, character);
    _state = eSquadInfoState::SELECT;
    ChangeState(eSquadInfoState::DETAILS, true);
}

void PanelMenuSquadInfo::ShowAfterFight(const Ptr<CharacterDetails>& character) { afterFight = character; }
[[maybe_unused]] static const bool opensAfterFight = (UIManager::OnMenuShownEvent.Add([] {
    if (!afterFight) return;
    UIManager::Instance->Load(UIManager::MenuState::SQUAD);
    PanelMenuSquadInfo::ShowSquad(std::exchange(afterFight, nullptr));
}),
                                                      true);

void PanelMenuSquadInfo::SetSquad(Menu menu, const Ptr<CharacterDetails>& character) {
    _stateMenu = menu;
    panelDetails->SetCharacterOwned(true);
    panelDetails->InitCharacter(character);
    panelDetails->ChangeState(eSquadDetailsState::UPGRADE, true);
    _state = eSquadInfoState::DETAILS;
}

void PanelMenuSquadInfo::InitializePanel() {
    for (PanelBase* page : std::initializer_list<PanelBase*>{panelSelect.Get(), panelDetails.Get(), panelLevelUp.Get(),
                                                             panelUnlock.Get()})
        page->Initialize(false);
    OnSquadInfoSelectEvent.Add(this, &PanelMenuSquadInfo::OnSquadInfoSelect);
    ScreenBackEvents::OnSquadInfoBackEvent.Add(this, &PanelMenuSquadInfo::OnSquadInfoBack);
}

void PanelMenuSquadInfo::PrepareEnablePanel(bool instant) {
    if (asked.robot) {
        // For a player who comes from a map, health is shown as it is on that map.
        MapPosition::Current().isAway = asked.isAway;
        SetSquad(asked.from, std::exchange(asked.robot, {}));
    } else if (UIManager::StateMenu() <= Menu::ITEMS) _stateMenu = Menu::NULL_;  // opened by the squad's own tab
    if (_state == eSquadInfoState::NONE) return ChangeState(eSquadInfoState::SELECT, false);
    if (_state == eSquadInfoState::DETAILS && !panelDetails->FindAgain()) _state = eSquadInfoState::SELECT;
    PageOf(_state)->Enable(instant);
    OnStateChange(_state);
}

void PanelMenuSquadInfo::PrepareDisablePanel(bool instant) {
    if (_state == eSquadInfoState::NONE) return;
    PageOf(_state)->Disable(instant);
    if (_state == eSquadInfoState::LEVELUP || _state == eSquadInfoState::UNLOCK) _state = eSquadInfoState::DETAILS;
    Block(false);  // unblocks the screen, because the player may leave during an upgrade's animation
    tabs.Show();
}

PanelBase* PanelMenuSquadInfo::PageOf(eSquadInfoState state) const {
    switch (state) {
        case eSquadInfoState::SELECT:
            return panelSelect.Get();
        case eSquadInfoState::DETAILS:
            return panelDetails.Get();
        case eSquadInfoState::LEVELUP:
            return panelLevelUp.Get();
        case eSquadInfoState::UNLOCK:
            return panelUnlock.Get();
        default:
            return nullptr;
    }
}

void PanelMenuSquadInfo::OnStateChange(eSquadInfoState state) {
    MenuEvents::OnPageShown("SQUAD", NameOf(state));
    UIManager::OnMenuSubstateChangeEvent(Number(state));
    bool result = state == eSquadInfoState::LEVELUP || state == eSquadInfoState::UNLOCK;
    MenuManagerEvents::OnCameraTransitionEvent(state == eSquadInfoState::SELECT ? eMenuView::PAGE
                                               : result                         ? eMenuView::SQUAD_UPGRADE
                                                                                : eMenuView::SQUAD);
    if (state == eSquadInfoState::SELECT) tabs.Show();
    else tabs.Hide();
}

void PanelMenuSquadInfo::ChangeState(eSquadInfoState newState, bool instant) {
    if (newState == eSquadInfoState::NONE) return;
    OnStateChange(newState);
    if (newState == _state) return;
    if (PanelBase* before = PageOf(_state))
        before->Disable(instant || (_state == eSquadInfoState::DETAILS && newState == eSquadInfoState::SELECT));
    _state = newState;
    PageOf(newState)->Enable(instant);
}

void PanelMenuSquadInfo::OnSquadInfoSelect(eCharacterNames id, eRarity rarity, bool owned) {
    if (InTransition() || _state != eSquadInfoState::SELECT || (!owned && TutorialEvents::Active())) return;
    auto robot = owned ? PlayerData::Instance->GetOwnedCharacterDetails(id, rarity)
                       : CharMasterCollection::Instance().GetCharacter(id, rarity, true);
    if (!robot) return;
    panelDetails->SetCharacterOwned(owned);
    panelDetails->InitCharacter(robot);
    panelDetails->ChangeState(eSquadDetailsState::UPGRADE, true);
    SetState(eSquadInfoState::DETAILS);
}

void PanelMenuSquadInfo::OnSquadInfoBack() {
    if (_state == eSquadInfoState::UNLOCK) return panelUnlock->OnButton_Skip();
    eSquadDetailsState section = panelDetails->State();
    bool isAboutStrength = section == eSquadDetailsState::UPGRADE || section == eSquadDetailsState::ITEMS;
    if (_state == eSquadInfoState::DETAILS && panelDetails->CharacterOwned() && isAboutStrength)
        // The offer appears on the next page, so the player isn't kept from going back.
        StoreOffers::SuggestUpgrade(*panelDetails->Character(), section == eSquadDetailsState::ITEMS);
    if (_state == eSquadInfoState::DETAILS && _stateMenu != Menu::NULL_) {
        panelDetails->Disable(false);
        _state = eSquadInfoState::SELECT;
        return UIManager::OnMenuUITransitionEvent(std::exchange(_stateMenu, Menu::NULL_));
    }
    if (_state == eSquadInfoState::DETAILS) return SetState(eSquadInfoState::SELECT);
    PanelMenuFilterObject* filter = panelSelect->robotFilterObj();
    if (_state == eSquadInfoState::SELECT && filter && filter->FilterActive()) return filter->FilterToggle(false);
    UIManager::OnMenuQuitPopupEvent();
}

void PanelMenuSquadInfo::AttemptLevelUp(const Ptr<CharacterDetails>& details, int levelDiff) {
    if (InTransition()) return Block(false);
    StopAllRoutines();
    StartRoutine("Result", DelayedLevelUp(details, levelDiff));
}
void PanelMenuSquadInfo::AttemptRankUp(const Ptr<CharacterDetails>& details) {
    if (InTransition()) return Block(false);
    StopAllRoutines();
    StartRoutine("Result", DelayedRankUp(details));
}
void PanelMenuSquadInfo::AttemptOverdrive(const Ptr<CharacterDetails>& details) {
    if (InTransition()) return Block(false);
    StopAllRoutines();
    StartRoutine("Result", DelayedOverdrive(details));
}

Routine PanelMenuSquadInfo::Switch(eSquadInfoState state) {
    SetState(state);
    while (PageOf(state)->InTransition()) co_await NextFrame();
    co_await EndOfFrame();
}

Routine PanelMenuSquadInfo::ShowResult() {
    co_await Switch(eSquadInfoState::DETAILS);
    Block(false);
    MainButton::Rest(1);  // a key press that skips the animation must not buy the next upgrade
    MainButton::ShowFirst(*panelDetails->UpgradeButton());
    if (!TutorialEvents::Active()) ShowGains();  // shows rewards, because the upgrade may have completed a quest
}

Routine PanelMenuSquadInfo::WaitForTally() {
    for (; panelLevelUp->TallyActive(); co_await NextFrame())
        if (MainButton::GoOnPressed()) panelLevelUp->OnButton_Skip();
}

Routine PanelMenuSquadInfo::Announce() {
    panelUnlock->ShowUnlock();
    Block(false);
    while (panelUnlock->UnlockActive()) co_await NextFrame();
    Block(true);
}

Routine PanelMenuSquadInfo::DelayedLevelUp(Ptr<CharacterDetails> details, int levelDiff) {
    Block(true);
    co_await Switch(eSquadInfoState::LEVELUP);
    Cheer(*details);
    vfxStage->PlayVFX(Effect::LEVELUP);
    Speak(details->IsMaxedOut() ? "Maxed_Out" : levelDiff == 1 ? "Level_Up_By_One" : "Level_Up");
    panelLevelUp->TallyLevelUp(details, false, false);
    co_await WaitForTally();
    co_await ShowResult();
}

Routine PanelMenuSquadInfo::DelayedRankUp(Ptr<CharacterDetails> details) {
    Block(true);
    co_await Switch(eSquadInfoState::LEVELUP);
    Cheer(*details);
    vfxStage->PlayVFX(Effect::RANKUP);
    Speak("Rank_Up");
    PlayUnlock();
    panelLevelUp->TallyLevelUp(details, true, false);
    co_await WaitForTally();
    if (details->m_characterRarity > eRarity::STAR_1) {
        co_await Switch(eSquadInfoState::UNLOCK);
        Cheer(*details);
        vfxStage->PlayVFX(Effect::UNLOCK);
        co_await Seconds(0.75f);
        co_await Announce();
    }
    co_await ShowResult();
}

Routine PanelMenuSquadInfo::DelayedOverdrive(Ptr<CharacterDetails> details) {
    Block(true);
    co_await Switch(eSquadInfoState::LEVELUP);
    Cheer(*details);
    vfxStage->PlayVFX(Effect::OVERDRIVE);
    PlayUnlock();
    Speak("Overdrive", 0.2f);
    panelLevelUp->TallyLevelUp(details, false, true);
    co_await WaitForTally();
    if (details->m_OverDriveLevel == 1 && FillUnlockedAbility(*details)) {
        co_await Switch(eSquadInfoState::UNLOCK);
        co_await Announce();
    }
    co_await ShowResult();
}

// Announces the passive ability, which the first overdrive activates. False if the robot has none.
bool PanelMenuSquadInfo::FillUnlockedAbility(const CharacterDetails& details) {
    using Look = PanelGamePlayerAbilityObject;
    const Contender robot(details.Copy());
    auto ability = robot.GetAbilityByKey(details.m_PassiveAbility.abilityName);
    if (!ability) return false;
    eAbilityCategoryType type = ability->m_eAbilityType;
    std::string name = AbilityTexts::GetGameplayAbilityName(ability->m_eAbility),
                does = AbilityTexts::GetGameplayAbilityPassiveDesc(false, robot, *ability, nullptr);
    panelUnlock->SetUnlock(Localize("k_POP_ITEMUSE_OD_PASSIVE"), name + "\n" + does, Look::GetAbilitySprite(type), 1.5f,
                           Look::GetAbilityFrameColor(type), Look::GetAbilityFillColor(type));
    return true;
}
