#pragma once
#include <string>
#include <string_view>

#include "online/records/QV_Types.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"
#include "progression/versus/SquadIncome.h"
#include "robots/SquadInfo.h"

class PvPOpponentUserData;
class QV_Session;

// The run against a rival: his whole line of defence, one robot after the other, on a map. What a fight has cost is
// missing in the next. Beside it the player's own line, which earns respect while others try to beat it.
class PvPRivalProgressionData : public MapProgress {
public:
    static PvPRivalProgressionData& Current();  // the player's
    // He has come far enough. No switch closes the mode besides: it is as finished as the others.
    static bool IsOpen();
    // --- the run
    bool m_bPvpRivalSessionOn = false;        // is under way
    Ptr<PvPOpponentUserData> m_opponentData;  // whom it is against; stays until the next one
    std::string m_activeSessionId;            // of the lost fight that it avenges
    int pointsPromised = 0;  // for all of it, however strong the player's robots become on the way; 0 without a run
    void Begin(Ptr<PvPOpponentUserData> rival, const std::string& avenges);
    std::string HowFar() const;           // "2 of 5 beaten"
    const Reward& RunReward() const;      // for beating all of them
    static List<QV_Session> Revenges();   // the fights that others have won against the player's line, the last first
    static List<QV_Session> HeldRaids();  // those that it has held out, in the same order
    static SquadInfo FaceOf(const QV_Session& raid);  // the robot by which he who has attacked is shown

    // --- the player's own line
    SquadIncome Income;
    int totalInomeEarnedThroughDefense = 0;
    double GetSquadCoins() const;  // what the line earns in a period
    void OnDefenseChanged();
    bool HasIncome();   // to be taken now
    int ClaimIncome();  // the respect that it has brought

    // --- the map
    eGameMode Mode() const override;
    std::string Title() const override;
    std::string RivalAlliance() const;
    int RivalLevel() const;
    Ptr<EpisodeData> GetCurrentEpisode() const override { return m_episodeData; }
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;
    bool FinishNode() override;
    void ResetProgression() override;  // he gives up: it counts as lost
    void SaveProgress() override;
    Streaks GetStreaks() override;
    const EntryEligibilty* EntryRules() const override;
    static Ptr<EntryEligibilty> Rules();  // who may defend, and so who may attack

    std::string Pack() const;  // fields followed by "a;"
    void Load(std::string_view text);

private:
    void BuildMap();
    void End(bool won);

    Ptr<EpisodeData> m_episodeData;
    EpisodeProgressionData m_episodeProgressionData;
    int streaksInRun_[4] = {};  // wins and losses that only this run knows: whole runs count in the player's record
};
