/*
 * Holds an object's position, rotation and scale relative to its parent, and derives the world
 * values on demand. The setters for world values and angles end in the local setters, and each of
 * those calls `Change`, which makes the cached world matrix stale. The world getters go through
 * `World` or `Rotation`, which walk up the parents.
 */
#pragma once
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

namespace engine {

class SceneObject;

// Angles are in degrees, and y points up.
class Transform {
public:
    explicit Transform(SceneObject& object) : object_(&object) {}
    // A copy would still point to the object of the original.
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    glm::vec3 LocalPosition() const { return position_; }
    glm::quat LocalRotation() const { return rotation_; }
    glm::vec3 LocalScale() const { return scale_; }
    glm::vec3 LocalAngles() const;
    void SetLocalPosition(glm::vec3 position) { position_ = position, Change(); }
    void SetLocalRotation(glm::quat rotation) { rotation_ = rotation, Change(); }
    void SetLocalScale(glm::vec3 scale) { scale_ = scale, Change(); }
    void SetLocalAngles(glm::vec3 degrees);

    glm::vec3 Position() const { return glm::vec3(World()[3]); }
    glm::quat Rotation() const;
    glm::vec3 Angles() const;
    glm::vec3 Scale() const;  // taken from the world matrix, never negative
    void SetPosition(glm::vec3 position);
    void SetRotation(glm::quat rotation);
    void SetAngles(glm::vec3 degrees);
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }
    glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
    void LookAt(glm::vec3 point, glm::vec3 up = {0, 1, 0});
    // The quaternion takes w first, so {1, 0, 0, 0} is no rotation.
    void Reset() { position_ = {0, 0, 0}, rotation_ = {1, 0, 0, 0}, scale_ = {1, 1, 1}, Change(); }

    const glm::mat4& World() const;
    glm::vec3 ToWorld(glm::vec3 local) const { return glm::vec3(World() * glm::vec4(local, 1)); }
    // Needs a world matrix that can be inverted, so no axis may have a scale of 0.
    glm::vec3 ToLocal(glm::vec3 world) const { return glm::vec3(glm::inverse(World()) * glm::vec4(world, 1)); }

private:
    friend class SceneObject;
    // Must follow each write to the position, rotation or scale, or `World` returns the old
    // matrix.
    void Change();

    SceneObject* object_;
    glm::vec3 position_{0, 0, 0}, scale_{1, 1, 1};
    glm::quat rotation_{1, 0, 0, 0};
    // Filled by the const `World`, so even reading a position can write here.
    mutable glm::mat4 world_{1};
    mutable bool stale_ = true;
};

}  // namespace engine

using engine::Transform;
