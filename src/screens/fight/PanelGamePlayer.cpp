#include "screens/fight/PanelGamePlayer.h"

#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/FightBase.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/PanelGameCheat.h"
#include "screens/frame/UIManager.h"
#include "ui/events/TutorialEvents.h"
#include "ui/settings/PlayerControls.h"

LAYOUT_CLASS(PanelGameDodgeMeter);

LAYOUT_CLASS(PanelGamePlayer);

PanelGamePlayer::Side PanelGamePlayer::Of(bool player) {
    ZELTTagManager& tags = Fight::Current().teams;
    if (player)
        return {playerObj.Get(),       &playerTagObjs,      gridTagPlayer.Get(), gridAbilityPlayer.Get(),
                &abilityPlayerObjects, spProgressBar.Get(), spFillBar.Get(),     &spBarPlayer,
                &indexPlayer,          tags.PlayerTagTeam()};
    return {opponentObj.Get(),       &opponentTagObjs,       gridTagOpponent.Get(), gridAbilityOpponent.Get(),
            &abilityOpponentObjects, spProgressBarOpp.Get(), spFillBarOpp.Get(),    &spBarOpp,
            &indexOpponent,          tags.OpponentTagTeam()};
}

void PanelGamePlayer::InitializePanel() {
    InitAbilities();
    InitHealth(Fight::Current().setup.matchType);
    SetActive(buttonCheat, PanelGameCheat::IsAllowed());
    Subscribe();
    SetActive(playerDodgeObj, false);
    SetActive(opponentDodgeObj, false);
}

void PanelGamePlayer::Subscribe() {
    Input::OnKey.Add(this, [this](Key key, bool down) {
        Key meant = PlayerControls::Meant(key);
        if (down && (meant == Key::Tab || meant == Key::PadShoulderLeft))
            if (auto* next = NextRobot()) next->OnButton_Tag();
    });
    OnHealthInitEvent.Add(this, &PanelGamePlayer::OnHealthInit);
    OnHealthDamageEvent.Add(this, &PanelGamePlayer::OnHealthDamage);
    OnTagCharacterEvent3v3.Add(this, &PanelGamePlayer::OnTagCharacter3v3);
    OnAbilityInitEvent.Add(this, &PanelGamePlayer::OnAbilityInit);
    OnAbilityEndEvent.Add(this, &PanelGamePlayer::OnAbilityEnd);
    OnAbilityRefreshEvent.Add(this, &PanelGamePlayer::OnAbilityRefresh);
    OnAbilityPowerEvent.Add(this, &PanelGamePlayer::OnAbilityPower);
    if (HasLadder()) {
        OnLadderDamageEvent.Add(this, &PanelGamePlayer::OnLadderDamage);
        OnLadderResetEvent.Add(this, &PanelGamePlayer::OnLadderReset);
    }
    OnPinAdjustMultiplier.Add(this, &PanelGamePlayer::OnPinAdjust);
    OnEnableHudEvent.Add(this, &PanelGamePlayer::OnEnableHud);
    OnAttemptTagEvent.Add(this, &PanelGamePlayer::OnAttemptTag);
    OnTagBattelGuageMeter.Add(this, &PanelGamePlayer::OnBattelGuageMeter);
    OnToggleCinematicEvent.Add(this, &PanelGamePlayer::OnToggleCinematic);
    onStartShowTimerEvent.Add(this, &PanelGamePlayer::onStartShowTimer);
    OnTimerEvent.Add(this, &PanelGamePlayer::OnTimer);
    OnResetAllAbilitiesEvent.Add(this, &PanelGamePlayer::OnResetAllAbilities);
    FightDataCollection::onTimerOverEvent.Add(this, &PanelGamePlayer::onTimerOverEvent);
    OnSpUpdateEvent.Add(this, &PanelGamePlayer::OnSpUpdate);
    OnUpdateBattleMeterEvent.Add(this, &PanelGamePlayer::OnUpdateBattleMeter);
    OnBattleMeterInitEvent.Add(this, &PanelGamePlayer::OnBattleMeterInit);
    TutorialEvents::OnTutorialDpadEnableEvent.Add(this, &PanelGamePlayer::OnTutorialDpadEnable);
}

void PanelGamePlayer::InitAbilities() {
    for (bool player : {true, false}) {
        Side side = Of(player);
        for (int i = 0; i < 5; ++i) {
            auto& icon = Layout::Make<PanelGamePlayerAbilityObject>(*side.abilityGrid);
            icon.Object().name = "Ability_" + std::to_string(i);
            icon.DisableAbility();
            side.abilities->push_back(&icon);
        }
        side.abilityGrid->before = [](SceneObject* a, SceneObject* b) {
            auto *first = a->Get<PanelGamePlayerAbilityObject>(), *second = b->Get<PanelGamePlayerAbilityObject>();
            if (first->Active() != second->Active()) return !first->Active();
            return first->Active() && first->Timer() < second->Timer();
        };
        side.abilityGrid->hideInactive = true;
        side.abilityGrid->Reposition();
    }
}

