#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Color.h"
#include "engine/render/Font.h"

namespace engine {

// How a part of a text differs from the rest.
struct TextMark {
    std::optional<Color> color;
    bool bold = false, underline = false;
    std::string link;  // the address that [url=ADDRESS]text[/url] leads to
    bool operator==(const TextMark&) const = default;
};

// A text with its marks taken out.
struct MarkedText {
    std::string text;
    std::vector<std::pair<std::size_t, TextMark>> marks;  // each holds from a byte on
    static MarkedText Read(std::string_view source);
    const TextMark& At(std::size_t byte) const;
};

// A text set in lines. Lengths are for letters of size 1.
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
    float size = 0;  // of the letters, as it was fitted
    float width = 0;
    bool overflows = false;
    int letters = 0;
};

// Breaks a text into lines.
class TextBreaker {
public:
    TextBreaker(const Font& font, const MarkedText& text);
    // At most so wide and so many lines (0: any); what is left over ends in "…" when `cut`, else goes on.
    TextLayout Break(float width, int maxLines, bool cut) const;

private:
    struct Word {
        std::size_t from, to, next;  // bytes; the spaces behind it end at `next`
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
