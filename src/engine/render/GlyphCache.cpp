#include "engine/render/GlyphCache.h"

#include <epoxy/gl.h>

#include "engine/render/Gl.h"

namespace engine {

const GlyphCache::Glyph& GlyphCache::Find(const StampKey& key) {
    auto [known, isNew] = glyphs_.try_emplace(key);
    Glyph& glyph = known->second;
    if (!isNew) return glyph;
    Stamp stamp = PaintGlyph(key);
    if (!stamp.width || !stamp.height || stamp.width >= Side || stamp.height >= Side) return glyph;
    int width = stamp.width + 1, height = stamp.height + 1;
    if (pages_.empty()) pages_.push_back({std::vector<std::uint8_t>(Side * Side)});
    Page* page = &pages_.back();
    if (page->x + width > Side) page->x = 0, page->y += page->row, page->row = 0;
    if (page->y + height > Side) {
        pages_.push_back({std::vector<std::uint8_t>(Side * Side)});
        page = &pages_.back();
    }
    for (int row = 0; row < stamp.height; ++row)
        std::memcpy(&page->light[(page->y + row) * Side + page->x], &stamp.light[row * stamp.width], stamp.width);
    if (page->changedFrom >= page->changedTo) page->changedFrom = page->y, page->changedTo = page->y;
    page->changedFrom = std::min(page->changedFrom, page->y);
    page->changedTo = std::max(page->changedTo, page->y + height);
    glyph = {int(pages_.size()) - 1, page->x, page->y, stamp.left, stamp.top, stamp.width, stamp.height};
    page->x += width, page->row = std::max(page->row, height);
    return glyph;
}

void GlyphCache::BeginPicture() {
    if (pages_.size() <= 3) return;
    glyphs_.clear();
    for (Page& page : pages_) gl::DeleteLater(gl::Kind::Texture, page.handle, page.epoch);
    pages_.clear();
}

unsigned GlyphCache::Handle(int index) {
    Page& page = pages_[index];
    bool fresh = page.epoch != gl::Epoch();
    if (fresh) {
        glGenTextures(1, &page.handle);
        page.epoch = gl::Epoch();
    }
    glBindTexture(GL_TEXTURE_2D, page.handle);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (fresh) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, Side, Side, 0, GL_RED, GL_UNSIGNED_BYTE, page.light.data());
        for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    } else if (page.changedFrom < page.changedTo) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, page.changedFrom, Side, page.changedTo - page.changedFrom, GL_RED,
                        GL_UNSIGNED_BYTE, &page.light[page.changedFrom * Side]);
    }
    page.changedFrom = page.changedTo = 0;
    return page.handle;
}

}  // namespace engine
