#include "OnService.h"

#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "engine/widgets/UIInput.h"
#include "online/records/QV_Types.h"
#include "online/service/QV_AsyncSavedData.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "save/PlayerSaveData.h"
#include "save/SaveFile.h"
#include "save/SyncInfo.h"
#include "screens/frame/UIManager.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuEventsEvents.h"

void OnService::HearOfAnotherSave() {
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    PlayerSaveData::Flush();
    Json save = Json::Parse(SaveFile(Files::DataFolder() + "/player.save").Read().Or({})).Or({});
    SyncInfo info(save["syncInfo"].Text());
    info.progression += 1, info.device = "the other", info.Play();
    save.Set("syncInfo", info.Pack());
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent({{"gameData", Crypto::Base64(save.Print())}, {"JsonSave", "1"}});
}

bool OnService::OpenEvents(int level) {
    if (!Start()) return false;
    Reach(level);
    if (!PressEvents()) return false;
    if (ShownWithin("PanelPopupLogin", 3)) {
        engine::RunFrames(30);
        UIInput::Selected()->Type("Rusty");
        if (!Press("PanelPopupLogin", "OnButton_Create")) return false;
    }
    return ShownWithin("PanelMenuEventsObject", 30);
}
bool OnService::PressEvents() {
    auto isFree = [this] {
        PopupManager::Instance->AttemptClosePopup();  // closes popups about new levels
        return ui.CanPress("PanelMenuNavigation", "Nav_4");
    };
    return RunUntil(isFree, 20) && ui.Press("PanelMenuNavigation", "Nav_4");
}
bool OnService::OpenMap(bool isLong) {
    engine::RunFrames(60);
    auto events = EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
    auto ofSome = [](auto& event) {
        return event->m_episodeData && event->m_episodeData->GetDifficulty(0).Nodes.size() > 2 &&
               !event->m_episodeData->m_IsBranchNode;
    };
    auto found = std::ranges::find_if(events, ofSome);
    if (isLong && found == events.end()) return false;
    if (isLong) PanelMenuEventsEvents::OnSelectEventEvent(*found);
    else if (!Press("PanelMenuEventsObject", "OnButton_Select")) return false;
    engine::RunFrames(60);
    if (ui.Find("PanelMenuDifficultyObject")) Press("PanelMenuDifficultyObject", "OnButton_Select");
    return ShownWithin("PanelMenuNodeSelect", 10);
}
