/*
 * Reads the `.theme` files into tables of colours, fonts, effects and sprite recipes, and paints a
 * sprite the first time it is looked up. The lookups go through `State`, which loads the files
 * when there is no state yet, so no separate start call is needed. `Reader` turns indented text
 * into table entries, and `SpritePainter` later turns a recipe into a picture that goes into the
 * atlas. Pictures from the web skip the recipes and land in the same sprite table. `Reload` drops
 * everything, and the next lookup reads the files again.
 */
#include "engine/widgets/Theme.h"

#include <charconv>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <map>
#include <set>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/render/Atlas.h"
#include "engine/render/Font.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/LineText.h"
#include "engine/widgets/RemotePictures.h"
#include "engine/widgets/ShapePainter.h"

namespace engine {
namespace {

// The lines of a sprite, kept unpainted until somebody needs it. The file name stays with them
// because faults in layers are only found while painting, long after the file was read.
struct Recipe {
    TextLine head;
    std::vector<TextLine> layers;
    std::string file;
};

// Everything that `Reload` throws away. References and pointers handed out by the lookups point
// into these maps: adding entries leaves them valid, but a reload doesn't.
struct ThemeState {
    // `std::less<>` lets the maps be searched with a `string_view` without building a string
    // first.
    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, ThemeFont, std::less<>> fonts;
    std::map<std::string, ThemeEffect, std::less<>> effects;
    std::map<std::string, Recipe, std::less<>> recipes;
    // Names already logged as missing, colours and sprites alike, so that a lookup repeated in
    // every frame doesn't flood the log.
    std::set<std::string, std::less<>> unknown;
    std::map<std::string, double, std::less<>> fetched;  // when each picture from the web was last requested
    std::vector<std::string> faults;
    Atlas atlas;
    std::map<std::string, Sprite, std::less<>> sprites;  // already painted
    int version = 0;
};
std::unique_ptr<ThemeState> state;
// Lives outside the state so that it keeps counting across reloads. If it started again with each
// state, a widget could meet the number it already knows and keep outdated sprites.
int version = 0;

constexpr float Sharpness = 2;  // pixels per unit, so that sprites are sharp on large screens too

std::string FolderOfTheme() { return Files::ContentFolder() + "/ui/theme"; }

// Expands "Star{Gold,Silver}" to one name for each word in the braces. In the sprite's lines, $1 stands for the word.
void Expand(const std::string& pattern, std::vector<std::string> taken,
            std::vector<std::pair<std::string, std::vector<std::string>>>& all) {
    // Only the first pair of braces is handled here; the recursion handles the others.
    // "A{x,y}{1,2}" first gives "Ax{1,2}" and "Ay{1,2}", then Ax1, Ax2, Ay1 and Ay2. For Ax2,
    // `taken` is {x, 2}, so $1 is x and $2 is 2.
    std::size_t open = pattern.find('{'), close = pattern.find('}', open);
    if (open == pattern.npos || close == pattern.npos) {
        all.emplace_back(pattern, std::move(taken));
        return;
    }
    std::string_view choices(pattern.data() + open + 1, close - open - 1);
    for (;;) {
        std::size_t comma = std::min(choices.find(','), choices.size());
        // Each choice needs its own copy, as words taken for one choice must not reach its
        // siblings.
        auto with = taken;
        with.emplace_back(choices.substr(0, comma));
        std::string name = pattern.substr(0, open) + with.back() + pattern.substr(close + 1);
        Expand(name, std::move(with), all);
        if (comma == choices.size()) return;
        choices.remove_prefix(comma + 1);
    }
}

void Fill(std::string& text, const std::vector<std::string>& taken) {
    for (std::size_t i = 0; i < taken.size(); ++i) {
        std::string mark = "$" + std::to_string(i + 1);
        // The search goes on behind the inserted word. A word that contains its own mark would
        // otherwise be replaced forever.
        for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos; at += taken[i].size())
            text.replace(at, mark.size(), taken[i]);
    }
}

// Works on a copy, so the line as written can serve as the pattern for the next name.
TextLine Filled(TextLine line, const std::vector<std::string>& taken) {
    for (std::string& word : line.words) Fill(word, taken);
    for (auto& [key, value] : line.values) Fill(value, taken);
    return line;
}

class Reader {
public:
    Reader(ThemeState& s, std::string f) : state_(s), file_(std::move(f)) {}

