#include "engine/render/Material.h"
#include "fight/body/RobotBody.h"
#include "fight/fighter/RobotConfig.h"

namespace {

void SetRim(const Ref<SceneObject>& branch, const Color& color) {
    if (!branch) return;
    for (RobotPiece* piece : branch->GetAllInChildren<RobotPiece>(true)) piece->rim = color;
}

}  // namespace

void RobotConfig::ResetBuffAllBodyDefaultColor() { SetRim(Torso, Color::Clear); }
void RobotConfig::SetBuffAllBodyColor(const Color& color) { SetRim(Torso, color); }
void RobotConfig::SetBuffTorsoColor(const Color& color) {
    ResetBuffAllBodyDefaultColor();
    if (auto* chest = Chest ? Chest->Get<RobotPiece>() : nullptr) chest->rim = color;
}
void RobotConfig::SetBuffHandColor(const Color& color) {
    ResetBuffAllBodyDefaultColor();
    SetRim(L_Arm, color), SetRim(R_Arm, color);
}

void RobotConfig::AttachCubMapto3DRobot(const Ptr<const engine::Texture>& reflection) {
    if (!Torso) return;
    for (RobotPiece* piece : Torso->GetAllInChildren<RobotPiece>(true))
        for (auto& solid : piece->solids) solid.paint->SetTexture("_Cube", reflection);
}

void RobotConfig::SetRobotLightProbes(SceneObject* root) {
    if (!root) return;
    for (RobotPiece* piece : root->GetAllInChildren<RobotPiece>(true)) piece->Object().layer = LayerRobot;
}

void RobotConfig::Apply(const Ref<SceneObject>& branch, std::string_view marker,
                        const Ptr<const engine::Texture>& texture, const Color& color, eRobotMaterialType type) {
    if (!branch) return;
    for (RobotPiece* piece : branch->GetAllInChildren<RobotPiece>(true))
        for (auto& solid : piece->solids) {
            if (solid.paint->name.find(marker) != std::string::npos)
                solid.paint->SetTexture(type == eRobotMaterialType::SKIN ? "_MainTex" : "_DecalTex", texture);
            else if (solid.paint->name.find("_glow_mat") != std::string::npos) solid.paint->Set("_Color", color);
        }
}
