#include <cmath>
#include <functional>
#include <string>
#include <vector>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/services/AccountInfo.h"
#include "config/services/DataToSend.h"
#include "engine/base/Enum.h"
#include "engine/input/Feedback.h"
#include "engine/render/Window.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/AsyncGameManager.h"
#include "hub/Permission.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/frontend/SocialBridge.h"
#include "online/records/QV_Player.h"
#include "platform/native/DeviceInfoManager.h"
#include "player/PlayerData.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupMoreGames.h"
#include "screens/menu/TabBar.h"
#include "screens/settings/PanelMenuSettingsToggleObject.h"
#include "screens/start/PanelPopupEula.h"
#include "ui/PanelBase.h"
#include "ui/PlayerFolder.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/settings/GameSettingsData.h"
#include "ui/settings/QualityCheck.h"
#include "ui/settings/ResolutionManager.h"

ENUM(eSettingsState, NONE = -1, SETTINGS, COMMANDLIST, SUPPORT, ABOUT)

// The settings, on four pages: sound, picture and account; keys in a fight; help; and about the game.
class PanelMenuSettings : public PanelBase {
public:
    eSettingsState State() const { return _state; }
    void ChangeState(eSettingsState newState);

    HANDLER(OnButton_Switch);
    HANDLER(OnButton_Language);
    HANDLER(OnButton_ResetSettings) { RestartRoutine("DelayedReset", DelayedReset()); }
    HANDLER(OnButton_ChangeUserName);
    HANDLER(OnButton_Social);  // signs in with an account that can be used on other machines, too
    HANDLER(OnDeleteAccountPressed);
    HANDLER(OnButtonDUIDCopyToClipboard);
    HANDLER(OnButton_OtherSaves) { PlayerSaveData::Instance->OfferOthers(); }
    HANDLER(OnButton_Link);
    // These texts come with the game, so they can be read offline.
    HANDLER(OnButton_Terms) { ShowText("k_EULA_TERMS_BUT", "k_EULA_TERMS_DESC"); }
    HANDLER(OnButton_License) { ShowText("k_EULA_ENDUSER_BUT", "k_EULA_ENDUSER_DESC"); }
    HANDLER(OnButton_Privacy) { ShowText("k_EULA_PRIVACY_BUT", "k_EULA_PRIVACY_DESC"); }

private:
    VALUE(eSettingsState, _state, eSettingsState::NONE);
    WIDGET(PanelMenuSettingsToggleObject, toggleMusic);
    WIDGET(PanelMenuSettingsToggleObject, toggleSFX);
    WIDGET(PanelMenuSettingsToggleObject, toggleCommentary);
    WIDGETS(UIProgressBar, sliderVolume);  // volume of music, commentary and effects
    WIDGET(PanelMenuSettingsToggleObject, toggleBatterySaver);
    WIDGET(PanelMenuSettingsToggleObject, toggleFullscreen);
    WIDGET(PanelMenuSettingsToggleObject, toggleLarger);
    WIDGET(PanelMenuSettingsToggleObject, toggleShaking);
    WIDGET(PanelMenuSettingsToggleObject, toggleReminders);
    WIDGET(PanelMenuSettingsToggleObject, togglePlace);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleGraphics);
    WIDGET(PanelMenuSettingMultipleToggleObject, toggleResolution);
    WIDGET(UILabel, labelLanguage);
    WIDGET(SceneObject, objNextLanguage);
    WIDGET(UILabel, labelUserName);
    WIDGET(UILabel, labelUserInfo);
    WIDGET(UISprite, buttonUser);
    WIDGET(UILabel, labelUserButton);
    WIDGET(UILabel, labelSocial);
    WIDGET(SceneObject, objDeleteAccout);
    WIDGET(UILabel, devStats);
    WIDGET(UIGrid, gridHelp);
    WIDGET(SceneObject, objOtherSaves);
    WIDGET(UILabel, labelVersion);
    WIDGET(UIGrid, gridPictures);
    WIDGET(ButtonMoreGames, moreGames);
    WIDGET(UIGrid, gridLinks);
    WIDGETS(SceneObject, objLinks);
    // Localisation keys of web addresses; a link without an address is hidden.
    VALUE(std::vector<std::string>, linkTerms);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    void ShowCompany();
    void ShowOtherGames();
    bool OnAttemptSubNavigation(int index);
    struct Switch;
    static const std::vector<Switch>& Switches();
    void ShowSwitches();
    void ShowQuality();
    void OnVolume(std::size_t kind, float volume);
    void ShowAccount();
    void ShowLinks();
    void OnButtonGraphics(int index);
    void OnButtonResolution(int index);
    void ShowText(const char* title, const char* text) { PanelPopupEula::Open(title, text); }
    Routine DelayedReset();
    static std::string IdsToShow();
    static std::string IdsToCopy();
    TabBar tabs;
};