    void Read(const std::string& text) {
        std::vector<TextLine> lines = ReadLines(text);
        for (std::size_t i = 0; i < lines.size();) {
            // An entry owns all lines below it that are indented deeper than its first line.
            // Deeper levels among them aren't told apart: they all become layers in one flat list.
            std::size_t end = i + 1;
            while (end < lines.size() && lines[end].indent > lines[i].indent) ++end;
            std::vector<TextLine> layers(lines.begin() + std::ptrdiff_t(i) + 1, lines.begin() + std::ptrdiff_t(end));
            Entry(lines[i], layers);
            i = end;
        }
    }

private:
    void Entry(const TextLine& line, const std::vector<TextLine>& layers) {
        std::string kind = line.Word(0), name = line.Word(1);
        Color color;
        if (name.empty()) return Fault(line, "a name is missing");
        if (kind == "color") {
            // The value may itself be a name, such as "gold*0.5", but only of a colour that was
            // read before this line.
            if (Theme::FindColor(line.Word(2), color)) state_.colors[name] = color;
            else Fault(line, "no colour: " + line.Word(2));
        } else if (kind == "font") {
            ReadFont(line, name);
        } else if (kind == "effect") {
            ReadEffect(line, name);
        } else if (kind == "sprite") {
            // One line can define several sprites that share the same layers, and each word may
            // have braces of its own. A name that was defined before gets the newer recipe.
            for (std::size_t word = 1; word < line.words.size(); ++word) {
                std::vector<std::pair<std::string, std::vector<std::string>>> names;
                Expand(line.words[word], {}, names);
                for (auto& [full, taken] : names) {
                    Recipe recipe{Filled(line, taken), {}, file_};
                    for (auto& layer : layers) recipe.layers.push_back(Filled(layer, taken));
                    state_.recipes[full] = std::move(recipe);
                }
            }
        } else {
            Fault(line, "color, font, effect or sprite is expected, not " + kind);
        }
    }

    void ReadFont(const TextLine& line, const std::string& name) {
        ThemeFont font;
        // The copy comes first so that the keys on this line override what is inherited. The other
        // font must have been read already; if it isn't found, the defaults stay and no fault is
        // reported.
        if (const std::string* like = line.Value("like"))
            if (auto found = state_.fonts.find(*like); found != state_.fonts.end()) font = found->second;
        // Set after the copy, which also brought along the other font's name.
        font.name = name;
        auto number = [&](const char* key, float& to) {
            if (const std::string* value = line.Value(key); value && !ReadNumbers(*value, &to, 1)) Fault(line, key);
        };
        number("size", font.size), number("bold", font.bold);
        number("height", font.lineHeight), number("outline", font.outline), number("shadow", font.shadow);
        auto color = [&](const char* key, Color& to) {
            if (const std::string* value = line.Value(key); value && !Theme::FindColor(*value, to)) Fault(line, *value);
        };
        color("color", font.color), color("outlineColor", font.outlineColor), color("shadowColor", font.shadowColor);
        if (const std::string* face = line.Value("face")) font.face = Font::Find(*face);
        for (const std::string& word : line.words)
            if (word == "upper") font.upper = true;
        // Covers both a line without a face and a face that `Font::Find` didn't find.
        if (!font.face) font.face = Font::Default();
        state_.fonts[name] = font;
    }

