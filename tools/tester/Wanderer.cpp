#include "tester/Wanderer.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <ctime>
#include <iterator>
#include <regex>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/render/Atlas.h"
#include "engine/render/Camera.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "fight/body/RobotBody.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/MatchKinds.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/menu/PanelMenuNavigation.h"
#include "screens/menu/PanelMenuPlayer.h"
#include "screens/story/PanelMenuEpisodeSelectObject.h"
#include "tester/PaleTexts.h"
#include "tester/SeenPage.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/UISounds.h"
#include "ui/events/ScreenOrder.h"
#include "ui/widgets/NewsBadge.h"

using engine::Key;

namespace {

bool IsFighting() { return GameManager::State() == eGameState::GAME && ::Fight::Current().IsGoingOn(); }
bool HasResults() {
    return GameManager::State() == eGameState::GAME && UIManager::StateGame() == UIManager::GameState::RESULTS;
}
bool IsWaiting() {
    UIManager* screens = UIManager::Instance.Get();
    return !screens || screens->ConnectActive() || screens->LoadActive() || screens->BlockActive();
}
bool HasTabs() {
    glm::vec2 place(0);
    return Walkthrough::Reach("PanelMenuNavigation", "Nav_0", place).empty();
}
bool IsHome() {
    return GameManager::State() == eGameState::MENU && UIManager::StateMenu() == UIManager::MenuState::HOME &&
           !PopupManager::Instance->PopupActive() && HasTabs();
}

std::string Unnumbered(std::string name) {
    return name.erase(0, std::min(name.find_first_not_of("0123456789"), name.size()));
}
std::string PanelOf(const UICollider& touch) {
    auto* view = touch.Object().GetInParents<engine::UIView>();
    return view ? Unnumbered(view->Object().name) : "";
}
// Identifies a button by its page, its panel and its function, so that all tiles of a list count as one button.
std::string NameOf(const UICollider& touch) {
    std::string panel = PanelOf(touch);
    bool isOfPage = GameManager::State() == eGameState::MENU && !touch.Object().GetInParents<PopUpBase>() &&
                    !touch.Object().GetInParents<PanelMenuNavigation>() && panel != "PanelMenuPlayer";
    if (isOfPage) panel.insert(0, fmt::format("{}:", engine::NameOf(UIManager::StateMenu())));
    return fmt::format("{}/{}/{}", panel, touch.handler, Unnumbered(touch.Object().name));
}
std::string NamesBeside(const UICollider& touch) {
    std::string names;
    for (SceneObject* around = &touch.Object(); around && names.empty(); around = around->Parent()) {
        for (UILabel* label : around->GetAllInChildren<UILabel>())
            if (label->Object().name == "labelName") names += " " + label->Text();
        if (around->Get<PanelBase>()) break;
    }
    return names;
}
// A dim button shows that it does nothing now.
bool IsDim(const UICollider& touch) {
    auto* widget = touch.Get<UIWidget>();
    return widget && widget->Alpha() > 0 && widget->Alpha() < 0.3f;
}
// Buttons that would delete the profile, dissolve the alliance, or sign the player out. The simulated player never
// presses them.
bool IsFinal(const std::string& name) {
    for (const char* word : {"Delete", "Dissolve", "Logout", "SignOut"})
        if (name.find(word) != name.npos) return true;
    return false;
}

std::vector<UICollider*> Pressable() {
    std::vector<UICollider*> found;
    for (auto* touch : FindAll<UICollider>()) {
        auto* button = touch->Get<UIButton>();
        if (touch->handler.empty() && !touch->Get<UIInput>()) continue;
        if ((button && !button->IsEnabled()) || !engine::UIView::CanHear(touch->Object())) continue;
        if (touch->CanTouch() && !IsFinal(NameOf(*touch))) found.push_back(touch);
    }
    return found;
}

// Whether a sign is turned upside down, like the arrow of a list that is sorted in the opposite order.
bool IsUpsideDown(const SceneObject& sign) { return std::abs(std::abs(sign.transform.LocalAngles().z) - 180) < 1; }

// A hash of everything on the screen, except for times, which change by themselves.
std::size_t ShownPicture() {
    static const std::regex time(R"(\d+ ?[dhms]\b|\d+(:\d\d)+)");
    std::size_t sum = 0;
    for (const UIRoot::Item& item : UIRoot::Get().Visible()) {
        if (item.alpha < 0.1f || item.object->name == "_chosen") continue;
        std::string text = item.object->name + (item.alpha < 0.6f ? "~" : "");
        if (auto* label = dynamic_cast<UILabel*>(item.widget))
            text += std::regex_replace(label->Text(), time, "") + (label->ShowsAll() ? "" : "..");
        if (auto* sprite = dynamic_cast<UISprite*>(item.widget))
            text += sprite->SpriteName() + (IsUpsideDown(*item.object) ? "^" : "");
        sum = sum * 31 + std::hash<std::string>()(text);
    }
    return sum;
}

std::string ShownPanels(bool withPassing) {
    std::string names;
    for (auto* panel : FindAll<PanelBase>()) {
        bool isPart = panel->Object().Parent() && panel->Object().Parent()->GetInParents<PanelBase>();
        auto* own = panel->Get<UIPanel>();
        if (panel->Active() && !isPart && (withPassing || !own || !SeenPage::IsPassing(own->FinalDepth())))
            names += panel->Object().name + " ";
    }
    return names;
}
std::string PageName() { return ShownPanels(false); }

std::set<std::string> Common(const std::set<std::string>& a, const std::set<std::string>& b) {
    std::set<std::string> both;
    std::ranges::set_intersection(a, b, std::inserter(both, both.end()));
    return both;
}

// The kind of a fault: its text without numbers and details.
std::string FaultKind(std::string text) {
    text.resize(std::min(text.size(), text.find(": ")));
    std::erase_if(text, [](char letter) { return (letter >= '0' && letter <= '9') || letter == '_'; });
    return text;
}

std::string Pixel(glm::vec2 place) {
    place = UIRoot::ToPixels(place);
    return fmt::format("{:.0f}:{:.0f}", place.x, place.y);
}

}  // namespace

