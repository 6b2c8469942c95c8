#include "engine/render/WindowEvents.h"

#include <SDL2/SDL.h>

#include <map>
#include <vector>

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

// While the player types, Ctrl shortcuts go by the letter on the key, as in other programs, not by its position.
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

std::vector<SDL_GameController*> pads;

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

}  // namespace

void HandleInput(const SDL_Event& event, glm::ivec2 window, int pictureHeight) {
    auto units = [&](float x, float y) {
        return glm::vec2(x - window.x / 2.0f, window.y / 2.0f - y) * (1080.0f / std::max(pictureHeight, 1));
    };
    auto touch = [&](FingerPhase phase) {
        const SDL_TouchFingerEvent& finger = event.tfinger;
        Input::FeedFinger(FingerId(finger.fingerId, phase == FingerPhase::Ended), phase,
                          units(finger.x * window.x, finger.y * window.y));
    };
    if (event.type == SDL_KEYDOWN || event.type == SDL_CONTROLLERBUTTONDOWN) SDL_ShowCursor(SDL_DISABLE);
    if (event.type == SDL_MOUSEMOTION) SDL_ShowCursor(SDL_ENABLE);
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
            // A held backspace key keeps deleting.
            if (event.key.repeat && event.key.keysym.scancode == SDL_SCANCODE_BACKSPACE)
                Input::FeedKey(Key::Backspace, false), Input::FeedKey(Key::Backspace, true);
            else if (Key key = KeyOf(event.key.keysym); key != Key::None && !event.key.repeat)
                Input::FeedKey(key, event.type == SDL_KEYDOWN);
            return;
        case SDL_TEXTINPUT:
            return Input::FeedText(event.text.text);
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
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
    if (SDL_GameController* pad = SDL_GameControllerOpen(index)) pads.push_back(pad);
}

std::string CapOf(Key key) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return {};
    if (key >= Key::A && key <= Key::Z)
        return SDL_GetKeyName(SDL_GetKeyFromScancode(SDL_Scancode(SDL_SCANCODE_A + int(key) - int(Key::A))));
    static const std::map<Key, const char*> shapes = {{Key::PadSouth, "\u2715"},    {Key::PadEast, "\u25CB"},
                                                      {Key::PadWest, "\u25A1"},     {Key::PadNorth, "\u25B3"},
                                                      {Key::PadShoulderLeft, "L1"}, {Key::PadShoulderRight, "R1"},
                                                      {Key::PadTriggerLeft, "L2"},  {Key::PadTriggerRight, "R2"}};
    auto shape = shapes.find(key);
    const auto kind = pads.empty() ? SDL_CONTROLLER_TYPE_UNKNOWN : SDL_GameControllerGetType(pads.back());
    const bool hasShapes =
        kind == SDL_CONTROLLER_TYPE_PS3 || kind == SDL_CONTROLLER_TYPE_PS4 || kind == SDL_CONTROLLER_TYPE_PS5;
    return hasShapes && shape != shapes.end() ? shape->second : "";
}

void ClosePads() {
    for (SDL_GameController* pad : pads) SDL_GameControllerClose(pad);
    pads.clear();
}

}  // namespace engine::WindowEvents
