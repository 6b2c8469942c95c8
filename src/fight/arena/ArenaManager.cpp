#include "fight/arena/ArenaManager.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "core/CardTypes.h"
#include "core/CharacterTypes.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "engine/base/Text.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Outline.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Time.h"
#include "fight/arena/ArenaScreen.h"
#include "fight/arena/ArenaStage.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/match/FightNames.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "fight/vfx/EffectBook.h"
#include "fight/vfx/VFXManager.h"
#include "fight/view/FightEye.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/settings/QualityCheck.h"

namespace {

constexpr Color Gold{1, 0.75f, 0.2f}, PlayersGround{0.2f, 0.13f, 0.03f}, OpponentsGround{0.2f, 0.03f, 0.03f};

Ptr<const engine::Texture> FloorLight() {
    constexpr int size = 256;
    engine::Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            float u = (float(x) + 0.5f) / size * 2 - 1, v = (float(y) + 0.5f) / size * 2 - 1;
            float far = std::hypot(u, v), angle = std::atan2(v, u);
            float ring =
                std::exp(-std::pow((far - 0.62f) / 0.02f, 2.0f)) + std::exp(-std::pow((far - 0.9f) / 0.015f, 2.0f));
            float rays = far > 0.64f && far < 0.88f ? std::pow(std::abs(std::cos(angle * 12)), 24.0f) * 0.6f : 0;
            float light = std::min(1.0f, ring + rays + 0.3f * std::max(0.0f, 1 - far));
            picture.Set(x, y, {light, light, light, 1});
        }
    return Make<engine::Texture>(std::move(picture));
}

SceneObject* MakeSpecialMoment(SceneObject* arena) {
    SceneObject* moment = EffectBook::Get().Build("special_moment", arena);
    SceneObject* light = SceneObject::New("FloorLight", moment);
    light->transform.SetLocalPosition({0, 0.02f, 0});
    light->transform.SetLocalAngles({-90, 0, 0});
    auto paint = engine::Material::Make("special moment", Color::White);
    paint->Set("_Unlit", 1).Set("_Additive", 1).SetTexture("_MainTex", FloorLight());
    light->Add<engine::MeshRenderer>(Mesh::Quad({11, 11}), paint)->castsShadow = false;
    return moment;
}

}  // namespace

void ArenaManager::Created() {
    AnimationController::OnStateChangeEvent.Add(this, &ArenaManager::OnStateChange);
    AnimationController::OnVictory.Add(this, &ArenaManager::OnVictory);
    FightEffectEvents::OnLastBlow.Add(this, &ArenaManager::OnLastBlow);
    FightEffectEvents::OnSetBigScreenTextEvent.Add(this, &ArenaManager::OnSetBigScreenText);
    FightEffectEvents::OnBigScreenShatterEvent.Add(this, &ArenaManager::OnBigScreenShatter);
    SetDefaultJumbotron();
}

// The lamp is beside and behind the camera, to light the faces evenly.
void ArenaManager::AttachCharacterLight(SceneObject& camera) {
    SceneObject* lamp = SceneObject::New("CharacterLight", &camera);
    lamp->transform.SetLocalPosition({-3, 1.8f, -5});
    lamp->transform.SetLocalAngles({8, 15, 0});
    Color color = engine::Lerp({0.86f, 0.93f, 1}, Renderer::Look().studio, 0.7f);
    auto* light = lamp->Add<engine::Light>(engine::Light::Kind::Spot, color, 6);
    light->range = 16, light->angle = 60;
    lamp->Add<LowEndDisable>();
}

void ArenaManager::Update() {
    if (m_SpecialMomentVFX && m_SpecialMomentVFX->IsActive())
        m_SpecialMomentVFX->transform.SetAngles({0, float(std::fmod(Time::Now() * 14, 360)), 0});
}

void ArenaManager::ShowOnScreens(const ScreenCard& card, float seconds) {
    for (auto& screen : ArenaStage::Current()->Screens())
        if (screen) screen->Show(card, seconds);
}

void ArenaManager::SetDefaultJumbotron() {
    const FightSetup& setup = Fight::Current().setup;
    ScreenCard card{.title = FightNames::GetMatchFightName(setup.fightType), .ground = {0.03f, 0.05f, 0.1f}};
    auto announce = [&card](std::string title) { card.line = std::exchange(card.title, std::move(title)); };
    if (setup.matchType > eMatchType::STANDARD) announce(FightNames::GetMatchTypeName(setup.matchType));
    if (setup.show >= eShowType::ANNIVERSARY) announce(RobotTexts::GetShowTypeName(setup.show));
    const bool isPumpkinNight = setup.show == eShowType::PUMPKIN_NIGHT;
    const ZELTTagTeam* opponents = Fight::Current().teams.OpponentTagTeam();
    auto first = opponents ? opponents->GetPlayerDetails(0) : Ptr<CharacterDetails>();
    if (FightForm::GetFightTitle(setup.fightType) && !isPumpkinNight) {
        announce(ToUpper(FightNames::GetFightType(eFightType::FIGHT_1v1_TITLE)));
        card.ground = {0.25f, 0.02f, 0.05f};
    } else if (first && first->m_StatOverride != eOpponentOverride::NONE && !isPumpkinNight) {
        const char* more[] = {"", "k_MATCH_GIANT_HEALTH", "k_MATCH_GIANT_DAMAGE", "k_MATCH_GIANT"};
        card.title = Localize("k_MATCH_GIANT_TITLE");
        card.line = Localize(more[std::clamp(Number(first->m_StatOverride), 0, 3)]);
    }
    if (card.title.empty()) card.title = Localize("k_FIGHT_TONIGHT");
    kindOfFight_ = card.title;
    constexpr float untilItBegins = 60;
    ShowOnScreens(card, untilItBegins);
}

