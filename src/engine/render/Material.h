#pragma once
#include <glm/vec4.hpp>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"

namespace engine {

class Texture;

// The look of a surface, as named properties. Any name may be set and read. The renderer knows these:
//   _Color, _MainTex       colour, and a texture multiplied with it
//   _Metal, _Rough         0 to 1
//   _Emission              light of its own; if it is strong, it glows around its edges
//   _Wear, _Dirt           0 to 1: bare metal at edges and scratches, and grime
//   _Pattern               0 none, 1 stripes, 2 hazard band, 3 panel lines, 4 camouflage, 5 scales, 6 rivets,
//                          7 cracks filled with metal, 8 something that settles on top, such as snow, 9 flowers, 10
//                          bricks
//   _SecondColor, _PatternScale
//   _RimColor              light around the outline
//   _Seams                 0 or 1: made of metal sheets
//   _Fade                  opacity, 0 to 1
//   _Unlit, _Additive, _Blend   shown without lighting; added to the background; blended with it
//   _Soft                  0 to 1: the outline fades out, as for a beam of light
//   _Mirror                0 to 1: a floor at height 0 that reflects what stands on it
//   _MainTexScaleOffset    how often the texture repeats in (x, y), and its offset (z, w)
//   _Scroll                speed of the texture in x and y, in texture sizes a second
// Only at the Low quality level:
//   _Dyed                  0 or 1: see DyedFragment in Shaders.h
//   _Worn                  0 or 1: a floor, whose mesh says how wet it is and which plates are brighter
//   _Mark                  1 draws a soft spot, 2 a ring, instead of the texture
//   _Seen                  0 or 1: the object is already part of the backdrop, and is shown from there
class Material {
public:
    explicit Material(std::string name = "") : name(std::move(name)) {}
    static Ptr<Material> Make(std::string name, const Color& color, float metal = 0, float rough = 0.6f);

    std::string name;
    Material& Set(std::string_view property, float value) { return Set(property, glm::vec4(value)); }
    Material& Set(std::string_view property, const glm::vec4& value);
    Material& Set(std::string_view property, const Color& c) { return Set(property, glm::vec4(c.r, c.g, c.b, c.a)); }
    Material& SetTexture(std::string_view property, Ptr<const Texture> texture);

    bool Has(std::string_view property) const;
    float GetFloat(std::string_view property, float fallback = 0) const;
    float GetOwnFloat(std::string_view property, float fallback = 0) const;  // ignores global values
    glm::vec4 GetVector(std::string_view property, const glm::vec4& fallback = glm::vec4(0)) const;
    Color GetColor(std::string_view property, const Color& fallback = Color::White) const;
    Ptr<const Texture> GetTexture(std::string_view property) const;

    // Used by all materials that don't set the property themselves.
    static void SetGlobal(std::string_view property, const glm::vec4& value);
    static void SetGlobal(std::string_view property, float value) { SetGlobal(property, glm::vec4(value)); }

    int Version() const { return version_; }  // grows with every change

private:
    std::map<std::string, glm::vec4, std::less<>> values_;
    std::map<std::string, Ptr<const Texture>, std::less<>> textures_;
    int version_ = 0;
};

}  // namespace engine

using engine::Material;
