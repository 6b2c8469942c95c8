#include "engine/render/Canvas.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <glm/glm.hpp>

#include <array>
#include <cmath>
#include <cstring>
#include <map>
#include <vector>

#include "engine/render/Bytes.h"
#include "engine/render/Gl.h"
#include "engine/render/GlyphCache.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Time.h"

namespace engine {
namespace {

constexpr int Slots = 8;
constexpr std::uint32_t Plain = 15, LetterBit = 16;

struct Point {
    glm::vec2 place;   // pixels from the lower left corner
    glm::vec2 uv;      // position in the texture, from its upper left corner
    glm::vec2 inside;  // position in the whole rectangle, 0 to 1
    UIRect clip;
    std::uint8_t color[4];
    // The texture's slot, plus 16 for text, plus 32 times the `Look`.
    std::uint32_t look;
};

// Both shaders are compiled with two constants: `Single` if all points have the same `look`, and `OneLook`, that look.
const char* vertexShader = R"(
layout(location=0) in vec2 place; layout(location=1) in vec2 uv0; layout(location=2) in vec2 inside0;
layout(location=3) in vec4 clip0; layout(location=4) in vec4 color0; layout(location=5) in uint look0;
uniform vec2 screen;
noperspective out vec2 uv, inside; noperspective out vec4 color; flat out vec4 clip; flat out uint look;
void main() {
    uv = uv0; inside = inside0; clip = clip0; color = color0; look = look0;
    if (Single) color.rgb *= color.a;
    gl_Position = vec4(place / screen * 2.0 - 1.0, 0, 1);
})";

const char* fragmentShader = R"(
noperspective in vec2 uv, inside; noperspective in vec4 color; flat in vec4 clip; flat in uint look;
uniform sampler2D slots[8]; uniform float time;
out vec4 result;
vec4 Read(uint slot) {
    switch (slot) {
        case 0u: return texture(slots[0], uv); case 1u: return texture(slots[1], uv);
        case 2u: return texture(slots[2], uv); case 3u: return texture(slots[3], uv);
        case 4u: return texture(slots[4], uv); case 5u: return texture(slots[5], uv);
        case 6u: return texture(slots[6], uv); case 7u: return texture(slots[7], uv);
    }
    return vec4(1);
}
void main() {
    vec2 at = gl_FragCoord.xy;
    if (!Single && (at.x < clip.x || at.y < clip.y || at.x > clip.z || at.y > clip.w)) discard;
    uint bits = Single ? OneLook : look, kind = bits >> 5;
    vec4 light = Read(bits & 15u);
    if ((bits & 16u) != 0u) light = vec4(light.r);
    vec4 shade = Single ? color : vec4(color.rgb * color.a, color.a);
    if (kind == 1u) light.rgb = vec3(dot(light.rgb, vec3(0.30, 0.59, 0.11)));
    if (kind == 3u) light.rgb = vec3(light.a);
    if (kind == 4u) {
        float band = fract(time * 0.4) * 4.0 - inside.x - inside.y * 0.4;
        light.rgb += light.a * 0.6 * smoothstep(0.12, 0.0, abs(band));
    }
    if (kind == 5u) {
        float edge = length(inside - 0.5) * 2.0;
        light *= 1.0 - smoothstep(1.0 - fwidth(edge), 1.0, edge);
    }
    result = light * shade;
    if (kind == 2u) result.a = 0.0;
})";

unsigned MakeProgram(bool isSingle, std::uint32_t look) {
    std::string constants = gl::Constant("Single", isSingle) + fmt::format("const uint OneLook = {}u;\n", look);
    unsigned program = gl::Program("canvas", constants + vertexShader, constants + fragmentShader);
    glUseProgram(program);
    for (int i = 0; i < Slots; ++i) glUniform1i(gl::Place(program, ("slots[" + std::to_string(i) + "]").c_str()), i);
    return program;
}

void DrawIndices(std::size_t first, std::size_t end) {
    glDrawElements(GL_TRIANGLES, GLsizei(end - first), GL_UNSIGNED_INT, reinterpret_cast<void*>(first * 4));
}

