#include "screens/squad/PanelMenuSquadListObject.h"

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/SaveChanges.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/SquadUpgrade.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "player/items/PlayerWallet.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuSquadListObject);

void PanelMenuSquadListObject::RefreshSquad(const Ptr<COwnedCharacter>& owned) {
    if (owned) {
        bool rests = State() == eSquadState::ALL && owned->OnCoolDown();
        widgetCooldown->SetAlpha(rests ? 1 : 0);
        TellRest(rests ? owned : nullptr);
        if (rests && Object().IsActiveInScene()) RestartRoutine("DelayedUpdateSquad", DelayedUpdateSquad(owned));
        else StopRoutine("DelayedUpdateSquad");
    }
    PanelMenuSquadObject::RefreshSquad(owned);
}

// Sets the tooltip that tells how long the robot still rests. It appears when the player points at the clock.
void PanelMenuSquadListObject::TellRest(const Ptr<COwnedCharacter>& resting) {
    auto* touch = widgetCooldown->Object().GetOrAdd<UICollider>();
    touch->onlyPointed = true;
    touch->SetEnabled(bool(resting));
    touch->OnPointed.RemoveAll(this);
    touch->OnPointed.Add(this, [this, resting] {
        if (!resting->OnCoolDown()) return;
        const auto left = resting->m_PVPCoolDownTimer.UpdateTime();
        PanelTooltipEvents::ShowHint(widgetCooldown->Object(),
                                     Localize("k_ROBOT_RESTS", QVAsyncTimer::FormattedTime(left)));
    });
}

Routine PanelMenuSquadListObject::DelayedUpdateSquad(Ptr<COwnedCharacter> owned) {
    while (owned->OnCoolDown()) co_await Seconds(2);
    widgetCooldown->SetAlpha(0);
}

bool PanelMenuSquadListObject::CanRankUp(const CharacterDetails& robot) {
    return SquadUpgrade::HasParts(robot) && robot.CurrentRank()->m_rankUpCost <= PlayerData::Instance->m_wallet->Cash();
}

void PanelMenuSquadListObject::RefreshSquad(const Ptr<CharacterDetails>& details) {
    ShowHealth(Owned() ? details.Get() : nullptr);
    if (details) {
        bool maxed = Owned() && details->IsMaxedOut(), hasGear = Owned() && SquadUpgrade::HasParts(*details),
             needsGear = Owned() && details->IsRankUpAvailable() && !hasGear;
        // If only cash is missing there is no icon, since cash comes with time.
        bool ready = Owned() && CanRankUp(*details);
        objUpgradeMaxed->SetActive(maxed);
        objUpgradeAvailable->SetActive(ready);
        objUpgradeUnavailable->SetActive(needsGear);
        widgetUpgrade->SetAlpha(maxed || ready || needsGear ? 1 : 0);
        // The "new" badge is shown only once. A resting robot has fought already, so it isn't new.
        bool isNew = Owned() && PlayerData::Instance->MarkSeen(details->Info());
        if (isNew) SaveChanges::Changed(SaveChanges::MY_PLAYER);
        widgetNewBadge->SetAlpha(isNew && widgetCooldown->Alpha() <= 0 ? 1 : 0);
    }
    PanelMenuSquadObject::RefreshSquad(details);
}

void PanelMenuSquadListObject::ToggleBadges(eGameMode mode, eCharacterNames id, eRarity rarity) {
    ResetBadges();
    auto isIn = [&](eGameMode squad, bool locked) {
        Team* team = PlayerData::Instance->m_teamSystem->GetTeam(squad);
        return team && team->IsCharacterInTeam(id, rarity, locked);
    };
    const bool attacks = IsAgainstPlayer(mode);
    if (attacks && isIn(eGameMode::PVP_DEFENSE, false)) widgetDefense->SetAlpha(1);
    if ((attacks || mode == eGameMode::PVP_DEFENSE) && isIn(eGameMode::PVP_RIVAL, true)) widgetRivals->SetAlpha(1);
}

void PanelMenuSquadListObject::ResetBadges() {
    widgetDefense->SetAlpha(0);
    widgetRivals->SetAlpha(0);
}

void PanelMenuSquadListObject::ShowHealth(const CharacterDetails* robot) {
    SetActive(barHealth, robot && robot->IsHurt());
    SetActive(labelKnockedOut, robot && robot->CurrentHealth() <= 0);
    if (robot) barHealth->SetValue(robot->HealthFactor());
}

void PanelMenuSquadListObject::ToggleCooldown(eGameMode mode) {
    SetActive(widgetCooldown, mode == eGameMode::PVP_DEFENSE || IsAgainstPlayer(mode));
}
