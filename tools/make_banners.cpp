// Draws pictures for live events and writes them into the content: the backgrounds of cards and rewards, which show an
// arena in the colour of a class, and the pages that explain the seasons. Usage: make_banners
#include <cstdio>

#include "engine/base/Files.h"
#include "engine/render/Font.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/body/RobotPortrait.h"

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
                           {"PveBannerCommonBg", "CITY", {0.62f, 0.70f, 0.82f}}};

struct Page {
    const char *name, *arena, *robot, *icon;
    Color light;
};
constexpr Page Pages[]{
    {"ObjSeasonInfoBase", "STADIUM_CENTER", "karvanth", "calendar", {1, 0.77f, 0.2f}},
    {"ObjSeasonInfoQuest", "STADIUM", "hopsy", "gift", {0.95f, 0.45f, 0.35f}},
    {"ObjSeasonInfoEnergy", "ROOFTOP", "krillo", "flash", {0.95f, 0.62f, 0.18f}},
    {"ObjSeasonInfoInventory", "HANGAR", "bulwark", "package-variant-closed", {0.24f, 0.62f, 0.95f}},
    {"ObjSeasonInfoEvent", "THE_PIT", "tavro", "timer-sand", {0.35f, 0.78f, 0.36f}},
    {"ObjSeasonInfoBadge", "CITY", "zada", "crown", {0.70f, 0.38f, 0.95f}},
    {"AllianceSeasonInfoSeason", "STADIUM_NEW", "kolos90", "shield", {0.24f, 0.62f, 0.95f}},
    {"AllianceSeasonInfoPoints", "INDUSTRIAL", "ace55", "sword", {0.95f, 0.45f, 0.35f}},
    {"AllianceSeasonInfoRank", "STADIUM", "gravecaller", "trophy", {1, 0.77f, 0.2f}},
    {"AllianceSeasonInfoEligible", "HANGAR", "orbita2", "gift", {0.35f, 0.78f, 0.36f}},
    {"AllianceSeasonInfoComplete", "CITY", "bulwark", "flag-checkered", {0.95f, 0.62f, 0.18f}},
    {"AllianceSeasonInfoQuest", "CAVE", "hopsy", "clipboard-check", {0.70f, 0.38f, 0.95f}},
    {"AllianceSeasonInfoMultiplier", "STADIUM_CENTER", "krillo", "chevron-double-up", {0.24f, 0.62f, 0.95f}},
    {"AllianceSeasonInfoActivate", "INDUSTRIAL", "zada", "play-circle", {0.92f, 0.72f, 0.30f}},
    {"AllianceSeasonInfoEnergy", "ROOFTOP", "falkonet", "flash", {0.25f, 0.85f, 0.88f}},
    {"AllianceSeasonInfoCoop", "THE_PIT", "tavro", "account-multiple", {0.93f, 0.30f, 0.22f}},
    {"FeatureHeadlinerInfo", "STADIUM_NEW", "karvanth", "star", {1, 0.77f, 0.2f}}};

Picture Ground(const Picture& arena, const Color& light, int width, int height) {
    int cutWidth = std::min(arena.Width(), arena.Height() * width / height), cutHeight = cutWidth * height / width;
    Picture ground = arena.Part((arena.Width() - cutWidth) / 2, (arena.Height() - cutHeight) / 2, cutWidth, cutHeight)
                         .Resized(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Color c = ground.Get(x, y);
            float grey = c.r * 0.3f + c.g * 0.55f + c.b * 0.15f, fade = 1 - 0.65f * float(y) / float(height);
            float strength = (0.12f + 1.1f * grey) * fade;
            ground.Set(x, y,
                       {std::min(1.0f, light.r * strength), std::min(1.0f, light.g * strength),
                        std::min(1.0f, light.b * strength + 0.03f), 1});
        }
    return ground;
}

void Lay(Picture& page, const Picture& what, int left, int upper, const Color* color = nullptr) {
    for (int y = 0; y < what.Height(); ++y)
        for (int x = 0; x < what.Width(); ++x) {
            Color own = what.Get(x, y);
            if (own.a > 0) page.Blend(left + x, upper + y, color ? color->WithAlpha(own.a * color->a) : own);
        }
}

Picture Draw(const Page& page, const Picture& arena) {
    constexpr int Width = 984, Height = 424, Sign = 230;
    Picture drawn = Ground(arena, page.light, Width, Height);
    Picture sign = Font::Default()->Paint(Font::Icon(page.icon), Sign);
    int left = Width * 3 / 10 - sign.Width() / 2, upper = (Height - sign.Height()) / 2;
    Color shadow{0, 0, 0, 0.6f}, lit = Lerp(page.light, Color::White, 0.6f);
    Lay(drawn, sign, left + 6, upper + 10, &shadow);
    Lay(drawn, sign, left, upper, &lit);
    constexpr int Space = Width * 6 / 10;
    Lay(drawn, RobotPortrait::Take(page.robot, RobotPortrait::Frame::Bust, Space, Height), Width - Space, 0);
    return drawn;
}

const std::string folder = Files::ContentFolder() + "/03_UI_Assets/TexturesUI/";

bool Write(const char* arena, const std::string& file, const auto& draw) {
    auto ground = Picture::Read(folder + "Arenas/" + arena + ".png");
    auto written =
        ground ? draw(*ground).Write(folder + file + ".png") : engine::Result<void>(engine::Fail("{}", ground.Error()));
    if (!written) std::puts(written.Error().c_str());
    return bool(written);
}

}  // namespace

int main() {
    if (!Window::Open({.offscreen = true})) return 1;
    Renderer::SetQuality(Renderer::Quality::High);
    bool good = true;
    for (const Banner& banner : Banners)
        good &= Write(banner.arena, std::string("Events/") + banner.name,
                      [&](const Picture& arena) { return Ground(arena, banner.light, 248, 324); });
    for (const Page& page : Pages)
        good &= Write(page.arena, std::string("Popup/") + page.name,
                      [&](const Picture& arena) { return Draw(page, arena); });
    engine::Reset();
    Window::Close();
    return good ? 0 : 1;
}
