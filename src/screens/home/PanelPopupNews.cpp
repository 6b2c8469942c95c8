#include "screens/home/PanelPopupNews.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/records/QV_League.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/EventPrizes.h"
#include "screens/story/StoryTitles.h"
#include "ui/UIManager.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupNewsEvent);
LAYOUT_CLASS(PanelPopupNewsUpdateObject);
LAYOUT_CLASS(PanelPopupNewsUpdate);

namespace {

void CloseNews(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    if (button != PopupButtonClick::CloseButtonClick && popup) popup->ClosePopup(true);
}

}  // namespace

// ---- a live event ----

void PanelPopupNewsEvent::Open(const EventData& event) {
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupNewsEvent>(
        "PanelPopupNewsEvent", "PVE_EVENT", [](const std::string& tag, PopupButtonClick button, PopUpBase* shown) {
            CloseNews(tag, button, shown);
            if (button == PopupButtonClick::RightButtonClick)
                UIManager::OnMenuUITransitionEvent(UIManager::MenuState::EVENTS);
        });
    if (popup) popup->ShowPopup(event);
}

void PanelPopupNewsEvent::ShowPopup(const EventData& event) {
    UISounds::Play("Popup");
    labelEvent->SetText(UILabel::Plain(event.league->name));
    labelInfo->SetText(UILabel::Plain(event.league->description));
    if (event.m_episodeData) textureEvent->SetPicture(StoryTitles::Picture(*event.m_episodeData));
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, EventPrizeList::Best(event));
}

// ---- a new version ----

void PanelPopupNewsUpdateObject::EnableInfo(int index, const std::string& text) {
    labelInfo->SetText(text);
    dotSprite->SetActive(index > 0);
}

void PanelPopupNewsUpdate::Open(const std::string& descKey) {
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupNewsUpdate>("PanelPopupNewsUpdate", "", CloseNews);
    if (popup) popup->ShowPopup(Localize(descKey));
}

void PanelPopupNewsUpdate::ShowPopup(const std::string& text) {
    UISounds::Play("Popup");
    int index = 0;
    for (const std::string& line : Split(text, "^")) {
        auto* row = Layout::Create<PanelPopupNewsUpdateObject>("03_UI_Assets/Prefabs/Popup/PanelPopupNewsUpdateObject",
                                                               &tableInfo->Object());
        if (row) row->EnableInfo(index++, line);
    }
    tableInfo->Reposition();
}
