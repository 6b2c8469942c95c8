#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/render/Font.h"

namespace engine {

struct TextMark {
    std::optional<Color> color;
    bool bold = false, underline = false;
    std::string link;  // the address in [url=ADDRESS]text[/url]
    bool operator==(const TextMark&) const = default;
};

struct MarkedText {
    std::string text;
    std::vector<std::pair<std::size_t, TextMark>> marks;  // each mark applies from its byte on
    static MarkedText Read(std::string_view source);
    const TextMark& At(std::size_t byte) const;
};

// A text broken into lines. Lengths are relative to the letter size, except `size`.
struct TextLayout {
    struct Segment {
        TextRun run;
        TextMark mark;
        float x = 0;
    };
    struct Line {
        std::vector<Segment> segments;
        float width = 0;
    };
    std::vector<Line> lines;
    float size = 0;  // letter size
    float width = 0;
    bool overflows = false;
    int letters = 0;
};

class TextBreaker {
public:
    TextBreaker(const Font& font, const MarkedText& text);
    // Leaves out what doesn't fit into `maxLines` (0 means any number). With `cut`, the text then ends in "…".
    TextLayout Break(float width, int maxLines, bool cut) const;

private:
    struct Word {
        std::size_t from, to, next;  // positions in bytes; `next` is after the spaces that follow the word
        float width, withSpace;
        bool endsLine;
    };
    void AddLine(TextLayout& layout, std::size_t from, std::size_t to, bool dots) const;
    std::size_t EndBeforeDots(std::size_t from, std::size_t to, float width) const;
    const Font& font_;
    const MarkedText& text_;
    std::vector<Word> words_;
};

}  // namespace engine
