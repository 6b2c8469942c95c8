#include "progression/quests/QuestSystemManager.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "core/GachaTypes.h"
#include "core/LaunchEvents.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "player/QuestCallbackManager.h"
#include "player/items/SeasonPass.h"
#include "player/items/XpLevels.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/quests/Quest.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

using Kind = eQuestTaskTypes;

static List<EventData> QuestEvents(QV_LeagueStatus status) {
    if (!EventManager::Instance) return {};
    List<EventData> events = EventManager::Instance->GetEvents(eGameMode::QUEST, status);
    std::erase_if(events, [](auto& event) { return !event->m_ThisEventQuest; });
    return events;
}
static List<EventData> RunningQuests() { return QuestEvents(QV_LeagueStatus::Started); }

void QuestSystemManager::Initialize() {
    HearFights();
    HearUpgrades();
    QuestCallbackManager& game = QuestCallbackManager::Instance();
    game.m_OnGachaOpen.Add(this, [this](const std::vector<GachaType>& opened) {
        for (GachaType type : opened) Tell(TaskEvent::Of(Kind::OPEN_LOOTCASE, {type}));
    });
    game.m_OnUseItem.Add(
        this, [this](eItemCategory item, int count) { Tell(TaskEvent::Of(Kind::USE_ITEM, {item}, float(count))); });
    game.m_onEpisodeComplete.Add(this,
                                 [this](eGameMode mode) { Tell(TaskEvent::Of(Kind::EPISODE_COMPLETION, {mode})); });
    game.m_StoryEpisodeCompleted.Add(this, [this](int story, int season, int episode) {
        Tell({Kind::COMPLETE_SP_STORY_EPISODE, {story, season, episode}});
    });
}

void QuestSystemManager::HearFights() {
    QuestCallbackManager& game = QuestCallbackManager::Instance();
    game.m_OnP1WinAgainst.Add(
        this, [this](eCharacterNames name, eRarity rarity, eCharacterColors color, eGameMode mode, eShowType show) {
            Tell(TaskEvent::Of(Kind::FIGHT_WIN_AGAINST_OPP, {name, rarity, color, mode, show}));
        });
    game.m_OnP1Win.Add(this, [this](eCharacterNames name, eRarity rarity, eCharacterColors color, eGameMode mode,
                                    eFightType fight, eShowType show, eMatchType match) {
        Tell(TaskEvent::Of(Kind::FIGHT_WIN_FIGHT_TYPE, {name, rarity, color, mode, fight, show, match}));
    });
    game.m_OnSpecialDone.Add(
        this, [this](eCardTier tier, bool isAnswer, eGameMode mode, eCharacterNames name, eRarity rarity) {
            TaskEvent done = TaskEvent::Of(Kind::PERFORM_SPECIALS, {tier, mode, name, rarity});
            done.isAnswer = isAnswer;
            Tell(done);
        });
    game.m_OnDamageDone.Add(this, [this](float damage, eGameMode mode, eCharacterNames name, eRarity rarity) {
        Tell(TaskEvent::Of(Kind::INFLICT_DAMAGE, {mode, name, rarity}, damage));
    });
}

void QuestSystemManager::HearUpgrades() {
    QuestCallbackManager& game = QuestCallbackManager::Instance();
    game.m_OnLevelUpFromTo.Add(
        this, [this](eCharacterNames name, eRarity rarity, eCharacterColors color, eShowType show, int from, int to) {
            Tell(TaskEvent::Of(Kind::CHAR_LVL_UP, {name, rarity, color, show}, float(to - from)));
        });
    game.m_OnRankUp.Add(this,
                        [this](eCharacterNames name, eRarity rarity, eCharacterColors color, eShowType show, int) {
                            Tell(TaskEvent::Of(Kind::CHAR_RANK_UP, {name, rarity, color, show}));
                        });
    game.m_OnCharOverdrive.Add(this, [this](eCharacterNames name, eRarity rarity, int steps) {
        if (auto robot = CharMasterCollection::Instance().GetCharacter(name, rarity))
            Tell(TaskEvent::Of(Kind::OVERDRIVE_CHAR, {name, rarity, robot->m_characterColors, robot->m_ShowType},
                               float(steps)));
    });
}