void PanelGamePlayer::InitTags(bool player) {
    Side side = Of(player);
    for (int i = 0; i < int(side.tags->size()); ++i) {
        auto& slot = (*side.tags)[std::size_t(i)];
        auto details = side.team ? side.team->GetPlayerDetails(i) : Ptr<CharacterDetails>();
        if (details) slot->EnableTag(i, player, details->HealthFactor(), i == 0, details);
        else slot->DisableTag();
    }
    side.health->InitMatchType(matchType);
    SetSpBar(player, 0);
}

void PanelGamePlayer::InitHealth(eMatchType match) {
    matchType = match;
    InitTags(true);
    InitTags(false);
    InitTimer(match);
}

void PanelGamePlayer::InitTimer(eMatchType match) {
    const auto& rules = GameVariables::Instance().GameplayVariables;
    timerMatch = match == eMatchType::MELEE       ? rules.FIGHT_TIMER_MELEE
                 : match == eMatchType::SPECIAL_8 ? rules.FIGHT_TIMER_CAGE
                                                  : 0;
    if (HasLadder()) {
        ladderDamage = 0, ladderDamageMax = rules.FIGHT_TIMER_LADDER;
        ladderDamageFull = ladderDamageActive = false;
        spriteLadderFill->SetFill(0);
    }
    objLadder->SetActive(HasLadder());
    if (UIRoot::IsNarrow()) objLadder->transform.SetLocalPosition({0, -242, 0});
    if (timerMatch == 0 && Fight::Current().setup.mode == eGameMode::ALLIANCE_EVENT)
        timerMatch = float(GameVariables::Instance().m_AllianceBGConstants.MaxFightDurationInSeconds);
    ShowClock(timerMatch > 0);
    ShowTime(timerMatch);
}

void PanelGamePlayer::SetSpBar(bool isPlayer, int index) {
    Side side = Of(isPlayer);
    auto details = side.team ? side.team->GetPlayerDetails(index) : Ptr<CharacterDetails>();
    auto& locks = isPlayer ? spLockPlayer : spLockOpp;
    bool hasCards = Fight::Current().rules.Controls();  // in a ring fight, every robot has all three special moves
    for (std::size_t i = 0; i < side.marks->size(); ++i) {
        bool isOpen = hasCards || (details && Number(details->m_eSpecialUnlockLevel) >= int(i));
        (*side.marks)[i]->SetActive(isOpen);
        locks[i]->SetActive(!isOpen);
    }
}

PanelGamePlayerTagObject* PanelGamePlayer::NextRobot() {
    int count = int(playerTagObjs.size());
    for (int i = 1; i < count; ++i) {
        auto& slot = playerTagObjs[std::size_t((indexPlayer + i) % count)];
        if (slot->Object().IsActive() && slot->Health() > 0.01f) return slot.Get();
    }
    return nullptr;
}

void PanelGamePlayer::ShowTagKey() {
    PanelGamePlayerTagObject* next = Input::HasTouch() ? nullptr : NextRobot();
    for (auto& slot : playerTagObjs) slot->ShowKey(slot == next);
}

// Shows a robot's health: in the large bar if the robot is in the arena, or else in its small bar in the row of the
// team.
void PanelGamePlayer::OnHealthInit(bool player, Ptr<CharacterDetails> details, float health, float value) {
    Side side = Of(player);
    int active = side.team ? side.team->GetPlayerIndex() : 0;
    for (int i = 0; side.team && i < int(side.tags->size()); ++i)
        if (i != active && side.team->GetPlayerDetails(i) == details)
            return (*side.tags)[std::size_t(i)]->SetHealth(health);
    side.health->InitPlayer(details, health, value);
}
void PanelGamePlayer::OnHealthDamage(bool player, int, float health, float current) {
    Of(player).health->DamagePlayer(health, current);
}
void PanelGamePlayer::OnPinAdjust(bool player, float value) { Of(player).health->setPinAdjustMultiplier(value); }

static void Tint(UIProgressBar& bar, const std::vector<Color>& colors, int entry) {
    if (!colors.empty() && bar.Foreground())
        bar.Foreground()->SetColor(colors[std::size_t(std::clamp(entry, 0, int(colors.size()) - 1))]);
}

