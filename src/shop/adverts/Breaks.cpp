// The places between two screens where an interstitial may come.
#include <utility>

#include "core/PerRun.h"
#include "progression/StoryModeProgressionData.h"
#include "shop/adverts/Adverts.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/UIManagerEvents.h"

namespace {

constexpr float Delay = 1;

struct Place {
    std::string_view screen, page;  // `page` is empty for a screen without pages
    const char* placement;
};
constexpr Place places[] = {
    {"STORE", "", "store"},
    {"LOOT", "", "loot"},
    {"SQUAD", "SELECT", "headliner"},
    {"EVENTS", "", "events"},  // when the screen opens, but not when the player returns from a map to its list
    {"ALLIANCE", "panelEvents", "events"},
    {"ALLIANCE", "panelWars", "events"},
    {"SOCIAL", "INBOX", "inbox"},
    {"SOCIAL", "INVITES", "inbox"},
    {"RESULTS", "", "FightEnd"},  // after a fight that the robots have fought by themselves
};

// The player comes from a fight, so a fight page of the alliance opens without an interstitial.
PerRun<bool> comesFromFight;
PerRun<bool> readsResult;  // the player sees the results of a fight that the robots have fought by themselves

void OnPage(std::string_view screen, std::string_view page) {
    const bool isFought = page == "panelEvents" || page == "panelWars";
    if (isFought && std::exchange(static_cast<bool&>(comesFromFight), false)) return;
    for (const Place& place : places)
        if (place.screen == screen && place.page == page) Adverts::ShowInterstitialAd_Delay(place.placement, Delay);
}

// Shows an interstitial when the player is asked for the difficulty of every second episode of a season.
void OnMap(std::string_view screen, std::string_view page) {
    const auto* story =
        screen == "STORY" && page == "SELECT_DIFFICULTY" ? StoryModeProgressionData::Current() : nullptr;
    if (story && story->m_currentEpisodeIndex % 2 == 1) Adverts::ShowInterstitialAd_Delay("episode", Delay);
}

[[maybe_unused]] const bool hearsBreaks = [] {
    using Ui = UIManagerEvents;
    MenuEvents::OnPageShown.Add(&OnPage);
    MenuEvents::OnPageShown.Add(&OnMap);
    // The results of an automatic fight have an interstitial, so the next screen has none.
    Ui::OnMenuUITransitionEvent.Add([](Ui::MenuState screen) {
        comesFromFight = false;
        const bool hasRead = std::exchange(static_cast<bool&>(readsResult), screen == Ui::MenuState::RESULTS);
        if (!hasRead) OnPage(NameOf(screen), "");
    });
    Ui::OnMenuQuitPopupEvent.Add([] { Adverts::ShowInterstitialAd_Delay("exit", Delay); });
    Ui::OnGameUITransitionEvent.Add([](Ui::GameState state) {
        comesFromFight = true;
        if (state == Ui::GameState::RESULTS) Adverts::ShowInterstitialAd("FightEnd");
    });
    return true;
}();

}  // namespace