    void ReadEffect(const TextLine& line, const std::string& name) {
        ThemeEffect effect;
        if (const std::string* like = line.Value("like"))
            if (auto found = state_.effects.find(*like); found != state_.effects.end()) effect = found->second;
        const std::pair<const char*, float*> numbers[] = {
            {"rate", &effect.rate},     {"time", &effect.time},      {"direction", &effect.direction},
            {"spread", &effect.spread}, {"radius", &effect.radius},  {"gravity", &effect.gravity},
            {"drag", &effect.drag},     {"endSize", &effect.endSize}};
        const std::pair<const char*, glm::vec2*> pairs[] = {
            {"life", &effect.life}, {"speed", &effect.speed}, {"size", &effect.size}, {"spin", &effect.spin}};
        for (auto& [key, to] : numbers)
            if (const std::string* value = line.Value(key); value && !ReadNumbers(*value, to, 1)) Fault(line, *value);
        for (auto& [key, to] : pairs)
            if (const std::string* value = line.Value(key)) {
                int read = 0;
                if (!ReadNumbers(*value, &to->x, 2, &read)) Fault(line, *value);
                // A single number means a fixed value, not a range: life=2 gives a minimum and
                // maximum of 2.
                if (read == 1) to->y = to->x;
            }
        // `ReadNumbers` writes floats, so the whole number takes a detour. It starts from the
        // inherited burst, which stays if the key is missing; a fraction is cut off, so 12.7
        // becomes 12.
        float burst = float(effect.burst);
        if (const std::string* value = line.Value("burst"); value && !ReadNumbers(*value, &burst, 1))
            Fault(line, *value);
        effect.burst = int(burst);
        if (const std::string* value = line.Value("sprite")) effect.sprite = *value;
        if (const std::string* value = line.Value("color"); value && !Theme::FindColor(*value, effect.color))
            Fault(line, *value);
        // Unless told otherwise, the pictures fade out in their own colour. This must follow the
        // reading of `color`, and it also replaces an end colour inherited through `like`.
        effect.endColor = effect.color.WithAlpha(0);
        if (const std::string* value = line.Value("endColor"); value && !Theme::FindColor(*value, effect.endColor))
            Fault(line, *value);
        for (const std::string& word : line.words)
            if (word == "solid") effect.glow = false;
        state_.effects[name] = effect;
    }

    // Reports a problem and lets reading go on, so one bad line doesn't cost the rest of the
    // theme.
    void Fault(const TextLine& line, const std::string& text) {
        state_.faults.push_back(fmt::format("{}:{}: {}", file_, line.number, text));
        Log::Error("Theme", "{}", state_.faults.back());
    }

    ThemeState& state_;
    std::string file_;
};

ThemeState& State() {
    if (state) return *state;
    // The state must be in place before the files are read: `Reader` calls `Theme::FindColor`,
    // which comes back here and would otherwise start loading again without end.
    state = std::make_unique<ThemeState>();
    state->version = ++version;
    for (const std::string& name : Files::List(FolderOfTheme()))
        if (name.ends_with(".theme")) {
            auto text = Files::Read(FolderOfTheme() + "/" + name);
            if (text) Reader(*state, name).Read(*text);
        }
    // `GetFont` falls back to "text" without checking that it exists, so this entry must be there
    // whatever the files contain.
    if (!state->fonts.contains("text")) {
        ThemeFont font;
        font.face = Font::Default();
        state->fonts["text"] = font;
    }
    return *state;
}

// Paints one recipe, layer by layer, each over the earlier ones. Lengths in the recipe are in
// units with y pointing up from the bottom left corner; they are multiplied by `Sharpness` to get
// pixels.
class SpritePainter {
public:
    SpritePainter(const Recipe& recipe) : recipe_(recipe) {}