void PanelGamePlayer::OnBattleMeterInit(bool player, bool, bool, float) {
    Side side = Of(player);
    for (UIProgressBar* bar : {side.gauge, side.level}) {
        bar->SetValue(0);
        Tint(*bar, spColor, 0);
    }
}

// Whether the player knows the gauge. Until the first lesson explains it, it looks empty.
static bool IsGaugeExplained() {
    return TutorialEvents::Tutorial() != eTutorial::GAMEPLAY_1 ||
           TutorialEvents::TutorialControlState() >= eTutorialControlState::FILL_SP1;
}

// Shows a robot's energy. The gauge is darker while it loses energy.
void PanelGamePlayer::OnUpdateBattleMeter(bool player, float fill) {
    Side side = Of(player);
    if (!IsGaugeExplained()) fill = 0;
    Tint(*side.gauge, spColor, fill * 3 > 2 ? 2 : fill * 3 > 1 ? 1 : 0);
    if (UISprite* bar = side.gauge->Foreground().Get(); bar && fill < side.gauge->Value())
        bar->SetColor(Lerp(bar->GetColor(), Color::Black, 0.35f));
    side.gauge->SetValue(fill);
}

void PanelGamePlayer::Update() {
    float light = 0.4f + 0.4f * float(std::sin(Time::Unscaled() * 9));
    for (UIProgressBar* gauge : {spProgressBar.Get(), spProgressBarOpp.Get()})
        if (gauge && gauge->Value() >= 1 && !spColor.empty())
            gauge->Foreground()->SetColor(Lerp(spColor.back(), Color::White, light));
}

void PanelGamePlayer::OnSpUpdate(bool player, int level) {
    Side side = Of(player);
    side.level->SetValue(float(level + 1) / 3);
    Tint(*side.level, spColor, level);
}

void PanelGamePlayer::OnBattelGuageMeter(bool player, float fill, eSP_LEVEL) {
    Side side = Of(player);
    if (*side.index >= 0 && *side.index < int(side.tags->size()))
        (*side.tags)[std::size_t(*side.index)]->SetSpGaugeBar(fill);
}

void PanelGamePlayer::OnEnableHud(bool show, bool showPause) {
    ShowTagKey();
    playerWidget->SetActive(show);
    opponentWidget->SetActive(show);
    buttonPause->SetActive(showPause);
    SetActive(buttonCheat, showPause && PanelGameCheat::IsAllowed());
    ShowClock(false);
    const FightRounds& rounds = Fight::Current().rounds;
    bool hasRounds = rounds.info.IsBestOfNRoundMatch() || rounds.info.HasTimedRounds();
    SetActive(m_roundNumberText, hasRounds && showPause && show);
    if (hasRounds && showPause) m_roundNumberText->SetText(Localize("k_ROUND_NUMBER", rounds.m_currentRoundNumber));
}

void PanelGamePlayer::OnToggleCinematic(bool on, float time) {
    cinematicActive = on;
    TweenAlpha::Begin(&Object(), time, on ? 0 : 1);
    for (auto* icons : {&abilityPlayerObjects, &abilityOpponentObjects})
        for (auto& icon : *icons) icon->ToggleVFX(!on);
    if (!ladderDamageActive || !ladderDamageFull) return;
    if (on) vfxLadderActive->StopParticle(false);
    else vfxLadderActive->PlayParticle();
}

void PanelGamePlayer::OnTutorialDpadEnable(bool) {
    if (TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1) PanelIngameTutorialEvents::OnGetFtueSpBar(m_Ftue_bar);
}

void PanelGamePlayer::OnTagCharacter3v3(bool player, int tagIn, int tagOut) {
    Side side = Of(player);
    int count = int(side.tags->size());
    if (tagIn < 0 || tagIn >= count || !side.team) return;
    auto slot = [&](int index) -> PanelGamePlayerTagObject& { return *(*side.tags)[std::size_t(index)]; };
    auto health = [&](int index) {
        ZELTTagPlayer* robot = side.team->Member(index);
        return robot && robot->ControlScript() ? robot->HealthMgr()->FactorHealth() : 0;
    };
    slot(*side.index).MoveTag(slot(tagIn).Index(), side.tagGrid->cellHeight, false, false);
    slot(*side.index).SetHealth(health(tagOut));
    slot(tagIn).MoveTag(0, side.tagGrid->cellHeight, true, false);
    *side.index = tagIn;
    side.health->ReInitHealthBarValueOnTag(health(tagIn));
    SetSpBar(player, tagIn);
    ShowTagKey();
}

void PanelGamePlayer::OnAttemptTag(bool player) {
    ZELTTagManager& tags = Fight::Current().teams;
    int next = *Of(player).index == 0 ? 1 : 0;
    if (player) tags.SetPlayerToBeTaggedIn(next);
    else tags.SetOpponentToBeTaggedIn(next);
}

