#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class Texture;
}

// A picture of a menu that may come from the web: `imageName` is an address or the name of a shipped one.
struct StreamMenuImages {
    std::string imageName;
    Ptr<engine::Texture> m_texture2D;  // none until it is there, and for a shipped one

    void Load();
};
