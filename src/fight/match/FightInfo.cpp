#include "fight/match/FightInfo.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/BoostTypes.h"
#include "core/CharacterTypes.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/match/MatchKinds.h"

Event<> FightDataCollection::onTimerOverEvent;

bool FightInfo::IsBestOfNRoundMatch() const {
    return m_eMatchType == eMatchType::BestOf3Rounds || m_eMatchType == eMatchType::BestOf5Rounds;
}

void FightRounds::UpdateTimer() {
    if (isTimeOver) return;
    m_currentTime += Time::Delta();
    if (info.m_RoundTime > m_currentTime) return;
    isTimeOver = true;
    FightDataCollection::onTimerOverEvent();
}

Ptr<const FightDataCollection> FightDataCollection::Current() {
    auto rules = iCDNZuvioJSON::GetObject<FightDataCollection>("12_ProgressionData/FightInfoCollection.json",
                                                               "12_ProgressionData/FightInfoCollection");
    return rules ? rules : Make<FightDataCollection>();
}

FightInfo FightDataCollection::GetFightInfo(eMatchType matchType) const {
    for (eMatchType type : {matchType, eMatchType::STANDARD})
        if (auto found = std::ranges::find(m_FightInfoList, type, &FightInfo::m_eMatchType);
            found != m_FightInfoList.end())
            return *found;
    return {};
}

eRobotType FightRounds::checkBestOfNWinlooseCondition(eRobotType roundWinner) const {
    const int needed = info.m_NoOfRound / 2 + 1;
    bool isPlayer = roundWinner == eRobotType::USER_ROBOT;
    if (m_noOfRoundWinByPlayer + isPlayer >= needed) return eRobotType::USER_ROBOT;
    if (m_noOfRoundWinByAI + !isPlayer >= needed) return eRobotType::OPPONENT_ROBOT;
    return eRobotType::NONE;
}

int FightRounds::GetLeadingPlayerNumber() const {
    int lead = m_noOfRoundWinByPlayer - m_noOfRoundWinByAI;
    return lead == 0 ? -1 : lead > 0 ? 1 : 2;
}
