/*
 * Reads formatting tags out of a text and breaks the rest into lines of segments with one style
 * each. MarkedText::Read separates the letters from the marks, whose positions are bytes in the
 * text without tags. TextBreaker measures each word once when it is made; Break then fills lines
 * with whole words, and AddLine splits each line where the mark changes.
 */
#include "engine/widgets/TextLayout.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace engine {
namespace {

const TextMark Plain;

// Returns the length in bytes of the formatting tag at the start of the text, or 0 if there is none.
std::size_t ReadMark(std::string_view text, std::vector<Color>& colors, TextMark& mark) {
    std::size_t end = text.find(']');
    if (end == text.npos) return 0;
    std::string_view inside = text.substr(1, end - 1), link = "url=";
    if (inside.starts_with(link) || inside == "/url") {
        // "/url" is as long as "url=", so the closing tag leaves an empty link, which also ends
        // the underline.
        mark.link = inside.substr(std::min(link.size(), inside.size()));
        mark.underline = !mark.link.empty();
        return end + 1;
    }
    // Other tags have at most eight characters between the brackets. Links are handled before
    // this, as addresses are longer.
    if (end > 9) return 0;
    Color color;
    if (inside == "-") {
        if (!colors.empty()) colors.pop_back();
    } else if (inside == "b" || inside == "/b") {
        mark.bold = inside == "b";
    } else if (inside == "u" || inside == "/u") {
        mark.underline = inside == "u";
    } else if (!inside.starts_with('#') && Color::Parse(inside, color)) {
        colors.push_back(color);
    } else {
        return 0;
    }
    // Colors are stacked: "-" returns to the one before, and an empty stack means no color of its
    // own.
    mark.color = colors.empty() ? std::nullopt : std::optional(colors.back());
    return end + 1;
}

}  // namespace

MarkedText MarkedText::Read(std::string_view source) {
    MarkedText marked;
    std::vector<Color> colors;
    TextMark mark;
    for (std::size_t at = 0; at < source.size();) {
        // A zero-width space after "[" means that it doesn't start a tag (see UILabel::Plain).
        if (std::size_t length = source[at] == '[' ? ReadMark(source.substr(at), colors, mark) : 0) {
            // Stores the complete state from this byte on, so a reader needs only the last mark at
            // or before a position.
            marked.marks.emplace_back(marked.text.size(), mark);
            at += length;
        } else if (source.substr(at).starts_with("\u200B")) {
            // The zero-width space takes three bytes in UTF-8.
            at += 3;
        } else {
            marked.text += source[at++];
        }
    }
    return marked;
}

const TextMark& MarkedText::At(std::size_t byte) const {
    // Relies on the marks being in order of position, as Read adds them. Of several at one byte
    // the last one counts.
    const TextMark* found = &Plain;
    for (auto& [from, mark] : marks)
        if (from <= byte) found = &mark;
    return *found;
}

TextBreaker::TextBreaker(const Font& font, const MarkedText& text) : font_(font), text_(text) {
    const std::string& s = text.text;
    for (std::size_t at = 0;;) {
        std::size_t to = std::min(s.find_first_of(" \n", at), s.size()), next = to;
        while (next < s.size() && s[next] == ' ') ++next;
        bool endsLine = next < s.size() && s[next] == '\n';
        // In "ab  c" the first word ends at 2 and the next begins at 4. A line break is skipped as
        // well and ends the line. An empty text, or one that ends with a line break, still gives a
        // last, empty word.
        Word word{at, to, next + endsLine, 0, 0, endsLine};
        word.width = font_.Set(std::string_view(s).substr(at, to - at)).width;
        word.withSpace = next > to ? font_.Set(std::string_view(s).substr(at, next - at)).width : word.width;
        words_.push_back(word);
        if (!endsLine && next >= s.size()) break;
        at = word.next;
    }
}

void TextBreaker::AddLine(TextLayout& layout, std::size_t from, std::size_t to, bool dots) const {
    TextLayout::Line line;
    while (from < to) {
        const TextMark& mark = text_.At(from);
        // The segment ends at the nearest later mark that looks different. Marks that change
        // nothing don't split it.
        std::size_t end = to;
        for (auto& [start, other] : text_.marks)
            if (start > from && start < end && !(other == mark)) end = start;
        std::string part = text_.text.substr(from, end - from);
        if (dots && end == to) part += "…";
        TextLayout::Segment segment{font_.Set(part), mark, line.width};
        line.width += segment.run.width;
        layout.letters += int(segment.run.glyphs.size());
        line.segments.push_back(std::move(segment));
        from = end;
    }
    layout.width = std::max(layout.width, line.width);
    layout.lines.push_back(std::move(line));
}

// Finds where to cut the line so that dots fit behind it.
std::size_t TextBreaker::EndBeforeDots(std::size_t from, std::size_t to, float width) const {
    const std::string& s = text_.text;
    std::vector<std::size_t> ends;  // of the line, after each letter
    // Bytes of the form 10xxxxxx continue a UTF-8 letter, so no cut is allowed before them.
    for (std::size_t at = from + 1; at <= to; ++at)
        if (at == to || (s[at] & 0xC0) != 0x80) ends.push_back(at);
    auto fits = [&](std::size_t end) { return font_.Set(s.substr(from, end - from) + "…").width <= width; };
    // Searches by halving, which relies on a longer text not being narrower. If not even one
    // letter fits, the line is cut at its start.
    auto first = std::ranges::partition_point(ends, fits);
    to = first == ends.begin() ? from : *std::prev(first);
    while (to > from + 1 && std::string_view(" .,:;").find(s[to - 1]) != std::string_view::npos) --to;
    return to;
}

TextLayout TextBreaker::Break(float width, int maxLines, bool cut) const {
    TextLayout layout;
    // Keeps rounding errors from breaking a line that just fits.
    const float slack = 1e-3f;
    for (std::size_t i = 0; i < words_.size();) {
        std::size_t first = i;
        float used = 0;
        do {
            // The first word is taken even if it is too wide, or the loop would never advance.
            // Spaces at the end don't count: with a width of 100 and 60 used, a word of 40 fits,
            // whatever space follows it.
            if (i > first && used + words_[i].width > width + slack) break;
            used += words_[i].withSpace;
        } while (!words_[i++].endsLine && i < words_.size());
        // True only if words are left over at the line limit. A limit of 0 means none.
        bool last = maxLines > 0 && int(layout.lines.size()) + 1 == maxLines && i < words_.size();
        const Word &begin = words_[first], &end = words_[i - 1];
        bool isCut = cut && (last || begin.width > width + slack);  // also cuts a single word that is too long
        AddLine(layout, begin.from, isCut ? EndBeforeDots(begin.from, end.to, width) : end.to, isCut);
        layout.overflows |= isCut;
        if (last) {
            layout.overflows = true;
            break;
        }
    }
    // Without cutting, a single long word can still stick out.
    if (layout.width > width + slack) layout.overflows = true;
    return layout;
}

}  // namespace engine
