#include "engine/render/WindowEvents.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <map>
#include <vector>

#include "engine/base/Text.h"
#include "engine/input/Feedback.h"
#include "engine/input/Input.h"

namespace engine::WindowEvents {
namespace {

Key KeyOf(SDL_Scancode code) {
    if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return Key(int(Key::A) + code - SDL_SCANCODE_A);
    if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Key(int(Key::Num1) + code - SDL_SCANCODE_1);
    if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return Key(int(Key::F1) + code - SDL_SCANCODE_F1);
    static const std::map<SDL_Scancode, Key> others = {
        {SDL_SCANCODE_0, Key::Num0},          {SDL_SCANCODE_ESCAPE, Key::Escape},
        {SDL_SCANCODE_AC_BACK, Key::Escape},  {SDL_SCANCODE_RETURN, Key::Return},
        {SDL_SCANCODE_KP_ENTER, Key::Return}, {SDL_SCANCODE_SPACE, Key::Space},
        {SDL_SCANCODE_TAB, Key::Tab},         {SDL_SCANCODE_BACKSPACE, Key::Backspace},
        {SDL_SCANCODE_DELETE, Key::Delete},   {SDL_SCANCODE_INSERT, Key::Insert},
        {SDL_SCANCODE_HOME, Key::Home},       {SDL_SCANCODE_END, Key::End},
        {SDL_SCANCODE_PAGEUP, Key::PageUp},   {SDL_SCANCODE_PAGEDOWN, Key::PageDown},
        {SDL_SCANCODE_LEFT, Key::Left},       {SDL_SCANCODE_RIGHT, Key::Right},
        {SDL_SCANCODE_UP, Key::Up},           {SDL_SCANCODE_DOWN, Key::Down},
        {SDL_SCANCODE_LSHIFT, Key::Shift},    {SDL_SCANCODE_RSHIFT, Key::Shift},
        {SDL_SCANCODE_LCTRL, Key::Control},   {SDL_SCANCODE_RCTRL, Key::Control},
        {SDL_SCANCODE_LALT, Key::Alt},        {SDL_SCANCODE_RALT, Key::Alt},
        {SDL_SCANCODE_COMMA, Key::Comma},     {SDL_SCANCODE_PERIOD, Key::Period}};
    auto found = others.find(code);
    return found == others.end() ? Key::None : found->second;
}

// While the player types, Ctrl with A to Z goes by the letter on the key, not by its position.
Key KeyOf(const SDL_Keysym& key) {
    bool isShortcut = SDL_IsTextInputActive() && (key.mod & KMOD_CTRL) && key.sym >= SDLK_a && key.sym <= SDLK_z;
    return isShortcut ? Key(int(Key::A) + key.sym - SDLK_a) : KeyOf(key.scancode);
}

Key KeyOf(SDL_GameControllerButton button) {
    switch (button) {
        case SDL_CONTROLLER_BUTTON_A:
            return Key::PadSouth;
        case SDL_CONTROLLER_BUTTON_B:
            return Key::PadEast;
        case SDL_CONTROLLER_BUTTON_X:
            return Key::PadWest;
        case SDL_CONTROLLER_BUTTON_Y:
            return Key::PadNorth;
        case SDL_CONTROLLER_BUTTON_DPAD_LEFT:
            return Key::PadLeft;
        case SDL_CONTROLLER_BUTTON_DPAD_RIGHT:
            return Key::PadRight;
        case SDL_CONTROLLER_BUTTON_DPAD_UP:
            return Key::PadUp;
        case SDL_CONTROLLER_BUTTON_DPAD_DOWN:
            return Key::PadDown;
        case SDL_CONTROLLER_BUTTON_START:
            return Key::PadStart;
        case SDL_CONTROLLER_BUTTON_BACK:
            return Key::PadBack;
        case SDL_CONTROLLER_BUTTON_LEFTSHOULDER:
            return Key::PadShoulderLeft;
        case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER:
            return Key::PadShoulderRight;
        case SDL_CONTROLLER_BUTTON_LEFTSTICK:
            return Key::PadStickLeft;
        case SDL_CONTROLLER_BUTTON_RIGHTSTICK:
            return Key::PadStickRight;
        default:
            return Key::None;
    }
}

std::vector<SDL_GameController*> pads;  // the game shows the button labels of the last one

[[maybe_unused]] const bool shakes = (Feedback::OnPulse.Add([](float strength, float seconds) {
    auto force = Uint16(strength * 0xFFFF);
    for (SDL_GameController* pad : pads) SDL_GameControllerRumble(pad, force, force, Uint32(seconds * 1000));
}),
                                      true);
glm::vec2 sticks[2];

void Tilt(const SDL_ControllerAxisEvent& axis) {
    float value = axis.value / 32767.0f;
    switch (axis.axis) {
        case SDL_CONTROLLER_AXIS_LEFTX:
            sticks[0].x = value;
            break;
        case SDL_CONTROLLER_AXIS_LEFTY:
            sticks[0].y = -value;
            break;
        case SDL_CONTROLLER_AXIS_RIGHTX:
            sticks[1].x = value;
            break;
        case SDL_CONTROLLER_AXIS_RIGHTY:
            sticks[1].y = -value;
            break;
        case SDL_CONTROLLER_AXIS_TRIGGERLEFT:
            return Input::FeedKey(Key::PadTriggerLeft, value > 0.4f);
        case SDL_CONTROLLER_AXIS_TRIGGERRIGHT:
            return Input::FeedKey(Key::PadTriggerRight, value > 0.4f);
        default:
            return;
    }
    for (int side : {0, 1}) Input::FeedStick(side, sticks[side]);
}

// The system may use any number for a finger. The game's numbers start at 1, because 0 is the mouse.
int FingerId(SDL_FingerID id, bool lifts) {
    static std::vector<SDL_FingerID> touching;  // 0 marks a free number
    auto known = std::find(touching.begin(), touching.end(), id + 1);
    if (known == touching.end()) known = std::find(touching.begin(), touching.end(), 0);
    if (known == touching.end()) known = touching.insert(known, 0);
    *known = lifts ? 0 : id + 1;
    return int(known - touching.begin()) + 1;
}

void ShowPointer(const SDL_Event& event) {
    const bool isMouse = (event.type == SDL_MOUSEMOTION && event.motion.which != SDL_TOUCH_MOUSEID) ||
                         (event.type == SDL_MOUSEBUTTONDOWN && event.button.which != SDL_TOUCH_MOUSEID);
    if (isMouse || IsFromPlayer(event)) SDL_ShowCursor(isMouse ? SDL_ENABLE : SDL_DISABLE);
}

void UsePad(SDL_JoystickID id) {
    auto used = std::ranges::find(pads, SDL_GameControllerFromInstanceID(id));
    if (used == pads.end() || used == pads.end() - 1) return;
    std::rotate(used, used + 1, pads.end());
    ReadLabels();
}

using Labels = std::map<Key, std::string>;

const Labels& LabelsOf(SDL_GameController* pad) {
    static const Labels shapes = {{Key::PadSouth, "\u2715"},    {Key::PadEast, "\u25CB"},
                                  {Key::PadWest, "\u25A1"},     {Key::PadNorth, "\u25B3"},
                                  {Key::PadShoulderLeft, "L1"}, {Key::PadShoulderRight, "R1"},
                                  {Key::PadTriggerLeft, "L2"},  {Key::PadTriggerRight, "R2"},
                                  {Key::PadStickLeft, "L3"},    {Key::PadStickRight, "R3"}};
    static const Labels letters = {{Key::PadShoulderLeft, "L"},
                                   {Key::PadShoulderRight, "R"},
                                   {Key::PadTriggerLeft, "ZL"},
                                   {Key::PadTriggerRight, "ZR"}};
    static const Labels usual;
    switch (SDL_GameControllerGetType(pad)) {
        case SDL_CONTROLLER_TYPE_PS3:
        case SDL_CONTROLLER_TYPE_PS4:
        case SDL_CONTROLLER_TYPE_PS5:
            return shapes;
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO:
        case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_PAIR:
            return letters;
        default:
            return usual;
    }
}

}  // namespace

bool IsFromPlayer(const SDL_Event& event) {
    constexpr int Tilted = 16000;
    switch (event.type) {
        case SDL_CONTROLLERAXISMOTION:
            return std::abs(event.caxis.value) > Tilted;
        case SDL_KEYDOWN:
        case SDL_MOUSEMOTION:
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEWHEEL:
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_CONTROLLERBUTTONDOWN:
            return true;
        default:
            return false;
    }
}

void HandleInput(const SDL_Event& event, glm::ivec2 window, int pictureHeight) {
    auto units = [&](float x, float y) {
        return glm::vec2(x - window.x / 2.0f, window.y / 2.0f - y) * (1080.0f / std::max(pictureHeight, 1));
    };
    auto touch = [&](FingerPhase phase) {
        const SDL_TouchFingerEvent& finger = event.tfinger;
        Input::FeedFinger(FingerId(finger.fingerId, phase == FingerPhase::Ended), phase,
                          units(finger.x * window.x, finger.y * window.y));
    };
    ShowPointer(event);
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return;
            return Input::FeedFinger(0, event.type == SDL_MOUSEBUTTONDOWN ? FingerPhase::Began : FingerPhase::Ended,
                                     units(float(event.button.x), float(event.button.y)));
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return;
            Input::FeedPointer(units(float(event.motion.x), float(event.motion.y)));
            if (event.motion.state & SDL_BUTTON_LMASK)
                Input::FeedFinger(0, FingerPhase::Moved, units(float(event.motion.x), float(event.motion.y)));
            return;
        case SDL_MOUSEWHEEL:
            return Input::FeedWheel(event.wheel.preciseY);
        case SDL_FINGERDOWN:
            return touch(FingerPhase::Began);
        case SDL_FINGERMOTION:
            return touch(FingerPhase::Moved);
        case SDL_FINGERUP:
            return touch(FingerPhase::Ended);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            if (event.key.repeat && event.key.keysym.scancode == SDL_SCANCODE_BACKSPACE)
                Input::FeedKey(Key::Backspace, false), Input::FeedKey(Key::Backspace, true);
            else if (Key key = KeyOf(event.key.keysym); key != Key::None && !event.key.repeat)
                Input::FeedKey(key, event.type == SDL_KEYDOWN);
            return;
        case SDL_TEXTINPUT:
            return Input::FeedText(event.text.text);
        case SDL_KEYMAPCHANGED:
            return ReadLabels();
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            UsePad(event.cbutton.which);
            if (Key key = KeyOf(SDL_GameControllerButton(event.cbutton.button)); key != Key::None)
                Input::FeedKey(key, event.type == SDL_CONTROLLERBUTTONDOWN);
            return;
        case SDL_CONTROLLERAXISMOTION:
            return Tilt(event.caxis);
        case SDL_CONTROLLERDEVICEADDED:
            return OpenPad(event.cdevice.which);
        case SDL_CONTROLLERDEVICEREMOVED:
            if (std::erase_if(pads, [](SDL_GameController* pad) {
                    bool gone = !SDL_GameControllerGetAttached(pad);
                    if (gone) SDL_GameControllerClose(pad);
                    return gone;
                }))
                Input::LosePad();
            return;
        default:
            return;
    }
}

