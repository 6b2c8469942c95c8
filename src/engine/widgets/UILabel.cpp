/*
 * Breaks a text into lines, finds a letter size that suits the label and draws the result. Setters
 * drop the cached layout, and Laid() builds it again when a measurement or Draw() next needs it.
 * If the player wants larger text, GrowAlike() runs in LateUpdate: it collects the enlarged labels
 * of each column, takes the smallest size that their rooms allow and hands it back through most_.
 * Lengths inside a layout are relative to the letter size, so they must be multiplied by
 * `layout.size` to get units.
 */
#include "engine/widgets/UILabel.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/Text.h"
#include "engine/render/Canvas.h"
#include "engine/widgets/LayoutHost.h"
#include "engine/widgets/TextLayout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIGrid.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITable.h"

namespace engine {

constexpr float SmallestPart = 0.5f;  // letters don't shrink further than this, relative to their size
// The setting for larger text makes letters up to size `Small` grow by the factor `Larger`, but not beyond `Small`.
constexpr float Small = 44, Larger = 1.3f;
constexpr float Beside = 0.5f;  // width that enlarged letters leave free in their label, relative to their size
// Height by which lines may reach beyond their label, relative to the letter size. Enlarged letters must stay inside.
constexpr float Beyond = 0.25f;

static bool isLarger = false;
// Set when a label gets a new layout or size, and cleared by GrowAlike(), which skips its search
// through all labels when nothing has changed.
static bool hasChanged = false;

UILabel::UILabel() = default;
UILabel::~UILabel() = default;

std::string UILabel::Plain(std::string_view text) {
    std::string plain;
    // An invisible space of no width after each bracket splits "[b]" into "[" and "b]", which no
    // longer reads as a tag.
    for (char c : text) {
        plain += c;
        if (c == '[') plain += "\u200B";
    }
    return plain;
}

void UILabel::SetText(std::string text) {
    // Cleared even if the text stays the same, so that a change of language doesn't replace a text
    // that was set directly.
    key_.clear();
    if (text == text_) return;
    text_ = std::move(text);
    Refit();
}
void UILabel::SetNumber(long long number) { SetText(FormatText("{0}", number)); }
void UILabel::SetKey(std::string key) {
    // SetText() clears the key, so the key must be stored after it.
    SetText(LayoutHost::Translate(key));
    key_ = std::move(key);
}
void UILabel::SetFont(std::string themeFont) {
    font_ = std::move(themeFont);
    // Takes the colour from the theme but keeps the label's own opacity.
    color_ = Theme::GetFont(font_).color.WithAlpha(color_.a);
    Refit();
}
void UILabel::SetLetterSize(float units) {
    letterSize_ = units;
    Refit();
}
void UILabel::SetFit(Fit fit) {
    fit_ = fit;
    Refit();
}
void UILabel::SetAlign(int side) {
    align_ = side;
    // Laid() evens out the lines of centred texts only, so the line breaks depend on the side.
    layout_.reset();
}
void UILabel::SetMaxLines(int lines) {
    maxLines_ = lines;
    Refit();
}
void UILabel::SetLineSpacing(float extra) {
    lineSpacing_ = extra;
    Refit();
}
void UILabel::SetEffect(bool outline, const Color& color) { effect_ = {outline, color}; }
void UILabel::SetGradient(bool on, const Color& top, const Color& bottom) {
    gradient_ = on ? std::optional(std::pair(top, bottom)) : std::nullopt;
}

void UILabel::SetLarger(bool larger) {
    if (std::exchange(isLarger, larger) == larger) return;
    for (UILabel* label : FindAll<UILabel>(true)) label->MarkChanged();
}
bool UILabel::IsLarger() { return isLarger; }
float UILabel::UsualSize() const { return letterSize_ > 0 ? letterSize_ : Theme::GetFont(font_).size; }
float UILabel::LetterSize() const {
    // With the larger setting, size 30 becomes 39, 40 stops at 44 instead of 52, and 50 stays as
    // it is.
    float size = UsualSize();
    return isLarger && (fit_ == Fit::Shrink || fit_ == Fit::Grow) && size < Small ? std::min(size * Larger, Small)
                                                                                  : size;
}
bool UILabel::Grows() const { return fit_ == Fit::Shrink && !text_.empty() && LetterSize() > UsualSize(); }

// Labels with enlarged letters get the same letter size if they stand in one column, for example in the rows of a list.
struct UILabel::Column {
    const SceneObject* list;
    std::string_view name;
    // The usual size is part of the key, so labels of different sizes never share a column. `edge`
    // matters only for left-aligned labels outside lists.
    float letters, edge = 0;
    auto operator<=>(const Column&) const = default;
};

static bool HasLikeBeside(const SceneObject& object) {
    const SceneObject* above = object.Parent();
    for (std::size_t i = 0; above && i < above->ChildCount(); ++i)
        if (above->Child(i) != &object && above->Child(i)->name == object.name) return true;
    return false;
}

// Climbs until it meets a grid, table or scroll view, or an ancestor with a sibling of the same
// name, as repeated rows have. Labels with the same name and usual size below that point form a
// column.
UILabel::Column UILabel::OwnColumn() const {
    for (const SceneObject* at = Object().Parent(); at; at = at->Parent()) {
        if (at->Get<UIGrid>() || at->Get<UITable>() || at->Get<UIScrollView>()) return {at, Object().name, UsualSize()};
        if (HasLikeBeside(*at)) return {at->Parent(), Object().name, UsualSize()};
    }
    // Outside a list, a centred or right-aligned label is its own column. Left-aligned ones match
    // if they share a parent and their left edges round to the same unit.
    if (align_ >= 0) return {&Object(), "", UsualSize()};
    return {Object().Parent(), "", UsualSize(), std::round(Place().x + LocalRect().left)};
}

void UILabel::GrowAlike() {
    if (!isLarger || !std::exchange(hasChanged, false)) return;
    std::map<Column, std::vector<UILabel*>> columns;
    for (UILabel* label : FindAll<UILabel>())
        if (label->Grows()) columns[label->OwnColumn()].push_back(label);
    for (auto& [column, labels] : columns) {
        float most = 1e9f;
        // Laid() comes first, because it fills in room_.
        for (UILabel* label : labels) label->Laid(), most = std::min(most, label->room_);
        // One cramped label can't push the others below their usual size. With a usual size of 30
        // and rooms of 39, 34 and 27, the column gets 30, and the last label stays at 27.
        most = std::max(most, column.letters);
        for (UILabel* label : labels)
            if (std::exchange(label->most_, most) != most) label->layout_.reset();
    }
}

namespace {

struct LetterWatch : Component {
    void LateUpdate() override { UILabel::GrowAlike(); }
};
// Each UI root gets a watcher when it is created, so no label has to start the comparison itself.
[[maybe_unused]] const bool watches =
    (UIRoot::OnCreated.Add([](UIRoot& root) { root.Object().Add<LetterWatch>(); }), true);

}  // namespace

float UILabel::LineHeight() const { return LetterSize() * Theme::GetFont(font_).lineHeight + lineSpacing_; }

void UILabel::MarkChanged() {
    // Translates the key again, since the language may have changed. Refit() follows in any case,
    // because SetText() returns early for an equal text although the font or the larger setting
    // may differ.
    if (!key_.empty()) SetKey(std::string(key_));
    Refit();
}

void UILabel::SetSize(glm::vec2 size) {
    if (size == size_) return;
    UIWidget::SetSize(size);
    layout_.reset();
    hasChanged = true;
}

void UILabel::Refit() {
    layout_.reset();
    hasChanged = true;
    // Free takes both sides from the text, Grow only the height. The layout made for this stays
    // valid, because only Shrink and Clip derive their number of lines from the height.
    if (fit_ == Fit::Free) size_ = glm::ceil(PrintedSize());
    if (fit_ == Fit::Grow) size_.y = std::ceil(PrintedSize().y);
}

// Tries the full letter size first, then shrinks if the text overflows, then obeys the column's
// limit, and last evens out centred lines. The order matters, because each step starts from the
// size that the one before it settled on.
const TextLayout& UILabel::Laid() const {
    if (layout_) return *layout_;
    const ThemeFont& font = Theme::GetFont(font_);
    MarkedText marked = MarkedText::Read(font.upper ? ToUpper(text_) : text_);
    TextBreaker breaker(*font.face, marked);
    float size = LetterSize(), lineHeight = LineHeight() / size;
    auto set = [&](float letters, bool cut) {
        // Widths go to the breaker in letter sizes: 300 units are 10 at size 30. So one breaker
        // serves every size that is tried.
        float width = fit_ == Fit::Free ? 1e9f : size_.x / letters;
        const bool hasGrown = fit_ == Fit::Shrink && letters > UsualSize();
        if (hasGrown) width -= Beside;
        int lines = maxLines_;
        if (fit_ == Fit::Shrink || fit_ == Fit::Clip) {
            // At height 70, letters of 30 and a line height of 1.2, (2.33 + 0.25) / 1.2 leaves
            // room for 2 lines. Enlarged letters go without the extra 0.25 and get 1. There is at
            // least one line, however low the label is.
            int room = std::max(int((size_.y / letters + (hasGrown ? 0 : Beyond)) / lineHeight), 1);
            lines = lines > 0 ? std::min(lines, room) : room;
        }
        TextLayout layout = breaker.Break(width, lines, cut);
        layout.size = letters;
        return layout;
    };
    TextLayout layout = set(size, fit_ == Fit::Clip);
    if (fit_ == Fit::Shrink && layout.overflows && size_.x > 0) {
        // Halves the range between a size that may be too small and one known to overflow. Seven
        // steps narrow 15 to 30 down to about 0.12.
        float low = UsualSize() * SmallestPart, high = size;
        for (int step = 0; step < 7; ++step) {
            float middle = (low + high) / 2;
            (set(middle, false).overflows ? high : low) = middle;
        }
        // `low` is the largest size found to fit. If none did, it is still the smallest one
        // allowed, and the text is cut off.
        layout = set(low, true);
    }
    // Stored before the column's limit applies. Otherwise a label once held back would report the
    // smaller size as its room, and the column could never grow again.
    room_ = layout.size;
    if (Grows() && room_ > most_) layout = set(most_, true);
    if (align_ == 0 && layout.lines.size() > 1 && !layout.overflows) {
        // Looks for the narrowest width that needs no more lines, so that a centred text doesn't
        // end in a line with a single short word. `high` always holds a width that works,
        // beginning with the present one.
        float low = layout.width / 2, high = layout.width;
        std::size_t lines = layout.lines.size();
        for (int step = 0; step < 5; ++step) {
            float middle = (low + high) / 2;
            TextLayout narrower = breaker.Break(middle, 0, false);
            (narrower.overflows || narrower.lines.size() > lines ? low : high) = middle;
        }
        float letters = layout.size;
        layout = breaker.Break(high, 0, false);
        // The breaker knows only relative lengths, so the letter size must be set again.
        layout.size = letters, layout.overflows = false;
    }
    layout_ = std::make_unique<TextLayout>(std::move(layout));
    return *layout_;
}

glm::vec2 UILabel::PrintedSize() const {
    // An empty Free label keeps the height of one line but has no width.
    if (text_.empty()) return {0, fit_ == Fit::Free ? LineHeight() : 0};
    const TextLayout& layout = Laid();
    // LineHeight() belongs to the unshrunk letters. If it is 48 at size 40, a text shrunk to 30
    // has lines of 36.
    return {layout.width * layout.size, float(layout.lines.size()) * LineHeight() * layout.size / LetterSize()};
}
int UILabel::LineCount() const { return text_.empty() ? 0 : int(Laid().lines.size()); }
bool UILabel::Overflows() const { return !text_.empty() && Laid().overflows; }
float UILabel::FittedLetterSize() const { return Laid().size; }
int UILabel::LetterCount() const { return text_.empty() ? 0 : Laid().letters; }

std::string UILabel::LinkAt(glm::vec2 position) const {
    if (text_.empty()) return "";
    const TextLayout& layout = Laid();
    glm::vec2 at(transform().ToLocal({position, 0}));
    UIRect rect = LocalRect();
    float lineHeight = PrintedSize().y / float(layout.lines.size());
    // Counts lines from the top of the text, which is centred in the label. With two lines of 40
    // around 0, a point at -10 gives (40 + 10) / 40 = 1.25, so the second line.
    int number = int(std::floor((rect.Center().y + PrintedSize().y / 2 - at.y) / lineHeight));
    if (number < 0 || number >= int(layout.lines.size())) return "";
    const TextLayout::Line& line = layout.lines[std::size_t(number)];
    // Sides -1, 0 and 1 put none, half or all of the free width on the left, just as Draw() does.
    float left = rect.left + (rect.Width() - line.width * layout.size) * float(align_ + 1) / 2;
    float x = (at.x - left) / layout.size;
    for (const TextLayout::Segment& segment : line.segments)
        if (x >= segment.x && x < segment.x + segment.run.width) return segment.mark.link;
    return "";
}

static void DrawSegment(Canvas& canvas, const Font& face, const TextLayout::Segment& segment, glm::vec2 at, float size,
                        TextStyle style, int said) {
    constexpr float Unsaid = 0.4f;
    if (segment.mark.color) style.color = style.bottomColor = *segment.mark.color;
    if (segment.mark.bold) style.bold += 0.03f;
    // Stops the first pass at the first letter not yet said. If the whole segment is said,
    // `toByte` stays unset and the function ends after that pass.
    if (said < int(segment.run.glyphs.size())) style.toByte = segment.run.glyphs[std::size_t(said)].byte;
    if (said > 0) canvas.Text(face, segment.run, at, size, style);
    if (segment.mark.underline && style.face)
        canvas.Fill({at.x, at.y - size * 0.14f, at.x + segment.run.width * size, at.y - size * 0.08f}, style.color);
    if (style.toByte == std::string_view::npos || !style.face) return;
    // The faint rest starts at the very byte where the full part stopped, so no letter is drawn
    // twice.
    style.fromByte = std::exchange(style.toByte, std::string_view::npos);
    style.color.a *= Unsaid, style.bottomColor.a *= Unsaid;
    canvas.Text(face, segment.run, at, size, style);
}

void UILabel::Draw(Canvas& canvas) {
    if (text_.empty()) return;
    const ThemeFont& font = Theme::GetFont(font_);
    const TextLayout& layout = Laid();
    float size = layout.size, lineHeight = LineHeight() * size / LetterSize();
    UIRect rect = LocalRect();
    TextStyle style(color_.WithAlpha(1));
    if (gradient_) style = TextStyle(color_.WithAlpha(1) * gradient_->first, color_.WithAlpha(1) * gradient_->second);
    style.bold = font.bold;
    // Outline and shadow are given for the font's own size and shrink or grow with the letters.
    style.outline = font.outline * size / font.size, style.outlineColor = font.outlineColor;
    style.shadow = {0, -font.shadow * size / font.size}, style.shadowColor = font.shadowColor;
    if (effect_ && effect_->first) style.outline = std::max(size * 0.06f, 1.5f), style.outlineColor = effect_->second;
    else if (effect_) style.shadow = {0, -size * 0.07f}, style.shadowColor = effect_->second;

    float whole = lineHeight * float(layout.lines.size() - 1);
    // The baseline of the first line. Half the height of a capital is taken off, so that capitals
    // rather than baselines stand in the middle.
    float baseline = rect.Center().y + whole / 2 - font.face->CapHeight(size) / 2;
    // Outlines and shadows of all lines come first, so that none of them covers the face of a
    // neighbouring letter.
    for (bool effects : {true, false}) {
        if (effects && style.outline <= 0 && style.shadow.y == 0) continue;
        style.effects = effects, style.face = !effects;
        // Starts anew in both passes. The count then runs down over the segments: with 5 letters
        // said and a first segment of 3, the next one gets 2.
        int said = visible_ < 0 ? 1 << 30 : visible_;
        for (std::size_t i = 0; i < layout.lines.size(); ++i) {
            const TextLayout::Line& line = layout.lines[i];
            float free = rect.Width() - line.width * size;
            glm::vec2 at(rect.left + free * float(align_ + 1) / 2, baseline - lineHeight * float(i));
            for (const TextLayout::Segment& segment : line.segments) {
                DrawSegment(canvas, *font.face, segment, {at.x + segment.x * size, at.y}, size, style, said);
                said = std::max(said - int(segment.run.glyphs.size()), 0);
            }
        }
    }
}

}  // namespace engine