Wanderer::Wanderer(unsigned seed) : chance_(seed) {
    UISounds::OnPlay.Add(this, [this](auto&, bool) { heard_ = true; });
}

void Wanderer::Report(std::string text) {
    std::lock_guard lock(mutex_);
    reported_.push_back(std::move(text));
}

void Wanderer::Tell() {
    std::vector<std::string> now;
    std::unique_lock lock(mutex_);
    now.swap(reported_);
    lock.unlock();
    std::erase_if(now, [this](auto& text) { return !told_.insert(FaultKind(text)).second; });
    if (now.empty()) return;
    for (const std::string& text : now) onFault({FaultKind(text), text, ShownPanels(true), way_});
}

void Wanderer::Frame() {
    engine::Frame();
    if (++frames_ % 10 == 0) Watch(), witness_.Watch();
}

void Wanderer::Watch() {
    for (auto* view : FindAll<engine::UIView>()) panels.insert(Layout::ShortName(typeid(*view)));
    for (const std::string& name : Layout::Shown()) panels.insert(name.substr(name.rfind('/') + 1));
}

// Runs frames, and reports one that takes very long. Measures processor time, because other programs hardly change it.
void Wanderer::Run(int frames) {
#ifdef __SANITIZE_ADDRESS__
    constexpr double Longest = 5;  // seconds for a frame; a build with sanitizers is slow
#else
    constexpr double Longest = 0.5;
#endif
    auto worked = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    };
    for (double last = worked(); frames-- > 0;) {
        Frame();
        double now = worked();
        if (now - std::exchange(last, now) > Longest) Report("A frame takes very long");
    }
}

void Wanderer::Note(const std::string& word) {
    way_.push_back(word);
    onStep(word);
}

void Wanderer::LookAround() {
    witness_.Forget();  // forgets earlier money and robots, because another tool may have changed them
    if (Settle()) Look();
}

template <class Step>
void Wanderer::Do(const std::string& word, Step step) {
    Note(word);
    step();
    Tell();
}

void Wanderer::Press(UICollider& touch) {
    constexpr int Calm = 15;
    constexpr std::array waits{1, 20, 60, 150};
    witness_.Watch();  // the wanderer reads the screen before the press changes it
    std::string name = NameOf(touch), panel = PanelOf(touch);
    glm::vec2 place = touch.Center(), first(0);
    Ref<UICollider> there(&touch);
    std::size_t before = ShownPicture();
    Run(Calm);
    bool isCalm = ShownPicture() == before;
    if (!there || !there->CanTouch()) return;
    bool isFirst = Walkthrough::Reach(panel, touch.handler, first).empty() && first == place;
    heard_ = false;
    bool isDim = IsDim(touch);
    std::string whose = NamesBeside(touch);
    Do(isFirst ? fmt::format("press={}/{}", panel, touch.handler) : "click=" + Pixel(place), [&] {
        Input::FeedFinger(0, FingerPhase::Began, place), Run(2);
        Input::FeedFinger(0, FingerPhase::Ended, place), Run(2);
    });
    last_ = {name + whose, place};
    pressed_.push_back(name), untried_.erase(name);
    bool hasAnswered = heard_ || ShownPicture() != before;
    int wait = chance_.Pick(waits);
    Do(fmt::format("wait={}", wait), [=, this] { Run(wait); });
    if (!hasAnswered && wait < 60) Run(60);
    ++buttons[name].presses;
    buttons[name].answers += hasAnswered || heard_ || !isCalm || isDim || ShownPicture() != before;
}

