#include <glm/glm.hpp>

#include "engine/scene/Time.h"
#include "fight/body/OrbController.h"
#include "fight/body/ZaderArmController.h"

void ZaderArmController::Start() {
    lForearmOffset = {0, 0, lOffset.z * 0.5f};
    rForearmOffset = {0, 0, rOffset.z * 0.5f};
}

void ZaderArmController::LateUpdate() {
    const Ref<SceneObject>* upper[] = {&lUpperArm, &lForearm, &lHand, &rUpperArm, &rForearm, &rHand};
    const Ref<SceneObject>* lower[] = {&lUpperArmLower, &lForearmLower, &lHandLower,
                                       &rUpperArmLower, &rForearmLower, &rHandLower};
    const glm::vec3 offsets[] = {lOffset, lForearmOffset, {0, 0, 0}, rOffset, rForearmOffset, {0, 0, 0}};
    if (int(history_.size()) > lagFrames) history_.clear();
    Angles now{};
    for (std::size_t i = 0; i < now.size(); ++i)
        if (*upper[i]) now[i] = (*upper[i])->transform.LocalAngles();
    history_.push_back(now);
    bool isLate = int(history_.size()) > lagFrames;
    const Angles& shown = isLate ? history_.front() : now;
    for (std::size_t i = 0; i < now.size(); ++i)
        if (*lower[i]) (*lower[i])->transform.SetLocalAngles(shown[i] + offsets[i]);
    if (isLate) history_.pop_front();
}

void OrbController::Start() {
    if (!baseObject) baseObject = &Object();
    if (leftOrb)
        leftOrbPrev = leftOrb->transform.Position(), leftOrbRelative = baseObject->transform.ToLocal(leftOrbPrev);
    if (rightOrb)
        rightOrbPrev = rightOrb->transform.Position(), rightOrbRelative = baseObject->transform.ToLocal(rightOrbPrev);
}

void OrbController::Update() {
    if (!baseObject) return;
    if (leftOrb) Follow(*leftOrb, leftOrbRelative, leftOrbAmplitude, leftOrbFrequency, leftOrbPrev);
    if (rightOrb) Follow(*rightOrb, rightOrbRelative, rightOrbAmplitude, rightOrbFrequency, rightOrbPrev);
}

void OrbController::Follow(SceneObject& orb, glm::vec3 relative, glm::vec3 amplitude, glm::vec3 frequency,
                           glm::vec3& last) {
    glm::vec3 bob = glm::vec3(glm::sin(glm::dvec3(frequency) * Time::Now())) * amplitude;
    glm::vec3 target = baseObject->transform.ToWorld(relative), way = target - orb.transform.Position();
    bool isFar = glm::dot(way, way) > THRESHOLD;
    glm::vec3 place =
        isFar ? target : last + (target - last) * glm::clamp(trailingSpeed * Time::Delta(), 0.0f, 1.0f) + bob;
    orb.transform.SetPosition(place);
    last = place - bob;
}
