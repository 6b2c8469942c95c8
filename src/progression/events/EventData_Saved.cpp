#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventRewards.h"
#include "progression/events/EventScores.h"
#include "progression/quests/Quest.h"

Json EventData::GetSaveProgressData() const {
    Json saved = Json::Object({{"timestamp", SaveTimestamp},
                               {"rewarded", int(Rewarded)},
                               {"paidTables", paidTables},
                               {"score", score},
                               {"localScore", localScore},
                               {"rank", rank},
                               {"index", progressRewardIndex},
                               {"paidIndex", paidRewardIndex},
                               {"firstPaidIndex", firstPaidIndex},
                               {"selected", int(bIsSelected)},
                               {"paid", int(IsPaidOnce)},
                               {"MinScoreForLB", MinScoreForLB()},
                               {"eventRewards", CurrentRewards->Pack()}});
    auto put = [&saved](const char* key, std::string text) {
        if (!text.empty()) saved.Set(key, std::move(text));
    };
    put("progression", m_PvEMode ? m_PvEMode->Pack() : savedMapProgress);
    put("scores", scoresData->Pack());
    put("cachedScores", cachedScores->Pack());
    if (coopTargets) put("coopData", coopTargets->Pack());
    if (allianceRivalData) put("rivalData", allianceRivalData->Pack(LeagueID(), EntryPrice(0) < 1));
    put("clan_id", clanId);
    put("selectedGroup", selectedGroup);
    put("group", group);
    if (m_ThisEventQuest) saved.Set("QuestProgression_" + m_ThisEventQuest->Id(), m_ThisEventQuest->Pack());
    return saved;
}

void EventData::LoadSaved(const Json& saved) {
    SaveTimestamp = saved["timestamp"].Long();
    Rewarded = saved["rewarded"].Int() == 1;
    paidTables = saved["paidTables"].Int();
    IsPaidOnce = saved["paid"].Int() == 1;
    clanId = saved["clan_id"].Text(clanId);
    savedMapProgress = saved["progression"].Text();
    cachedScores->Load(saved["cachedScores"].Text());
    scoresData->Load(saved["scores"].Text());
    CurrentRewards->Load(saved["eventRewards"].Text());
    if (coopTargets) coopTargets->Load(saved["coopData"].Text());
    if (allianceRivalData) allianceRivalData->Load(saved["rivalData"].Text());
    UpdateMinScoreLBFromMinScoreConfig(saved["MinScoreForLB"].Double(minScoreForLB), false);
    selectedGroup = saved["selectedGroup"].Text();
    SetGroup(saved["group"].Text(), false);
    int index = saved["index"].Int(-1);
    firstPaidIndex = saved["firstPaidIndex"].Int(0);
    // In a save without "paidIndex", all milestones that were reached count as rewarded.
    paidRewardIndex = saved["paidIndex"].Int(index);
    SetPreviousScore(saved["rank"].Double(-1), saved["score"].Double(-1), index, saved["localScore"].Double(-1));
    if (m_ThisEventQuest) {  // the quest's progress from before this save was read doesn't count any more
        m_ThisEventQuest = engine::Make<Quest>(*this);
        m_ThisEventQuest->LoadData(saved["QuestProgression_" + m_ThisEventQuest->Id()].Text());
    }
    if (m_PvEMode) {
        m_PvEMode->InitFromSO();
        m_PvEMode->Load(savedMapProgress);
    }
}

std::string EventData::ClanRecord() const {
    std::string head = fmt::format("AEV_{}~{}~{}~", LeagueID(), Number(mode), GameClock::Seconds());
    if (mode == eGameMode::ALLIANCE_SEASONS) return head + NumberText(score) + "~" + NumberText(rank);
    if (mode == eGameMode::ALLIANCE_EVENT && !IsAllianceEventSet())
        return head + fmt::format("{}~", Number(pveModeObjective));
    return {};  // event sets have keys of their own in the alliance's data
}

void EventData::SetRewarded(std::optional<EventBoard> table) {
    Rewarded = true;
    paidTables = table ? paidTables | 1 << Number(*table) : 0;
    SaveProgress();
}
