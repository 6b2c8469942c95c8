#include "screens/alliance/events/PanelPopupAlliancePlayerBonus.h"

#include "alliance/AllianceSeason.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "progression/EpisodeData.h"
#include "progression/OpponentGrowth.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "save/PlayerProgressionData.h"

LAYOUT_CLASS(PanelPopupAlliancePlayerBonus);

void PanelPopupAlliancePlayerBonus::Open(const EventData& event, int difficulty) {
    using Popup = PanelPopupAlliancePlayerBonus;
    auto& popup = PopupManager::Open<Popup>();
    const AllianceSeason& season = *PlayerProgressionData::Instance->m_AllianceSeasonData;
    const PvEProgressionData& map = *event.m_PvEMode;
    bool isAlliance = event.mode == eGameMode::ALLIANCE_EVENT;
    int finished = isAlliance ? season.GetCompletions(difficulty) : map.GetCompletions(difficulty);
    int growth = isAlliance ? season.CalculateDifficultyDisplay(difficulty)
                            : DisplayedGrowth(GameVariables::Instance().PvEModeConfig, finished);
    popup.labelInfo->SetKey(isAlliance ? "k_POP_AL_PBONUS_INFO" : "k_POP_EVT_COMPLETION_INFO");
    popup.labelCompletions->SetNumber(isAlliance ? season.PlayerCompletions() : map.GetTotalCompletions());
    popup.objPoints->SetActive(isAlliance);
    popup.labelPoints->SetText(FormatText("+{0}", season.CalculatePlayerBonusPoints()));
    popup.labelDifficultyTitle->SetText(EpisodeDifficulty::GetDifficultyText(eDifficulty(difficulty)));
    popup.labelDiffCompletions->SetNumber(finished);
    popup.labelDiffRatings->SetText(FormatText("+{0}%", growth));
}