void Wanderer::PressSomething() {
    constexpr int Patience = 40;
    std::vector<UICollider*> all = Pressable(), least;
    idle_ = all.empty() ? idle_ + 1 : 0;
    if (idle_ == Patience) Report("Nothing can be pressed"), Tell(), StartAgain();
    if (all.empty()) return Run(60);
    int count = INT_MAX;
    for (UICollider* touch : all) {
        std::string name = NameOf(*touch);
        auto own = buttons.find(name);
        int now = (own == buttons.end() ? 0 : own->second.presses) + int(known.count(name));
        auto way = untried_.find(name);
        if (!now && (way == untried_.end() || pressed_.size() < way->second.size())) untried_[name] = pressed_;
        if (now < count) least.clear(), count = now;
        if (now == count) least.push_back(touch);
    }
    Press(*chance_.Pick(chance_.Chance(0.2f) ? all : least));
}

// Leaves the home page: goes where `onSetOut` leads, to a fight, or to a button that was seen before but never pressed.
void Wanderer::SetOut() {
    bool wasLed = onSetOut();
    witness_.Forget();
    if (wasLed) return;
    if (untried_.empty() || chance_.Chance(0.4f)) return SeekFight();
    // Grouped by panel, so that a long list isn't chosen more often than other pages.
    std::map<std::string, std::vector<std::string>> panels;
    for (auto& [name, way] : untried_) panels[name.substr(0, name.find('/'))].push_back(name);
    std::string last = chance_.Pick(std::next(panels.begin(), chance_.Range(0, int(panels.size())))->second);
    std::vector<std::string> way = untried_.extract(last).mapped();
    way.push_back(last);
    for (const std::string& name : way) {
        std::vector<UICollider*> all = Pressable();
        auto next = std::ranges::find(all, name, [](UICollider* touch) { return NameOf(*touch); });
        if (next == all.end()) return;
        Press(**next);
        if (Settle()) Look();
    }
}

// Looks for a fight in a random mode. Sometimes changes its kind of match to one that normally comes on later maps.
void Wanderer::SeekFight() {
    using enum eMatchType;
    static constexpr std::array tabs{"Nav_2", "Nav_3", "Nav_4", "Nav_5", "Nav_5"};
    static constexpr std::array kinds{NONE, NONE, NONE, NoDQ, MELEE, LADDER, ELIMINATION, SUBMISSION, BestOf3Rounds};
    eMatchType kind = chance_.Pick(kinds);
    const char* tab = chance_.Pick(tabs);
    const bool isAlliance = tab == std::string_view(tabs.back());
    Do(fmt::format("press=PanelMenuNavigation/{}", tab), [=] { Walkthrough::Press("PanelMenuNavigation", tab); });
    constexpr const char *events = "Tab_3", *select = "OnButton_Select";  // the tab with the alliance's events
    if (isAlliance && chance_.Chance(0.7f) && Settle())
        Do(fmt::format("press={}/{}", events, select), [=] { Walkthrough::Press(events, select); });
    for (int left = 15; left > 0 && !IsFighting(); --left) {
        if (Settle()) Look();
        const auto& fight = MapPosition::Current().m_currentFight;
        if (fight && kind != NONE && fight->m_matchType != kind)
            Do(fmt::format("match={}", engine::NameOf(kind)), [&] { fight->m_matchType = kind; });
        if (isAlliance && left % 2) PressSomething();  // alliance events ask for some choices first
        else Hold(Key::Return);
    }
}

void Wanderer::Hold(Key key) {
    Do(fmt::format("key={}", engine::NameOf(key)), [=] { Walkthrough::Hold(key); });
}

