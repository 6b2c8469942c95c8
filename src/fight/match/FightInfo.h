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

struct FightInfo {
    eMatchType m_eMatchType{};
    int m_NoOfRound = 0;
    float m_RoundTime = 0;        // seconds; 0: no time limit
    float m_RoundEndTime = 2.5f;  // seconds between the bell and the round-end screen
    FIELDS(m_eMatchType, m_NoOfRound, m_RoundTime, m_RoundEndTime)

    bool isTimebase() const { return m_RoundTime > 0; }
    bool IsBestOfNRoundMatch() const;
    // Whether each round ends with its time, and the fight goes on until a team is beaten.
    bool HasTimedRounds() const { return isTimebase() && !IsBestOfNRoundMatch(); }
};

struct FightRounds {
    FightInfo info;
    float m_currentTime = 0;  // seconds since the timed round began
    int m_noOfRoundWinByPlayer = 0, m_noOfRoundWinByAI = 0;
    int m_currentRoundNumber = 1;
    bool isTimeOver = false;

    void UpdateTimer();  // call it in each frame of a timed round; raises `onTimerOverEvent` when its time is over
    void Reset() { m_currentTime = 0, isTimeOver = false; }
    float GetRemainingTime() const { return info.m_RoundTime - m_currentTime; }
    // Which side has won the match if `roundWinner` wins this round. NONE: neither has.
    eRobotType checkBestOfNWinlooseCondition(eRobotType roundWinner) const;
    // 1 if the player's side has won more rounds, 2 if the opponent's has, -1 if they are level.
    int GetLeadingPlayerNumber() const;
};

// The price of a robot's full repair between two rounds.
struct RarityBasedCost {
    eRarity m_CharRairty{};
    Currency m_Currency;
    FIELDS(m_CharRairty, m_Currency)
};

class FightDataCollection {
public:
    static Event<> onTimerOverEvent;
    static Ptr<const FightDataCollection> Current();  // never null

    int m_RoundEndScreenWaitTime = 5;
    eBoostID m_BoostToPurchase{};  // the boost that the round-end screen offers
    Currency m_BoostCost;
    std::vector<RarityBasedCost> m_HealthReviveCostRarityBased;
    std::vector<FightInfo> m_FightInfoList;
    FIELDS(m_RoundEndScreenWaitTime, m_BoostToPurchase, m_BoostCost, m_HealthReviveCostRarityBased, m_FightInfoList)

    FightInfo GetFightInfo(eMatchType matchType) const;  // the rules of a standard match if this kind has none
};
