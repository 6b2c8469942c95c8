#pragma once
#include <memory>
#include <string>

#include "engine/widgets/UIWidget.h"

namespace engine {

struct TextLayout;

// What a label does when its text is larger than its rectangle.
ENUM(Fit, Shrink, Clip, Free, Grow)  // smaller letters; cut off; the widget takes the text's size; grows in height

// Text in one of the theme's fonts. Marks inside it change colour and look: [RRGGBB], [RRGGBBAA], [-], [b], [/b], [u],
// [/u]. A text from outside (a player's name) goes through Plain() first.
class UILabel : public UIWidget {
public:
    UILabel();
    ~UILabel() override;

    const std::string& Text() const { return text_; }
    void SetText(std::string text);
    void SetKey(std::string key);                     // the text of a localisation key, also after a change of language
    void SetNumber(long long number);                 // as all amounts are written
    static std::string Plain(std::string_view text);  // shows it as it stands, marks and all

    void SetFont(std::string themeFont);  // "head", "num", "text", ...: face, letter size, effect
    const std::string& Font() const { return font_; }
    void SetLetterSize(float units);  // 0: the theme font's own
    float LetterSize() const;
    float UsualSize() const;             // of its letters, unless small ones have grown
    static void SetLarger(bool larger);  // small letters grow, everywhere, where their label has room
    static bool IsLarger();
    static void GrowAlike();  // once a frame: in each line of a list as far as the one with least room lets them
    void SetFit(Fit fit);
    Fit GetFit() const { return fit_; }
    void SetAlign(int side);  // -1 left, 0 centre, 1 right
    int Align() const { return align_; }
    void SetMaxLines(int lines);  // 0: as many as fit
    void SetLineSpacing(float extra);
    float LineHeight() const;
    void SetEffect(bool outline, const Color& color);  // an outline or a shadow, in place of the theme font's
    void SetGradient(bool on, const Color& top = Color::White, const Color& bottom = Color::White);

    glm::vec2 PrintedSize() const;  // of the text as it is laid out now
    int LineCount() const;
    bool Overflows() const;  // does not fit, even shrunk
    float FittedLetterSize() const;
    // So many letters are said already, as by somebody who speaks; the rest is faint. -1: all are.
    void SetVisibleLetters(int count) { visible_ = count; }
    bool ShowsAll() const { return visible_ < 0; }
    int LetterCount() const;
    std::string LinkAt(glm::vec2 position) const;  // the address behind the text there, on the screen; none: empty

    void SetSize(glm::vec2 size) override;
    void Draw(Canvas& canvas) override;
    void MarkChanged() override;

private:
    const TextLayout& Laid() const;
    bool Grows() const;
    struct Column;
    Column OwnColumn() const;
    void Refit();  // takes the text's size where it is to

    std::string text_, key_, font_ = "text";
    float letterSize_ = 0, lineSpacing_ = 0;
    Fit fit_ = Fit::Shrink;
    int align_ = 0, maxLines_ = 0, visible_ = -1;
    std::optional<std::pair<bool, Color>> effect_;
    std::optional<std::pair<Color, Color>> gradient_;
    float most_ = 1e9f;       // to which letters may grow in its list
    mutable float room_ = 0;  // to which they could
    mutable std::unique_ptr<TextLayout> layout_;
};

}  // namespace engine

using engine::Fit;
using engine::UILabel;
