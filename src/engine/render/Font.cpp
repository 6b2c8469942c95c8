#include "engine/render/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb-ot.h>
#include <hb.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/FontData.h"
#include "engine/render/Picture.h"

namespace engine {
namespace {

constexpr const char* DefaultName = "Play-Bold";
constexpr const char* IconsName = "materialdesignicons-webfont";
// If a font lacks a letter, the first of these fonts that has it supplies it.
constexpr const char* Lenders[] = {IconsName, "NotoSans-Regular", "DejaVuSans", "SmileySans-Oblique"};

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// The paths of all fonts, by file name without the ending. Among equal names, the game's own font wins.
const std::map<std::string, std::string>& FontFiles() {
    static const auto files = [] {
        std::map<std::string, std::string> found;
        for (const std::string& folder : {Files::ContentFolder() + "/fonts", std::string("/usr/share/fonts"),
                                          std::string("/usr/local/share/fonts")}) {
            std::error_code ignored;
            for (std::filesystem::recursive_directory_iterator at(folder, ignored), end; at != end;
                 at.increment(ignored)) {
                std::string ending = at->path().extension();
                if (ending == ".ttf" || ending == ".otf") found.emplace(at->path().stem(), at->path());
            }
        }
        return found;
    }();
    return files;
}

std::shared_ptr<Face> FaceOf(const std::string& file) {
    static std::map<std::string, std::weak_ptr<Face>> faces;
    auto& known = faces[file];
    if (auto face = known.lock()) return face;
    auto face = std::make_shared<Face>(file);
    known = face;
    return face;
}

const std::vector<std::shared_ptr<Face>>& LentFaces() {
    static const auto faces = [] {
        std::vector<std::shared_ptr<Face>> all;
        for (const char* name : Lenders)
            if (auto file = FontFiles().find(name); file != FontFiles().end()) all.push_back(FaceOf(file->second));
        return all;
    }();
    return faces;
}

struct Stretch {
    std::size_t begin, end;
    std::uint16_t face;
};

bool Joins(char32_t c) {  // combines with the letter before it, so it must use the same face
    return c == 0x200D || (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0x300 && c <= 0x36F);
}

std::vector<Stretch> Divide(std::string_view text, const std::vector<std::shared_ptr<Face>>& faces) {
    std::vector<Stretch> parts;
    for (std::size_t at = 0; at < text.size();) {
        std::size_t begin = at++;
        while (at < text.size() && (text[at] & 0xC0) == 0x80) ++at;
        char32_t letter = Utf8::Decode(text.substr(begin, at - begin)).front();
        std::uint16_t face = 0;
        while (face < faces.size() && !FT_Get_Char_Index(faces[face]->outlines, letter)) ++face;
        if (face == faces.size()) face = 0;
        if (!parts.empty() && (parts.back().face == face || Joins(letter))) parts.back().end = at;
        else parts.push_back({begin, at, face});
    }
    return parts;
}

struct ShapeBuffer {
    hb_buffer_t* buffer = hb_buffer_create();
    ~ShapeBuffer() { hb_buffer_destroy(buffer); }
};

}  // namespace

Face::Face(const std::string& file) {
    if (!Library() || FT_New_Face(Library(), file.c_str(), 0, &outlines)) {
        outlines = nullptr;
        return;
    }
    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* face = hb_face_create(blob, 0);
    shapes = hb_font_create(face);
    unitsPerEm = float(std::max(1u, hb_face_get_upem(face)));
    hb_face_destroy(face);
    hb_blob_destroy(blob);
}

Face::~Face() {
    if (shapes) hb_font_destroy(shapes);
    if (outlines) FT_Done_Face(outlines);
}

Font::Font(const std::string& file) : data_(std::make_unique<FontData>()) {
    if (auto own = FaceOf(file); own->IsGood()) {
        data_->faces.push_back(own);
        FT_Face face = own->outlines;
        if (!FT_Load_Char(face, 'H', FT_LOAD_NO_SCALE))
            data_->capHeight = face->glyph->metrics.horiBearingY / own->unitsPerEm;
    } else {
        Log::Error("Font", "{} cannot be read", file);
    }
    for (auto& face : LentFaces())
        if (data_->faces.empty() || face != data_->faces.front()) data_->faces.push_back(face);
}

Font::~Font() = default;

Ptr<const Font> Font::Find(std::string_view name) {
    static std::map<std::string, Ptr<const Font>, std::less<>> fonts;
    if (auto known = fonts.find(name); known != fonts.end()) return known->second;
    auto file = FontFiles().find(std::string(name));
    Ptr<const Font> font;
    if (file != FontFiles().end()) {
        font = Make<Font>(file->second);
    } else {
        Log::Warn("Font", "{} is not installed", name);
        font = name == DefaultName ? Make<Font>(FontFiles().empty() ? "" : FontFiles().begin()->second) : Default();
    }
    return fonts.emplace(name, font).first->second;
}

Ptr<const Font> Font::Default() { return Find(DefaultName); }

std::string Font::Icon(std::string_view name) {
    auto file = FontFiles().find(IconsName);
    if (file == FontFiles().end()) return {};
    static auto face = FaceOf(file->second);
    static std::map<std::string, std::string, std::less<>> known;
    if (auto found = known.find(name); found != known.end()) return found->second;
    std::string text;
    unsigned wanted = face->IsGood() ? FT_Get_Name_Index(face->outlines, std::string(name).c_str()) : 0;
    FT_UInt index = 0;
    for (FT_ULong letter = wanted ? FT_Get_First_Char(face->outlines, &index) : 0; index;
         letter = FT_Get_Next_Char(face->outlines, letter, &index))
        if (index == wanted) {
            text = Utf8::Encode(char32_t(letter));
            break;
        }
    return known.emplace(name, text).first->second;
}

TextRun Font::Set(std::string_view text) const {
    TextRun run;
    static ShapeBuffer shape;
    for (const Stretch& part : Divide(text, data_->faces)) {
        const Face& face = *data_->faces[part.face];
        hb_buffer_clear_contents(shape.buffer);
        hb_buffer_add_utf8(shape.buffer, text.data(), int(text.size()), unsigned(part.begin),
                           int(part.end - part.begin));
        hb_buffer_guess_segment_properties(shape.buffer);
        hb_shape(face.shapes, shape.buffer, nullptr, 0);
        unsigned count = 0;
        hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(shape.buffer, &count);
        hb_glyph_position_t* places = hb_buffer_get_glyph_positions(shape.buffer, &count);
        for (unsigned i = 0; i < count; ++i) {
            float em = face.unitsPerEm, advance = places[i].x_advance / em;
            run.glyphs.push_back({infos[i].codepoint, part.face, infos[i].cluster, run.width + places[i].x_offset / em,
                                  places[i].y_offset / em, advance});
            run.width += advance;
        }
    }
    return run;
}

float Font::CapHeight(float size) const { return data_->capHeight * size; }

Stamp PaintGlyph(const StampKey& key) {
    Stamp stamp;
    FT_Face face = key.face->outlines;
    FT_Set_Char_Size(face, 0, std::max<int>(key.size, 1) * 16, 72, 72);
    if (FT_Load_Glyph(face, key.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return stamp;
    if (face->glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
        if (key.bold) FT_Outline_Embolden(&face->glyph->outline, key.bold * 8);
        FT_Outline_Translate(&face->glyph->outline, key.shift * 16 - key.bold * 4, -key.bold * 4);
    }
    FT_Glyph glyph;
    if (FT_Get_Glyph(face->glyph, &glyph)) return stamp;
    if (key.outline) {
        FT_Stroker stroker;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, key.outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto* painted = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = painted->bitmap;
        stamp = {painted->left, painted->top, int(bitmap.width), int(bitmap.rows), {}};
        for (unsigned row = 0; row < bitmap.rows; ++row)
            stamp.light.insert(stamp.light.end(), bitmap.buffer + row * bitmap.pitch,
                               bitmap.buffer + row * bitmap.pitch + bitmap.width);
    }
    FT_Done_Glyph(glyph);
    return stamp;
}

Picture Font::Paint(std::string_view text, float pixels) const {
    TextRun run = Set(text);
    int margin = int(pixels) + 2;
    Picture wide(int(run.width * pixels) + 2 * margin, int(3 * pixels) + 4);
    int baseline = int(2 * pixels), left = wide.Width(), right = 0, top = wide.Height(), bottom = 0;
    for (const auto& glyph : run.glyphs) {
        Stamp stamp = PaintGlyph(
            {data_->faces[glyph.face].get(), glyph.index, std::uint16_t(std::min(pixels, 4000.0f) * 4), 0, 0, 0});
        int x0 = margin + int(glyph.x * pixels) + stamp.left, y0 = baseline - int(glyph.y * pixels) - stamp.top;
        for (int y = 0; y < stamp.height; ++y)
            for (int x = 0; x < stamp.width; ++x)
                wide.Blend(x0 + x, y0 + y, Color::White.WithAlpha(stamp.light[y * stamp.width + x] / 255.0f));
        if (!stamp.width) continue;
        left = std::min(left, x0), right = std::max(right, x0 + stamp.width);
        top = std::min(top, y0), bottom = std::max(bottom, y0 + stamp.height);
    }
    return right > left ? wide.Part(left, top, right - left, bottom - top) : Picture();
}

}  // namespace engine
