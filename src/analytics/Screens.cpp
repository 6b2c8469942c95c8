#include <map>

#include "analytics/PlayerState.h"
#include "core/MatchTypes.h"
#include "engine/scene/Loop.h"
#include "online/records/QV_League.h"
#include "player/items/RewardItem.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/versus/VersusBout.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/events/MenuEvents.h"

namespace QVA {
namespace {

using Menu = UIManager::MenuState;

std::map<std::string, std::string, std::less<>> pages;  // the page that each screen has shown last
Menu cameFrom = Menu::NULL_, now = Menu::NULL_;         // `now` is already set while the screen is opening
std::string pageLeft;                                   // the page of `cameFrom` when the player left it

// The page that this screen shows. In front of a map, this may be the choice of a team.
std::string PageOf(Menu menu) {
    const UIManager& ui = *UIManager::Instance;
    bool isMap = menu == Menu::STORY || menu == Menu::EVENTS;
    if (isMap && ui._pnlMenuSquadSelectTeam && ui._pnlMenuSquadSelectTeam->Active()) return "SELECT_TEAM";
    if (isMap && ui._pnlMenuSquadSelect && ui._pnlMenuSquadSelect->Active()) return "SELECT_SQUAD";
    const std::string& page = pages[std::string(NameOf(menu))];
    if (page == "SELECT_DIFFICULTY") return "SELECT_EPISODE";  // the difficulty has no name of its own in the reports
    return page == "SELECT_BATTLEGROUP" ? "" : page;           // nobody is on a map while choosing a battle group
}

const Topic follow([] {
    engine::OnReset([] { pages.clear(), cameFrom = now = Menu::NULL_, pageLeft.clear(); });
    UIManagerEvents::OnScreenChangeEvent.Add(&Listener(), [](Menu from, Menu to) {
        pageLeft = PageOf(from);
        cameFrom = from, now = to;
    });
    MenuEvents::OnPageShown.Add(&Listener(), [](std::string_view screen, std::string_view page) {
        pages.insert_or_assign(std::string(screen), std::string(page));
    });
});

std::string EventPlace(bool onlyName) {
    const Ptr<EventData>& event = MapPosition::Current().m_PvEEvent;
    if (!event || !event->league) return {};
    const MapProgress* progress = event->PvEModeData().Get();
    std::string place = "EV" + event->league->id;
    if (onlyName || !progress || progress->m_currentDifficultyIndex < 0) return place;
    return fmt::format("{}_NODE{}_{}", place, progress->m_currentNodeIndex,
                       Value(eDifficulty(progress->m_currentDifficultyIndex)).Text());
}

std::string Describe(Menu menu, std::string page, bool onlyName, Form form) {
    std::string place;
    bool isOnMap = page.starts_with("SELECT");
    if (menu == Menu::STORY && isOnMap && !onlyName) place = GetStoryModeStatus({}, StoryPlace::Now(), Form::Short);
    if (menu == Menu::EVENTS && isOnMap) place = EventPlace(onlyName);
    if (menu == Menu::VERSUS) page = GetPVPModeStatus(VersusBout::Current().mode, form);
    bool hasPages = menu == Menu::SQUAD || menu == Menu::STORY || menu == Menu::VERSUS || menu == Menu::EVENTS ||
                    menu == Menu::LOOT || menu == Menu::SETTINGS;
    std::string text = Value(menu).Text();
    if (hasPages && !page.empty()) text += "|" + page;
    return place.empty() ? text : text + "|" + place;
}

}  // namespace

std::string GetPage(std::string_view screen) {
    auto page = pages.find(screen);
    return page == pages.end() ? "" : page->second;
}

std::string GetCurrentScreen(bool onlyName) {
    if (UIManager::State() == UIManager::UIState::GAME) return Value(UIManager::StateGame()).Text();
    if (UIManager::State() != UIManager::UIState::MENU || !UIManager::Instance) return Value(UIManager::State()).Text();
    return Describe(now, PageOf(now), onlyName, Form::Long);
}

std::string GetSourceScreen(bool onlyName, Form form) {
    if (!UIManager::Instance) return {};
    // The page is the one that the player has left, but the place on the map is the present one.
    if (cameFrom > Menu::INTRO) return Describe(cameFrom, pageLeft, onlyName, form);
    // After the start of the game and after a fight, the player comes from no screen.
    return UIManager::State() == UIManager::UIState::GAME ? Value(UIManager::StateGame()).Text() : Value(now).Text();
}

}  // namespace QVA
