#include "fight/arena/ArenaManager.h"

#include "app/GameManager.h"
#include "app/quality/QualityLevel.h"
#include "characters/CharacterDetails.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "fight/body/PartTemplate.h"
#include "fight/fighter/FightContext.h"
#include "fight/moves/CardTypes.h"
#include "fight/view/PostProcessingScriptable.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"

using Picture = ArenaManager::Picture;

Event<int> ArenaManager::OnSetBigScreenCountEvent;
Event<const std::string&, const Color&, float, float> ArenaManager::OnSetBigScreenTextEvent;
Event<ArenaManager::BigScreenState, bool> ArenaManager::OnSetBigScreenEvent;
Event<bool, bool, eCardTier> ArenaManager::OnSetSPMomentEvent;
Event<bool> ArenaManager::OnBigScreenShatterEvent;
Event<const std::string&> ArenaManager::OnAnimateModifierEvent;

namespace {

constexpr const char* Folder = "21_BigScreen/";

// None when there is no picture of that name.
Picture LoadPicture(const std::string& name) {
    if (name.empty() || !Resources::Has<engine::Texture>(Folder + name)) return nullptr;
    auto picture = Make<engine::Material>(name);
    picture->Set("_Unlit", 1).SetTexture("_MainTex", Resources::Load<engine::Texture>(Folder + name));
    return picture;
}

Picture CopyOf(const Picture& picture) { return picture ? Make<engine::Material>(*picture) : nullptr; }

eShowType ShowType() {
    GameManager* game = FightContext::Game();
    return game && game->m_currentEpisode ? game->m_currentEpisode->m_showType : eShowType::NONE;
}
std::string ArenaName() {
    GameManager* game = FightContext::Game();
    return std::string(NameOf(game && game->m_currentEpisode ? game->m_currentEpisode->m_arenaType : eArenaType::NONE));
}

}  // namespace

void ArenaManager::Start() {
    OnSetBigScreenCountEvent.Add(this, &ArenaManager::OnSetBigScreenCount);
    OnSetBigScreenTextEvent.Add(this, &ArenaManager::OnSetBigScreenText);
    OnSetBigScreenEvent.Add(this, &ArenaManager::OnSetBigScreen);
    OnSetSPMomentEvent.Add(this, &ArenaManager::OnSetSPMoment);
    OnBigScreenShatterEvent.Add(this, &ArenaManager::OnBigScreenShatter);
    OnAnimateModifierEvent.Add(this, &ArenaManager::OnAnimateModifier);
    m_screenReversalP1 = LoadPicture("Reversal_P1"), m_screenReversalP2 = LoadPicture("Reversal_P2");
    if (FightBase::GetFightTagAny(FightContext::FightType())) m_screenTandemTag = LoadPicture("TandemTag");
    if (FightBase::GetFightLadder(FightContext::MatchType())) m_screenLadder = LoadPicture("Ladder");
    engine::Material::SetGlobal("_BigScreenFadeColor", {0, 0, 0, 1});
    engine::Material::SetGlobal("_FloorHeight", 0);
    SetAmbientLighting();
    if (m_matRenderer) m_matMaterial = m_matRenderer->material;
    SetDefaultJumbotron();
    if (m_screenDefault) {
        m_screenDefaultTex = m_screenDefault->GetTexture("_MainTex");
        m_screenDefaultScale = m_screenDefault->GetVector("_MainTexScaleOffset", {1, 1, 0, 0});
    }
    OnSetBigScreen(BigScreenState::DEFAULT, false);
    if (QualityLevel::m_iQualityLevel < 1)
        for (auto& object : m_turnOffOnLow)
            if (object) object->SetActive(false);
    LoadArenaModifier();
}

void ArenaManager::Destroyed() { engine::Material::SetGlobal("_FloorHeight", 0); }

void ArenaManager::SetAmbientLighting() {
    Renderer::Look().skyTop = m_topColor;
    Renderer::Look().skyBottom = m_bottomColor;
}

// --- What the screen shows when nothing happens, and the prop of the match