    Picture Paint() {
        float size[2] = {64, 64};
        int read = 0;
        if (const std::string* text = recipe_.head.Value("size")) ReadNumbers(*text, size, 2, &read);
        // One number makes a square: size=40 gives 40 by 40 units and a picture of 80 by 80
        // pixels.
        if (read == 1) size[1] = size[0];
        size_ = {size[0], size[1]};
        picture_ = Picture(int(std::ceil(size_.x * Sharpness)), int(std::ceil(size_.y * Sharpness)));
        for (const TextLine& layer : recipe_.layers) Layer(layer);
        // A member isn't moved on return by itself, so this avoids copying the pixels. It leaves
        // the painter without its picture, so `Paint` is meant for one call per painter.
        return std::move(picture_);
    }

private:
    float Number(const TextLine& line, const char* key, float fallback = 0) {
        const std::string* text = line.Value(key);
        if (text && !ReadNumbers(*text, &fallback, 1)) Fault(line, *text);
        return fallback;
    }
    glm::vec2 Pair(const TextLine& line, const char* key, glm::vec2 fallback) {
        const std::string* text = line.Value(key);
        int read = 0;
        if (text && !ReadNumbers(*text, &fallback.x, 2, &read)) Fault(line, *text);
        if (read == 1) fallback.y = fallback.x;
        return fallback;
    }
    // Reads "gold" or "gold,red". A single colour is used for both ends, which makes the gradient
    // plain.
    void Colors(const TextLine& line, const std::string& text, Color& top, Color& bottom) {
        std::size_t comma = text.find(',');
        if (!Theme::FindColor(text.substr(0, comma), top)) Fault(line, "no colour: " + text);
        bottom = top;
        if (comma != text.npos && !Theme::FindColor(text.substr(comma + 1), bottom)) Fault(line, "no colour: " + text);
    }

    void Layer(const TextLine& line) {
        std::string kind = line.Word(0);
        if (kind == "icon" || kind == "text") return Letters(line, kind == "icon");
        if (kind == "picture") return Photograph(line);
        Shape shape;
        if (!Outline(line, kind, shape)) return Fault(line, "no shape: " + kind);
        shape.top = shape.bottom = Color::Clear;
        if (const std::string* fill = line.Value("fill")) Colors(line, *fill, shape.top, shape.bottom);
        if (const std::string* color = line.Value("lineColor")) Colors(line, *color, shape.lineTop, shape.lineBottom);
        shape.line = Number(line, "line") * Sharpness;
        // Without a fill, only the line is painted. A transparent fill would darken the line's inner edge.
        if (shape.line > 0 && !line.Value("fill")) {
            // The line's width becomes the width of a ring: line=3 gives a hole setting of 6
            // pixels. The ring is filled with the line's colours, and the line itself is switched
            // off so that it isn't painted twice.
            shape.hole = shape.line;
            shape.top = shape.lineTop, shape.bottom = shape.lineBottom, shape.line = 0;
        }
        shape.glow = Number(line, "glow") * Sharpness;
        // Taken after the swap above, so a shape that is only a line glows in the colour of its
        // line.
        shape.glowColor = shape.top;
        Color ignored;
        if (const std::string* color = line.Value("glowColor")) Colors(line, *color, shape.glowColor, ignored);
        shape.glowShift = Pair(line, "shift", {0, 0}) * Sharpness;
        shape.stripes = Number(line, "stripes") * Sharpness;
        shape.ring = Number(line, "ring") * Sharpness;
        // The namespace is needed because the member `Paint` would hide the function.
        engine::Paint(picture_, shape);
    }

    // Finds the rectangle of a layer in pixels. If `size` is given, it replaces the insets, and
    // `at` shifts the rectangle from the sprite's centre. In a sprite of 64 by 64, size=32 and
    // at=0,8 give (16,24) to (48,56) in units, which is (32,48) to (96,112) in pixels.
    void Box(const TextLine& line, glm::vec2& low, glm::vec2& high) {
        float inset[4] = {0, 0, 0, 0};  // left, bottom, right, top
        int read = 0;
        if (const std::string* text = line.Value("inset"); text && !ReadNumbers(*text, inset, 4, &read))
            Fault(line, *text);
        if (read == 1) inset[1] = inset[2] = inset[3] = inset[0];
        // Two numbers are the horizontal and the vertical inset.
        if (read == 2) inset[2] = inset[0], inset[3] = inset[1];
        low = {inset[0], inset[1]}, high = size_ - glm::vec2(inset[2], inset[3]);
        if (line.Value("size")) {
            glm::vec2 size = Pair(line, "size", size_), at = size_ / 2.0f + Pair(line, "at", {0, 0});
            low = at - size / 2.0f, high = at + size / 2.0f;
        }
        low *= Sharpness, high *= Sharpness;
    }