void Wanderer::TrySomethingElse() {
    static constexpr std::array keys{Key::Escape, Key::Return, Key::Left, Key::Right, Key::Up, Key::Down};
    std::vector<UICollider*> all = Pressable();
    int what = chance_.Range(0, 13);
    if (what < 5) Hold(chance_.Pick(keys));
    else if (what < 9 && !all.empty()) {
        glm::vec2 from = chance_.Pick(all)->Center(), way(chance_.Range(0, 2) ? 500 : -500, 0);
        if (chance_.Chance(0.5f)) way = {0, way.x};
        Do(fmt::format("drag={}:{}", Pixel(from), Pixel(from + way)), [=, this] {
            Input::FeedFinger(0, FingerPhase::Began, from), Run(2);
            for (int i = 1; i <= 8; ++i, Frame()) Input::FeedFinger(0, FingerPhase::Moved, from + way * (float(i) / 8));
            Input::FeedFinger(0, FingerPhase::Ended, from + way), Run(2);
        });
    } else if (what < 11 && onSleep) {
        static constexpr std::array hours{1, 5, 20, 50};
        bool isAway = chance_.Chance(0.5f);
        if (isAway) Do("away", [] { Loop::Pause(true), Loop::Focus(false); });
        Sleep(chance_.Pick(hours));
        if (isAway) Loop::Pause(false), Loop::Focus(true);
    } else if (!offline_ && (what != 12 || chance_.Chance(0.3f)))
        Do("offline", [this] { offline_ = chance_.Range(1, 6), SetOnlineForTests(false); });
    if (what == 12) StartAgain();
    Run(chance_.Range(1, 60));
}

void Wanderer::Sleep(int hours) {
    Do(fmt::format("later={}", hours), [=, this] { onSleep(hours); });
    comesAnew_ = true;
}

void Wanderer::SleepAtPopup() {
    static constexpr std::array hours{1, 8, 30, 200};
    const PopUpBase* popup = GameManager::State() == eGameState::MENU ? PopupManager::Instance->ActivePopup() : nullptr;
    if (popup && onSleep && sleptAt_.insert(Unnumbered(popup->Object().name)).second) Sleep(chance_.Pick(hours));
}

// Usually leaves one side with so little health that the next hit ends the fight.
void Wanderer::Fight() {
    constexpr int Longest = 5;
    if (UIManager::StateGame() == UIManager::GameState::PAUSE) return PressSomething();
    if (chance_.Chance(0.15f)) return Do("fight=5", [] { Walkthrough::Fight(5); }), Hold(Key::Escape);
    if (chance_.Chance(0.3f)) return chance_.Chance(0.5f) ? TrySomethingElse() : PressSomething();
    if (++fights_ > Longest) return Report("The fight doesn't end"), Tell(), StartAgain();
    bool wins = chance_.Chance(0.7f);
    for (auto* robot : FindAll<AnimationController>())
        // Robots that are knocked out must not get up again.
        if (robot->IsUserRobot() != wins && robot->m_HealthManager->m_CurrentHealth > 1)
            robot->m_HealthManager->SetCurrentHealth(1);
    Do(wins ? "faint" : "lose", [this] {
        for (int second = 0; second < 60 && !Walkthrough::Fight(1); ++second) Look();
    });
}

void Wanderer::StartAgain() {
    way_.clear(), pressed_.clear(), idle_ = fights_ = 0;
    // Forgets gains of money, because the game may have been closed before the screen had shown them.
    witness_.Forget();
    Do("start", [] { engine::Reset(), Scenes::Load("_Intro"); });
}

void Wanderer::GoHome() {
    // `Longest`: steps on the way home, because some panels need several. `Lost`: steps on pages without a way back,
    // until that counts as a fault.
    constexpr int Longest = 60, Lost = 8;
    auto mayGoBack = [place = glm::vec2(0)]() mutable {
        return Walkthrough::Reach("PanelMenuPlayer", "OnButton_Back", place).empty();
    };
    for (int i = 0, lost = 0; i < Longest; ++i) {
        offline_ = 0, SetOnlineForTests({});
        if (IsHome()) return way_.clear(), pressed_.clear();
        bool isAsked = PopupManager::Instance && PopupManager::Instance->PopupActive();
        bool hasTabs = HasTabs();
        bool isShow = Walkthrough::Find("PanelMenuLootOpen") || Walkthrough::Find("PanelMenuLootReroll");
        bool isPage = GameManager::State() == eGameState::MENU && !isAsked && !IsWaiting() && !isShow &&
                      !UIManager::Instance->NarrationActive() &&
                      UIManager::StateMenu() != UIManager::MenuState::RESULTS;
        lost += isPage && !hasTabs && !mayGoBack();
        if (lost == Lost) Report("A page has neither tabs nor a way back"), Tell();
        if (IsFighting() && UIManager::StateGame() != UIManager::GameState::PAUSE) Fight();
        else if (hasTabs)
            Do("press=PanelMenuNavigation/Nav_0", [] { Walkthrough::Press("PanelMenuNavigation", "Nav_0"); });
        else if (Walkthrough::Find("PanelMenuEula") || (!isAsked && Walkthrough::Find("PanelMenuIntro")))
            Hold(Key::Return);  // accepts the terms or passes the intro, because the game hasn't begun yet
        else if (i % 3 == 2) PressSomething();
        else Hold(i % 3 == 1 && (isAsked || HasResults()) ? Key::Return : Key::Escape);
        Settle();
    }
    Report("No way leads home"), Tell();
    StartAgain();
}