LAYOUT_CLASS(PanelMenuSettings);

using Kind = AudioSwitches::Kind;
using S = QV_SignedIn;

namespace {

constexpr int GraphicsLevels[] = {0, 3, 6};  // quality levels of the three options

GameSettingsData& Data() { return *GameSettingsData::Instance; }

std::string OrNA(const std::string& text) { return text.empty() ? "NA" : text; }

}  // namespace

void PanelMenuSettings::InitializePanel() {
    for (std::size_t kind = 0; kind < sliderVolume.size(); ++kind)
        sliderVolume[kind]->OnChange.Add(this, [this, kind](float volume) { OnVolume(kind, volume); });
    toggleGraphics->OnSelect.Add(this, &PanelMenuSettings::OnButtonGraphics);
    toggleResolution->OnSelect.Add(this, &PanelMenuSettings::OnButtonResolution);
    AsyncMessageManager::AsyncUserNameEvent.Add(this, [this](const std::string&) { ShowAccount(); });
    AsyncMessageManager::LinkingSocialAccount.Add(this, [this](bool) { ShowAccount(); });
    Window::OnResize.Add(this, [this](int, int) {
        if (IsShown()) ShowSwitches();
    });
}

void PanelMenuSettings::ChangeState(eSettingsState newState) {
    if (newState == _state) return;
    _state = newState;
    MenuEvents::OnPageShown("SETTINGS", NameOf(newState));
    ShowCompany();
    ShowOtherGames();
}

// Shows the developers' other games, unless they are on the home screen.
void PanelMenuSettings::ShowOtherGames() {
    if (_state != eSettingsState::ABOUT) return;
    if (GameSwitches::Now().m_MoreGamesAtHome) moreGames->Object().SetActive(false);
    else moreGames->UpdateTextures();
    gridPictures->Reposition();
}

void PanelMenuSettings::ShowCompany() {
    if (_state == eSettingsState::SUPPORT || _state == eSettingsState::ABOUT)
        MenuManagerEvents::ShowBesidePage({PlayerData::Instance->m_bestCharacter});
    else MenuManagerEvents::OnCameraTransitionEvent(eMenuView::DEFAULT);
}

bool PanelMenuSettings::OnAttemptSubNavigation(int index) {
    ChangeState(eSettingsState(index));
    return Number(_state) == index;
}

void PanelMenuSettings::PrepareEnablePanel(bool) {
    if (_state == eSettingsState::NONE) ChangeState(eSettingsState::SETTINGS);
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(
        Number(_state),
        {Localize("k_SET_NAV_SET"), Localize("k_SET_NAV_COMMANDLIST"), Localize("k_SET_NAV_SUP"),
         Localize("k_SET_NAV_ABOUT")},
        [self = Ref(this)](int index) { return self && self->OnAttemptSubNavigation(index); });
    UIManager::OnMenuSubstateChangeEvent(1);
    ShowCompany();
    ShowOtherGames();
    tabs.Hide();
    ShowSwitches();
    ShowQuality();
    ShowAccount();
    ShowLinks();
}

void PanelMenuSettings::PrepareDisablePanel(bool) {
    Data().Save();
    tabs.Show();
}

struct PanelMenuSettings::Switch {
    Ref<PanelMenuSettingsToggleObject> PanelMenuSettings::*toggle;
    std::function<bool()> isOn;
    std::function<void(bool)> turn;

    Switch(Ref<PanelMenuSettingsToggleObject> PanelMenuSettings::*toggle, std::function<bool()> isOn,
           std::function<void(bool)> turn)
        : toggle(toggle), isOn(std::move(isOn)), turn(std::move(turn)) {}
    Switch(Ref<PanelMenuSettingsToggleObject> PanelMenuSettings::*toggle, Kind sound)
        : Switch(
              toggle, [=] { return !AudioSwitches::IsMuted(sound); },
              [=](bool on) { AudioSwitches::Mute(sound, !on); }) {}
    Switch(Ref<PanelMenuSettingsToggleObject> PanelMenuSettings::*toggle, Permission::Kind leave)
        : Switch(
              toggle, [=] { return Permission::IsGranted(leave); }, [=](bool on) { Permission::Set(leave, on); }) {}
};

