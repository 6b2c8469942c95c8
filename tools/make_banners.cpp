// Draws the grounds of the live events' cards and rewards, an arena in the light of a class, and writes them into the
// content: make_banners
#include <cstdio>

#include "engine/base/Files.h"
#include "engine/render/Picture.h"

namespace {

struct Banner {
    const char *name, *arena;
    Color light;
};
constexpr Banner Banners[]{{"PveBannerBrawlerBg", "STADIUM", {0.93f, 0.30f, 0.22f}},
                           {"PveBannerWildcardBg", "INDUSTRIAL", {0.95f, 0.62f, 0.18f}},
                           {"PveBannerTechnicianBg", "HANGAR", {0.24f, 0.62f, 0.95f}},
                           {"PveBannerIronBackBg", "THE_PIT", {0.35f, 0.78f, 0.36f}},
                           {"PveBannerSkyLeaperBg", "ROOFTOP", {0.25f, 0.85f, 0.88f}},
                           {"PveBannerDazzlerBg", "CAVE", {0.70f, 0.38f, 0.95f}},
                           {"PveBannerCommonBg", "CITY", {0.62f, 0.70f, 0.82f}},
                           {"PvpBanner1v1", "STADIUM_CENTER", {0.95f, 0.45f, 0.35f}},
                           {"PvpBannerTag", "STADIUM_NEW", {0.92f, 0.72f, 0.30f}}};

// The middle of the picture, upright, in one colour: dark below, so that texts and robots stand out.
Picture Draw(const Picture& arena, const Color& light) {
    constexpr int Width = 248, Height = 324;
    int cut = arena.Height() * Width / Height;
    Picture ground = arena.Part((arena.Width() - cut) / 2, 0, cut, arena.Height()).Resized(Width, Height);
    for (int y = 0; y < Height; ++y)
        for (int x = 0; x < Width; ++x) {
            Color c = ground.Get(x, y);
            float grey = c.r * 0.3f + c.g * 0.55f + c.b * 0.15f, fade = 1 - 0.65f * float(y) / Height;
            float strength = (0.12f + 1.1f * grey) * fade;
            ground.Set(x, y,
                       {std::min(1.0f, light.r * strength), std::min(1.0f, light.g * strength),
                        std::min(1.0f, light.b * strength + 0.03f), 1});
        }
    return ground;
}

}  // namespace

int main() {
    std::string folder = Files::ContentFolder() + "/03_UI_Assets/TexturesUI/";
    bool good = true;
    for (const Banner& banner : Banners) {
        auto arena = Picture::Read(folder + "Arenas/" + banner.arena + ".png");
        auto written = arena ? Draw(*arena, banner.light).Write(folder + "Events/" + banner.name + ".png")
                             : engine::Result<void>(engine::Fail("{}", arena.Error()));
        if (!written) good = false, std::puts(written.Error().c_str());
    }
    return good ? 0 : 1;
}
