#pragma once
#include <vector>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

enum class eBoostID : int;
enum class eMatchType : int;
enum class eRarity : int;
enum class eRobotType : int;

// The rounds of one kind of match, and in a fight's own copy how far they have come.
class FightInfo {
public:
    eMatchType m_eMatchType{};
    int m_NoOfRound = 0;
    float m_RoundTime = 0;        // seconds; 0: no clock
    float m_RoundEndTime = 2.5f;  // between the bell and the round-end screen
    float m_currentTime = 0;
    int m_noOfRoundWinByPlayer = 0, m_noOfRoundWinByAI = 0;
    int m_currentRoundNumber = 0;       // from 1
    int m_NoOfRoundSRequiredToWin = 0;  // of a best-of-N match
    bool isTimeOver = false;
    FIELDS(m_eMatchType, m_NoOfRound, m_RoundTime, m_RoundEndTime, m_currentTime, m_noOfRoundWinByPlayer,
           m_noOfRoundWinByAI, m_currentRoundNumber, m_NoOfRoundSRequiredToWin, isTimeOver)

    FightInfo StartFight() const;  // the same rules at the beginning of round 1
    void UpdateTimer();            // each frame of a timed round; tells once when its time is over
    void Reset() { m_currentTime = 0, isTimeOver = false; }
    float GetRemainingTime() const { return m_RoundTime - m_currentTime; }
    bool isTimebase() const { return m_RoundTime > 0; }
    // Which side has won the match if that side wins this round; NONE while it goes on.
    eRobotType checkBestOfNWinlooseCondition(eRobotType roundWinner) const;
    int GetLeadingPlayerNumber() const;  // in round wins: 1, 2, or -1 when level
    bool IsBestOfNRoundMatch() const;
};

// What a full repair between two rounds costs.
struct RarityBasedCost {
    eRarity m_CharRairty{};
    Currency m_Currency;
    FIELDS(m_CharRairty, m_Currency)
};

// The rules of every kind of match.
class FightDataCollection {
public:
    static Event<> onTimerOverEvent;
    static Ptr<const FightDataCollection> Current();  // never empty

    int m_RoundEndScreenWaitTime = 5;
    eBoostID m_BoostToPurchase{};  // offered between rounds
    Currency m_BoostCost;
    std::vector<RarityBasedCost> m_HealthReviveCostRarityBased;
    std::vector<FightInfo> m_FightInfoList;
    FIELDS(m_RoundEndScreenWaitTime, m_BoostToPurchase, m_BoostCost, m_HealthReviveCostRarityBased, m_FightInfoList)

    const FightInfo* GetFightInfo(eMatchType matchType) const;  // the first, or null
    FightInfo StartFight(eMatchType matchType) const;           // a kind without rules of its own has the standard ones
};