void Wanderer::Wander(int steps) {
    constexpr int Turn = 40;  // steps until the wanderer goes home
    witness_.Forget();
    for (int i = 1; i <= steps; ++i) {
        if (Loop::IsQuitting()) StartAgain();
        if (offline_ && !--offline_) Do("online", [] { SetOnlineForTests({}); });
        if (!IsFighting()) fights_ = 0;
        if (IsFighting()) Fight();
        else if (UIInput* input = UIInput::Selected(); input && input->Text().empty() && chance_.Chance(0.9f))
            Do("type=Rusty", [=] { input->Type("Rusty"); });
        else if (chance_.Chance(0.15f)) TrySomethingElse();
        else PressSomething();
        comesAnew_ |= i % Turn == 0;
        if (Settle()) SleepAtPopup(), Look();
        if (i % Turn == 0 || i == steps) GoHome();
        if (i % Turn == 0) SetOut();
    }
}

bool Wanderer::Settle() {
    for (int left = 1800; left > 0; --left, Frame())
        if (!IsWaiting() && std::ranges::none_of(FindAll<PanelBase>(), &PanelBase::InTransition)) return Run(15), true;
    if (!Pressable().empty()) return true;
    Report(IsWaiting() ? "A sign says to wait, and stays" : "A panel never comes to rest"), Tell();
    return false;
}

// Reports countdowns that stand still, also in popups.
void Wanderer::LookAtClocks() {
    constexpr int Looks = 2, Pause = 130;  // `Pause`: frames, more than two seconds
    // Until the service has told the time, countdowns follow the machine's own clock and not the frames.
    if (!QV_SignedIn::IsTimerInitialized) return;
    SeenPage last = SeenPage::Now();
    std::set<std::string> still;
    for (auto& [place, countdown] : last.countdowns)
        if (countdown.unit == 1 && !clocks_.contains(place)) still.insert(place);
    for (int i = 0; i < Looks && !still.empty(); ++i) {
        Run(Pause);
        SeenPage now = SeenPage::Now();
        still = Common(still, now.StillSince(std::exchange(last, now)));
    }
    for (auto& [place, countdown] : last.countdowns) clocks_.insert(place);
    if (!still.empty()) Report("A countdown stands still: " + *still.begin());
}

// Compares the page with what it shows after leaving it and coming back.
void Wanderer::CompareAnew() {
    SeenPage after, last;  // all texts that the page has shown since the wanderer came back; its latest texts
    std::set<std::string> ended;
    auto look = [&, isFirst = true]() mutable {
        Run(180);
        SeenPage now = SeenPage::Now();
        if (std::string later = now.LaterThan(last); !later.empty()) Report("A countdown goes up: " + later);
        ended = isFirst ? now.ended : Common(ended, now.ended);
        isFirst = false;
        return last = now;
    };
    constexpr int most = 40;  // a loot case needs about a minute to show all pages of its contents
    auto today = [] { return GameClock::Seconds() / 86400; };
    const std::int64_t day = today();
    SeenPage before = look();  // `see` removes each text that changes
    auto see = [&] {
        SeenPage now = look();
        before.texts = Common(before.texts, now.texts), before.names.merge(now.names);
    };
    for (int i = 1; i < 4 || (i < most && !ended.empty()); ++i) see();
    if (!ended.empty()) Report("A countdown has ended, and stays: " + *ended.begin());
    Tell();
    onStandStill(true);  // stops the service's own players, so that none of them wins a fight during the comparison
    see(), see();        // gives the page time to show the latest news
    onLeave();
    const bool isBack = ComeAnew();
    for (int i = 0; isBack && (i < 4 || (i < most && !before.MissingIn(after).empty())); ++i) {
        SeenPage now = look();
        after.names.merge(now.names), after.texts.merge(now.texts);
        onStandStill(false);
    }
    onStandStill(false);
    if (!isBack || today() != day) return;                          // many texts change at midnight
    if (!std::ranges::includes(after.names, before.names)) return;  // another tab or season is shown
    if (std::string old = before.MissingIn(after); !old.empty())
        Report(fmt::format("{} was out of date: {}", NameOf(UIManager::StateMenu()), old));
    Tell();
}

