#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One line of a layout or theme file: words and key=value pairs. A # starts a comment if a space, another # or the end
// of the line follows.
struct TextLine {
    int number = 0, indent = 0;
    std::vector<std::string> words;
    std::vector<std::pair<std::string, std::string>> values;

    const std::string* Value(std::string_view key) const;
    std::string Word(std::size_t index) const { return index < words.size() ? words[index] : std::string(); }
};

std::vector<TextLine> ReadLines(std::string_view text);

// Reads up to `count` numbers from texts such as "440x28" and "-260,30". `read` gets how many there were.
// Returns false if the text contains anything else.
bool ReadNumbers(std::string_view text, float* numbers, int count, int* read = nullptr);

}  // namespace engine
