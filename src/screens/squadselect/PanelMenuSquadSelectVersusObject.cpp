#include "screens/squadselect/PanelMenuSquadSelectVersusObject.h"

#include <cmath>

#include "app/GameManager.h"
#include "characters/CharacterDetails.h"
#include "characters/TeamSystem.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "save/PlayerData.h"
#include "screens/squad/PanelPopupSynergy.h"
#include "screens/squad/RobotHead.h"
#include "ui/SquadLook.h"

LAYOUT_CLASS(SelectVersusInfoSingle);
LAYOUT_CLASS(PanelMenuSquadSelectVersusObject);

// ---- one side ----

void SelectVersusInfoSingle::SetInfo(const CharacterDetails& details, int advantage) {
    labelName->SetText(ToUpper(details.GetNameDisplay()));
    labelRating->SetNumber(int(std::ceil(details.m_CharRatingClassBonus)));
    spriteClass->SetSprite(SquadLook::GetTypeSprite(details.m_characterColors));
    spriteAdvantageUp->SetEnabled(advantage > 0);
    spriteAdvantageDown->SetEnabled(advantage < 0);
    RobotHead::ShowStars(details, *gridStars, spriteStars, *spriteHero);
    barHealth->SetValue(details.m_CurrentHealthFactor);
    int health = int(std::ceil(details.m_HealthClassBonus * details.m_CurrentHealthFactor));
    labelHealth->SetText(health > 0 ? std::to_string(health) : Localize("k_INGAME_KO"));
    labelPower->SetNumber(int(std::ceil(details.m_DamageClassBonus)));
    statState = eStatState::LEVEL;
    ToggleStat(details, false);
}

void SelectVersusInfoSingle::ToggleStat(const CharacterDetails& details, bool next) {
    if (next) statState = eStatState((Number(statState) + 1) % Number(eStatState::COUNT));
    auto percent = [](float value) { return fmt::format("{}%", std::lround(value)); };
    switch (statState) {
        case eStatState::RANK:
            labelStat->SetText(Localize("k_SQUAD_STAT_RANK"));
            return labelStatValue->SetNumber(details.m_currentRank + 1);
        case eStatState::CRIT_CHANCE:
            labelStat->SetText(Localize("k_SQUAD_STAT_CRIT_CHANCE"));
            return labelStatValue->SetText(percent(details.m_CritPercentSynergy));
        case eStatState::CRIT_DAMAGE:
            labelStat->SetText(Localize("k_SQUAD_STAT_CRIT_DAMAGE"));
            return labelStatValue->SetText(percent(details.m_CritDamageSynergy));
        case eStatState::SPECIAL:
            labelStat->SetText(Localize("k_SQUAD_STAT_SPECIAL"));
            return labelStatValue->SetText(percent(details.m_EnergyGainSynergy));
        default:
            labelStat->SetText(Localize("k_SQUAD_STAT_LEVEL"));
            return labelStatValue->SetNumber(details.m_currentLevel + 1);
    }
}

void SelectVersusInfoSingle::FadeStat(float alpha, float seconds) {
    TweenAlpha::Begin(&widgetStat->Object(), seconds, alpha);
}

// ---- both ----

void PanelMenuSquadSelectVersusObject::EnableVersus(const Ptr<CharacterDetails>& player,
                                                    const Ptr<CharacterDetails>& opponent) {
    playerDetails = player, oppDetails = opponent;
    StopRoutine("DelayedToggleStat");
    statTimer = TIME_STAT;
    infoPlayer->SetInfo(*player, player->m_ClassBonus);
    infoOpponent->SetInfo(*opponent, opponent->m_ClassBonus);
    for (auto& info : {infoPlayer, infoOpponent}) info->FadeStat(1, 0);
}

void PanelMenuSquadSelectVersusObject::ToggleStats(bool next) {
    infoPlayer->ToggleStat(*playerDetails, next);
    infoOpponent->ToggleStat(*oppDetails, next);
}

void PanelMenuSquadSelectVersusObject::LateUpdate() {
    if (!playerDetails || (statTimer -= Time::Delta()) > 0) return;
    statTimer = TIME_STAT;
    RestartRoutine("DelayedToggleStat", DelayedToggleStat());
}

Routine PanelMenuSquadSelectVersusObject::DelayedToggleStat() {
    for (auto& info : {infoPlayer, infoOpponent}) info->FadeStat(0, TIME_FADE);
    co_await Seconds(TIME_FADE);
    ToggleStats(true);
    for (auto& info : {infoPlayer, infoOpponent}) info->FadeStat(1, TIME_FADE);
}

void PanelMenuSquadSelectVersusObject::ShowSynergies(const Ptr<CharacterDetails>& robot, const Robots& team) {
    eGameMode mode = GameManager::Instance->m_gameMode;
    if (!robot) return;
    if (auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupSynergy>("PanelPopupSynergy", "", {}))
        popup->ShowPopup(mode, robot, &team);
}

void PanelMenuSquadSelectVersusObject::OnButton_SynergyPlayer() {
    ShowSynergies(playerDetails, PlayerData::Instance->CurrentTeam()->GetCharacterListForTeam());
}
void PanelMenuSquadSelectVersusObject::OnButton_SynergyOpponent() { ShowSynergies(oppDetails, {}); }
