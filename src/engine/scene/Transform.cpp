/*
 * Derives world values from the local ones and the chain of parents. `World` caches its matrix
 * until `Change` marks it as stale, together with those of the children. The world setters convert
 * their value into the parent's space and store it through the local setters.
 */
#include "engine/scene/Transform.h"

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtx/euler_angles.hpp>

#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// Applies the angles in the order z, x, y.
glm::quat FromAngles(glm::vec3 degrees) {
    glm::vec3 r = glm::radians(degrees);
    return glm::quat_cast(glm::yawPitchRoll(r.y, r.x, r.z));
}
glm::vec3 ToAngles(glm::quat rotation) {
    float y, x, z;
    // Uses the same order of axes as `yawPitchRoll` above, so the two functions undo each other.
    glm::extractEulerAngleYXZ(glm::mat4_cast(rotation), y, x, z);
    return glm::degrees(glm::vec3(x, y, z));
}

}  // namespace

glm::vec3 Transform::LocalAngles() const { return ToAngles(rotation_); }
void Transform::SetLocalAngles(glm::vec3 degrees) { SetLocalRotation(FromAngles(degrees)); }
glm::vec3 Transform::Angles() const { return ToAngles(Rotation()); }
void Transform::SetAngles(glm::vec3 degrees) { SetRotation(FromAngles(degrees)); }

const glm::mat4& Transform::World() const {
    if (stale_) {
        // Read from right to left: scales, then rotates, then moves.
        glm::mat4 local = glm::scale(glm::translate(glm::mat4(1), position_) * glm::mat4_cast(rotation_), scale_);
        world_ = object_->parent_ ? object_->parent_->transform.World() * local : local;
        stale_ = false;
    }
    return world_;
}

glm::quat Transform::Rotation() const {
    // Multiplies the rotations, because the columns of the world matrix also contain the scale.
    return object_->parent_ ? object_->parent_->transform.Rotation() * rotation_ : rotation_;
}

glm::vec3 Transform::Scale() const {
    const glm::mat4& w = World();
    return {glm::length(glm::vec3(w[0])), glm::length(glm::vec3(w[1])), glm::length(glm::vec3(w[2]))};
}

void Transform::SetPosition(glm::vec3 position) {
    SetLocalPosition(object_->parent_ ? object_->parent_->transform.ToLocal(position) : position);
}

void Transform::SetRotation(glm::quat rotation) {
    // Below a parent turned by 30 degrees about y, a wanted 90 degrees is stored as 60.
    SetLocalRotation(object_->parent_ ? glm::inverse(object_->parent_->transform.Rotation()) * rotation : rotation);
}

void Transform::LookAt(glm::vec3 point, glm::vec3 up) {
    glm::vec3 forward = point - Position();
    if (glm::dot(forward, forward) < 1e-12f) return;
    forward = glm::normalize(forward);
    glm::vec3 right = glm::cross(up, forward);
    // `up` is parallel to `forward`, as when looking straight up with the default `up`, so the z
    // axis replaces it.
    if (glm::dot(right, right) < 1e-12f) right = glm::cross(glm::vec3(0, 0, 1), forward);
    right = glm::normalize(right);
    SetRotation(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

void Transform::Change() {
    // `World` on a child refreshes its parents first, so nothing below a stale object is fresh and
    // the walk can end here.
    if (stale_) return;
    stale_ = true;
    for (auto& child : object_->children_) child->transform.Change();
}

}  // namespace engine