    // Fills in the geometry of the shape. False means an unknown kind or too few corners, and the
    // caller then paints nothing for this layer.
    bool Outline(const TextLine& line, const std::string& kind, Shape& shape) {
        glm::vec2 low, high;
        Box(line, low, high);
        shape.center = (low + high) / 2.0f;
        glm::vec2 half = (high - low) / 2.0f;
        float round = Number(line, "round") * Sharpness;
        // A circle has no corners, just a centre and a radius, so it returns before `round` and
        // `turn` are used.
        if (kind == "circle") {
            shape.radius = std::min(half.x, half.y);
            return true;
        }
        shape.radius = round;
        // Box, poly and star move their corners inward by the radius to leave room for the
        // rounding inside the rectangle. A path keeps its corners where they were given.
        if (kind == "box") Corners(line, low + round, high - round, shape);
        else if (kind == "poly") Regular(line, int(Number(line, "sides", 6)), 1, half - round, shape);
        else if (kind == "star")
            Regular(line, 2 * int(Number(line, "sides", 5)), Number(line, "inner", 0.5f), half - round, shape);
        else if (kind == "path") Path(line, low, high, shape);
        else return false;
        float turn = glm::radians(Number(line, "turn"));
        // `Regular` has already turned poly and star. It does so before stretching them to the
        // rectangle, so they still fit into it, whereas the corners here are rotated as they are
        // and may reach beyond it.
        if (turn != 0 && kind != "poly" && kind != "star")
            for (glm::vec2& p : shape.points) {
                glm::vec2 d = p - shape.center;
                p = shape.center +
                    glm::vec2(d.x * std::cos(turn) - d.y * std::sin(turn), d.x * std::sin(turn) + d.y * std::cos(turn));
            }
        return shape.points.size() > 2;
    }

    // A rectangle that can be slanted and have cut corners.
    void Corners(const TextLine& line, glm::vec2 low, glm::vec2 high, Shape& shape) {
        float cut[4] = {0, 0, 0, 0};
        int read = 0;
        if (const std::string* text = line.Value("cut"); text && !ReadNumbers(*text, cut, 4, &read)) Fault(line, *text);
        if (read == 1) cut[1] = cut[2] = cut[3] = cut[0];
        for (float& c : cut) c *= Sharpness;
        float lean = Number(line, "lean") * Sharpness;
        auto add = [&](float x, float y) {
            // Runs from -0.5 at the bottom to 0.5 at the top, so the slant is shared by both
            // edges: lean=10 is 20 pixels, and moves the top 10 to the right and the bottom 10 to
            // the left. The lower limit of 1 prevents a division by zero for a flat rectangle.
            float up = (y - low.y) / std::max(high.y - low.y, 1.0f) - 0.5f;
            glm::vec2 p(x + lean * up, y);
            // Without a cut, both points of a corner coincide and one is dropped, so a plain box
            // ends up with 4 points instead of 8.
            if (shape.points.empty() || glm::length(shape.points.back() - p) > 0.01f) shape.points.push_back(p);
        };
        // The points go clockwise from the left edge, and the cuts are in the order top left, top
        // right, bottom right, bottom left.
        add(low.x, high.y - cut[0]), add(low.x + cut[0], high.y);
        add(high.x - cut[1], high.y), add(high.x, high.y - cut[1]);
        add(high.x, low.y + cut[2]), add(high.x - cut[2], low.y);
        add(low.x + cut[3], low.y), add(low.x, low.y + cut[3]);
        // The outline is closed, so the last point must not repeat the first. They meet when the
        // two cuts on the left side use up its whole height.
        if (shape.points.size() > 1 && glm::length(shape.points.back() - shape.points.front()) < 0.01f)
            shape.points.pop_back();
    }