// Leaves the page, and returns by its tab or by the button that led to it.
bool Wanderer::ComeAnew() {
    const std::string page = PageName();
    const bool isAsked = PopupManager::Instance->PopupActive();
    // A popup with rewards comes only once, so it can't be compared.
    if (dynamic_cast<PanelPopupItemReward*>(PopupManager::Instance->ActivePopup())) return false;
    auto state = UIManager::StateMenu();
    auto press = [this](std::string panel, std::string button) {
        Do(fmt::format("press={}/{}", panel, button), [&] { Walkthrough::Press(panel, button); });
        bool isAtRest = Settle();
        return Run(60), isAtRest;
    };
    if (HasTabs()) {
        const char* elsewhere = state == UIManager::MenuState::HOME ? "Nav_2" : "Nav_0";
        auto back = "Nav_" + std::to_string(Number(PanelMenuNavigation::GetNavigationState(state)));
        if (!press("PanelMenuNavigation", elsewhere) || !press("PanelMenuNavigation", back)) return false;
    } else {
        if (entrance_.to != page || (isAsked && last_.button != entrance_.button)) return false;
        if (isAsked ? (Hold(Key::Escape), !Settle()) : !press("PanelMenuPlayer", "OnButton_Back")) return false;
        if (PageName() != entrance_.from) return false;
        std::vector<UICollider*> all = Pressable();
        auto isIt = [this](UICollider* touch) { return NameOf(*touch) + NamesBeside(*touch) == entrance_.button; };
        auto way = std::ranges::find_if(
            all, [&](UICollider* touch) { return isIt(touch) && touch->Center() == entrance_.place; });
        if (way == all.end()) return false;
        const bool hasName = !NamesBeside(**way).empty();
        if (hasName && std::ranges::count_if(all, isIt) > 1) return false;
        Press(**way);
        if (!Settle()) return false;
    }
    return UIManager::StateMenu() == state && PageName() == page && PopupManager::Instance->PopupActive() == isAsked;
}

void Wanderer::Look() {
    witness_.Watch();
    if (isCritical) LookAtLayout(), ReadTexts(), LookAtHeadings(), CountFights();
    if (isCritical && !IsFighting()) LookAtPicture();
    if (GameManager::State() == eGameState::MENU) CountMoney();
    if (isCritical && GameManager::State() == eGameState::MENU) LookAtClocks();
    // Waits up to three seconds, because the money bar shows one gain after the other.
    for (int left = 180; left > 0 && IsHome() && !witness_.IsAllTold(); --left) Frame();
    if (isCritical)
        for (const std::string& doubt : witness_.Doubts(IsHome())) Report(doubt);
    Tell();
    if (std::string page = PageName(); page != entrance_.to)
        entrance_ = {std::exchange(entrance_.to, page), page, last_.button, last_.place};
    if (!std::exchange(comesAnew_, false) || GameManager::State() != eGameState::MENU || !isCritical) return;
    if (HasTabs()) CountBadges();
    auto isTyped = [](UIInput* input) { return !input->Text().empty(); };  // typed text is lost when the page is left
    if (std::ranges::none_of(FindAll<UIInput>(), isTyped)) CompareAnew();
}

