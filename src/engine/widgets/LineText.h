#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One line of a layout or theme file: words, then key=value pairs, quoted where they hold spaces. A # that stands alone
// begins a comment.
struct TextLine {
    int number = 0, indent = 0;
    std::vector<std::string> words;
    std::vector<std::pair<std::string, std::string>> values;

    const std::string* Value(std::string_view key) const;
    std::string Word(std::size_t index) const { return index < words.size() ? words[index] : std::string(); }
};

std::vector<TextLine> ReadLines(std::string_view text);  // without empty lines

// "440x28", "-260,30", "0.5": as many numbers as stand there, at most `count`; false when something else does.
bool ReadNumbers(std::string_view text, float* numbers, int count, int* read = nullptr);

}  // namespace engine
