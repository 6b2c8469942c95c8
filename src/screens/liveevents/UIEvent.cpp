#include "screens/liveevents/UIEvent.h"

#include <algorithm>

#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "online/backend/Ask.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventSides.h"
#include "progression/events/ModeData.h"
#include "screens/items/ItemLook.h"

// How much is done, from 0 to 100. Counts completed difficulties, or nodes on a map with several paths. For an
// alliance's set it is the share that all its battle groups have captured.
static float PercentOf(const EventData& event) {
    const PvEProgressionData* progress = event.m_PvEMode.Get();
    auto* sets = event.IsAllianceEventSet() ? dynamic_cast<const AllianceEventProgressionData*>(progress) : nullptr;
    if (sets) return sets->ActiveEventSet() ? sets->ActiveEventSet()->Explored() : 0;
    int done = 0, all = 0, difficulties = progress ? event.m_episodeData->GetValidDifficultyCount() : 0;
    if (event.pveModeObjective == ePvEEventMode::SINGLE_DIFFICULTY) difficulties = std::min(difficulties, 1);
    for (int i = 0; i < difficulties; ++i) {
        const DifficultyProgressionData& map = *progress->GetDifficultyData(i);
        const bool isBranching = event.m_episodeData->m_IsBranchNode;
        done += isBranching ? map.NodesWon() : map.WasFinished();
        all += isBranching ? map.NodesCount() : 1;
    }
    return all > 0 ? 100 * float(done) / float(all) : 0;
}

UIEvent::UIEvent(const EventData& event)
    : name(event.league->name),
      description(event.league->description),
      progression(PercentOf(event) / 100),
      timestatusTxt(TimeLine(event)),
      percentTxt(Localize("k_EVENT_COMPLETE_PROGRESS", int(PercentOf(event)))) {
    if (!event.modeData) return;
    requiredLevel = event.modeData->unlockLevel;
    amount = event.EntryPrice(0);
    entryCurrencyIcon = ItemLook::GetCurrencyIcon(event.modeData->costType, true);
}

bool UIEvent::HasSet(const EventData& event) {
    const auto* sets = dynamic_cast<const AllianceEventProgressionData*>(event.m_PvEMode.Get());
    return event.IsAllianceEventSet() && sets && sets->ActiveEventSet();
}

std::string UIEvent::TimeLine(const EventData& event) {
    // While an alliance plays a set of maps, the time that is left for the set counts.
    const bool hasSet = HasSet(event);
    if (event.league->IsEndless() && !hasSet) return {};
    auto seconds = std::int64_t(event.m_PvEMode ? event.m_PvEMode->TimeRemaining() : event.league->timeRemaining);
    if (seconds < 1) return Localize("k_EVENT_ENDED");
    bool isToCome = event.Status() == QV_LeagueStatus::UpComing;
    if (!isToCome && event.IsEndlessEvent && !hasSet) return {};
    return Localize(isToCome ? "k_UI_EVENT_BEGINS" : "k_UI_EVENT_ENDS", QVAsyncTimer::FormattedTime(seconds));
}

Routine UIEvent::LoadSides(Ptr<EventData> event, UILabel& label, std::string between) {
    if (event->selectedGroup.empty()) co_return;
    std::vector<EventSide> sides;
    for (eShowType show : EventSides::Of(*event)) {
        Asking board(GetSideBoard::Of(*event, show));
        co_await board;
        if (!*board) co_return;
        sides.push_back({show, std::max(0.0, (**board)->totalScore), NameOf(show) == event->selectedGroup});
    }
    label.SetText(EventSides::Standing(sides, event->league->timeRemaining <= 0, between));
}