namespace {

// The places on the screen where robots' faces can be seen behind the page.
std::vector<glm::vec2> Faces(const std::vector<UIRoot::Item>& items, SceneObject& screen) {
    std::vector<glm::vec2> faces;
    Camera* camera = Camera::Main();
    for (auto* robot : FindAll<RobotBody>()) {
        SceneObject* head = robot->Joint(RobotSkeleton::Head);
        if (!camera || !head || !head->IsActiveInScene() || !camera->Sees(*head)) continue;
        glm::vec3 face = camera->ToScreen(head->transform.Position() + glm::vec3(0, 0.1f, 0));
        bool isHidden = std::ranges::any_of(items, [&](const UIRoot::Item& item) {
            auto* sprite = dynamic_cast<UISprite*>(item.widget);
            const engine::Sprite* look = sprite ? engine::Theme::FindSprite(sprite->SpriteName()) : nullptr;
            float opacity = look ? look->opacity : dynamic_cast<UITexture*>(item.widget) ? 1 : 0;
            if (opacity * item.alpha < 0.7f || SeenPage::IsPassing(item.depth)) return false;
            engine::UIRect box = item.widget->RectIn(screen);
            bool isShade = box.Width() > 0.8f * UIRoot::Screen().x && item.object->name != "_ground";
            return !isShade && box.Contains(glm::vec2(face));
        });
        if (face.z > 0 && !isHidden) faces.push_back(face);
    }
    return faces;
}

// Finds hints that cover a robot's face, or the place that the tutorial's hand points to.
std::vector<std::string> CoveredByHints() {
    SceneObject& screen = UIRoot::Get().Object();
    std::vector<UIRoot::Item> items = UIRoot::Get().Visible();
    std::vector<std::string> covered;
    const std::vector<glm::vec2> faces = Faces(items, screen);
    const UIRoot::Item* hand = nullptr;
    for (const UIRoot::Item& item : items)
        if (item.object->name == "animInput") hand = &item;
    for (const UIRoot::Item& item : items) {
        auto* label = dynamic_cast<UILabel*>(item.widget);
        auto layer = eLayer(item.depth / 10);
        // Tooltips don't count, because the player asked for them.
        bool isHint = layer == eLayer::NEWS || item.object->name == "labelTutorial";
        if (!label || label->Text().empty() || item.alpha < 0.7f || !isHint) continue;
        engine::UIRect box = label->RectIn(screen);
        if (std::ranges::any_of(faces, [&](glm::vec2 face) { return box.Contains(face); }))
            covered.push_back(item.object->name + " lies before a robot's face: " + label->Text());
        if (hand && box.Contains(screen.transform.ToLocal(hand->object->Parent()->transform.Position())))
            covered.push_back(item.object->name + " lies before what its hand points to: " + label->Text());
    }
    return covered;
}

}  // namespace

void Wanderer::LookAtLayout() {
    constexpr std::array passing{90, 37};  // frames to wait, because something may only fly by
    auto look = [] {
        SceneObject& screen = UIRoot::Get().Object();
        // If there is a popup, the page behind it isn't checked, because that was done before the popup came.
        bool isAsked = PopupManager::Instance && PopupManager::Instance->PopupActive();
        auto warnings = Layout::Warnings(screen, true, [=](int depth) {
            return !SeenPage::IsPassing(depth) && (!isAsked || depth >= Number(eLayer::POPUP) * 10);
        });
        std::ranges::move(Layout::Warnings(screen, true, SeenPage::IsPassing), std::back_inserter(warnings));
        std::ranges::move(CoveredByHints(), std::back_inserter(warnings));
        auto* map = Walkthrough::Find("PanelMenuNodeSelect");
        if (SceneObject* zoom = map ? map->Object().FindChild("buttonZoom") : nullptr; zoom && zoom->IsActiveInScene())
            std::erase_if(warnings, [](auto& warning) { return warning.find("too small") != warning.npos; });
        return warnings;
    };
    std::vector<std::string> warnings = look();
    std::erase_if(warnings, [this](auto& warning) { return told_.contains(FaultKind(warning)); });
    if (warnings.empty()) return;
    for (int pause : passing) {
        Run(pause);
        std::vector<std::string> now = look();
        std::erase_if(warnings, [&](auto& warning) { return !std::ranges::count(now, warning); });
    }
    for (const std::string& warning : warnings) Report(warning);
}

void Wanderer::LookAtPicture() {
    std::vector<std::string> pale = FindPaleTexts(pale_);
    if (pale.empty()) return;
    Run(97);  // looks again later, because the text may just have been turning or fading
    std::set<std::string> none;
    std::vector<std::string> now = FindPaleTexts(none);
    for (const std::string& text : pale)
        // Compares only the kind of fault, because a countdown shows another time by now.
        if (std::ranges::count(now, FaultKind(text), FaultKind)) Report(text);
}

// Reports headings above an empty list, unless a text explains why it is empty.
void Wanderer::LookAtHeadings() {
    for (auto* grid : FindAll<UIGrid>()) {
        SceneObject& list = grid->Object();
        if (!list.Parent() || !list.GetAllInChildren<UIWidget>().empty()) continue;
        UILabel* heading = nullptr;
        bool isExplained = false;
        for (SceneObject* each : list.Parent()->Children()) {
            float above = each->transform.Position().y - list.transform.Position().y;
            bool isOtherList = each->IsActive() && each->Get<UIGrid>() && !each->GetAllInChildren<UIWidget>().empty();
            isExplained |= isOtherList && std::abs(above) < 400;
            auto* label = each->IsActive() ? each->Get<UILabel>() : nullptr;
            if (!label || label->Text().empty()) continue;
            if ((label->Font() == "head" || label->Font() == "sub") && above > 0 && above < 200) heading = label;
            else isExplained |= std::abs(above) < 400;
        }
        if (heading && !isExplained)
            Report(fmt::format("{} stands above nothing: {}", heading->Object().name, heading->Text()));
    }
}

