#include "screens/home/PanelMenuHomeObjectives.h"

#include "characters/GameParts.h"
#include "config/Localization.h"
#include "online/records/QV_League.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "progression/events/EventData.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "screens/events/PanelMenuObjectivesEvents.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuHomeObjectives);
LAYOUT_CLASS(PanelMenuHomeQuest);

void PanelMenuHomeObjectives::EnableObjectives() {
    const QuestSystemManager& quests = *QuestSystemManager::Instance;
    Object().SetActive(quests.GetValidSeasonQuest());
    int waiting = quests.GetSeasonQuestBadgeCount(GameParts::SeasonPassOwned());
    objBadge->SetActive(waiting > 0);
    labelBadge->SetNumber(waiting);
    RestartRoutine("DelayedUpdateObjectives", DelayedUpdateObjectives());
}

Routine PanelMenuHomeObjectives::DelayedUpdateObjectives() {
    while (Quest* season = QuestSystemManager::Instance->GetValidSeasonQuest()) {
        auto left = std::int64_t(season->Event().league->timeRemaining);
        labelTimer->SetText(QVAsyncTimer::FormattedTime(left));
        co_await Seconds(0.25f);
    }
    Object().SetActive(false);  // it is over
}

void PanelMenuHomeObjectives::OnButton_Season() { UIManager::Instance->ShowObjectives(eObjectivesState::SEASON); }

void PanelMenuHomeQuest::EnableQuest() {
    const QuestSystemManager& quests = *QuestSystemManager::Instance;
    int all = int(quests.GetAllValidQuests().size()), fresh = quests.GetNewQuestCount();
    Object().SetActive(all > 0);
    labelQuests->SetText(Localize("k_HOME_QUESTS", all));
    objBadge->SetActive(fresh > 0);
    labelBadge->SetNumber(fresh);
}

void PanelMenuHomeQuest::OnButton_Quests() { UIManager::Instance->ShowObjectives(eObjectivesState::QUEST); }
