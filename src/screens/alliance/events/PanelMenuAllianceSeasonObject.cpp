#include "screens/alliance/events/PanelMenuAllianceSeasonObject.h"

#include "alliance/AllianceManager.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "progression/events/FeaturedCharacters.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/PanelPopupAllianceLeaderboard.h"
#include "screens/alliance/events/PanelPopupFeaturedHeadliner.h"
#include "screens/alliance/treasury/PanelPopupMultiplier.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/panels/PanelPopupInfoList.h"

LAYOUT_CLASS(PanelMenuAllianceSeasonObject);

void PanelMenuAllianceSeasonObject::UpdateStanding() {
    if (!_data) return;
    ShowScore(std::max(0.0, _data->Score()));
    labelRank->SetText(_data->Place() > 0 ? FormatText("#{0}", _data->Place()) : "N/A");
    labelMultiplier->SetText(AllianceBoostManager::ShownMultiplier());
    int waiting = AllianceBadges::Multipliers();
    objBadge->SetActive(waiting > 0);
    labelBadge->SetNumber(waiting);
    buttonFeaturedCharacter->SetActive(_data->featuredCharacter && _data->featuredCharacter->IsValid());
}

void PanelMenuAllianceSeasonObject::OnSeasonOver() { PanelMenuEventsEvents::OnEventsRefreshEvent(); }

void PanelMenuAllianceSeasonObject::Explain(bool isLesson) {
    constexpr std::size_t LessonPages = 3;
    std::vector<std::string> keys = AllianceManager::GetSeasonInfoKeys(),
                             pictures = AllianceManager::GetSeasonInfoTextures();
    if (isLesson) keys.resize(LessonPages), pictures.resize(LessonPages);
    PopupManager::Open<PanelPopupInfoList>().ShowPopup(Localize("k_POP_AL_SEASON_TITLE"), keys, pictures, isLesson);
}

void PanelMenuAllianceSeasonObject::OnButton_Rewards() { PanelPopupEventRewards::Open(_data); }
void PanelMenuAllianceSeasonObject::OnButton_Leaderboard() { PanelPopupAllianceLeaderboard::Open(_data); }
void PanelMenuAllianceSeasonObject::OnButton_FeaturedCharacter() {
    PanelPopupFeaturedHeadliner::Open(*_data->featuredCharacter, _data->featuredHeadlinerOffer);
}
void PanelMenuAllianceSeasonObject::OnButton_Multipliers() { PanelPopupMultiplier::Open(); }
