#include "screens/versus/PanelMenuVersusModeObject.h"

#include <algorithm>

#include "config/Localization.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusRewards.h"
#include "screens/events/PanelMenuVersusEvents.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/EventPrizes.h"

LAYOUT_CLASS(PanelMenuVersusModeObject);

using Status = QV_LeagueStatus;

void PanelMenuVersusModeObject::EnableMode(Ptr<EventData> data) {
    _data = std::move(data);
    Object().SetActive(true);
    bool isTrio = _data && _data->m_TagPlayerCount == 3;
    const char* place = !_data ? "THE_PIT" : isTrio ? "STADIUM" : "CITY_STREET";
    textureBackground->SetPicture(std::string("03_UI_Assets/TexturesUI/Arenas/") + place);
    labelName->SetText(_data ? _data->league->name : Localize("k_VS_EVENT_1V1"));
    labelDesc->SetText(_data ? _data->league->description : Localize("k_VS_EVENT_1V1_DESC"));
    PanelMenuItemObject::ShowSmallRewards(
        *gridRewards, _data ? EventPrizeList::Best(*_data) : PvPRewardData::Draw(eVersusMode::SINGLE).m_ItemList);
    LoadRecord();
    bool isLocked = _data && !_data->IsPlayerLevelEligible(), isRunning = !_data || _data->Status() == Status::Started;
    textureBackground->SetGray(isLocked || !isRunning);
    objLocked->SetActive(isLocked);
    labelLocked->SetText(
        Localize("k_EVENT_UNLOCKED_LEVEL", _data && _data->modeData ? _data->modeData->unlockLevel : 0));
    buttonEnter->SetActive(isRunning && !isLocked);
    objButtons->SetActive(bool(_data));
    bool isOver = _data && _data->Status() == Status::Completed;
    objTimer->SetActive(_data && !isOver);
    if (_data && !isOver) RestartRoutine("DelayedUpdateEvent", DelayedUpdateEvent());
    else StopRoutine("DelayedUpdateEvent");
}

void PanelMenuVersusModeObject::DisableMode() {
    _data = {};
    StopRoutine("DelayedUpdateEvent");
    Object().SetActive(false);
}

void PanelMenuVersusModeObject::LoadRecord() {
    auto mode = _data ? eVersusMode::TAG : eVersusMode::SINGLE;
    VersusProgressDisplay now = VersusProgressDisplay::Now(mode, _data.Get());
    labelStreak->SetNumber(now.record.streak);
    labelRecord->SetText(fmt::format("{} - {}", now.record.won, now.record.lost));
    objScore->SetActive(bool(_data));
    labelScore->SetNumber(int(now.eventScore));
}

// Counts down to the event's end, or to its beginning.
Routine PanelMenuVersusModeObject::DelayedUpdateEvent() {
    Status status = _data->Status();
    while (_data->league->timeRemaining > 0 && _data->Status() == status) {
        std::string time = QV_AsyncMultiplayer::FormattedTime(std::int64_t(_data->league->timeRemaining));
        labelTimer->SetText(Localize(status == Status::UpComing ? "k_UI_EVENT_BEGINS" : "k_UI_EVENT_ENDS", time));
        co_await Seconds(0.33f);
    }
    PanelMenuVersusEvents::OnVersusEventRefreshEvent(false);
}

void PanelMenuVersusModeObject::OnButton_Select() { PanelMenuVersusEvents::OnVersusEventSelectEvent(_data); }
void PanelMenuVersusModeObject::OnButton_Rewards() { PanelMenuVersusEvents::OnVersusEventRewardsEvent(_data); }
void PanelMenuVersusModeObject::OnButton_Leaderboard() { PanelMenuVersusEvents::OnVersusEventLeaderboardEvent(_data); }
