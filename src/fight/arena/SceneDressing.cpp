#include "fight/arena/SceneDressing.h"

#include "engine/base/Random.h"
#include "engine/render/Drawable.h"
#include "engine/render/Material.h"
#include "engine/scene/Time.h"

void SheetAnimation::Run() {
    m_Tiling = {1.0f / float(_NumColumns), 1.0f / float(_NumRows)};
    UpdateSpriteOffset();
}

void SheetAnimation::UpdateSpriteOffset() {
    for (int axis : {0, 1}) {
        m_Offset[axis] += m_Tiling[axis];
        if (m_Offset[axis] > 0.9999f) m_Offset[axis] = 0;
    }
    glm::vec2 scale = ScalesPicture() ? m_Tiling : glm::vec2(1, 1);
    if (m_Material) m_Material->Set("_MainTexScaleOffset", glm::vec4(scale, m_Offset));
    CallLater("UpdateSpriteOffset", _SwitchSpeedInSeconds, [this] { UpdateSpriteOffset(); });
}

void CrowdSpriteAnimation::Start() {
    if (m_SourceMaterial) m_Material = Make<engine::Material>(*m_SourceMaterial);
    for (SceneObject* child : Object().Children())
        for (auto* drawn : child->GetAllInChildren<engine::MeshRenderer>(true)) {
            m_Renderers.push_back(drawn);
            drawn->material = m_Material;
        }
    Run();
}

void SpriteAnimation::Start() {
    m_Renderer = Get<engine::MeshRenderer>();
    if (!m_Renderer) return;
    m_Material = m_Renderer->material = Make<engine::Material>(*m_Renderer->material);
    Run();
}

void UVAnimation::Start() {
    m_Renderer = Get<engine::MeshRenderer>();
    if (!m_Renderer) return;
    m_Material = m_Renderer->material = Make<engine::Material>(*m_Renderer->material);
    m_Material->Set("_MainTexScaleOffset", glm::vec4(1, 1, m_Offset));
}

void UVAnimation::Update() {
    if (!m_Material) return;
    m_Offset.x += Time::Delta() * _OffsetSpeed;
    if (m_Offset.x >= 2) m_Offset.x = 1;
    m_Material->Set("_MainTexScaleOffset", glm::vec4(1, 1, m_Offset));
}

void MeshSpawner::Start() {
    if (spawnPositions.empty())
        for (SceneObject* child : Object().Children()) spawnPositions.push_back(child);
    if (!prefabs.empty() && !spawnPositions.empty() && maxSpawnedPerFrame > 0) StartRoutine("Spawn", Spawn());
}

Routine MeshSpawner::Spawn() {
    for (int count = 0; count < numberToSpawn; count += maxSpawnedPerFrame) {
        for (int i = 0; i < maxSpawnedPerFrame; ++i) SpawnOne();
        if (!spawnInstantly) co_await NextFrame();
    }
}

void MeshSpawner::SpawnOne() {
    SceneObject* figure = Random::Show.Pick(prefabs)();
    auto& place =
        randomSpawnPositions ? Random::Show.Pick(spawnPositions) : spawnPositions[next_++ % spawnPositions.size()];
    if (!figure || !place) return;
    figure->transform.SetPosition(place->transform.Position());
    figure->transform.SetRotation(place->transform.Rotation());
    figure->SetParent(&Object());
}

void BlobShadow::Start() { engine::Material::SetGlobal("_GroundPlane", groundPlane); }
void ShadowLocation::Start() { engine::Material::SetGlobal("_ShadowPlaneLocY", transform().Position().y); }
void CustomReflectionCube::Start() {
    if (!m_reflectionSource.empty()) engine::Material::SetGlobal("_CustomReflection", 1);
}

void LightMapData::GetInfo() {
    if (auto* drawn = Get<engine::MeshRenderer>()) m_RendererInfo.renderer = drawn;
}
