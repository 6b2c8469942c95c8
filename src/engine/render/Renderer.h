#pragma once
#include <memory>
#include <string>

#include "engine/base/Ptr.h"
#include "engine/render/Picture.h"
#include "engine/render/SceneLook.h"

namespace engine {

class Camera;
class DrawList;
class Texture;

class Renderer {
public:
    static SceneLook& Look();

    enum class Quality { Low, Middle, High };
    static void SetQuality(Quality quality);
    static Quality GetQuality();
    // How finely the scene is drawn, from 0 to 1. 0 lets the quality level decide.
    static void SetScale(float part);
    static std::string ChipName();  // empty without a window

    // `again` reuses the last picture, at the Low quality level only.
    static void Draw(int pixelWidth, int pixelHeight, bool again = false);
    // Draws a few meshes alone, in studio light on a transparent background.
    static Picture Portrait(const DrawList& list, const Camera& camera, int width, int height);

    // A small copy of the shown scene. Null while there is none yet.
    static Ptr<const Texture> LastPicture();

    static void ForgetPlace();

    struct Count {
        int solids = 0, drawCalls = 0, particles = 0;
        int passes = 0;  // number of changes of the render target
        std::size_t targetBytes = 0, textureBytes = 0;
        double seconds = 0;
    };
    static const Count& LastCount();

private:
    static void KeepLast(int pixelWidth, int pixelHeight);
};

}  // namespace engine

using engine::Renderer;