// The picture of an episode shows its number of fights in two places, which must agree.
void Wanderer::CountFights() {
    auto text = [](SceneObject& card, const char* name) {
        SceneObject* label = card.FindChild(name);
        return label && label->IsActiveInScene() ? label->Get<UILabel>()->Text() : "";
    };
    for (auto* card : FindAll<PanelMenuEpisodeSelectObject>()) {
        std::string all = text(card->Object(), "labelFights"), won = text(card->Object(), "labelProgress");
        std::size_t of = won.find('/');
        if (!all.empty() && of != won.npos && engine::Trim(won.substr(of + 1)) != all)
            Report(fmt::format("An episode's card counts its fights twice: {}, and {}", all, won));
    }
}

void Wanderer::ReadTexts() {
    static const std::regex wrong(
        R"(k_[A-Z]|\{\d|`|%[sd]\b|\b(nan|inf|NULL)\b|[a-z] -1\b|\b1 (?!has |is |was |this |stands\b)[a-z]+[^su]s\b|/1970)"
        R"(|(^|[ +x/\]])\d{4,}($|[ %/[](?!\d\d/)))"  // a large number without a comma
        R"(|\b(a (?!one)[aeio]|an [b-df-gj-np-tv-z])[a-z]{2}|[^.]\.\.($|[^.])| [,.;!?]( |$))");
    for (auto* label : FindAll<UILabel>())
        if (read_.insert(label->Text()).second && std::regex_search(label->Text(), wrong))
            Report(fmt::format("{} says \"{}\"", label->Object().name, label->Text()));
}

// Checks that the money bar shows what the player owns. Gives the bar ten seconds to count up, which takes some time
// while a loot case is opened.
void Wanderer::CountMoney() {
    auto wrong = [](const char* label, auto currencyOf) {
        auto* bar = dynamic_cast<PanelMenuPlayer*>(Walkthrough::Find("PanelMenuPlayer"));
        if (!bar || !bar->Active() || PopupManager::Instance->PopupActive()) return std::string();
        SceneObject* node = bar->Object().FindChild(label);
        std::string text = node ? node->Get<UILabel>()->Text() : "";
        std::erase_if(text, [](char letter) { return letter < '0' || letter > '9'; });
        eCurrency currency = currencyOf(*bar);
        std::int64_t held = PlayerData::Instance->m_wallet->Balance(currency);
        return text.empty() || text == std::to_string(held)
                   ? ""
                   : fmt::format("{}, not {} of {}", text, held, engine::NameOf(currency));
    };
    auto gold = [&] { return wrong("labelCurrencyHard", [](auto&) { return eCurrency::Gold; }); };
    auto other = [&] { return wrong("labelCurrencySoft", [](auto& bar) { return bar.InSlot(); }); };
    for (int left = 600; left > 0 && !(gold().empty() && other().empty()); --left) Frame();
    if (std::string text = gold(); !text.empty()) Report("The bar shows other gold than the purse holds: " + text);
    if (std::string text = other(); !text.empty()) Report("The bar shows other money than the purse holds: " + text);
}

// Checks the badges on tabs and on the inbox. They must be right after eleven seconds at the latest.
void Wanderer::CountBadges() {
    using State = PanelMenuNavigation::NavigationState;
    auto differs = [](SceneObject& place, const char* badge, std::string_view name, int count) {
        int shown = place.FindChild(badge)->Get<NewsBadge>()->Count();
        return shown == count ? std::string() : fmt::format("{}: {}, not {}", name, shown, count);
    };
    auto wrong = [&] {
        auto* bar = dynamic_cast<PanelMenuNavigation*>(Walkthrough::Find("PanelMenuNavigation"));
        auto* top = dynamic_cast<PanelMenuPlayer*>(Walkthrough::Find("PanelMenuPlayer"));
        std::string found;
        for (int i = Number(State::SQUAD); found.empty() && bar && bar->Active() && i <= Number(State::STORE); ++i)
            found = differs(*bar->GetNavigationObject(State(i)), "widgetBadge", NameOf(State(i)),
                            PanelMenuNavigation::CountNews(State(i)));
        if (found.empty() && top && top->Active())
            found = differs(top->Object(), "badgeInbox", "INBOX", PanelMenuPlayer::CountNews());
        return found;
    };
    for (int left = 660; left > 0 && !wrong().empty(); --left) Frame();
    if (std::string text = wrong(); !text.empty()) Report("A badge is old: " + text), Tell();
}