const std::vector<PanelMenuSettings::Switch>& PanelMenuSettings::Switches() {
    using P = PanelMenuSettings;
    static const std::vector<Switch> switches = {
        {&P::toggleMusic, Kind::Music},
        {&P::toggleSFX, Kind::Effects},
        {&P::toggleCommentary, Kind::Commentary},
        {&P::toggleBatterySaver, [] { return Data().IsBatterySaverOn; }, [](bool on) { Data().IsBatterySaverOn = on; }},
        {&P::toggleFullscreen, Window::IsFullscreen, Window::SetFullscreen},
        {&P::toggleLarger, UILabel::IsLarger, UILabel::SetLarger},
        {&P::toggleShaking, Feedback::IsOn, Feedback::SetOn},
        {&P::toggleReminders, Permission::Kind::Reminders},
        {&P::togglePlace, Permission::Kind::Place},
    };
    return switches;
}

void PanelMenuSettings::ShowSwitches() {
    for (const Switch& each : Switches()) (this->*each.toggle)->Toggle(each.isOn(), false);
    for (std::size_t kind = 0; kind < sliderVolume.size(); ++kind)
        sliderVolume[kind]->SetValue(AudioSwitches::Volume(Kind(kind)), false);
    labelLanguage->SetText(Localization::CurrentLanguage());
    objNextLanguage->SetActive(Localization::Languages().size() > 1);
}

void PanelMenuSettings::ShowQuality() {
    int level = Data().GraphicsLevel;
    toggleGraphics->SetActiveIndex(level == 3 ? 1 : level == 5 || level == 6 ? 2 : 0);
    toggleResolution->SetActiveIndex(int(std::lrint((Data().ResoultionFactor - 0.5f) * 10)));
}

void PanelMenuSettings::OnButton_Switch() {
    for (const Switch& each : Switches()) {
        PanelMenuSettingsToggleObject& toggle = *(this->*each.toggle);
        if (&toggle.Object() != UITouch::Sender()) continue;
        each.turn(!each.isOn());
        toggle.Toggle(each.isOn(), false);
    }
}

// Plays a sound when the player changes the volume of the effects, because no other effect would be heard at that
// moment.
void PanelMenuSettings::OnVolume(std::size_t kind, float volume) {
    AudioSwitches::SetVolume(Kind(kind), volume);
    if (AudioSwitches::IsMuted(Kind(kind))) AudioSwitches::Mute(Kind(kind), false), ShowSwitches();
    if (Kind(kind) == Kind::Effects) UISounds::Play("Button");
}

void PanelMenuSettings::OnButton_Language() {
    auto& all = Localization::Languages();
    std::size_t at = std::size_t(std::ranges::find(all, Localization::CurrentLanguage()) - all.begin());
    Localization::SetLanguage(all[(at + 1) % all.size()]);
    UIManager::OnLoadLevelEvent("_Menu");
}

void PanelMenuSettings::OnButtonGraphics(int index) {
    if (index < 0 || index >= int(std::size(GraphicsLevels))) return;
    Data().GraphicsLevel = GraphicsLevels[index];
    QualityCheck::Init(Data().GraphicsLevel, Data().ResoultionFactor);
    toggleGraphics->SetActiveIndex(index);
}

void PanelMenuSettings::OnButtonResolution(int index) {
    Data().ResoultionFactor = std::min(0.5f + 0.1f * float(index), 1.0f);
    ResolutionManager::SetLowResolution(Data().ResoultionFactor);
    toggleResolution->SetActiveIndex(index);
}

Routine PanelMenuSettings::DelayedReset() {
    Data().ResetData();
    co_await EndOfFrame();
    ShowSwitches();
    ShowQuality();
}

