#pragma once
#include <fmt/format.h>

#include <iterator>
#include <string>
#include <vector>

#include "engine/base/Text.h"
#include "fight/match/FightHands.h"

// A fixed sequence of buttons, pressed without regard to the fight.
struct ButtonRow {
    struct Button {
        const char* name;
        FightControls controls;
    };
    static inline const Button buttons[] = {{"J", {.light = true}},
                                            {"left+J", {.stick = ANALOG_STATE::LEFT, .light = true}},
                                            {"right+J", {.stick = ANALOG_STATE::RIGHT, .light = true}},
                                            {"up+J", {.stick = ANALOG_STATE::UP, .light = true}},
                                            {"down+J", {.stick = ANALOG_STATE::DOWN, .light = true}},
                                            {"K", {.heavy = true}},
                                            {"left+K", {.stick = ANALOG_STATE::LEFT, .heavy = true}},
                                            {"right+K", {.stick = ANALOG_STATE::RIGHT, .heavy = true}},
                                            {"up+K", {.stick = ANALOG_STATE::UP, .heavy = true}},
                                            {"down+K", {.stick = ANALOG_STATE::DOWN, .heavy = true}},
                                            {"L", {.block = true}},
                                            {"Space", {.special = true}}};

    std::vector<int> presses;  // indices into `buttons`
    int frames = 0;            // frames between two presses; 0 if the text gives no pace

    static ButtonRow Read(const std::string& name) {
        std::size_t every = name.find(" every ");
        ButtonRow row{.frames = every == name.npos ? 0 : ParseInt(Split(name.substr(every + 7), " ")[0])};
        for (const std::string& one : Split(name.substr(0, every), ", "))
            for (int i = 0; i < int(std::size(buttons)); ++i)
                if (one == buttons[i].name) row.presses.push_back(i);
        return row;
    }
    std::string Name() const {
        std::string name;
        for (int press : presses) name += fmt::format("{}{}", name.empty() ? "" : ", ", buttons[press].name);
        return fmt::format("{} every {} frames", name, frames);
    }
    HeadlessFight::Hands Hands(unsigned seed, int framesOtherwise = 9) const {
        std::vector<FightControls> controls;
        for (int press : presses) controls.push_back(buttons[press].controls);
        return FightHands::Row(seed, controls, frames ? frames : framesOtherwise);
    }
};
