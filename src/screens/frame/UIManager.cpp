#include "screens/frame/UIManager.h"

#include "config/Localization.h"
#include "core/ShowTypes.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITouch.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "hub/ShortcutManager.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/PanelLoading.h"
#include "ui/PanelBase.h"
#include "ui/PopUpBase.h"
#include "ui/UITheme.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/panels/PanelBlocker.h"

Ref<UIManager> UIManager::Instance;
UIManager::MenuState UIManager::_stateMenuPrev = MenuState::NULL_;
UIManager::GameState UIManager::_stateGamePrev = GameState::NULL_;
bool UIManager::_loaded = false, UIManager::_startComplete = false, UIManager::_firstLoad = false;

namespace {

const std::string Prefabs = "03_UI_Assets/Prefabs/";

[[maybe_unused]] const bool tells = HasAttention(eLayer::DIALOGUE, [] {
    UIManager* screens = UIManager::Instance.Get();
    return screens && (screens->NarrationActive() || screens->BlockActive());
});
[[maybe_unused]] const bool loads =
    HasAttention(eLayer::LOADING, [] { return UIManager::Instance && UIManager::Instance->LoadActive(); });

SceneObject* Screen() { return &engine::UIRoot::Get().Object(); }

}  // namespace

void UIManager::Reset() { IntroComplete = InitializationComplete = false; }

void UIManager::Created() {
    if (Instance) {
        Destroy(&Object());
        return;
    }
    Instance = this;
    _loaded = _startComplete = _firstLoad = false;
    _state = UIState::NULL_;
    _stateMenu = _stateMenuPrev = MenuState::NULL_;
    _stateGame = _stateGamePrev = GameState::NULL_;
    Object().KeepAcrossScenes();
    OnMenuUITransitionEvent.Add(this, &UIManager::OnMenuUITransition);
    OnGameUITransitionEvent.Add(this, &UIManager::OnGameUITransition);
    PlayerSaveData::OnAdoptedEvent.Add(this, &UIManager::ShowScreenAnew);
    OnMenuQuitPopupEvent.Add(this, &UIManager::OnMenuQuitPopup);
    OnGameQuitPopupEvent.Add(this, &UIManager::OnGameQuitPopup);
    OnMenuShowToastEvent.Add(this, &UIManager::OnMenuShowToast);
    PanelMenuNavigationEvents::OnToggleEvent.Add(this, [this](bool shown) { ToggleNavigation(shown, false); });
    OnLoadLevelEvent.Add(this, &UIManager::LoadLevel);
    OnShowLoadingEvent.Add(this, [this](bool show) { show ? ShowLoading() : HideLoading(); });
    OnContentReadyEvent.Add(this, [this] { _firstLoad = _firstLoad || _startComplete; });
    Scenes::OnLoaded.Add(this, &UIManager::OnLevelLoad);
}

void UIManager::Start() {
    StartRoutine("DelayedStart", DelayedStart());
    _startComplete = true;
}

void UIManager::Update() {
    const PopUpBase* popup = PopupManager::Instance ? PopupManager::Instance->ActivePopup() : nullptr;
    const bool isSeen = !popup || engine::UIView::CanHear(popup->Object());
    if (MainButton::BackPressed() && !PanelTooltipEvents::Leave() && isSeen)
        UITouch::Send(&Object(), [this] { OnInput_Back(); });
    MainButton::ReadKeys();
}

void UIManager::Destroyed() { GiveUpLoading(); }

Routine UIManager::DelayedStart() {
    while (GameManager::State() == eGameState::NULL_) co_await NextFrame();
    OnLevelLoadUI(GameManager::State());
}

void UIManager::OnLevelLoad(const std::string&, engine::LoadMode mode) {
    if (mode == engine::LoadMode::Single && _firstLoad) OnLevelLoadUI(GameManager::State());
}

void UIManager::OnLevelLoadUI(eGameState state) {
    if (!_firstLoad) {
        _firstLoad = true;
        ShowLoading();
    }
    _loaded = false;
    if (state == eGameState::INTRO) StartRoutine("DelayedLoadIntro", DelayedLoadIntro());
    if (state == eGameState::INITIALIZATION) StartRoutine("DelayedLoadInitialization", DelayedLoadInitialization());
    if (state == eGameState::MENU) StartRoutine("DelayedLoadMenu", DelayedLoadMenu());
    if (state == eGameState::GAME) StartRoutine("DelayedLoadHUD", DelayedLoadHUD());
}

void UIManager::SetSceneState(UIState state) {
    _state = state;
    _stateMenu = _stateSquadSelect = _stateSquadTeam = MenuState::NULL_;
    _stateGame = GameState::NULL_;
    _loaded = true;
}

void UIManager::LoadLevel(std::string_view scene) {
    if (_state == UIState::MENU) _stateBeforeFight = _stateMenu;
    _state = UIState::LOAD;
    StopAllRoutines();
    GiveUpLoading();
    StartRoutine("DelayedLoadLevel", DelayedLoadLevel(std::string(scene)));
}