void PanelMenuSettings::ShowAccount() {
    bool named = AsyncGameManager::IsNoTGuest();
    labelUserName->SetText(UILabel::Plain(AsyncGameManager::GetUserName()));
    labelUserInfo->SetText(Localize(named ? "k_SET_ACCOUNT_SAFE" : "k_SET_ACCOUNT_GUEST", PlayerFolder()));
    const bool isIn = AsyncSocialLogin::IsLinked() || !AsyncSocialLogin::NameBefore().empty();
    labelSocial->SetKey(isIn ? "k_SOCIAL_SIGNED_IN" : "k_SOCIAL_BUTTON");
    buttonUser->SetSprite(named ? "ButtonDark" : "ButtonGold");
    labelUserButton->SetFont(named ? "button" : "buttonDark");
    labelUserButton->SetKey(named ? "k_SET_CHANGE_NAME" : "k_SET_SIGN_IN");
    objDeleteAccout->SetActive(AccountInfo::IsEnabled());
    objOtherSaves->SetActive(PlayerSaveData::Instance && !PlayerSaveData::Instance->Others().empty());
    gridHelp->Reposition();
    devStats->SetText(IdsToShow());
    labelVersion->SetText(Localize("k_SET_VERSION", DeviceInfoManager::GetBuildVersion()));
}

void PanelMenuSettings::OnButton_ChangeUserName() {
    if (AsyncGameManager::Instance) AsyncGameManager::Instance->ShowLoginPopUp(AsyncGameManager::IsNoTGuest());
}

void PanelMenuSettings::OnButton_Social() {
    if (AsyncGameManager::Instance) AsyncGameManager::Instance->SocialLogin().Begin();
}

void PanelMenuSettings::OnDeleteAccountPressed() {
    if (!AccountInfo::IsEnabled()) return;
    DataToSend data(DataToSend::Environment::Prod);
    if (S::IsInitialized()) data.devData.AddUserManagementData(DevData::UserManagement::Ombrix, S::userName);
    if (SocialBridge::IsSignedIn()) {
        data.devData.Facebook = SocialBridge::Account().id;
        data.devData.FacebookToken = SocialBridge::Account().token;
    }
    AccountInfo::SendData(data);
}

std::string PanelMenuSettings::IdsToShow() {
    std::string text;
    auto add = [&](const char* title, const std::string& value) {
        text += "[A9B6C9]" + Localize(title) + "[-]\n" + UILabel::Plain(value) + "\n";
    };
    add("k_SET_ID_DEVICE",
        OrNA(DeviceInfoManager::GetDeviceUniqueIdentifier()) + " / " + DeviceInfoManager::GetDeviceModel());
    if (S::IsInitialized()) add("k_SET_ID_PLAYER", OrNA(S::Player()->ob_id) + " / " + S::userName);
    if (auto clan = S::IsInitialized() ? S::Clan() : Ptr<QV_Clan>())
        add("k_SET_ID_CLAN", OrNA(clan->id) + " / " + OrNA(clan->name));
    add("k_SET_ID_VERSION", DeviceInfoManager::GetBuildVersion());
    return text;
}

std::string PanelMenuSettings::IdsToCopy() {
    bool online = S::IsInitialized();
    std::string text = "Device ID - " + OrNA(DeviceInfoManager::GetDeviceUniqueIdentifier()) + "\n" + "OB ID - " +
                       (online ? OrNA(S::Player()->ob_id) : "NA") + "\n" + "UserName - " +
                       (online ? S::userName : "NA") + "\n";
    if (auto clan = online ? S::Clan() : Ptr<QV_Clan>()) {
        if (!clan->id.empty()) text += "CLAN ID - " + clan->id + "\n";
        if (!clan->name.empty()) text += "CLAN Name - " + clan->name + "\n";
    }
    text += "Build Version - " + DeviceInfoManager::GetBuildVersion() + "\n";
    text += "System - " + DeviceInfoManager::GetDeviceOSVersion() + "\n";
    return text + "Machine - " + DeviceInfoManager::GetDeviceModel();
}

void PanelMenuSettings::OnButtonDUIDCopyToClipboard() {
    Window::CopyText(IdsToCopy());
    PanelNotificationTextEvents::AttemptShowText(Localize("k_COPIED_CLIPBOARD_NOTIFY"), 3);
}

void PanelMenuSettings::ShowLinks() {
    for (std::size_t i = 0; i < objLinks.size(); ++i)
        objLinks[i]->SetActive(i < linkTerms.size() && Localization::Has(linkTerms[i]));
    gridLinks->Reposition();
}

void PanelMenuSettings::OnButton_Link() {
    for (std::size_t i = 0; i < std::min(objLinks.size(), linkTerms.size()); ++i)
        if (objLinks[i].Get() == UITouch::Sender()) Window::OpenAddress(Localize(linkTerms[i]));
}