Color Mix(const Corners& c, glm::vec2 at) {
    return Lerp(Lerp(c.bottomLeft, c.bottomRight, at.x), Lerp(c.topLeft, c.topRight, at.x), at.y);
}

float Mix(float a, float b, float t) { return a + (b - a) * t; }

}  // namespace

struct Canvas::Data {
    struct Batch {
        std::size_t first = 0;
        std::array<std::int16_t, Slots> slots;  // index into `held`; for a glyph page: -1 minus the page's index
        int used = 0;
    };
    int width = 1920, height = 1080;
    glm::mat3x2 transform{1, 0, 0, 1, 0, 0};
    bool turned = false, hidesScene = false;
    float alpha = 1, leastOpacity = 0;
    std::size_t cover = 0;      // first index of the rectangle that `HasCover` reports; 0 if there is none
    std::vector<UIRect> clips;  // in pixels
    std::vector<Point> points;
    std::vector<std::uint32_t> indices;
    std::vector<Batch> batches;
    std::vector<Ptr<const Texture>> held;
    GlyphCache letters;
    int drawCalls = 0, quads = 0;

    unsigned program = 0, array = 0, buffers[2] = {0, 0}, epoch = 0;
    unsigned oneSize = 0;  // a sampler that ignores the smaller copies of textures
    std::map<std::uint32_t, unsigned> singles;

    float Scale() const { return height / 1080.0f; }
    glm::vec2 ToPixels(glm::vec2 point) const {
        return (transform * glm::vec3(point, 1)) * Scale() + glm::vec2(width, height) * 0.5f;
    }
    template <class SameSlot>
    int Slot(SameSlot same, std::int16_t entry);
    int SlotOf(const Ptr<const Texture>& texture);
    int SlotOf(int page);
    void Quad(const glm::vec2 (&places)[4], const glm::vec2 (&uvs)[4], const glm::vec2 (&inside)[4],
              const Color (&colors)[4], std::uint32_t look);
    float Hides(const glm::vec2 (&places)[4], const Color (&colors)[4], std::uint32_t look) const;
    void Part(const UIRect& at, const UIRect& uv, const UIRect& whole, const Corners& colors, std::uint32_t look);
    void Piece(const Sprite& s, const UIRect& at, const glm::vec2 (&inside)[4], const Corners& colors, Look look);
    void Prepare();
    void Use(unsigned of) const;
    unsigned HandleOf(const Batch& batch, int slot);
    void Begin();
    void Draw(const Batch& batch, std::size_t first, std::size_t end);
    void DrawSingly(const Batch& batch, std::size_t first, std::size_t end);
};

Canvas::Canvas() : data_(std::make_unique<Data>()) {}
Canvas::~Canvas() {
    gl::DeleteLater(gl::Kind::Program, data_->program, data_->epoch);
    for (auto& [look, program] : data_->singles) gl::DeleteLater(gl::Kind::Program, program, data_->epoch);
    gl::DeleteLater(gl::Kind::VertexArray, data_->array, data_->epoch);
    for (unsigned buffer : data_->buffers) gl::DeleteLater(gl::Kind::Buffer, buffer, data_->epoch);
}

void Canvas::Begin(int pixelWidth, int pixelHeight) {
    Data& d = *data_;
    d.width = std::max(pixelWidth, 1), d.height = std::max(pixelHeight, 1);
    d.points.clear(), d.indices.clear(), d.batches.clear(), d.held.clear();
    d.clips.assign(1, {0, 0, float(d.width), float(d.height)});
    d.alpha = 1, d.quads = 0, d.hidesScene = false, d.cover = 0;
    ResetTransform();
    d.letters.BeginPicture();
}

void Canvas::SetTransform(const glm::mat3x2& transform) {
    data_->transform = transform;
    data_->turned = transform[0].y != 0 || transform[1].x != 0 || transform[0].x <= 0 || transform[1].y <= 0;
}
void Canvas::ResetTransform() { SetTransform({1, 0, 0, 1, 0, 0}); }
void Canvas::SetAlpha(float alpha) { data_->alpha = alpha; }

