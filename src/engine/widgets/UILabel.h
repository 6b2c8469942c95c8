#pragma once
#include <memory>
#include <string>

#include "engine/widgets/UIWidget.h"

namespace engine {

struct TextLayout;

// What a label does with a text that is too large: shrinks the letters, cuts the text off, or takes its size or height.
ENUM(Fit, Shrink, Clip, Free, Grow)

// Tags can change a text's colour and style: [RRGGBB], [RRGGBBAA], [-], [b], [/b], [u], [/u]. [url=ADDRESS]text[/url]
// makes a link. Texts that players wrote must go through Plain() first.
class UILabel : public UIWidget {
public:
    UILabel();
    ~UILabel() override;

    const std::string& Text() const { return text_; }
    void SetText(std::string text);
    // Shows the text of a localisation key, and changes it with the language.
    void SetKey(std::string key);
    void SetNumber(long long number);
    // Makes the text's tags harmless, so that they are shown as text.
    static std::string Plain(std::string_view text);

    // A font of the theme, such as "head", "num" or "text".
    void SetFont(std::string themeFont);
    const std::string& Font() const { return font_; }
    void SetLetterSize(float units);  // 0 takes the size from the theme's font
    float LetterSize() const;
    float UsualSize() const;  // letter size without the setting for larger text
    // A setting of the player: small letters grow, in labels that have room.
    static void SetLarger(bool larger);
    static bool IsLarger();
    // Gives labels with enlarged letters the same letter size if they stand in one column.
    static void GrowAlike();
    void SetFit(Fit fit);
    Fit GetFit() const { return fit_; }
    void SetAlign(int side);  // -1 is left, 0 centre, 1 right
    int Align() const { return align_; }
    void SetMaxLines(int lines);  // 0 means as many as fit
    void SetLineSpacing(float extra);
    float LineHeight() const;
    void SetEffect(bool outline, const Color& color);
    void SetGradient(bool on, const Color& top = Color::White, const Color& bottom = Color::White);

    glm::vec2 PrintedSize() const;
    int LineCount() const;
    bool Overflows() const;
    float FittedLetterSize() const;
    // Shows the first `count` letters in full and the others faintly, as if somebody were speaking the text. -1 shows
    // the whole text in full.
    void SetVisibleLetters(int count) { visible_ = count; }
    bool ShowsAll() const { return visible_ < 0; }
    int LetterCount() const;
    std::string LinkAt(glm::vec2 position) const;

    void SetSize(glm::vec2 size) override;
    void Draw(Canvas& canvas) override;
    void MarkChanged() override;

private:
    const TextLayout& Laid() const;
    bool Grows() const;
    struct Column;
    Column OwnColumn() const;
    void Refit();

    std::string text_, key_, font_ = "text";
    float letterSize_ = 0, lineSpacing_ = 0;
    Fit fit_ = Fit::Shrink;
    int align_ = 0, maxLines_ = 0, visible_ = -1;
    std::optional<std::pair<bool, Color>> effect_;
    std::optional<std::pair<Color, Color>> gradient_;
    float most_ = 1e9f;       // the letter size that all labels of its column allow
    mutable float room_ = 0;  // the letter size that this label's own room allows
    mutable std::unique_ptr<TextLayout> layout_;
};

}  // namespace engine

using engine::Fit;
using engine::UILabel;
