#pragma once
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"
#include "progression/versus/SquadIncome.h"
#include "robots/SquadInfo.h"

class PvPOpponentUserData;
class QV_Session;

// The run against a rival. The player fights the robots of the rival's defence line on a map, one after the other, and
// damage stays from fight to fight. This class also has the income of the player's own defence line.
class PvPRivalProgressionData : public MapProgress {
public:
    static PvPRivalProgressionData& Current();
    static bool IsOpen();
    static inline Event<bool /*won*/> OnEnded;  // a run against a rival is over, and its robots are repaired
    bool m_bPvpRivalSessionOn = false;
    Ptr<PvPOpponentUserData> m_opponentData;  // the rival of the current run, or of the last one
    std::string m_activeSessionId;            // the attack by the rival that this run avenges; empty for none
    int pointsPromised = 0;                   // respect for winning the run, fixed at its start; 0 without a run
    void Begin(Ptr<PvPOpponentUserData> rival, const std::string& avenges, int points);
    std::string HowFar() const;  // "2 of 5 beaten"
    const Reward& RunReward() const;
    static List<QV_Session> Revenges();   // attacks that have beaten the player's defence line, the latest first
    static List<QV_Session> HeldRaids();  // attacks that the defence line has repelled, the latest first
    static SquadInfo FaceOf(const QV_Session& raid);  // the robot that represents the attacker

    SquadIncome Income;
    int totalInomeEarnedThroughDefense = 0;
    double GetSquadCoins() const;  // respect that the defence line earns in each period
    void OnDefenseChanged();
    bool HasIncome();
    int ClaimIncome();  // gives the player the respect that the defence line has earned, and returns it

    eGameMode Mode() const override;
    std::string Title() const override;
    std::string RivalAlliance() const;
    int RivalLevel() const;
    Ptr<EpisodeData> GetCurrentEpisode() const override { return m_episodeData; }
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;
    bool FinishNode() override;
    void ResetProgression() override;  // the player gives up, which counts as a defeat
    void SaveProgress() override;
    Streaks GetStreaks() override;
    const EntryEligibilty* EntryRules() const override;
    static Ptr<EntryEligibilty> Rules();  // which robots may defend; the same ones may attack

    std::string Pack() const;  // fields followed by "a;"
    void Load(std::string_view text);
    void Saved(TextRecord::Fields& text, PvPOpponentUserData& rival, TextRecord::Part& map, TextRecord::Part& progress,
               TextRecord::Part& outfits);

private:
    void BuildMap();
    void End(bool won);

    Ptr<EpisodeData> m_episodeData;
    EpisodeProgressionData m_episodeProgressionData;
    int streaksInRun_[4] = {};  // wins and defeats in this run; the player's record counts whole runs
};
