#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec2.hpp>

#include "characters/CharacterTypes.h"
#include "core/Utility.h"
#include "engine/base/Color.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/UITexture.h"

// ---- colours ----

Color Utility::ColorConvert(float r, float g, float b, float a) { return {r / 255, g / 255, b / 255, a}; }
Color Utility::ColorMultiply(const Color& c, float factor) { return {c.r * factor, c.g * factor, c.b * factor, c.a}; }

Color Utility::ColorHueShift(const Color& color, float hue) {
    float high = std::max({color.r, color.g, color.b}), low = std::min({color.r, color.g, color.b});
    auto channel = [&](float shift) {  // red, green and blue are a third of the circle apart
        float turn = (hue + shift - std::floor(hue + shift)) * 6;
        return low + (high - low) * std::clamp(std::abs(turn - 3) - 1, 0.0f, 1.0f);
    };
    return {channel(0), channel(2.0f / 3), channel(1.0f / 3), color.a};
}

// ---- scene objects ----

SceneObject* Utility::FindTransform(SceneObject* parent, std::string_view name) {
    if (!parent || parent->name == name) return parent;
    for (SceneObject* child : parent->Children())
        if (SceneObject* found = FindTransform(child, name)) return found;
    return nullptr;
}

SceneObject* Utility::FindDeepChild(SceneObject* parent, std::string_view name) {
    if (!parent) return nullptr;
    for (SceneObject* child : parent->Children()) {
        if (engine::EqualsIgnoreCase(child->name, name)) return child;
        if (SceneObject* found = FindDeepChild(child, name)) return found;
    }
    return nullptr;
}

void Utility::ChangeLayer(SceneObject& object, int layer) {
    object.layer = layer;
    for (SceneObject* child : object.Children())
        if (child->IsActive()) ChangeLayer(*child, layer);
}
void Utility::ChangeLayersRecursively(SceneObject& object, int layer) {
    object.layer = layer;
    for (SceneObject* child : object.Children()) ChangeLayersRecursively(*child, layer);
}

void Utility::HideTransform(SceneObject& object, float zValue) {
    glm::vec3 place = object.transform.LocalPosition();
    object.transform.SetLocalPosition({place.x, place.y, zValue});
}
void Utility::ResetLocalPosition(SceneObject& object) { object.transform.SetLocalPosition({0, 0, 0}); }
void Utility::ResetPosition(SceneObject& object) { object.transform.SetPosition({0, 0, 0}); }

std::string Utility::GetCompleteBoneNameInHierarchy(const SceneObject& top, const SceneObject& bone) {
    std::string path = bone.name;
    for (const SceneObject* at = &bone; at != &top && at->Parent(); at = at->Parent())
        path = at->Parent()->name + "/" + path;
    return path;
}

void Utility::TextureRemove(UITexture* picture) {
    if (picture) picture->Clear();
}

void Utility::SetCharacterIcon(UITexture& picture, eCharacterNames robot) {
    std::string path = "03_UI_Assets/TexturesUI/robots/hud_" + ToLower(NameOf(robot)) + "_0";
    if (Resources::Has<engine::Texture>(path)) return picture.SetPicture(path);
    Log::Warn("Utility", "{} is missing: the default picture stands in", path);
    picture.SetPicture("robots_ab/korbo/hud_robots/hud_korbo_0");
}

// ---- directions and boxes ----

glm::vec3 Utility::ProjectToPlane(const glm::vec3& v, const glm::vec3& normal) {
    glm::vec3 up = glm::normalize(normal);
    return v - glm::dot(v, up) * up;
}

glm::vec3 Utility::RotateToPlane(const glm::vec3& v, const glm::vec3& normal) {
    glm::vec3 flat = ProjectToPlane(v, normal);
    if (glm::length(flat) < 0.00001f) flat = {-normal.x, normal.y, -normal.z};
    return glm::normalize(flat) * glm::length(v);
}

glm::vec3 Utility::RotateZ(const glm::vec3& point, const glm::vec3& centre, float radians) {
    float x = point.x - centre.x, z = point.z - centre.z, c = std::cos(radians), s = std::sin(radians);
    return {centre.x + x * c + z * s, point.y, centre.z + z * c - x * s};
}

std::vector<glm::vec3> Utility::GetBoundingBoxCorners(const glm::vec3& min, const glm::vec3& max) {
    return {min, {max.x, min.y, min.z}, {min.x, max.y, min.z}, {max.x, max.y, min.z},
            max, {min.x, max.y, max.z}, {max.x, min.y, max.z}, {min.x, min.y, max.z}};
}

void Utility::GetScreenBounds(const Camera& camera, const SceneObject& object, glm::vec2& min, glm::vec2& max) {
    min = glm::vec2(1e30f), max = glm::vec2(-1e30f);
    auto* solid = object.Get<engine::MeshRenderer>();
    if (!solid || !solid->mesh) return;
    for (const glm::vec3& corner : GetBoundingBoxCorners(solid->mesh->Low(), solid->mesh->High())) {
        glm::vec2 at(camera.ToScreen(object.transform.ToWorld(corner)));
        min = glm::min(min, at), max = glm::max(max, at);
    }
}
