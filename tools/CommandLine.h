#pragma once
#include <algorithm>
#include <cstdlib>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Text.h"

// Reads the arguments of a tool. An argument or a value that isn't known ends the tool with a message.
//
//   CommandLine line(count, arguments);
//   line("--skill", o.skill), line("--moves", o.moves);  // "--skill 0.5 --moves": a bool has no value
//   line("FIGHTS", o.fights);                            // a word without "--"; such words are read last
//   line.End();
class CommandLine {
public:
    CommandLine(int count, char** arguments) : words_(arguments + 1, arguments + count) {}

    // Stores the option's value in `value`. Returns true if the option was given.
    template <class T>
    bool operator()(const std::string& name, T& value) {
        constexpr bool isSwitch = std::is_same_v<T, bool>;
        const bool isPlain = !isSwitch && !name.starts_with("--");
        known_ += " " + name;
        auto word = std::ranges::find_if(
            words_, [&](const std::string& one) { return isPlain ? !one.starts_with("--") : one == name; });
        if (word == words_.end()) return false;
        if constexpr (isSwitch) value = true;
        else {
            if (!isPlain) word = words_.erase(word);
            if (word == words_.end()) Refuse(name + " needs a value");
            Read(*word, value);
        }
        words_.erase(word);
        return true;
    }
    void End() const {
        if (!words_.empty()) Refuse(fmt::format("{} isn't known. Known are:{}", words_[0], known_));
    }

private:
    [[noreturn]] static void Refuse(const std::string& why) {
        fmt::print(stderr, "{}\n", why);
        std::exit(2);
    }
    template <class T>
    static void Read(std::string_view text, T& value) {
        if constexpr (std::is_same_v<T, std::string>) value = text;
        else if constexpr (engine::NamedEnum<T>) {
            std::string names;
            for (T one : engine::EnumValues<T>()) names.append(" ").append(engine::NameOf(one));
            auto* member = EnumTableOf(value).Find(text);
            if (!member) Refuse(fmt::format("{} isn't known. Known are:{}", text, names));
            value = T(member->value);
        } else if constexpr (std::is_arithmetic_v<T>) {
            auto number = engine::ReadDouble(text);
            if (!number) Refuse(fmt::format("{} is no number", text));
            value = T(*number);
        } else {
            value.clear();
            for (const std::string& one : engine::Split(text, ',')) Read(one, value.emplace_back());
        }
    }

    std::vector<std::string> words_;
    std::string known_;
};