void Canvas::PushClip(const UIRect& r) {
    Data& d = *data_;
    float scale = d.Scale(), x = d.width / 2.0f, y = d.height / 2.0f;
    const UIRect& before = d.clips.back();
    d.clips.push_back({std::max(before.left, r.left * scale + x), std::max(before.bottom, r.bottom * scale + y),
                       std::min(before.right, r.right * scale + x), std::min(before.top, r.top * scale + y)});
}
void Canvas::PopClip() {
    if (data_->clips.size() > 1) data_->clips.pop_back();
}

template <class Same>
int Canvas::Data::Slot(Same same, std::int16_t entry) {
    if (!batches.empty())
        for (int i = 0; i < batches.back().used; ++i)
            if (same(batches.back(), i)) return i;
    if (batches.empty() || batches.back().used == Slots) batches.push_back({indices.size()});
    Batch& batch = batches.back();
    batch.slots[batch.used] = entry;
    return batch.used++;
}

int Canvas::Data::SlotOf(const Ptr<const Texture>& texture) {
    if (!texture) return Plain;
    auto same = [&](const Batch& b, int i) { return b.slots[i] >= 0 && held[b.slots[i]] == texture; };
    int slot = Slot(same, std::int16_t(held.size()));
    if (batches.back().slots[slot] == std::int16_t(held.size())) held.push_back(texture);
    return slot;
}

int Canvas::Data::SlotOf(int page) {
    return Slot([&](const Batch& b, int i) { return b.slots[i] == -1 - page; }, std::int16_t(-1 - page));
}

void Canvas::Data::Quad(const glm::vec2 (&places)[4], const glm::vec2 (&uvs)[4], const glm::vec2 (&inside)[4],
                        const Color (&colors)[4], std::uint32_t look) {
    const UIRect& clip = clips.back();
    glm::vec2 low = places[0], high = places[0];
    for (const glm::vec2& place : places) low = glm::min(low, place), high = glm::max(high, place);
    if (clip.IsEmpty() || high.x < clip.left || low.x > clip.right || high.y < clip.bottom || low.y > clip.top) return;
    if (batches.empty()) batches.push_back({indices.size()});
    auto first = std::uint32_t(points.size());
    for (int i = 0; i < 4; ++i) {
        const Color& c = colors[i];
        points.push_back(
            {places[i], uvs[i], inside[i], clip, {ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a * alpha)}, look});
    }
    for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    ++quads;
    float hidden = Hides(places, colors, look);
    hidesScene = hidesScene || hidden == 1;
    if (hidden > 0.8f && hidden < 1) cover = indices.size() - 6;
}

// How much of the background the new rectangle surely hides, from 0 to 1.
float Canvas::Data::Hides(const glm::vec2 (&places)[4], const Color (&colors)[4], std::uint32_t look) const {
    const UIRect& clip = clips.back();
    glm::vec2 low = glm::max(places[0], {clip.left, clip.bottom}), high = glm::min(places[2], {clip.right, clip.top});
    if (turned || look > Plain || low.x > 0 || low.y > 0 || high.x < float(width) || high.y < float(height)) return 0;
    float least = look == Plain || held[batches.back().slots[look]]->IsOpaque() ? 1 : leastOpacity;
    for (const Color& color : colors) least = std::min(least, float(ToByte(color.a * alpha)) / 255);
    return least;
}

// Draws a part of a sprite or of a plain rectangle. Colours and effects are spread over the rectangle `whole`.
void Canvas::Data::Part(const UIRect& at, const UIRect& uv, const UIRect& whole, const Corners& colors,
                        std::uint32_t look) {
    if (at.IsEmpty()) return;
    glm::vec2 corners[4] = {{at.left, at.bottom}, {at.right, at.bottom}, {at.right, at.top}, {at.left, at.top}};
    glm::vec2 uvs[4] = {
        {uv.left, 1 - uv.bottom}, {uv.right, 1 - uv.bottom}, {uv.right, 1 - uv.top}, {uv.left, 1 - uv.top}};
    glm::vec2 inside[4], places[4];
    Color shades[4];
    for (int i = 0; i < 4; ++i) {
        inside[i] = {(corners[i].x - whole.left) / whole.Width(), (corners[i].y - whole.bottom) / whole.Height()};
        shades[i] = Mix(colors, inside[i]);
        places[i] = ToPixels(corners[i]);
    }
    Quad(places, uvs, inside, shades, look);
}

