#include "screens/liveevents/PanelPopupNewsEvent.h"

#include <algorithm>

#include "config/Localization.h"
#include "economy/ItemBase.h"
#include "engine/resources/Settings.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/PromotionEvent.h"
#include "screens/events/PanelMenuEventsEvents.h"
#include "screens/home/SessionStart.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/PanelMenuEventsObject.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelPopupNewsEvent);

bool PanelPopupNewsEvent::ShowAvailablePriorityPromotion() {
    PromotionEvent* promotions = PromotionEvent::Instance.Get();
    auto promotion = promotions && PopupManager::Instance ? promotions->TakePriority() : std::nullopt;
    if (!promotion) return false;
    if (!promotion->m_EventData) return UIManager::Instance->ShowStoreProduct(promotion->subject, true), true;
    return Open(*promotion->m_EventData, Localize(promotion->DescriptionStr));
}

static std::string ToldKey(const EventData& event) { return "NewsOfEvent_" + event.LeagueID(); }
bool PanelPopupNewsEvent::WasTold(const EventData& event) { return Settings::GetInt(ToldKey(event)) != 0; }

bool PanelPopupNewsEvent::Open(const EventData& event, const std::string& info) {
    auto& popup = PopupManager::Open<PanelPopupNewsEvent>();
    Settings::SetInt(ToldKey(event), 1);
    popup.ShowPopup(event, info);
    return true;
}

void PanelPopupNewsEvent::ShowPopup(const EventData& event, const std::string& info) {
    isVersus = event.mode == eGameMode::PVP_EVENT;
    category = event.category;
    labelEvent->SetText(event.league->name);
    labelInfo->SetText(info);
    PanelMenuEventsObject::ShowPicture(event, *textureEvent, *textureCharacter);
    auto rewards = EventPrizeList::Best(event);
    std::ranges::stable_sort(rewards, {}, [](auto& item) { return ItemBase::GetItemOrder(item.m_ItemCategory); });
    rewards.resize(std::min<std::size_t>(rewards.size(), 3));
    PanelMenuItemObject::ShowRewards(*gridRewards, rewards);
}

void PanelPopupNewsEvent::OnButton_Go() {
    ClosePopup(true);
    SessionStart::End();
    if (!isVersus) PanelMenuEventsEvents::categoryToShow = category;
    UIManager::OnMenuUITransitionEvent(isVersus ? UIManager::MenuState::VERSUS : UIManager::MenuState::EVENTS);
}
