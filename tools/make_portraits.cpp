// Draws the robots' portraits for the menus, in each outfit, and writes them into the content: make_portraits [NAME..]
#include <cstdio>
#include <set>

#include "engine/base/Files.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/body/RobotPortrait.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/OutfitIds.h"
#include "robots/Outfits.h"

namespace {

const std::string folder = Files::ContentFolder() + "/03_UI_Assets/TexturesUI/Characters/";
constexpr int Side = 512;

// Turns a face into a white picture with a few levels of transparency.
Picture Stencil(const Picture& face) {
    Picture logo(face.Width(), face.Height());
    for (int y = 0; y < face.Height(); ++y)
        for (int x = 0; x < face.Width(); ++x) {
            Color c = face.Get(x, y);
            float light = c.r * 0.3f + c.g * 0.6f + c.b * 0.1f;
            float step = light > 0.55f ? 1.0f : light > 0.28f ? 0.72f : light > 0.12f ? 0.42f : 0.2f;
            logo.Set(x, y, Color{1, 1, 1, c.a * step});
        }
    return logo;
}

// A silhouette for a robot that doesn't exist or can't be chosen.
Picture Shadow(const Picture& robot, const Color& color) {
    Picture shadow(robot.Width(), robot.Height());
    for (int y = 0; y < robot.Height(); ++y)
        for (int x = 0; x < robot.Width(); ++x) shadow.Set(x, y, color.WithAlpha(robot.Get(x, y).a * color.a));
    return shadow;
}

bool Write(const Picture& picture, const std::string& name) {
    auto written = picture.Write(folder + name + ".png");
    if (!written) std::puts(written.Error().c_str());
    return bool(written);
}

}  // namespace

int main(int count, char** arguments) {
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality::High);
    std::set<std::string> wanted(arguments + 1, arguments + count), done;
    bool good = true;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        const std::string& look = robot->m_prefabName;
        if ((!wanted.empty() && !wanted.contains(look)) || !done.insert(robot->m_iconName).second) continue;
        std::vector<eCharOutFitIDs> outfits = Outfits::Of(look);
        outfits.push_back(eCharOutFitIDs::None);
        for (eCharOutFitIDs outfit : outfits)
            good &= Write(RobotPortrait::Take(Outfits::LookOf(look, outfit), RobotPortrait::Frame::Bust, Side, Side),
                          robot->PictureIn(outfit));
        Picture face = RobotPortrait::Take(look, RobotPortrait::Frame::Face, 192, 192, "Portrait", 0, 0);
        good &= Write(Stencil(face), robot->m_logoName);
        std::printf("%s\n", robot->m_iconName.c_str());
    }
    if (wanted.empty()) {
        Picture plain = RobotPortrait::Take("platzhalter", RobotPortrait::Frame::Bust, Side, Side);
        good &= Write(Shadow(plain, {0.16f, 0.19f, 0.26f, 0.9f}), "None");
        good &= Write(Shadow(plain, {0.30f, 0.12f, 0.12f, 0.9f}), "IconDisableChar");
    }
    engine::Reset();
    Window::Close();
    return good ? 0 : 1;
}