PanelGamePlayerAbilityObject* PanelGamePlayer::FindAbility(bool player, eCharacterAbility ability) {
    for (auto& icon : player ? abilityPlayerObjects : abilityOpponentObjects)
        if (icon->Ability() == ability) return icon.Get();
    return nullptr;
}

void PanelGamePlayer::OnAbilityInit(int owner, AbilityBase* ability) {
    int shown = AbilityBase::GetAbilityPlayer(ability->m_eAbilityType, owner);
    auto* icon = FindAbility(shown == 1, ability->m_eAbility);
    if (!icon) icon = FindAbility(shown == 1, eCharacterAbility::NONE);
    if (!icon) return;
    icon->EnableAbility(ability, shown, owner == shown, ability->IsEnhanced(), !cinematicActive);
    OnAbilityRefresh(shown);
}

void PanelGamePlayer::OnAbilityEnd(int owner, eCharacterAbility ability, eAbilityCategoryType category) {
    int shown = AbilityBase::GetAbilityPlayer(category, owner);
    if (auto* icon = FindAbility(shown == 1, ability)) icon->DisableAbility();
    OnAbilityRefresh(shown);
}

void PanelGamePlayer::OnAbilityPower(int owner, eCharacterAbility ability, eAbilityCategoryType category, int power) {
    int shown = AbilityBase::GetAbilityPlayer(category, owner);
    if (auto* icon = FindAbility(shown == 1, ability)) icon->SetCount(power);
}

void PanelGamePlayer::OnResetAllAbilities() {
    for (auto* icons : {&abilityPlayerObjects, &abilityOpponentObjects})
        for (auto& icon : *icons) icon->DisableAbility();
}

void PanelGamePlayer::ShowTime(float seconds) {
    int whole = std::max(int(seconds), 0);
    const char* color = seconds > 0 ? "" : "[FF0000]";
    labelTimer->SetText(fmt::format("{}{}:{:02}", color, whole / 60, whole % 60));
}

void PanelGamePlayer::ShowClock(bool isShown) {
    objTimer->SetActive(isShown);
    gridMiddle->Reposition();
}

void PanelGamePlayer::onStartShowTimer() {
    timerMatch = Fight::Current().rounds.GetRemainingTime();
    if (timerMatch <= 0) return;
    ShowTime(timerMatch);
    ShowClock(true);
    RestartRoutine("DelayedTimer", DelayedTimer());
}

Routine PanelGamePlayer::DelayedTimer() {
    while (timerMatch > 0 && Fight::Current().IsGoingOn()) {
        OnTimer(Fight::Current().rounds.GetRemainingTime());
        co_await NextFrame();
    }
    ShowTime(timerMatch = 0);
}

void PanelGamePlayer::OnTimer(float left) {
    timerMatch = left;
    ShowClock(buttonPause->IsActive());
    int seconds = std::max(int(left) % 60, 0);
    if (seconds != std::exchange(timerSeconds, seconds) && seconds >= 1 && seconds <= 10 && left < 60)
        for (UITween* tween : labelTimer->Object().GetAll<UITween>()) tween->Restart();
    ShowTime(left);
}

void PanelGamePlayer::onTimerOverEvent() {
    ShowClock(false);
    StopRoutine("DelayedTimer");
}

void PanelGamePlayer::OnLadderDamage(float damage, bool dead) {
    ladderDamage += dead ? damage * 2 : damage;
    spriteLadderFill->SetFill(ladderDamageMax > 0 ? ladderDamage / ladderDamageMax : 1);
    if (ladderDamageFull || ladderDamage < ladderDamageMax) return;
    if (!cinematicActive) vfxLadderInit->PlayParticle(), vfxLadderActive->PlayParticle();
    ladderDamageFull = ladderDamageActive = true;
}

void PanelGamePlayer::OnLadderReset(bool enable) {
    vfxLadderActive->StopParticle(true);
    if (enable) {
        ladderDamage = 0, ladderDamageFull = false;
        spriteLadderFill->SetFill(0);
    }
    TweenAlpha::Begin(objLadder.Get(), enable ? 0 : 0.5f, enable ? 1 : 0);
    ladderDamageActive = enable;
}

void PanelGamePlayer::OnButton_Pause() {
    if (UIManager::StateGame() == UIManager::GameState::ROUNDEND || !Fight::Current().IsPausable() ||
        GameStateMachine::State == ZELTGameState::Init)
        return;
    UIManager::OnGameUITransitionEvent(UIManager::GameState::PAUSE);
}

void PanelGamePlayer::OnButton_Cheat() { UIManager::OnGameUITransitionEvent(UIManager::GameState::CHEAT); }
