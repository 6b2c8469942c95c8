#include "progression/FightInfo.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "engine/scene/Time.h"

Event<> FightDataCollection::onTimerOverEvent;

FightInfo FightInfo::StartFight() const {
    FightInfo fight;
    fight.m_eMatchType = m_eMatchType;
    fight.m_NoOfRound = m_NoOfRound;
    fight.m_RoundTime = m_RoundTime;
    fight.m_RoundEndTime = m_RoundEndTime;
    fight.m_currentRoundNumber = 1;
    if (IsBestOfNRoundMatch()) fight.m_NoOfRoundSRequiredToWin = m_NoOfRound / 2 + 1;
    return fight;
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