void Canvas::Data::Piece(const Sprite& s, const UIRect& at, const glm::vec2 (&inside)[4], const Corners& colors,
                         Look look) {
    glm::vec2 places[4], uvs[4];
    Color shades[4];
    for (int i = 0; i < 4; ++i) {
        places[i] = ToPixels({Mix(at.left, at.right, inside[i].x), Mix(at.bottom, at.top, inside[i].y)});
        uvs[i] = {Mix(s.left, s.right, inside[i].x), 1 - Mix(s.bottom, s.top, inside[i].y)};
        shades[i] = Mix(colors, inside[i]);
    }
    Quad(places, uvs, inside, shades, std::uint32_t(SlotOf(s.texture)) | std::uint32_t(look) << 5);
}

void Canvas::Fill(const UIRect& at, const Corners& colors) { data_->Part(at, {}, at, colors, Plain); }

void Canvas::Draw(const Sprite& sprite, const UIRect& at, const Corners& colors, Look look) {
    data_->leastOpacity = sprite.leastOpacity;
    data_->Part(at, {sprite.left, sprite.bottom, sprite.right, sprite.top}, at, colors,
                std::uint32_t(data_->SlotOf(sprite.texture)) | std::uint32_t(look) << 5);
    data_->leastOpacity = 0;
}

void Canvas::DrawSliced(const Sprite& sprite, const UIRect& at, const Corners& colors, Look look) {
    DrawPart(sprite, at, {0, 0, 1, 1}, colors, look, true);
}

namespace {

// Where a sliced sprite is cut along one axis. Its two edges shrink if there is no room for both.
struct Cuts {
    std::array<float, 4> at, uv;
    Cuts(float from, float to, float uvFrom, float uvTo, float size, float low, float high) {
        float room = to - from, fit = low + high > room ? room / (low + high) : 1;
        at = {from, from + low * fit, to - high * fit, to};
        float step = size > 0 ? (uvTo - uvFrom) / size : 0;
        uv = {uvFrom, uvFrom + low * step, uvTo - high * step, uvTo};
    }
};

bool Cut(float& from, float& to, float& uvFrom, float& uvTo, float low, float high) {
    if (to <= from || from >= high || to <= low) return false;
    float step = (uvTo - uvFrom) / (to - from);
    if (from < low) uvFrom += (low - from) * step, from = low;
    if (to > high) uvTo -= (to - high) * step, to = high;
    return to > from;
}

}  // namespace

void Canvas::DrawPart(const Sprite& s, const UIRect& at, const UIRect& part, const Corners& colors, Look look,
                      bool sliced) {
    UIRect seen{Mix(at.left, at.right, part.left), Mix(at.bottom, at.top, part.bottom),
                Mix(at.left, at.right, part.right), Mix(at.bottom, at.top, part.top)};
    Cuts x(at.left, at.right, s.left, s.right, s.width, sliced ? s.borderLeft : 0, sliced ? s.borderRight : 0);
    Cuts y(at.bottom, at.top, s.bottom, s.top, s.height, sliced ? s.borderBottom : 0, sliced ? s.borderTop : 0);
    auto bits = std::uint32_t(data_->SlotOf(s.texture)) | std::uint32_t(look) << 5;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            UIRect place{x.at[i], y.at[j], x.at[i + 1], y.at[j + 1]}, uv{x.uv[i], y.uv[j], x.uv[i + 1], y.uv[j + 1]};
            if (Cut(place.left, place.right, uv.left, uv.right, seen.left, seen.right) &&
                Cut(place.bottom, place.top, uv.bottom, uv.top, seen.bottom, seen.top))
                data_->Part(place, uv, at, colors, bits);
        }
}

