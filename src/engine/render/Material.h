#pragma once
#include <glm/vec4.hpp>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/Color.h"
#include "engine/base/Ptr.h"

namespace engine {

class Texture;

// How a surface looks: properties by name. Any name may be set and read; these the renderer knows:
//   _Color, _MainTex       colour, and a picture times it
//   _Metal, _Rough         0 to 1
//   _Emission              a colour that shines by itself; above 1 it glows around its edges
//   _Wear, _Dirt           0 to 1: bare metal at edges and scratches, and grime
//   _Pattern               0 none, 1 stripes, 2 a hazard band, 3 panel lines, 4 camouflage, 5 scales, 6 rivets,
//                          7 cracks mended with metal, 8 what lies on all that looks up, 9 flowers, 10 bricks
//   _SecondColor, _PatternScale
//   _RimColor              light around the outline
//   _Seams                 0 or 1: made of sheets
//   _Fade                  0 to 1: 0 is gone
//   _Unlit, _Additive, _Blend   shown as it is; added to what is behind it; mixed with it
//   _Soft                  0 to 1: the outline fades away, as that of a beam of light
//   _Dyed                  0 or 1, in plain pictures: see DyedFragment in Shaders.h
//   _Mark                  in plain pictures: 1 a soft spot, 2 a ring, in place of the picture
//   _Seen                  0 or 1, in plain pictures: what the backdrop shows there; a far solid has drawn it
//   _Mirror                0 to 1: a floor at height 0 that shows what stands on it
//   _MainTexScaleOffset    how often the picture fits in (x, y), and where it begins (z, w)
//   _Scroll                x and y of the picture's run a second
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
    float GetOwnFloat(std::string_view property, float fallback = 0) const;  // whatever holds for all
    glm::vec4 GetVector(std::string_view property, const glm::vec4& fallback = glm::vec4(0)) const;
    Color GetColor(std::string_view property, const Color& fallback = Color::White) const;
    Ptr<const Texture> GetTexture(std::string_view property) const;

    // Values that hold for all materials that lack them: "_FloorHeight", "_OpacityOverride".
    static void SetGlobal(std::string_view property, const glm::vec4& value);
    static void SetGlobal(std::string_view property, float value) { SetGlobal(property, glm::vec4(value)); }

    int Version() const { return version_; }  // grows with each change

private:
    std::map<std::string, glm::vec4, std::less<>> values_;
    std::map<std::string, Ptr<const Texture>, std::less<>> textures_;
    int version_ = 0;
};

}  // namespace engine

using engine::Material;
