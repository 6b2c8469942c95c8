#include <algorithm>

#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/ScoreCalls.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/ProfileSelectData.h"
#include "player/items/EconomyEvents.h"
#include "progression/MapEvents.h"
#include "progression/PlayerProfileData.h"
#include "ui/events/PanelMenuPlayerEvents.h"

void PlayerProfileData::Save(bool bForced) {
    const PlayerData* player = PlayerData::Instance;
    if (!player) return;
    UpdateMyProfileData();
    std::string profile = Pack(), selectData = player->m_profileSelectData->Pack();
    bool news = bForced || profile != sentProfile_ || selectData != sentSelectData_;
    if (!news || !QV_SignedIn::IsInitialized()) return;
    if (!Online()) return;  // otherwise the profile would count as sent
    AskService(UpdateProfile::Own({{"extras", profile}, {"customData", selectData}}));
    if (QV_SignedIn::Player()->profileScores->hp != double(totalBaseHeroRating))
        SendProfileScores({{"hp", std::to_string(totalBaseHeroRating)}});
    sentProfile_ = std::move(profile);
    sentSelectData_ = std::move(selectData);
    saveTime_ = GameClock::Seconds();
}

void PlayerProfileData::SendSoon() {
    if (Mine) Mine->saveTime_ = 0;
}
[[maybe_unused]] static const bool listens =
    (EconomyEvents::OnRobotUpgraded.Add(
         [](const CharacterDetails&, const EconomyEvents::Upgrade&) { PlayerProfileData::SendSoon(); }),
     PanelMenuPlayerEvents::OnFaceChangedEvent.Add(&PlayerProfileData::SendSoon),
     MapEvents::OnEndReached.Add(
         [](MapProgress&, MapEnd, const MapEvents::Rewards&) { PlayerProfileData::SendSoon(); }),
     true);

void PlayerProfileData::Update() {
    const GameVariables& rules = GameVariables::Instance();
    int seconds =
        std::max({rules.m_allianceData.PlayerProfileUpdateTime, rules.Calculation.custom_data_refresh_time_sec, 20});
    if (GameClock::Seconds() - GameClock::Past(saveTime_) < seconds) return;
    saveTime_ = GameClock::Seconds();
    Save();
}