void Canvas::DrawTiled(const Sprite& s, const UIRect& at, const Corners& colors, Look look) {
    if (s.width < 1 || s.height < 1) return;
    auto bits = std::uint32_t(data_->SlotOf(s.texture)) | std::uint32_t(look) << 5;
    for (float y = at.bottom; y < at.top; y += s.height)
        for (float x = at.left; x < at.right; x += s.width) {
            UIRect place{x, y, x + s.width, y + s.height}, uv{s.left, s.bottom, s.right, s.top};
            Cut(place.left, place.right, uv.left, uv.right, at.left, at.right);
            Cut(place.bottom, place.top, uv.bottom, uv.top, at.bottom, at.top);
            data_->Part(place, uv, at, colors, bits);
        }
}

void Canvas::DrawCut(const Sprite& s, const UIRect& at, float cut, const Corners& colors, Look look) {
    const float x = cut / at.Width(), y = cut / at.Height();
    data_->Piece(s, at, {{0, 1 - y}, {x, 1}, {1, 1}, {1, y}}, colors, look);
    data_->Piece(s, at, {{0, 1 - y}, {1, y}, {1 - x, 0}, {0, 0}}, colors, look);
}

void Canvas::DrawRadial(const Sprite& s, const UIRect& at, float amount, bool inverted, const Corners& colors,
                        Look look) {
    amount = std::clamp(amount, 0.0f, 1.0f);
    constexpr float eighth = 0.125f;
    auto rim = [&](float turn) {
        float angle = turn * 6.2831853f * (inverted ? -1 : 1);
        glm::vec2 ray{std::sin(angle), std::cos(angle)};
        return glm::vec2(0.5f) + ray * (0.5f / std::max(std::abs(ray.x), std::abs(ray.y)));
    };
    for (float turn = 0; turn < amount; turn += eighth) {
        glm::vec2 end = rim(std::min(turn + eighth, amount));
        data_->Piece(s, at, {{0.5f, 0.5f}, rim(turn), end, {0.5f, 0.5f}}, colors, look);
    }
}

void Canvas::Text(const Font& font, std::string_view text, glm::vec2 baseline, float size, const TextStyle& style,
                  int side) {
    TextRun run = font.Set(text);
    Text(font, run, {baseline.x - run.width * size * (side + 1) / 2, baseline.y}, size, style);
}

int Canvas::DrawCalls() const { return data_->drawCalls; }
bool Canvas::HidesScene() const { return data_->hidesScene; }
bool Canvas::HasCover() const { return data_->cover > 0; }
int Canvas::QuadCount() const { return data_->quads; }

void Canvas::Data::Prepare() {
    if (epoch == gl::Epoch()) return;
    epoch = gl::Epoch();
    program = MakeProgram(false, 0);
    singles.clear();
    glGenVertexArrays(1, &array);
    glGenBuffers(2, buffers);
    glGenSamplers(1, &oneSize);
    for (GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glSamplerParameteri(oneSize, edge, GL_CLAMP_TO_EDGE);
    for (GLenum size : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glSamplerParameteri(oneSize, size, GL_LINEAR);
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    auto at = [](std::size_t offset) { return reinterpret_cast<void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Point), at(offsetof(Point, place)));
    glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Point), at(offsetof(Point, uv)));
    glVertexAttribPointer(2, 2, GL_FLOAT, false, sizeof(Point), at(offsetof(Point, inside)));
    glVertexAttribPointer(3, 4, GL_FLOAT, false, sizeof(Point), at(offsetof(Point, clip)));
    glVertexAttribPointer(4, 4, GL_UNSIGNED_BYTE, true, sizeof(Point), at(offsetof(Point, color)));
    glVertexAttribIPointer(5, 1, GL_UNSIGNED_INT, sizeof(Point), at(offsetof(Point, look)));
    for (int i = 0; i < 6; ++i) glEnableVertexAttribArray(i);
}

