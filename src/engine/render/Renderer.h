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

// Draws the scene's lit solids, with shadows, particles, glow and fog.
class Renderer {
public:
    static SceneLook& Look();

    enum class Quality { Low, Middle, High };  // size of shadows, smoothing of edges, size of the picture within
    static void SetQuality(Quality quality);
    static Quality GetQuality();
    static void SetScale(float part);  // of the window's width and height that the scene is drawn with; 0: by quality
    static std::string ChipName();     // as the driver says it; empty while no window is open

    // The main camera's picture, into the window. Nothing without a camera.
    static void Draw(int pixelWidth, int pixelHeight, bool again = false);  // again: as it was, at the low level
    // A picture of a few solids alone, in a studio's light, on a clear ground: portraits.
    static Picture Portrait(const DrawList& list, const Camera& camera, int width, int height);

    // The scene as it was last shown, small: for screens that stand in it. Empty before the second picture.
    static Ptr<const Texture> LastPicture();

    static void ForgetPlace();  // another one is shown from now on

    struct Count {
        int solids = 0, drawCalls = 0, particles = 0;
        int passes = 0;                                 // changes of what is drawn into
        std::size_t targetBytes = 0, textureBytes = 0;  // memory for what is drawn into, and for pictures and letters
        double seconds = 0;                             // of our own work
    };
    static const Count& LastCount();

private:
    static void KeepLast(int pixelWidth, int pixelHeight);
};

}  // namespace engine

using engine::Renderer;
