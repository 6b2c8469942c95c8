// Walks through the game as it is told, and takes pictures on the way:
//   walk wait=300 press=PanelMenuEula/OnButton_Accept wait=900 key=Right:60 shot=/tmp/fight.png
// wait=N game frames; press=PANEL/HANDLER; key=NAME or key=NAME:FRAMES held; fight=N plays until the results, N seconds
// at most; until=PANEL waits until it is shown, a minute at most; shot=FILE a picture; texts prints what is read on the
// screen.
#include <fmt/format.h>

#include <charconv>
#include <string>

#include "app/GameManager.h"
#include "app/GameScenes.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Widgets.h"
#include "fight/events/TutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/tag/ZELTTagManager.h"
#include "ui/PanelBase.h"

namespace {

PanelBase* FindPanel(std::string_view name) {
    for (auto* panel : engine::FindAll<PanelBase>())
        if (panel->Active() && (panel->Object().name == name || Layout::ShortName(typeid(*panel)) == name))
            return panel;
    return nullptr;
}

void Press(std::string_view target) {
    std::size_t slash = target.find('/');
    PanelBase* panel = FindPanel(target.substr(0, slash));
    std::string_view button = target.substr(slash + 1);
    if (panel)
        for (auto* collider : panel->Object().GetAllInChildren<UICollider>()) {
            if (collider->handler != button && collider->Object().name != button) continue;
            glm::vec2 place(collider->transform().ToWorld({collider->Area().Center(), 0}));
            if (UITouch::Find(place) != collider) continue;
            UITouch::Down(0, place);
            engine::Frame();
            UITouch::Up(0, place);
            engine::Frame();
            return;
        }
    fmt::print("can't press {}{}\n", target, panel ? "" : ": the panel is not shown");
}

void Hold(std::string_view text) {
    std::size_t colon = text.find(':');
    int frames = 4;
    if (colon != text.npos) std::from_chars(text.data() + colon + 1, text.data() + text.size(), frames);
    auto key = ParseEnum<engine::Key>(text.substr(0, colon));
    Input::FeedKey(key, true);
    engine::RunFrames(frames);
    Input::FeedKey(key, false);
    engine::RunFrames(2);
}

// Plays as somebody would who reads what the screen asks for; true once the results are shown.
bool Fight(int seconds) {
    using Step = eTutorialControlState;
    static std::vector<std::string_view> moves{"J", "J", "K", "K", "L:30", "Space"};
    for (double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) {
        if (FindPanel("PanelGameResults")) return true;
        AnimationController* robot = GameManager::Instance->MyZELTTagManager().GetActivePlayerControlScript();
        Step step = TutorialEvents::Active() ? TutorialEvents::TutorialControlState() : Step::NONE;
        bool far = robot && robot->OpponentDistance() > 1.7f;
        if (step == Step::BLOCKBUTTON) Hold("L:90");
        else if (far) Hold("D:12");
        else if (step == Step::LPBUTTON) Hold("J");
        else if (step == Step::HPBUTTON) Hold("K");
        else if (step == Step::SPBUTTON1_PLAY || step == Step::PERFORMSP1) Hold("Space");
        else Hold(Random::Show.Pick(moves));
    }
    return false;
}

void PrintTexts() {
    for (auto* label : engine::FindAll<UILabel>())
        if (!label->Text().empty()) fmt::print("  {}: {}\n", label->Object().Path(), label->Text());
}

}  // namespace

int main(int count, char** texts) {
    engine::Window::Open({.title = "walk", .width = 1280, .height = 720, .offscreen = true});
    GameScenes::Register();
    Scenes::Load("_Intro");
    for (int i = 1; i < count; ++i) {
        std::string_view text = texts[i], name = text.substr(0, text.find('=')),
                         value = text.substr(std::min(text.size(), name.size() + 1));
        int number = 0;
        std::from_chars(value.data(), value.data() + value.size(), number);
        if (name == "wait") engine::RunFrames(number);
        else if (name == "press") Press(value);
        else if (name == "key") Hold(value);
        else if (name == "fight") fmt::print("the fight {}\n", Fight(number) ? "has ended" : "goes on");
        else if (name == "texts") PrintTexts();
        else if (name == "until") {
            int left = 3600;
            while (!FindPanel(value) && --left > 0) engine::Frame();
            if (!left) fmt::print("{} was not shown\n", value);
        } else if (name == "shot") {
            engine::Window::Step();
            (void)engine::Window::Capture().Write(std::string(value));
        }
    }
    engine::Reset();
    engine::Window::Close();
}
