#pragma once
#include <string>
#include <utility>
#include <vector>

#include "core/GameTypes.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"
#include "progression/alliance/war/WarRecords.h"

class EventData;
class OpponentData;

// One of the two maps of a war: the defenders of one alliance stand on it, and the other one's members take place by
// place. All of them share what was done there; each stands at a place of his own.
class WarMapData : public MapProgress {
public:
    // ALLIANCE_WAR: the rival's map, which our members attack. ALLIANCE_DEFENSE: ours.
    explicit WarMapData(eGameMode mode) : mode_(mode) {}

    Ptr<EpisodeData> episodeData;  // none before there is a war
    EpisodeProgressionData m_episodeProgressionData;
    std::vector<WarPlace> Places;  // by node

    void Initialize(const EventData& event);
    void Clear();
    // Who stands where. A place without a defender is held by a robot of the house: by the same one each time, whoever
    // stands elsewhere.
    void PlaceDefenders(const std::vector<ActiveMemberInfo>& members);
    std::vector<float> OwnRobotRatings() const;             // of its robots, by node: the weakest first
    void MergePlaces(const std::vector<WarPlace>& places);  // what others have done there
    void GoToOpenPlace();                                   // where he looks first when he comes back
    bool IsTaken(int node) const { return std::size_t(node) < Places.size() && Places[std::size_t(node)].IsTaken(); }
    int CountTaken() const;
    bool IsAllTaken() const { return !Places.empty() && CountTaken() == int(Places.size()); }
    // Whose robot stands there; null for a robot of the house.
    static const ActiveMemberInfo* DefenderOf(int node, const std::vector<ActiveMemberInfo>& members);
    // The catalogue's robot for one that a member sends; null when there is none. Of some only the rating is known:
    // they have the least stars that reach it.
    static Ptr<CharacterDetails> Known(const CharacterDataSummary& robot);

    eGameMode Mode() const override { return mode_; }
    std::string Title() const override;
    Ptr<EpisodeData> GetCurrentEpisode() const override { return episodeData; }
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;
    Streaks GetStreaks() override;
    const EntryEligibilty* EntryRules() const override;  // for those who attack; guards are free

    static void EndBattle() { FreeRobots(eGameMode::ALLIANCE_WAR); }

    void BeginFight();  // counts as a try, however it ends: also when the program ends first

    // --- after a fight
    void ResetWinStreak() override;  // it was lost
    bool FinishNode() override;      // the place is taken, by the player
    PartTaken PartLeft(const NodeFight& fight) const override;
    void ResetProgression() override {}  // a war map is never left and begun anew
    void SaveProgress() override;        // tells the other members
    void FollowLevel() override;
    int OwnPointsAt(int node) const;  // for which the player has taken it; 0 for a place of others
    // He has won after the war's end. Once: he has to hear why it didn't count.
    bool TakeLateWin() { return std::exchange(hasWonTooLate_, false); }

private:
    void OpenPlaces();
    PartTaken PartLeftAt(int node) const;
    void CountAttempt();  // once a fight, also of one that is over at once
    const eGameMode mode_;
    std::string title_;
    std::vector<Ptr<OpponentData>> ownRobots_;  // its own robots, by node: the weakest first
    std::vector<std::string> guards_;           // who stands there now, as text
    bool isCounted_ = false;                    // the current fight has been counted
    bool isFought_ = false;                     // the other members don't know of it yet
    bool hasWonTooLate_ = false;                // after the war's end
};