Routine UIManager::DelayedLoadLevel(std::string scene) {
    co_await EndOfFrame();
    ShowLoading();
    co_await EndOfFrame();
    co_await DelayedUnloadPanels();
    co_await EndOfFrame();
    Scenes::LoadAsync(scene);
}

Routine UIManager::DelayedUnloadPanels() {
    for (SceneObject* child : Screen()->Children())
        if (child->tag != "Persistent" && child->Get<PanelBase>()) Destroy(child);
    co_await NextFrame();
}

PanelBase* UIManager::LoadPanel(std::string_view path, SceneObject* parent) {
    SceneObject* object = Layout::Create(path, parent ? parent : Screen());
    PanelBase* panel = object ? object->Get<PanelBase>() : nullptr;
    if (!panel) {
        Log::Warn("UIManager", "there is no panel {} yet", path);
        Destroy(object);
        return nullptr;
    }
    panel->Initialize(true);
    return panel;
}

void UIManager::LoadMissing(std::initializer_list<PanelPlace> slots) {
    for (const PanelPlace& slot : slots)
        if (!(this->*slot.panel)) this->*slot.panel = LoadPanel(Prefabs + slot.path, nullptr);
}

void UIManager::LoadPanelDynamic(std::string_view path, std::function<void(PanelBase*)> callback) {
    auto& answers = loading[std::string(path)];
    answers.push_back(std::move(callback));
    if (answers.size() == 1) StartRoutine("DelayedLoadPanelDynamic", DelayedLoadPanelDynamic(std::string(path)));
}

Routine UIManager::DelayedLoadPanelDynamic(std::string path) {
    PanelConnectingEvents::OnDisplayConnectEvent("");
    co_await NextFrame();
    PanelBase* panel = LoadPanel(path, nullptr);
    if (panel) ::RefreshTheme(panel->Object());
    // The "connecting" overlay is hidden before the callbacks run, because one of them may show it again for its own
    // request.
    PanelConnectingEvents::OnHideConnectEvent();
    if (auto answers = loading.extract(path))
        for (auto& answer : answers.mapped()) answer(panel);
}

void UIManager::GiveUpLoading() {
    for (auto& [path, answers] : std::exchange(loading, {}))
        for (auto& answer : answers) answer(nullptr);
}

bool UIManager::NarrationActive() const {
    return IsActive(_pnlMenuNarration) || (_pnlMenuNarration && _pnlMenuNarration->IsShown());
}

bool UIManager::IsActive(const Ref<PanelBase>& panel) { return panel && panel->Active(); }

void UIManager::Show(const Ref<PanelBase>& panel, bool instant) {
    if (panel) panel->Enable(instant);
}

void UIManager::Hide(const Ref<PanelBase>& panel, bool instant) {
    if (panel) panel->Disable(instant);
}

void UIManager::ResetTheme(bool refresh) {
    if (auto config = UIConfig::Get()) {
        eShowType show = PlayerData::Instance->m_PlayerTeamSystem->GetMySelectedShowType();
        constexpr int anniversary = 10;
        bool first = show == eShowType::DUVIZIRUD || Number(show) == anniversary;
        SetCurrentTheme(GameSwitches::Now().IsHolidayThemeEnabled ? &config->ThemeHoliday
                        : first                                   ? &config->ThemeDuvizirud
                        : show == eShowType::VEDEZADUZ            ? &config->ThemeVedezaduz
                                                                  : &config->ThemeDefault);
    }
    if (refresh) RefreshTheme();
}

void UIManager::RefreshTheme() {
    ::RefreshTheme(*Screen());
    auto* loading = dynamic_cast<PanelLoading*>(_pnlLoading.Get());
    if (loading && CurrentTheme()) loading->SetThemeTexture(CurrentTheme()->TextureLoading);
}

std::string UIManager::GetUserName() {
    std::string name = AsyncGameManager::GetUserName();
    return name.empty() ? Localize("k_POP_LOGIN_GUEST") : name;
}

void UIManager::ShowLoading() {
    LoadMissing({{&UIManager::_pnlLoading, "PanelLoading"}});
    if (_pnlLoading) _pnlLoading->Object().tag = "Persistent";
    Show(_pnlLoading, true);
}
void UIManager::HideLoading() { Hide(_pnlLoading, true); }
void UIManager::ShowBlocker() { Show(_pnlBlocker, true); }
void UIManager::HideBlocker() { Hide(_pnlBlocker, true); }

void UIManager::ShowLogo() {
    if (!_logoScreen) _logoScreen = Layout::Create(Prefabs + "PanelLogo", Screen());
    if (_logoScreen) _logoScreen->SetActive(true);
}
void UIManager::HideLogo() {
    if (_logoScreen) _logoScreen->SetActive(false);
}