void OpenPad(int index) {
    SDL_GameController* pad = SDL_GameControllerOpen(index);
    if (!pad) return;
    pads.push_back(pad);
    ReadLabels();
}

void ReadLabels() {
    Labels labels;
    auto read = [&](Key key, int scancode) {
        const std::string name = SDL_GetKeyName(SDL_GetKeyFromScancode(SDL_Scancode(scancode))), label = ToUpper(name);
        // Leaves out letters without capitals, such as Arabic ones: their keys usually carry a Latin letter, too.
        const bool isKnown = name.size() == 1 || label != name;
        // The two small sigmas on a Greek keyboard have the same capital, so only the first of these keys gets it as
        // its label.
        const bool isTaken = std::ranges::any_of(labels, [&](auto& other) { return other.second == label; });
        if (isKnown && !isTaken) labels[key] = label;
    };
    for (int i = 0; i < 26; ++i) read(Key(int(Key::A) + i), SDL_SCANCODE_A + i);
    read(Key::Comma, SDL_SCANCODE_COMMA);
    read(Key::Period, SDL_SCANCODE_PERIOD);
    if (!pads.empty()) labels.insert(LabelsOf(pads.back()).begin(), LabelsOf(pads.back()).end());
    Input::FeedLabels(std::move(labels));
}

void ClosePads() {
    for (SDL_GameController* pad : pads) SDL_GameControllerClose(pad);
    pads.clear();
}

}  // namespace engine::WindowEvents