    void Regular(const TextLine& line, int corners, float inner, glm::vec2 half, Shape& shape) {
        float turn = glm::radians(Number(line, "turn"));
        for (int i = 0; i < corners; ++i) {
            // Sine for x and cosine for y put the first corner at the top. For a star, every
            // second corner is pulled in by `inner`: 5 sides give 10 corners, 36 degrees apart.
            float angle = turn + float(i) / float(corners) * 6.2831853f, far = i % 2 ? inner : 1;
            shape.points.push_back(shape.center + glm::vec2(std::sin(angle), std::cos(angle)) * half * far);
        }
    }

    // Reads the corners relative to the rectangle's size: points=0,0;1,0;0.5,1
    void Path(const TextLine& line, glm::vec2 low, glm::vec2 high, Shape& shape) {
        const std::string* text = line.Value("points");
        std::string_view rest = text ? *text : std::string_view();
        while (!rest.empty()) {
            std::size_t end = std::min(rest.find(';'), rest.size());
            float at[2];
            int read = 0;
            // A corner that can't be read ends the path, and the corners before it stay in the
            // shape.
            if (!ReadNumbers(rest.substr(0, end), at, 2, &read) || read != 2) return Fault(line, *text);
            shape.points.push_back(low + glm::vec2(at[0], at[1]) * (high - low));
            // The last corner has no semicolon after it, so `end + 1` would go past the end there.
            // A semicolon at the very end does no harm.
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
    }

    void Letters(const TextLine& line, bool icon) {
        std::string text = icon ? Font::Icon(line.Word(1)) : line.Word(1);
        if (text.empty()) return Fault(line, "no icon: " + line.Word(1));
        glm::vec2 low, high;
        Box(line, low, high);
        const std::string* face = line.Value("face");
        auto font = face ? Font::Find(*face) : Theme::GetFont("text").face;
        Picture letters = font->Paint(text, (high.y - low.y) * 1.2f);
        // Returning here also keeps the divisions below from getting a width or height of zero.
        if (letters.IsEmpty()) return;
        // The smaller ratio keeps the proportions and fits both directions: letters of 200 by 120
        // in a box of 100 by 100 get a scale of 0.5 and become 100 by 60.
        float scale = std::min((high.x - low.x) / float(letters.Width()), (high.y - low.y) / float(letters.Height()));
        letters = letters.Resized(std::max(int(float(letters.Width()) * scale), 1),
                                  std::max(int(float(letters.Height()) * scale), 1));
        Color top, bottom;
        if (const std::string* fill = line.Value("fill")) Colors(line, *fill, top, bottom);
        int left = int((low.x + high.x) / 2) - letters.Width() / 2;
        // Rows of a picture count from the top, but the box counts from the bottom. In a picture
        // 128 high, a centre at 96 lies 32 below the top, so letters 60 high start at row 2.
        int upper = picture_.Height() - int((low.y + high.y) / 2) - letters.Height() / 2;
        float outline = Number(line, "outline") * Sharpness;
        Color dark = Color::Black, ignored;
        if (const std::string* color = line.Value("outlineColor")) Colors(line, *color, dark, ignored);
        // Must come before the letters, which are then blended over the inner part of the outline.
        if (outline > 0) Around(letters, left, upper, outline, dark);
        for (int y = 0; y < letters.Height(); ++y)
            for (int x = 0; x < letters.Width(); ++x) {
                Color color = Lerp(top, bottom, float(y) / float(letters.Height()));
                color.a *= float(letters.At(x, y)[3]) / 255;
                // Skips pixels whose opacity is below about half a step of 255, as they wouldn't
                // be visible.
                if (color.a > 0.002f) picture_.Blend(left + x, upper + y, color);
            }
    }

    void Photograph(const TextLine& line) {
        auto read = Picture::Read(Files::ContentFolder() + "/" + line.Word(1) + ".png");
        if (!read) return Fault(line, read.Error());
        glm::vec2 low, high;
        Box(line, low, high);
        // Stretched to the box without keeping its proportions, unlike letters.
        Picture photograph = read->Resized(int(high.x - low.x), int(high.y - low.y));
        // White multiplies by one and leaves the photograph as it is. Only the first colour of
        // `fill` is used, as there is no gradient here.
        Color tint = Color::White, ignored;
        if (const std::string* fill = line.Value("fill")) Colors(line, *fill, tint, ignored);
        for (int y = 0; y < photograph.Height(); ++y)
            for (int x = 0; x < photograph.Width(); ++x) {
                Color c = photograph.Get(x, y);
                picture_.Blend(int(low.x) + x, picture_.Height() - int(high.y) + y,
                               {c.r * tint.r, c.g * tint.g, c.b * tint.b, c.a * tint.a});
            }
    }

    // Paints the letters' shape widened by `width` pixels. Every pixel looks at all neighbours
    // within reach, so the cost grows with the square of the width: a reach of 4 means 81
    // neighbours for each pixel.
    void Around(const Picture& letters, int left, int upper, float width, const Color& color) {
        int reach = int(std::ceil(width));
        for (int y = -reach; y < letters.Height() + reach; ++y)
            for (int x = -reach; x < letters.Width() + reach; ++x) {
                float cover = 0;
                for (int dy = -reach; dy <= reach; ++dy)
                    for (int dx = -reach; dx <= reach; ++dx) {
                        int ax = x + dx, ay = y + dy;
                        if (ax < 0 || ay < 0 || ax >= letters.Width() || ay >= letters.Height()) continue;
                        // Fades over one pixel for a smooth edge. With a width of 4, a neighbour
                        // at distance 3 counts fully, at 4 by half and at 5 not at all.
                        float near = std::clamp(width + 0.5f - std::sqrt(float(dx * dx + dy * dy)), 0.0f, 1.0f);
                        // The strongest neighbour decides. A sum would make the soft edge too
                        // solid wherever several neighbours overlap.
                        cover = std::max(cover, near * float(letters.At(ax, ay)[3]) / 255);
                    }
                if (cover > 0.002f) picture_.Blend(left + x, upper + y, color.WithAlpha(color.a * cover));
            }
    }

    void Fault(const TextLine& line, const std::string& text) {
        State().faults.push_back(fmt::format("{}:{}: {}", recipe_.file, line.number, text));
        Log::Error("Theme", "{}", State().faults.back());
    }

    // Only a reference, so the recipe must outlive the painter.
    const Recipe& recipe_;
    glm::vec2 size_{64, 64};
    Picture picture_;
};

}  // namespace

bool Theme::FindColor(std::string_view name, Color& color) {
    float opacity = 1;
    if (std::size_t star = name.find('*'); star != name.npos) {
        if (!ReadNumbers(name.substr(star + 1), &opacity, 1)) return false;
        name = name.substr(0, star);
    }
    // Names from the theme come before hexadecimal colours, so a colour whose name could be read
    // as hexadecimal is still found.
    auto found = State().colors.find(name);
    if (found != State().colors.end()) color = found->second;
    else if (!Color::Parse(name, color)) return false;
    // Multiplied, not replaced: a colour with an alpha of 0.8 and "*0.5" gets 0.4.
    color.a *= opacity;
    return true;
}

Color Theme::GetColor(std::string_view name) {
    Color color;
    if (!FindColor(name, color) && State().unknown.emplace(name).second) Log::Warn("Theme", "no colour {}", name);
    return color;
}

bool Theme::HasFont(std::string_view name) { return State().fonts.contains(name); }
const ThemeFont& Theme::GetFont(std::string_view name) {
    auto found = State().fonts.find(name);
    return found != State().fonts.end() ? found->second : State().fonts.find("text")->second;
}

bool Theme::HasSprite(std::string_view name) { return State().recipes.contains(name); }

// A `Reset` ends downloads that are under way, so they must be started again.
[[maybe_unused]] static const bool asksAgain = (OnReset([] {
                                                    // Checks `state` directly because `State()` would
                                                    // load the theme just to clear an empty map.
                                                    if (state) state->fetched.clear();
                                                }),
                                                true);

// Downloads a picture. When it arrives, the theme's new version number makes widgets look up their sprites again.
static void Fetch(const std::string& address) {
    constexpr double AskAgainAfter = 300;  // seconds
    // The time is noted on the first request and renewed after the waiting time, even if the
    // picture has arrived. An address still in use is therefore requested again now and then,
    // while its old picture stays in `sprites`.
    auto [last, isFirst] = State().fetched.try_emplace(address, Time::Unscaled());
    if (!isFirst && Time::Unscaled() < last->second + AskAgainAfter) return;
    last->second = Time::Unscaled();
    // The answer may come after a `Reload`, so the callback copies the address and asks for
    // `State()` anew instead of keeping a reference to the old one. It may also come during this
    // call and erase the entry, so `last` must not be used afterwards.
    RemotePictures::Fetch(address, [address](const Ptr<Texture>& picture) {
        // Forgetting the request lets the next lookup try again without waiting.
        if (!picture) return void(State().fetched.erase(address));
        State().sprites[address] = Sprite(picture);
        State().version = ++version;
    });
}

const Sprite* Theme::FindSprite(std::string_view name) {
    ThemeState& theme = State();
    const bool isFromWeb = RemotePictures::IsAddress(name);
    if (isFromWeb) Fetch(std::string(name));  // may add the picture to `sprites` at once
    if (auto painted = theme.sprites.find(name); painted != theme.sprites.end()) return &painted->second;
    if (isFromWeb) return nullptr;
    auto found = theme.recipes.find(name);
    if (found == theme.recipes.end()) {
        if (!name.empty() && theme.unknown.emplace(name).second) Log::Info("Theme", "no sprite {}", name);
        return nullptr;
    }
    const Recipe& recipe = found->second;
    Sprite& sprite = theme.sprites[std::string(name)];
    // The picture has `Sharpness` pixels per unit, and the inverse brings it back to units: 128
    // pixels at 0.5 are 64 units.
    sprite = theme.atlas.Add(std::string(name), SpritePainter(recipe).Paint(), 1 / Sharpness);
    float border[4] = {0, 0, 0, 0};
    int read = 0;
    if (const std::string* text = recipe.head.Value("border")) ReadNumbers(*text, border, 4, &read);
    // Same shorthand as for `inset`: one number for all sides, or two for horizontal and vertical.
    // The border stays in units.
    if (read == 1) border[1] = border[2] = border[3] = border[0];
    if (read == 2) border[2] = border[0], border[3] = border[1];
    sprite.borderLeft = border[0], sprite.borderBottom = border[1], sprite.borderRight = border[2],
    sprite.borderTop = border[3];
    return &sprite;
}

const ThemeEffect* Theme::FindEffect(std::string_view name) {
    auto found = State().effects.find(name);
    return found == State().effects.end() ? nullptr : &found->second;
}

std::vector<std::string> Theme::SpriteNames() {
    std::vector<std::string> names;
    for (auto& [name, recipe] : State().recipes) names.push_back(name);
    return names;
}

// Everything obtained from `GetFont`, `FindSprite` or `FindEffect` is invalid after this and must
// be looked up again.
void Theme::Reload() { state.reset(); }
int Theme::Version() { return State().version; }
// Faults in the layers of a sprite appear here only after it was first painted.
std::vector<std::string> Theme::Faults() { return State().faults; }

}  // namespace engine
