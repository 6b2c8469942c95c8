#include "fight/body/WeaponScript.h"

#include "engine/scene/Time.h"
#include "fight/body/PartClips.h"
#include "fight/body/RobotPiece.h"

void TornPart::Copy(SceneObject& from, SceneObject* to) {
    auto* own = from.Get<RobotPiece>();
    if (!own || !to) return;
    to->GetOrAdd<RobotPiece>()->solids = own->solids;
}

// Copies one joint of a torn part. It stays bent as it was, relative to the joint at which the part was torn off.
static void CopyBent(SceneObject& from, SceneObject& root, SceneObject* to) {
    if (!to) return;
    TornPart::Copy(from, to);
    to->transform.SetLocalPosition(root.transform.ToLocal(from.transform.Position()));
    to->transform.SetLocalRotation(glm::inverse(root.transform.Rotation()) * from.transform.Rotation());
}

// A joint of the right side, or of the left side if the part has no right side.
static SceneObject* RightOrLeft(SceneObject& part, std::string name) {
    if (SceneObject* found = part.FindChild("Robot R Ro " + name)) return found;
    return part.FindChild("Robot L Ro " + name);
}

void TornPart::CopyArm(SceneObject& arm, SceneObject& into, bool right) {
    Copy(arm, RightOrLeft(into, "Clavicle"));
    for (const char* joint : {"UpperArm", "Forearm", "Hand"})
        if (SceneObject* own = arm.FindChild(std::string(right ? "Robot R " : "Robot L ") + joint))
            CopyBent(*own, arm, RightOrLeft(into, joint));
}

void TornPart::CopyHead(SceneObject& neck, SceneObject& into) {
    Copy(neck, into.FindChild("Robot Ro Neck"));
    if (SceneObject* head = neck.FindChild("Robot Head")) CopyBent(*head, neck, into.FindChild("Robot Ro Head"));
}

void WeaponScript::FindMeshes() {
    m_meshes.clear();
    for (RobotPiece* piece : Object().GetAllInChildren<RobotPiece>(true)) m_meshes.push_back(piece);
}

void WeaponScript::MeshVisible(bool visible) {
    for (auto& mesh : m_meshes)
        if (mesh) mesh->SetEnabled(visible);
}

void WeaponScript::SetParent(SceneObject* bone, bool isPlayer) {
    MeshVisible(false);
    m_isPlayer = isPlayer;
    if (!bone) return;
    Object().SetParent(bone, Keep::Local);
    transform().SetLocalPosition({0, 0, 0});
    bool mirrored = !isPlayer && m_allowMirror;
    float turn = mirrored ? 180.0f : 0.0f, scale = mirrored ? -1.0f : 1.0f;
    if (isPlayingOnReactTant) turn = mirrored ? 0.0f : 180.0f, scale = mirrored ? 1.0f : -1.0f;
    transform().SetLocalAngles({turn, turn, 0});
    transform().SetLocalScale(glm::vec3(scale));
}

void WeaponScript::SetMesh(SceneObject* bone, bool isPlayer, eRipOff part) {
    m_isPlayer = isPlayer;
    if (!bone) return;
    transform().SetPosition(bone->transform.Position());
    if (part == eRipOff::Head) TornPart::CopyHead(*bone, Object());
    else if (part <= eRipOff::RightHand && bone->name.ends_with("Clavicle"))
        TornPart::CopyArm(*bone, Object(), bone->name == "Robot R Clavicle");
}

void WeaponScript::PlayAnim(bool showMeshes) {
    m_AnimTime = 0, m_isPlaying = true;
    m_strAnimName = TranslateToAnimNames();
    if (showMeshes) RestartRoutine("Reveal", Reveal());
}

Routine WeaponScript::Reveal() {
    co_await NextFixedStep();
    co_await NextFixedStep();
    MeshVisible(true);
}

void WeaponScript::StopAnim() {
    m_AnimTime = 0, m_isPlaying = false;
    m_strAnimName.clear();
}

void WeaponScript::FixedUpdate() {
    if (m_strAnimName.empty()) return;
    m_AnimTime += Time::Delta();
    if (auto* clips = Object().GetInChildren<PartClips>(true)) clips->Sample(m_strAnimName, m_AnimTime);
}

SceneObject* WeaponScript::GetWpnVFXTransform(eWeaponHelpers helper) {
    for (auto& point : m_WeaponTransList)
        if (point.m_Helper == helper) return point.m_WeaponTransform.Get();
    SceneObject* named = Object().FindChild(NameOf(helper));
    return named ? named : &Object();
}
