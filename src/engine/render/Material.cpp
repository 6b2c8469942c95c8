#include "engine/render/Material.h"

#include "engine/scene/Loop.h"

namespace engine {
namespace {

std::map<std::string, glm::vec4, std::less<>>& Globals() {
    static std::map<std::string, glm::vec4, std::less<>> globals;
    [[maybe_unused]] static const bool once = (OnReset([] { Globals().clear(); }), true);
    return globals;
}

}  // namespace

Ptr<Material> Material::Make(std::string name, const Color& color, float metal, float rough) {
    auto material = engine::Make<Material>(std::move(name));
    material->Set("_Color", color).Set("_Metal", metal).Set("_Rough", rough);
    return material;
}

Material& Material::Set(std::string_view property, const glm::vec4& value) {
    auto found = values_.find(property);
    if (found == values_.end()) values_.emplace(property, value);
    else if (found->second == value) return *this;
    else found->second = value;
    ++version_;
    return *this;
}

Material& Material::SetTexture(std::string_view property, Ptr<const Texture> texture) {
    textures_.insert_or_assign(std::string(property), std::move(texture));
    ++version_;
    return *this;
}

bool Material::Has(std::string_view property) const {
    return values_.find(property) != values_.end() || textures_.find(property) != textures_.end();
}

glm::vec4 Material::GetVector(std::string_view property, const glm::vec4& fallback) const {
    if (auto own = values_.find(property); own != values_.end()) return own->second;
    auto global = Globals().find(property);
    return global == Globals().end() ? fallback : global->second;
}

float Material::GetFloat(std::string_view property, float fallback) const {
    return GetVector(property, glm::vec4(fallback)).x;
}

float Material::GetOwnFloat(std::string_view property, float fallback) const {
    auto own = values_.find(property);
    return own == values_.end() ? fallback : own->second.x;
}

Color Material::GetColor(std::string_view property, const Color& f) const {
    glm::vec4 v = GetVector(property, {f.r, f.g, f.b, f.a});
    return {v.x, v.y, v.z, v.w};
}

Ptr<const Texture> Material::GetTexture(std::string_view property) const {
    auto found = textures_.find(property);
    return found == textures_.end() ? nullptr : found->second;
}

void Material::SetGlobal(std::string_view property, const glm::vec4& value) {
    Globals().insert_or_assign(std::string(property), value);
}

}  // namespace engine
