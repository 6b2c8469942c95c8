#include "engine/input/Input.h"

#include <bitset>
#include <glm/geometric.hpp>
#include <variant>

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

namespace engine {

Event<const Finger&> Input::OnFinger;
Event<Key, bool> Input::OnKey;
Event<const std::string&> Input::OnText;
Event<float> Input::OnWheel;
Event<> Input::OnPadLost;
Event<> Input::OnLabels;

namespace {

struct FingerNews {
    int id;
    FingerPhase phase;
    glm::vec2 position;
};
struct KeyNews {
    Key key;
    bool down;
};
struct TextNews {
    std::string text;
};
struct WheelNews {
    float notches;
};
using News = std::variant<FingerNews, KeyNews, TextNews, WheelNews>;

constexpr std::size_t KeyCount = 128;

struct InputState {
    std::vector<News> waiting;
    std::bitset<KeyCount> held, pressed, released;
    std::vector<Finger> fingers;
    glm::vec2 pointer{0, 0}, sticks[2] = {{0, 0}, {0, 0}};
    bool anyPressed = false, hasTouch = false;
    bool stepping = false;

    void Step();
    void Take(const FingerNews& news);
    void Take(const KeyNews& news);
    void Take(const TextNews& news) { Input::OnText(news.text); }
    void Take(const WheelNews& news) { Input::OnWheel(news.notches); }
};
InputState& State() {
    static InputState state;
    return state;
}

// What is known about the player's devices is kept when the game restarts itself.
struct Devices {
    bool usesPad = false;
    std::map<Key, std::string> labels;
};
Devices devices;

void Add(News news) {
    InputState& state = State();
    if (!state.stepping) {
        state.stepping = true;
        Loop::AddInput([] { State().Step(); });
        [[maybe_unused]] static const bool once = (OnReset([] { State() = {}; }), true);
    }
    state.waiting.push_back(std::move(news));
}

void InputState::Step() {
    pressed.reset(), released.reset();
    anyPressed = false;
    std::erase_if(fingers, [](const Finger& f) { return f.phase == FingerPhase::Ended; });
    for (Finger& finger : fingers) finger.delta = {0, 0}, finger.phase = FingerPhase::Held;
    for (const News& news : std::exchange(waiting, {})) std::visit([&](auto& n) { Take(n); }, news);
}

void InputState::Take(const FingerNews& news) {
    auto known = std::find_if(fingers.begin(), fingers.end(),
                              [&](const Finger& f) { return f.id == news.id && f.phase != FingerPhase::Ended; });
    if (news.phase == FingerPhase::Began) {
        if (known != fingers.end()) return;
        fingers.push_back({news.id, news.position, news.position, {0, 0}, FingerPhase::Began, Time::Unscaled()});
        known = fingers.end() - 1;
        anyPressed = true;
    } else {
        if (known == fingers.end()) return;
        known->delta += news.position - known->position;
        known->position = news.position;
        if (news.phase == FingerPhase::Ended || known->phase != FingerPhase::Began) known->phase = news.phase;
    }
    Finger told = *known;
    told.phase = news.phase;
    Input::OnFinger(told);
}

void InputState::Take(const KeyNews& news) {
    auto key = std::size_t(news.key);
    if (key >= KeyCount || held[key] == news.down) return;
    held[key] = news.down;
    (news.down ? pressed : released)[key] = true;
    anyPressed |= news.down;
    devices.usesPad = news.key >= Key::PadSouth;
    Input::OnKey(news.key, news.down);
}

bool Has(const std::bitset<KeyCount>& keys, Key key) { return std::size_t(key) < KeyCount && keys[std::size_t(key)]; }

}  // namespace

bool Input::IsHeld(Key key) { return Has(State().held, key); }
bool Input::WasPressed(Key key) { return Has(State().pressed, key); }
bool Input::WasReleased(Key key) { return Has(State().released, key); }
bool Input::WasAnyPressed() { return State().anyPressed; }
const std::vector<Finger>& Input::Fingers() { return State().fingers; }
const Finger* Input::FindFinger(int id) {
    for (const Finger& finger : State().fingers)
        if (finger.id == id) return &finger;
    return nullptr;
}
glm::vec2 Input::Pointer() { return State().pointer; }
glm::vec2 Input::Stick(int side) { return State().sticks[side != 0]; }
bool Input::HasTouch() { return State().hasTouch; }
bool Input::UsesPad() { return devices.usesPad; }
std::string Input::Label(Key key) {
    auto found = devices.labels.find(key);
    return found == devices.labels.end() ? std::string() : found->second;
}

void Input::FeedFinger(int id, FingerPhase phase, glm::vec2 position) {
    if (id == 0) State().pointer = position;
    else State().hasTouch = true;
    Add(FingerNews{id, phase, position});
}
void Input::FeedKey(Key key, bool down) { Add(KeyNews{key, down}); }
void Input::FeedText(std::string_view text) { Add(TextNews{std::string(text)}); }
void Input::FeedWheel(float notches) { Add(WheelNews{notches}); }
void Input::FeedPointer(glm::vec2 position) { State().pointer = position; }

void Input::FeedStick(int side, glm::vec2 tilt) {
    constexpr float dead = 0.22f;  // a worn stick may rest this far from its centre
    float length = glm::length(tilt);
    State().sticks[side != 0] =
        length < dead ? glm::vec2(0) : tilt / length * std::min((length - dead) / (1 - dead), 1.0f);
    devices.usesPad |= length > dead;
}

void Input::FeedLabels(std::map<Key, std::string> labels) {
    if (std::exchange(devices.labels, std::move(labels)) != devices.labels) OnLabels();
}

void Input::ExpectPad() { devices.usesPad = true; }

void Input::ReleaseAll() {
    for (std::size_t key = 0; key < KeyCount; ++key)
        if (State().held[key]) FeedKey(Key(key), false);
    for (const Finger& finger : State().fingers)
        if (finger.phase != FingerPhase::Ended) FeedFinger(finger.id, FingerPhase::Ended, finger.position);
    State().sticks[0] = State().sticks[1] = {0, 0};
}

void Input::LosePad() {
    if (UsesPad()) OnPadLost();
}

}  // namespace engine
