#include "screens/frame/UIManager.h"
#include "ui/events/ScreenBackEvents.h"

const UIManager::MenuScreen& UIManager::ScreenOf(MenuState state) {
    using enum MenuState;
    using UI = UIManager;
    using S = ScreenBackEvents;
    static const MenuScreen screens[] = {
        {{&UI::_pnlMenuIntro, "Menu/PanelMenuIntro"}, INTRO_TOUCH},
        {{&UI::_pnlMenuHome, "Menu/PanelMenuHome"}, HOME, &S::OnHomeBackEvent},
        {{&UI::_pnlMenuSquadInfo, "Menu/PanelMenuSquadInfo"}, SQUAD, &S::OnSquadInfoBackEvent},
        {{&UI::_pnlMenuStory, "Menu/PanelMenuStory"}, STORY, &S::OnStoryBackEvent, &S::OnStoryProgressEvent},
        {{&UI::_pnlMenuAlliance, "Menu/PanelMenuAlliance"},
         ALLIANCE,
         &S::OnAllianceBackEvent,
         &S::OnAllianceEventsProgressEvent,
         true},
        {{&UI::_pnlMenuVersus, "Menu/PanelMenuVersus"}, VERSUS, &S::OnVersusBackEvent, &S::OnVersusProgressEvent, true},
        {{&UI::_pnlMenuEvents, "Menu/PanelMenuEvents"}, EVENTS, &S::OnEventsBackEvent, &S::OnEventsProgressEvent, true},
        {{&UI::_pnlMenuLoot, "Menu/PanelMenuLoot"}, LOOT, &S::OnLootBackEvent},
        {{&UI::_pnlMenuStore, "Menu/PanelMenuStore"}, STORE, &S::OnStoreBackEvent},
        {{&UI::_pnlMenuSettings, "Menu/PanelMenuSettings"}, SETTINGS},
        {{&UI::_pnlMenuSocial, "Menu/PanelMenuSocial"}, SOCIAL, &S::OnSocialBackEvent},
        {{&UI::_pnlMenuObjectives, "Menu/PanelMenuObjectives"}, OBJECTIVES, &S::OnObjectivesBackEvent},
        {{&UI::_pnlGameResults, "Game/PanelGameResults"}, RESULTS},
    };
    static const MenuScreen none{};
    auto row = std::ranges::find(screens, state, &MenuScreen::state);
    return row == std::end(screens) ? none : *row;
}