void Canvas::Data::Use(unsigned of) const {
    glUseProgram(of);
    glUniform2f(gl::Place(of, "screen"), float(width), float(height));
    glUniform1f(gl::Place(of, "time"), float(std::fmod(Time::Unscaled(), 1000)));
}

unsigned Canvas::Data::HandleOf(const Batch& batch, int slot) {
    int entry = batch.slots[slot];
    return entry < 0 ? letters.Handle(-1 - entry) : held[entry]->Handle();
}

void Canvas::Data::Begin() {
    Prepare();
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, points.size() * sizeof(Point), points.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * 4, indices.data(), GL_STREAM_DRAW);
    Use(program);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST), glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Canvas::Data::Draw(const Batch& batch, std::size_t first, std::size_t end) {
    if (Renderer::GetQuality() == Renderer::Quality::Low) return DrawSingly(batch, first, end);
    for (int slot = 0; slot < batch.used; ++slot) {
        glActiveTexture(GL_TEXTURE0 + slot);
        glBindTexture(GL_TEXTURE_2D, HandleOf(batch, slot));
    }
    DrawIndices(first, end);
}

// Without a graphics card, one shader for all sprites would read all eight textures for each pixel. So this uses
// shaders that read only one.
void Canvas::Data::DrawSingly(const Batch& batch, std::size_t first, std::size_t end) {
    glActiveTexture(GL_TEXTURE0);
    glEnable(GL_SCISSOR_TEST);
    // Ignores the textures' smaller copies; in lower windows, icons would lose their thin lines that way.
    if (height >= 700) glBindSampler(0, oneSize);
    for (std::size_t next = first; first < end; first = next) {
        const Point& point = points[indices[first]];
        auto isSame = [&](const Point& other) {
            return other.look == point.look && std::memcmp(&other.clip, &point.clip, sizeof point.clip) == 0;
        };
        for (next += 6; next < end && isSame(points[indices[next]]);) next += 6;
        std::uint32_t slot = point.look & 15, look = slot == Plain ? point.look : point.look & ~15u;
        auto [found, isNew] = singles.try_emplace(look);
        if (isNew) found->second = MakeProgram(true, look);
        Use(found->second);
        if (slot != Plain) glBindTexture(GL_TEXTURE_2D, HandleOf(batch, int(slot)));
        glm::ivec2 low = glm::ceil(glm::vec2(point.clip.left, point.clip.bottom) - 0.5f);
        glm::ivec2 high = glm::floor(glm::vec2(point.clip.right, point.clip.top) + 0.5f);
        glScissor(low.x, low.y, std::max(high.x - low.x, 0), std::max(high.y - low.y, 0));
        DrawIndices(first, next);
    }
    glBindSampler(0, 0);
    glDisable(GL_SCISSOR_TEST);
}

void Canvas::End(Layers layers) {
    Data& d = *data_;
    std::size_t from = layers == Layers::FromCover ? d.cover : 0;
    std::size_t to = layers == Layers::UnderCover ? d.cover : d.indices.size();
    bool isDrawn = gl::Epoch() && from < to;
    if (isDrawn) d.Begin();
    d.drawCalls = 0;
    for (std::size_t i = 0; i < d.batches.size(); ++i) {
        std::size_t next = i + 1 < d.batches.size() ? d.batches[i + 1].first : to;
        std::size_t first = std::max(d.batches[i].first, from), end = std::min(next, to);
        if (first >= end) continue;
        ++d.drawCalls;
        if (isDrawn) d.Draw(d.batches[i], first, end);
    }
    if (!isDrawn) return;
    glActiveTexture(GL_TEXTURE0);
    glDisable(GL_BLEND);
}

namespace {

float PaintedSize(float pixels) {
    float step = pixels < 24 ? 0.25f : pixels < 48 ? 0.5f : pixels < 100 ? 1 : pixels < 200 ? 4 : 16;
    return std::clamp(std::round(pixels / step) * step, 2.0f, 512.0f);
}

}  // namespace

