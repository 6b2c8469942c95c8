#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/widgets/Widgets.h"
#include "screens/home/PanelPopupMoreGames.h"
#include "screens/menu/TabBar.h"
#include "screens/settings/PanelMenuSettingMultipleToggleObject.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"
#include "ui/PanelBase.h"

ENUM(eSettingsState, NONE = -1, SETTINGS, COMMANDLIST, SUPPORT, ABOUT)

// What the player can set, in four pages: sound, picture and account; the keys of the fight; help; and about the game.
class PanelMenuSettings : public PanelBase {
public:
    eSettingsState State() const { return _state; }
    void ChangeState(eSettingsState newState);

    HANDLER(OnButton_Switch);
    HANDLER(OnButton_Language);
    HANDLER(OnButton_ResetSettings);
    HANDLER(OnButton_ChangeUserName);
    HANDLER(OnButton_Social);  // an account that follows the player to other machines
    HANDLER(OnDeleteAccountPressed);
    HANDLER(OnButtonDUIDCopyToClipboard);
    HANDLER(OnButton_Link);
    HANDLER(OnButton_Terms);
    HANDLER(OnButton_License);
    HANDLER(OnButton_Privacy);

protected:
    VALUE(eSettingsState, _state, eSettingsState::NONE);
    WIDGET(PanelMenuSettingsToggleObject, toggleMusic);
    WIDGET(PanelMenuSettingsToggleObject, toggleSFX);
    WIDGET(PanelMenuSettingsToggleObject, toggleCommentary);
    WIDGETS(UIProgressBar, sliderVolume);  // music, commentary, effects
    WIDGET(PanelMenuSettingsToggleObject, toggleBatterySaver);
    WIDGET(PanelMenuSettingsToggleObject, toggleFullscreen);
    WIDGET(PanelMenuSettingsToggleObject, toggleLarger);
    WIDGET(PanelMenuSettingsToggleObject, toggleReminders);
    WIDGET(PanelMenuSettingsToggleObject, togglePlace);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleGraphics);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleResolution);
    WIDGET(UILabel, labelLanguage);
    WIDGET(SceneObject, objNextLanguage);
    WIDGET(UILabel, labelUserName);
    WIDGET(UILabel, labelUserInfo);
    WIDGET(UILabel, labelUserButton);
    WIDGET(UILabel, labelSocial);
    WIDGET(SceneObject, objDeleteAccout);
    WIDGET(UILabel, devStats);
    WIDGET(UILabel, labelVersion);
    WIDGET(ButtonMoreGames, moreGames);
    WIDGET(UIGrid, gridLinks);
    WIDGETS(SceneObject, objLinks);
    VALUE(std::vector<std::string>, linkTerms);  // texts that hold a web address; a link without one is not shown

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    bool OnAttemptSubNavigation(int index);
    struct Switch;
    static const std::vector<Switch>& Switches();
    void ShowSwitches(bool instant);
    void ShowQuality();
    void OnVolume(std::size_t kind, float volume);
    void ShowAccount();
    void ShowLinks();
    void OnButtonGraphics(int index);
    void OnButtonResolution(int index);
    void ShowText(const char* title, const char* text);
    Routine DelayedReset();
    static std::string IdsToShow();
    static std::string IdsToCopy();
    TabBar tabs;
};
