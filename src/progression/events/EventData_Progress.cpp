#include <algorithm>

#include "core/ItemCategory.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_League.h"
#include "player/items/RwdData.h"
#include "progression/EpisodeData.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventData.h"
#include "progression/events/EventRecords.h"

void EventData::SetupProgress() {
    if (progressRewards().empty()) return;
    scoreMin = std::min(0.0, progressRewards().front()->Limit());
    scoreMax = progressRewards().back()->Limit();
}
double EventData::ScoreMax() const { return progressRewards().empty() ? 0 : progressRewards().back()->Limit(); }

Ptr<RwdData> EventData::CurrentProgressReward() const {
    // A negative index becomes a huge one, and so is outside the list, too.
    auto index = std::size_t(currentRewardIndex);
    return index < progressRewards().size() ? progressRewards()[index] : nullptr;
}
double EventData::CurrentProgressScoreMax() const {
    Ptr<RwdData> next = CurrentProgressReward();
    return next ? next->Limit() : 0;
}

int EventData::MilestoneAt(double atRank, double atScore) const {
    int reached = -1;
    for (std::size_t i = 0; i < progressRewards().size(); ++i)
        if (IsEarned(*progressRewards()[i], {nullptr, atRank, atScore})) reached = int(i);
    return reached;
}

void EventData::SetMilestone(int reached) {
    progressRewardIndex = reached;
    currentRewardIndex = std::min(int(progressRewards().size()) - 1, reached + 1);
    progress = scoreMin > -1 && scoreMax > 0 ? float(std::clamp(score / scoreMax, 0.0, 1.0)) : 0;
    double from = currentRewardIndex > 0 ? progressRewards()[std::size_t(currentRewardIndex) - 1]->Limit() : 0;
    double to = CurrentProgressScoreMax();
    currentRewardProgress = to > from ? float(std::clamp((score - from) / (to - from), 0.0, 1.0)) : 0;
}

// Whether the player gets rewards for the alliance's milestones. Only members who have won points for the alliance do.
bool EventData::SharesMilestones() const {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    const EventRecords* player = EventRecords::Instance;
    return clan && (clanId.empty() || clanId == clan->id) && player &&
           player->m_AllianceSeasonData->HasPointsIn(LeagueID());
}

// In an alliance's event set, only members who join early get a reward: in the first part of the event's time, which
// counts from its start or from the founding of a younger alliance.
std::int64_t EventData::LastArrival() const {
    const std::int64_t start = league->startTimeStamp, end = league->endTimeStamp;
    if (!IsAllianceEventSet() || !m_episodeData) return end;
    const Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return std::max(start, clan ? clan->creationTime.UnixSeconds() : 0) +
           (end - start) * m_episodeData->m_restrictionPercentage / 100;
}

bool EventData::UpdateProgress(double you_rank, double you_score) {
    // Other members of the alliance win points, too. So the place may change while the score stays.
    const bool isMoved = mode == eGameMode::ALLIANCE_SEASONS && you_rank != -1 && you_rank != rank;
    if (progressRewards().empty() || you_score == -1 || (you_score == score && !isMoved)) return false;
    // A shared opponent may have fallen since the last update, which makes its milestone new.
    int before = std::min(progressRewardIndex, MilestoneAt(rank, score)), now = MilestoneAt(you_rank, you_score);
    // A first score that comes with a rank is from the leaderboard. It may be old, and only new to this device. Then
    // only the last milestone is rewarded. After a first fight, all milestones that it has passed are rewarded.
    const bool mayBeOld = score < 0 && you_rank >= 0;
    int first = std::max(mayBeOld ? now : before + 1, paidRewardIndex + 1);
    if ((mode == eGameMode::ALLIANCE_SEASONS || IsAllianceEventSet()) && !SharesMilestones()) first = now + 1;
    List<RwdData> reached;
    for (int i = std::max(0, first); i <= now; ++i) reached.push_back(progressRewards()[std::size_t(i)]);
    rank = you_rank, score = you_score;
    localScore = score > 0 && IsScoreLessMinScoreForLB(score) ? score : -1;
    SetMilestone(now);
    if (Ptr<QV_Clan> clan = QV_SignedIn::Clan()) clanId = clan->id;
    if (!reached.empty()) OnProgressLimitCrossed(*this, reached, before, now);
    SaveProgress();
    return true;
}

std::vector<RewardItem> EventData::WithOrigin(std::vector<RewardItem> items, int milestone) const {
    std::string source = milestone < 0 ? LeagueID() : fmt::format("{}_{}", LeagueID(), milestone);
    int index = 0;
    for (RewardItem& item : items)
        if (item.m_ItemCategory == eItemCategory::ALLIANCE_POINT_MULTIPLIER)
            item.m_override_id = fmt::format("{};{};{};{};{};{};", Number(item.m_ItemCategory), item.m_subType1,
                                             item.m_subType2, QV_SignedIn::OB_ID(), source, index++);
    return items;
}

void EventData::SetPreviousScore(double you_rank, double you_score, int index, double loc_score) {
    if (progressRewards().empty()) return;
    if (index == -1 && you_rank != -1 && you_score != -1) index = MilestoneAt(you_rank, you_score);
    score = you_score, rank = you_rank, localScore = loc_score;
    SetMilestone(std::min(index, int(progressRewards().size()) - 1));
}
