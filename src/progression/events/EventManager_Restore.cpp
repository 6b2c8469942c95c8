#include <algorithm>

#include "core/Arenas.h"
#include "engine/base/Json.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncLeagues.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/TeamSystem.h"
#include "progression/AllianceMaps.h"
#include "progression/CoopProgressionData.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventChance.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventMap.h"
#include "progression/events/ModeData.h"
#include "robots/CharacterDetails.h"

void EventManager::LoadExistingEventData(EventData& event) {
    event.bIsSelected = QV_AsyncLeagues::Instance->IsLeaguePlayed(*event.league);
    std::string payload = GetLatestEventSaveData(event);
    if (Result<Json> saved = Json::Parse(payload); !payload.empty() && saved) {
        event.bIsPlayed = true;
        event.LoadSaved(*saved);
        if (event.allianceRivalData && QV_SignedIn::Clan() && event.clanId != QV_SignedIn::ClanId())
            // The duel with a rival alliance begins anew, because the player has joined this alliance since the event
            // was saved.
            event.allianceRivalData->BeginAnew(), event.clanId.clear();
        // Takes part again, because the game may have been closed before the service knew of it.
        if (!event.bIsSelected && (*saved)["selected"].Int() == 1) event.bIsSelected = TakePart(event);
    }
    event.bIsNew = !event.bIsSelected;
    if (event.mode == eGameMode::ALLIANCE_EVENT || (event.coopTargets && event.bIsPlayed))
        LoadPVE_EventEpisodeData(event);  // the event may owe the player a reward, which depends on its map
    if (event.coopTargets && event.bIsPlayed) event.coopTargets->Settle();
    if (!event.bIsSelected) return;
    if (event.league->bIsGroupingBased && !event.league->IsGroupInfoAvailable())
        QV_AsyncLeagues::Instance->GetLeagueGroup(*event.league);
    if (event.Status() == QV_LeagueStatus::Started) GetLeaderboards(event);
}

// An event without an arena of its own mostly takes place in another one when it returns.
static eArenaType ArenaOf(const QV_League& league) {
    constexpr std::int64_t Day = 86400;
    return eArenaType(league.startTimeStamp / Day % Number(eArenaType::MAX));
}

static void LoadMap(EventData& event) {
    Ptr<EpisodeData> map = ReadMapOf(event);
    if (!map) return;
    if (map->m_arenaType == eArenaType::NONE) map->m_arenaType = ArenaOf(*event.league);
    event.m_episodeData = map;
    if (const PlayerData* player = PlayerData::Instance)
        event.OverrideRewardsOfMap(*player->m_PlayerTeamSystem, GachaType::MAX);
    if (event.mode == eGameMode::ALLIANCE_EVENT) event.m_PvEMode = AllianceMaps::OfEvent(event);
    else if (event.coopTargets) event.m_PvEMode = Make<CoopProgressionData>(event);
    else if (!event.Role(EventBoard::Fight).rewards.empty()) event.m_PvEMode = Make<ChainProgressionData>(event);
    else event.m_PvEMode = Make<PvEProgressionData>(event);
    event.m_PvEMode->InitFromSO();
    event.m_PvEMode->Load(event.savedMapProgress);
}

void EventManager::LoadPVE_EventEpisodeData(EventData& event) {
    if (event.missionData.empty()) return;
    if (event.m_PvEMode) event.m_PvEMode->FollowLevel();
    if (event.m_episodeData) return;
    EventChance chance(event.league);
    LoadMap(event);
}

// A difficulty must ask for at most twice the strength of the best team that the player may send.
bool EventManager::IsInReach(EventData& event) {
    LoadPVE_EventEpisodeData(event);
    const PlayerData& player = *PlayerData::Instance;
    const std::size_t places = std::size_t(player.m_teamSystem->GetTeam(event.mode)->GetUnlockedSlotCount());
    auto best = player.AllCharacters();
    std::erase_if(best, [&](auto& robot) { return event.modeData && !event.modeData->GetEligible(robot); });
    best.resize(std::min(best.size(), places));
    const float strength = 2 * CharacterDetails::GetTeamRating(best, best, event.mode);
    for (int i = 0; event.m_episodeData && i < event.m_episodeData->GetValidDifficultyCount(); ++i)
        if (float(event.m_episodeData->GetIdealRating(i, 1)) <= strength) return true;
    return false;
}
