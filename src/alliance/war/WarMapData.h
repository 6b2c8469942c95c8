#pragma once
#include <string>
#include <utility>
#include <vector>

#include "alliance/war/WarRecords.h"
#include "core/GameTypes.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"

class EventData;

// One of the two maps of a war. The defenders of one alliance stand on it, and the members of the other alliance take
// place after place.
class WarMapData : public MapProgress {
public:
    // ALLIANCE_WAR: the rival's map, which the player's alliance attacks. ALLIANCE_DEFENSE: the alliance's own map.
    explicit WarMapData(eGameMode mode) : mode_(mode) {}

    Ptr<EpisodeData> episodeData;  // null without a war
    EpisodeProgressionData m_episodeProgressionData;
    std::vector<WarPlace> Places;  // by node

    void Initialize(const EventData& event);
    void Clear();
    // Puts the members' robots on their places. A place without a defender is held by one of the map's own robots.
    void PlaceDefenders(const std::vector<ActiveMemberInfo>& members);
    std::vector<float> OwnRobotRatings() const;  // one for each node, rising along the map; 0 for nodes without a robot
    void MergePlaces(const std::vector<WarPlace>& places);
    void GoToOpenPlace();  // moves the player to a place that can be attacked
    bool IsTaken(int node) const { return std::size_t(node) < Places.size() && Places[std::size_t(node)].IsTaken(); }
    int CountTaken() const;
    bool IsAllTaken() const { return !Places.empty() && CountTaken() == int(Places.size()); }
    // The member whose robot stands there; null for one of the map's own robots.
    static const ActiveMemberInfo* DefenderOf(int node, const std::vector<ActiveMemberInfo>& members);
    // The catalogue's robot for one that a member has sent; null if there is none.
    static Ptr<CharacterDetails> Known(const CharacterDataSummary& robot);

    eGameMode Mode() const override { return mode_; }
    std::string Title() const override;
    Ptr<EpisodeData> GetCurrentEpisode() const override { return episodeData; }
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;
    Streaks GetStreaks() override;
    const EntryEligibilty* EntryRules() const override;  // rules for attackers; defenders have none

    static void EndBattle() { FreeRobots(eGameMode::ALLIANCE_WAR); }

    void OnFirstBlow() override;  // counts as an attempt, however the fight ends
    bool IsOver() const override;

    void ResetWinStreak() override;
    bool FinishNode() override;
    PartTaken PartLeft(const NodeFight& fight) const override;
    void ResetProgression() override {}  // a war map is never left and begun anew
    void SaveProgress() override;        // tells the other members how the fight has ended
    void FollowLevel() override;
    int OwnPointsAt(int node) const;  // points for this place if the player has taken it; otherwise 0
    // True only once after a win that came too late for the war.
    bool TakeLateWin() { return std::exchange(hasWonTooLate_, false); }

private:
    void OpenPlaces();
    PartTaken PartLeftAt(int node) const;
    void CountAttempt();  // counts each fight once
    const eGameMode mode_;
    std::string title_;
    std::vector<Ptr<OpponentData>> ownRobots_;  // the map's own robots, by node: the weakest first
    std::vector<std::string> guards_;           // the current defenders as text, to notice changes
    bool isCounted_ = false;                    // the current fight is already in `Attempts`
    bool isFought_ = false;                     // the other members don't know the result of the latest fight yet
    bool hasWonTooLate_ = false;
};