void ArenaManager::SetDefaultJumbotron() {
    GameManager* game = FightContext::Game();
    FightBase* fight = game ? game->m_currentFight.Get() : nullptr;
    eShowType show = ShowType();
    auto opponents = fight ? fight->GetAllOpponents() : std::vector<Ptr<CharacterDetails>>();
    std::string showName(NameOf(show)), name;
    if (show == eShowType(19)) name = showName;
    else if (fight && FightBase::GetFightTitle(fight->m_fightType)) {
        m_screenDefault = LoadPicture("Title_" + ArenaName());
        auto female = isFirstRobotFemale ? LoadPicture("Logo_Title_F") : nullptr;
        if (m_screenDefault && female) m_screenDefault->SetTexture("_MainTex", female->GetTexture("_MainTex"));
    } else if (!opponents.empty() && opponents[0] && opponents[0]->StatOverrideValid()) {
        eOpponentOverride raised = opponents[0]->m_StatOverride;
        name = raised == eOpponentOverride::HEALTH   ? "BonusHealth"
               : raised == eOpponentOverride::DAMAGE ? "BonusDamage"
                                                     : "BonusHealthDamage";
    } else if (show != eShowType::NONE) {
        if (int(show) > 9) name = showName;
    } else if (fight && FightBase::GetFightNoDQ(fight->m_matchType)) {
        name = "NoDQ_" + ArenaName();
    } else if (fight && FightBase::GetFightTagAny(fight->m_fightType)) {
        name = "Tag_" + ArenaName();
    } else if (fight && fight->m_matchType == eMatchType::SUBMISSION) {
        name = "Submission_" + ArenaName();
    }
    if (!name.empty()) m_screenDefault = LoadPicture(name);
    if (!m_screenDefault) m_screenDefault = CopyOf(ScreenPicture());
}

void ArenaManager::LoadArenaModifier() {
    std::string form = isFirstRobotFemale ? "_F" : "", name;
    if (FightContext::MatchType() == eMatchType::ELIMINATION) name = "Cage", m_modifierIntroAnim = "LatticeIntro";
    else if (ShowType() == eShowType(19)) name = "Satchel" + form, m_modifierIntroAnim = "SatchelIntro";
    else if (ShowType() == eShowType(21)) name = "LadderMatch_Belt" + form, m_modifierIntroAnim = "SatchelIntro";
    SceneObject* prop = name.empty() ? nullptr : PartTemplate::Build("18_ModifierAssets/Ring/" + name, &Object());
    if (prop) m_modifierAnim = prop->GetInChildren<PartClips>();
}

void ArenaManager::OnAnimateModifier(const std::string& a_animName) {
    if (m_modifierAnim) m_modifierAnim->Play(a_animName);
}
void ArenaManager::PlayModifierIntro() {
    if (!m_modifierIntroAnim.empty()) OnAnimateModifier(m_modifierIntroAnim);
}
void ArenaManager::AttachCharacterLight() {
    if (m_characterLight && engine::Camera::Main())
        m_characterLight->Object().SetParent(&engine::Camera::Main()->Object());
}

// --- The moment of a special move

void ArenaManager::OnSetSPMoment(bool enable, bool star5, eCardTier tier) {
    using engine::Material;
    if (enable && star5) {
        m_isStar5 = true;
        Material::SetGlobal("_BigScreenFadeColor", {1, 1, 1, 1});
        if (m_mainScreenGlow) m_mainScreenGlow->SetActive(true);
        if (tier == eCardTier::SP_SUPER) OnSetGrayscale(true);
    } else if (!enable && std::exchange(m_isStar5, false)) {
        Material::SetGlobal("_BigScreenFadeColor", {0, 0, 0, 1});
        if (m_mainScreenGlow) m_mainScreenGlow->SetActive(false);
        OnSetGrayscale(false);
        Material::SetGlobal("_FloorHeight", 0);
    }
    if (!enable) Material::SetGlobal("_AlphaMult", 0);
    if (m_matRenderer) m_matRenderer->material = enable && m_matMaterialSP ? m_matMaterialSP : m_matMaterial;
    if (m_SpecialMomentVFX) enable ? m_SpecialMomentVFX->Play() : m_SpecialMomentVFX->Stop();
    engine::Camera* camera = engine::Camera::Main();
    if (auto* finish = camera ? camera->Get<PostProcessingScriptable>() : nullptr) {
        finish->m_PPSettingsPath =
            enable ? PostProcessingScriptable::SpecialPath : PostProcessingScriptable::NormalPath;
        finish->RefreshAssets();
    }
}

void ArenaManager::OnSetGrayscale(bool enable) { Renderer::Look().saturation = enable ? 0 : 1; }

// --- Companions

std::vector<Ref<SceneObject>> ArensVfxDock::GetDockTransforms(eVFXArenaDocks a_dock) const {
    for (const ArenaVfxDockObject& dock : m_dockList)
        if (dock.m_vfxDock == a_dock) return dock.m_dockObjects;
    return {};
}

void ParticlesTrigger::Start() {
    if (!particleSystem) particleSystem = Get<engine::Particles>();
}
void ParticlesTrigger::Play() {
    if (!particleSystem || isPlaying) return;
    for (auto* cloud : particleSystem->Object().GetAllInChildren<engine::Particles>()) cloud->Play();
    isPlaying = true;
}
void ParticlesTrigger::Stop() {
    if (!particleSystem) return;
    for (auto* cloud : particleSystem->Object().GetAllInChildren<engine::Particles>()) cloud->Stop();
    isPlaying = false;
}