void QuestSystemManager::Tell(const TaskEvent& done) {
    const List<EventData> running = RunningQuests();
    if (GameSwitches::IsLocalProfile && running.empty()) Keep(done);
    for (auto& event : running) event->m_ThisEventQuest->OnEvent(done);
}

// The same action is stored only once, with a counter. The damage of hits always differs, so it is counted in units of
// 100.
void QuestSystemManager::Keep(TaskEvent done) {
    constexpr float Piece = 100;
    double times = done.kind == Kind::INFLICT_DAMAGE ? std::exchange(done.amount, Piece) / Piece : 1;
    auto same = std::ranges::find(doneWithoutAccount_, done, &Action::each);
    if (same == doneWithoutAccount_.end()) doneWithoutAccount_.push_back({done, times});
    else same->times += times;
    if (LaunchEvents::State() == eGameState::MENU)
        SaveChanges::Changed(SaveChanges::PROGRESSION);  // during a fight, the action is saved with the fight
}

engine::Json QuestSystemManager::Pack() const { return engine::ToJson(doneWithoutAccount_); }
void QuestSystemManager::Load(const engine::Json& saved) {
    doneWithoutAccount_ = engine::FromJson<std::vector<Action>>(saved).Or({});
}

// Takes part in the quest. The event that the player has chosen stays the current one.
static void Join(const Ptr<EventData>& quest) {
    EventManager& events = *EventManager::Instance;
    Ptr<EventData> chosen = events.currentEvent;
    events.SelectEvent(quest);
    events.currentEvent = chosen;
}

void QuestSystemManager::UpdateQuestTasksTimers() {
    bool hasCounted = false;
    for (auto& event : QuestEvents(QV_LeagueStatus::None)) {
        if (event->Status() == QV_LeagueStatus::Started) {
            if (!event->bIsSelected) Join(event);
            for (const Action& done : doneWithoutAccount_)
                for (int left = int(done.times); left > 0; --left) event->m_ThisEventQuest->OnEvent(done.each);
            hasCounted = true;
        }
        event->m_ThisEventQuest->Settle();
    }
    if (!hasCounted || doneWithoutAccount_.empty()) return;
    doneWithoutAccount_.clear();
    SaveChanges::Changed(SaveChanges::PROGRESSION);
    PanelMenuObjectivesEvents::OnQuestRefreshEvent();
}

void QuestSystemManager::OnFightEnd() {
    for (auto& event : QuestEvents(QV_LeagueStatus::None)) event->m_ThisEventQuest->Settle();
}

// The quest that ends first comes first.
List<EventData> QuestSystemManager::GetAllValidQuests() const {
    List<EventData> quests = RunningQuests();
    std::erase_if(quests, [](auto& event) { return event->objQuestMode == eQuestType::SEASON_PASS_QUEST; });
    return quests;
}

Quest* QuestSystemManager::GetValidSeasonQuest() const {
    for (auto& event : RunningQuests())
        if (event->objQuestMode == eQuestType::SEASON_PASS_QUEST) return event->m_ThisEventQuest.Get();
    return nullptr;
}

int QuestSystemManager::GetNewQuestCount() const {
    if (!Quest::AreShown()) return 0;
    return int(std::ranges::count_if(GetAllValidQuests(), [](auto& event) {
        const Quest& quest = *event->m_ThisEventQuest;
        return !quest.m_QuestVisited && !quest.IsDone();  // the player has already read about finished ones
    }));
}

int QuestSystemManager::GetBadgeCount() const {
    return GetNewQuestCount() + GetSeasonQuestBadgeCount(SeasonPass::IsOwned());
}

int QuestSystemManager::GetRewardCount(bool passOwned) const {
    const Quest* season = GetValidSeasonQuest();
    return season && Quest::AreShown() ? season->GetClaimCount(passOwned) : 0;
}

int QuestSystemManager::GetSeasonQuestBadgeCount(bool passOwned) const {
    const Quest* season = GetValidSeasonQuest();
    return season && Quest::AreShown() ? std::max<int>(GetRewardCount(passOwned), !season->m_QuestVisited) : 0;
}
