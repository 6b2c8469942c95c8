#include <glm/geometric.hpp>
#include <optional>
#include <utility>

#include "core/GameTypes.h"
#include "fight/match/FightForm.h"
#include "player/TutorialProgressionData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/tutorial/DueLessons.h"
#include "progression/tutorial/LessonEvents.h"
#include "screens/frame/UIManager.h"
#include "screens/squadselect/PanelMenuSquadSelect.h"
#include "screens/squadselect/PanelMenuSquadSelectTeam.h"
#include "screens/story/PanelMenuStory.h"
#include "screens/tutorial/ShownScreen.h"
#include "screens/tutorial/TutorialManager.h"

using Overlay = PanelTutorialEvents;

namespace {

struct StoryLesson {
    eTutorial step;
    const char *onMap, *beforeFight;
};
constexpr StoryLesson storyLessons[] = {{eTutorial::STORY_1, "k_TUT_STORY_1_1", "k_TUT_STORY_1_2"},
                                        {eTutorial::STORY_2, "k_TUT_STORY_2_1", "k_TUT_STORY_2_2"},
                                        {eTutorial::STORY_3, "k_TUT_STORY_3_0", "k_TUT_STORY_3_1"}};

const StoryLesson* LessonOf(eTutorial step) {
    for (const StoryLesson& lesson : storyLessons)
        if (lesson.step == step) return &lesson;
    return nullptr;
}

PanelMenuSquadSelect* SquadScreen() {
    return ShownScreen<PanelMenuSquadSelect>(UIManager::Instance->_pnlMenuSquadSelect);
}
PanelMenuSquadSelectTeam* TeamScreen() {
    return ShownScreen<PanelMenuSquadSelectTeam>(UIManager::Instance->_pnlMenuSquadSelectTeam);
}

// Hides the elements at the top of the map to make room for the text.
class TopAway {
public:
    explicit TopAway(const PanelMenuStory& story)
        : parts_{story.Object().FindChild("objTitle"), story.Object().FindChild("_episodes")} {
        Show(false);
    }
    ~TopAway() { Show(true); }

private:
    void Show(bool shown) {
        for (auto& part : parts_)
            if (part) part->SetActive(shown);
    }
    Ref<SceneObject> parts_[2];
};

// A hand that taps on an object and follows its movements.
class Hand {
public:
    ~Hand() { Hide(); }
    void Hide() {
        if (std::exchange(isShown_, false)) Overlay::OnTutorialInputEvent("", glm::vec3(0), false);
    }
    void TapOn(const SceneObject* target) {
        if (!target) return Hide();
        if (isShown_ && glm::distance(target->transform.Position(), place_) < 1) return;
        isShown_ = true, place_ = target->transform.Position();
        Overlay::OnTutorialInputEvent("Default", place_, false);
    }

private:
    bool isShown_ = false;
    glm::vec3 place_{};
};

}  // namespace

void TutorialManager::Suggest(const char* key) {
    Overlay::OnTutorialHideEvent(false, false, false);
    Overlay::OnTutorialContinueEvent(false);
    Overlay::OnTutorialTextEvent({key}, false, {});
    Overlay::OnTutorialTextTypeEvent(HostsFace());
    Overlay::OnTutorialBlockEvent(false);
}

