#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

namespace engine {

SceneLook& Renderer::Look() {
    static SceneLook look;
    return look;
}

void Renderer::Draw(int pixelWidth, int pixelHeight) {
    const Color& ground = Look().background;
    glViewport(0, 0, pixelWidth, pixelHeight);
    glClearColor(ground.r, ground.g, ground.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

}  // namespace engine
