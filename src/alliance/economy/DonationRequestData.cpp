#include "alliance/economy/DonationRequestData.h"

#include "app/GameManager.h"
#include "config/iCDNZuvioJSON.h"
#include "economy/XpLevels.h"
#include "engine/scene/Loop.h"
#include "save/PlayerData.h"
#include "save/PlayerProfileData.h"

bool ItemRequestData::IsOpen() const {
    const XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    std::int64_t reached = DonationFilter == eRequestFilter::XP ? std::int64_t(levels.m_CurrentTotalXp)
                           : DonationFilter == eRequestFilter::LEVEL
                               ? levels.GetCurrentXpLevel()
                               : GameManager::Instance->MyPlayerProfileData()->allianceLoyaltyEarned;
    return reached >= MinValue && (MaxValue < 0 || reached <= MaxValue);
}

const DonationRequestData& DonationRequestData::Get() {
    static DonationRequestData rules;
    static bool isRead = false;
    static const bool resets = (engine::OnReset([] { isRead = false; }), true);
    (void)resets;
    if (!std::exchange(isRead, true)) {
        auto file = iCDNZuvioJSON::GetObject<DonationRequestData>("Alliance/DonationData.txt");
        rules = file ? *file : DonationRequestData();
    }
    return rules;
}