Routine TutorialManager::DelayedMenuTutorialStory(eTutorial tutorial) {
    const StoryLesson& lesson = *LessonOf(tutorial);
    co_await BeginMenuTutorial(tutorial);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY);
    Ref<PanelMenuStory> story;  // null if the player is already on the page before the fight
    while (!(story = ShownScreen<PanelMenuStory>(UIManager::Instance->_pnlMenuStory)) && !SquadScreen())
        co_await NextFrame();
    auto page = PanelMenuStory::eStoryState::NONE;
    std::optional<Hand> hand(std::in_place);
    std::optional<TopAway> away;
    while (!SquadScreen()) {
        if (UIManager::StateMenu() != UIManager::MenuState::STORY) co_return hand.reset(), LeaveLesson();
        if (std::exchange(page, story->State()) != story->State()) {
            bool asksHowStrong = page == PanelMenuStory::eStoryState::SELECT_DIFFICULTY;
            bool isMap = page == PanelMenuStory::eStoryState::SELECT_NODE;
            away.reset();
            if (isMap) away.emplace(*story);
            // On the map, robots stand right below the text, which must not cover them.
            if (isMap) Overlay::OnTutorialHeightEvent(378, 120);
            else if (asksHowStrong) Overlay::OnTutorialHeightEvent(320, 232);
            else Overlay::OnTutorialHeightEvent(TextAboveSquad, 130);
            Suggest(asksHowStrong ? "k_TUT_STORY_STRENGTH" : isMap ? lesson.onMap : "k_TUT_STORY_3_0");
        }
        hand->TapOn(story->NextStep());
        co_await NextFrame();
    }
    away.reset();
    Overlay::OnTutorialHeightEvent(378, 120);  // the text covers only the title, because it explains the needle below
    const bool isOfTeams = FightForm::GetFightTagAny(MapPosition::Current().m_currentFight->m_fightType);
    if (tutorial == eTutorial::STORY_3 && !DueLessons::ShowsClasses(*PlayedMap::NodesFight()))
        // This fight can't explain the classes, so the tutorial comes again before another one.
        co_return hand.reset(), EndMenuTutorial(false);
    Suggest(isOfTeams && tutorial == eTutorial::STORY_3 ? "k_TUT_STORY_3_TEAM" : lesson.beforeFight);
    LessonEvents::OnFightWaits(tutorial);
    // If the player enters the fight, EnterLessonsFight() ends the tutorial and stops this routine.
    while (UIManager::Instance->_pnlMenuSquadSelect->Active()) {
        hand->TapOn(UIManager::Instance->_pnlMenuSquadSelect->Object().FindChild("buttonFight"));
        co_await NextFrame();
    }
    hand.reset();
    LeaveLesson();
}

void TutorialManager::EnterLessonsFight() {
    if (!LessonOf(_tutorial)) return;
    StopAllRoutines();
    EndMenuTutorial();
}

// Opens nothing if the player is already choosing a team.
Routine TutorialManager::OpenTeamBuilder() {
    const Ref<PanelBase>& builder = UIManager::Instance->_pnlMenuSquadSelectTeam;
    if (!builder || !builder->Object().IsActive())
        UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::STORY_MODE});
    while (!TeamScreen()) co_await NextFrame();
}

Routine TutorialManager::DelayedMenuTutorialTeam_1() {
    constexpr float belowTeam = -462, belowList = -374;
    co_await BeginMenuTutorial(eTutorial::TEAM_1);
    co_await OpenTeamBuilder();
    Ref<PanelMenuSquadSelectTeam> builder = TeamScreen();
    auto isOpen = [&] { return builder && builder->Active(); };
    auto tell = [&](const char* key, float place, float height) {
        Overlay::OnTutorialHeightEvent(place, height);
        Suggest(key);
    };
    const auto before = builder->Members();
    bool hasChosen = false;
    Hand hand;
    while (isOpen()) {
        const bool isListed = builder->ListActive(), isFull = builder->IsFull(), isFiltering = builder->IsFiltering();
        if (isFiltering) Overlay::OnTutorialHideEvent(true, false, false);  // the text would cover the filters
        else if (isListed) tell("k_TUT_TEAM_1_3", belowList, 104);
        else tell(hasChosen ? "k_TUT_TEAM_1_4" : isFull ? "k_TUT_TEAM_1_1" : "k_TUT_TEAM_1_2", belowTeam, 150);
        while (isOpen() && builder->ListActive() == isListed && builder->IsFull() == isFull &&
               builder->IsFiltering() == isFiltering) {
            const SceneObject* next = hasChosen || isFiltering ? nullptr : builder->NextStep();
            hand.TapOn(next);
            hasChosen |= !next && !isFiltering;  // counts as done if no other robot can be chosen
            co_await NextFrame();
            hasChosen |= builder && builder->Members() != before;
        }
    }
    hand.Hide();
    hasChosen ? EndMenuTutorial() : LeaveLesson();
}
