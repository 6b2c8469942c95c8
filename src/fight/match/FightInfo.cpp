#include "fight/match/FightInfo.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/BoostTypes.h"
#include "core/CharacterTypes.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/match/MatchKinds.h"

Event<> FightDataCollection::onTimerOverEvent;

FightInfo FightInfo::StartFight() const {
    FightInfo fight = *this;
    fight.m_currentRoundNumber = 1;
    if (IsBestOfNRoundMatch()) fight.m_NoOfRoundSRequiredToWin = m_NoOfRound / 2 + 1;
    return fight;
}

bool FightInfo::IsBestOfNRoundMatch() const {
    return m_eMatchType == eMatchType::BestOf3Rounds || m_eMatchType == eMatchType::BestOf5Rounds;
}

void FightInfo::UpdateTimer() {
    if (isTimeOver) return;
    m_currentTime += Time::Delta();
    if (m_RoundTime > m_currentTime) return;
    isTimeOver = true;
    FightDataCollection::onTimerOverEvent();
}

Ptr<const FightDataCollection> FightDataCollection::Current() {
    auto rules = iCDNZuvioJSON::GetObject<FightDataCollection>("12_ProgressionData/FightInfoCollection.json",
                                                               "12_ProgressionData/FightInfoCollection");
    return rules ? rules : Make<FightDataCollection>();
}

const FightInfo* FightDataCollection::GetFightInfo(eMatchType matchType) const {
    auto found = std::ranges::find(m_FightInfoList, matchType, &FightInfo::m_eMatchType);
    return found == m_FightInfoList.end() ? nullptr : &*found;
}

FightInfo FightDataCollection::StartFight(eMatchType matchType) const {
    const FightInfo* info = GetFightInfo(matchType);
    if (!info) info = GetFightInfo(eMatchType::STANDARD);
    return info ? info->StartFight() : FightInfo().StartFight();
}

eRobotType FightInfo::checkBestOfNWinlooseCondition(eRobotType roundWinner) const {
    bool isPlayer = roundWinner == eRobotType::USER_ROBOT;
    if (m_noOfRoundWinByPlayer + isPlayer >= m_NoOfRoundSRequiredToWin) return eRobotType::USER_ROBOT;
    if (m_noOfRoundWinByAI + !isPlayer >= m_NoOfRoundSRequiredToWin) return eRobotType::OPPONENT_ROBOT;
    return eRobotType::NONE;
}

int FightInfo::GetLeadingPlayerNumber() const {
    int lead = m_noOfRoundWinByPlayer - m_noOfRoundWinByAI;
    return lead == 0 ? -1 : lead > 0 ? 1 : 2;
}