struct Canvas::Letters {
    Canvas::Data& d;
    const Font& font;
    const TextRun& run;
    const TextStyle& style;
    glm::vec2 baseline;
    float size, zoom, painted, cap;  // zoom: pixels per unit; painted: size of the cached glyphs
    bool snaps;                      // whether the letters are aligned to the pixels
    glm::vec2 across, up;            // steps on the screen for one pixel of a cached glyph: along the line, and upwards

    void Draw(glm::vec2 shift, float outline, const Color& top, const Color& bottom) {
        for (const TextRun::Glyph& glyph : run.glyphs) {
            if (glyph.byte < style.fromByte || glyph.byte >= style.toByte) continue;
            glm::vec2 at = d.ToPixels(baseline + shift + glm::vec2(glyph.x, glyph.y) * size);
            int quarter = snaps ? Snap(at) : 0;
            auto& shape =
                d.letters.Find({GlyphCache::FaceOf(font, glyph.face), glyph.index, std::uint16_t(painted * 4),
                                std::uint16_t(std::round(outline * zoom * 4)),
                                std::uint8_t(std::min(style.bold * painted * 8, 255.0f)), std::uint8_t(quarter)});
            if (shape.page >= 0) Add(shape, at, glyph.y * size, top, bottom);
        }
    }
    // Moves a letter to whole pixels. Small letters may also stand at quarters of a pixel from left to right, so that
    // the gaps between them look even.
    int Snap(glm::vec2& at) const {
        float x = painted < 64 ? std::floor(at.x * 4 + 0.5f) / 4 : std::round(at.x);
        at = {std::floor(x), std::round(at.y)};
        return int((x - at.x) * 4);
    }
    void Add(const GlyphCache::Glyph& shape, glm::vec2 at, float raised, const Color& top, const Color& bottom) {
        glm::vec2 corner = at + across * float(shape.left) + up * float(shape.top - shape.height);
        glm::vec2 right = across * float(shape.width), high = up * float(shape.height);
        glm::vec2 places[4] = {corner, corner + right, corner + right + high, corner + high};
        constexpr float side = GlyphCache::Side;
        float u0 = shape.x / side, v0 = shape.y / side;
        float u1 = (shape.x + shape.width) / side, v1 = (shape.y + shape.height) / side;
        glm::vec2 uvs[4] = {{u0, v1}, {u1, v1}, {u1, v0}, {u0, v0}}, inside[4] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        auto shade = [&](int rows) {
            return Lerp(bottom, top, std::clamp((rows * size / painted + raised) / cap, 0.0f, 1.0f));
        };
        Color low = shade(shape.top - shape.height), above = shade(shape.top);
        d.Quad(places, uvs, inside, {low, low, above, above}, std::uint32_t(d.SlotOf(shape.page)) | LetterBit);
    }
};

void Canvas::Text(const Font& font, const TextRun& run, glm::vec2 baseline, float size, const TextStyle& style) {
    Data& d = *data_;
    float zoom = glm::length(d.transform[1]) * d.Scale(), pixels = size * zoom;
    if (pixels < 1 || run.glyphs.empty()) return;
    float painted = PaintedSize(pixels), grow = pixels / painted;
    glm::vec2 side = d.transform[0] / glm::length(d.transform[1]);  // shorter than 1 if the text is narrowed
    Letters letters{d,
                    font,
                    run,
                    style,
                    baseline,
                    size,
                    zoom,
                    painted,
                    GlyphCache::CapHeight(font) * size,
                    !d.turned && std::abs(grow - 1) < 0.03f && std::abs(glm::length(side) - 1) < 0.01f,
                    {1, 0},
                    {0, 1}};
    if (!letters.snaps) letters.across = side * grow, letters.up = glm::normalize(d.transform[1]) * grow;
    if (style.effects && style.shadow != glm::vec2(0, 0))
        letters.Draw(style.shadow, style.outline, style.shadowColor, style.shadowColor);
    if (style.effects && style.outline > 0) letters.Draw({0, 0}, style.outline, style.outlineColor, style.outlineColor);
    if (style.face) letters.Draw({0, 0}, 0, style.color, style.bottomColor);
}

}  // namespace engine