static bool IsMoment(CharacterState s) { return States::IsSpecial(s) || s == CharacterState::RipOff; }

void ArenaManager::OnSetBigScreen(const AnimationController& robot, const std::string& line, float seconds) {
    const CharacterDetails& details = *robot.CharacterDetailsRef();
    bool isChampion = details.m_characterRarity == eRarity::STAR_5;
    ShowOnScreens({.title = ToUpper(details.GetNameDisplay()),
                   .line = line,
                   .ground = robot.IsUserRobot() ? PlayersGround : OpponentsGround,
                   .ink = robot.IsUserRobot() ? Gold : Color{1, 0.35f, 0.29f},
                   .picture = Resources::Load<engine::Texture>("03_UI_Assets/TexturesUI/Characters/" +
                                                               details.GetCharacterTexture()),
                   .glows = isChampion,
                   .flashes = isChampion && IsMoment(robot.GetState())},
                  seconds);
}

void ArenaManager::OnSetBigScreenText(const std::string& text, float seconds) {
    ArenaStage::Current()->Excite(1);
    ShowOnScreens({.title = text, .ink = Color::White}, seconds);
}

void ArenaManager::OnBigScreenShatter() {
    ArenaStage::Current()->Excite(1);
    for (auto& screen : ArenaStage::Current()->Screens())
        if (screen) screen->Shatter();
}

void ArenaManager::OnLastBlow(AnimationController*, float) {
    OnSetBigScreenText(Fight::Current().rules.EndWord(), 2.5f);
    if (Fight::Current().setup.IsTitleFight()) OnBigScreenShatter();
}

void ArenaManager::OnStateChange(AnimationController* robot, CharacterState old, CharacterState now) {
    if (now == CharacterState::GetIn) {
        robot->Object().Add<engine::Outline>(robot->IsUserRobot() ? Gold : Color{1, 0.35f, 0.29f}, 1.4f);
        return OnSetBigScreen(*robot, Localize("k_SCREEN_COMES_IN"), 2);
    }
    if (now == CharacterState::Intro) return OnSetBigScreen(*robot, kindOfFight_, 3);
    if (IsMoment(now)) {
        OnSetBigScreen(*robot, robot->specials.MoveName(now), 2.4f);
        bool isStrongest = now == CharacterState::SpecialMove3;
        OnSetSPMoment(true, robot->CharacterDetailsRef()->m_characterRarity == eRarity::STAR_5,
                      isStrongest ? eCardTier::SP_SUPER : eCardTier::SP_SHARED, robot->IsUserRobot());
    } else if (IsMoment(old)) {
        OnSetSPMoment(false, false, eCardTier::NONE);
    }
}

void ArenaManager::OnSetSPMoment(bool enable, bool star5, eCardTier tier, bool isPlayers) {
    if (auto* eye = FightEye::Current()) eye->SetMoment(enable, enable && star5 && tier == eCardTier::SP_SUPER);
    if (!m_SpecialMomentVFX && enable) m_SpecialMomentVFX = MakeSpecialMoment(&Object());
    if (!m_SpecialMomentVFX) return;
    if (auto* light = m_SpecialMomentVFX->GetInChildren<engine::MeshRenderer>(true))
        light->tint = isPlayers ? Color{0.9f, 0.6f, 0.2f} : Color{0.9f, 0.2f, 0.16f};
    m_SpecialMomentVFX->SetActive(enable);
}

void ArenaManager::PlayAtDocks(eVFXName effect, std::initializer_list<eVFXArenaDocks> docks, float seconds) {
    if (auto* effects = VFXManager::Instance())
        for (eVFXArenaDocks dock : docks)
            effects->PlayVFX(effect, ArenaStage::Current()->GetDockTransforms(dock), -1, {0, 0, 0}, true, seconds, 1);
}

void ArenaManager::OnVictory(AnimationController* winner, AnimationController*, float seconds) {
    using enum eVFXArenaDocks;
    if (!Fight::Current().IsDecidedBy(winner->PlayerType())) return;
    bool isTitle = winner->GetState() == CharacterState::TitleVictory;
    OnSetBigScreen(*winner, Localize(isTitle ? "k_SCREEN_CHAMPION" : "k_SCREEN_WINNER"), seconds + 10);
    ArenaStage::Current()->Celebrate();
    // What follows is for the player's victory only. If points decide the fight, the player may still lose.
    if (!winner->IsUserRobot() || Fight::Current().setup.isByPoints) return;
    PlayAtDocks(eVFXName::Arena_Confetti, {Ceiling_L1, Ceiling_C, Ceiling_R1});
    if (!isTitle) return;
    PlayAtDocks(eVFXName::Arena_Sparkles, {Turnbuckles});
    PlayAtDocks(eVFXName::Arena_Money, {Jumbotron_C, LightRig_C});
    PlayAtDocks(eVFXName::Arena_Fire, {Stage_L1, Stage_R1}, 5);
}
