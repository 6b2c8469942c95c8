#include "config/Localization.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/NewAISettings.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "robots/CharacterDetails.h"
#include "types/CharacterTypes.h"

namespace {
constexpr float SpecialGuardedIn = 0.53f;  // seconds after the word for it, in which he could guard
constexpr double SpecialCounts = 1.4;      // in any case
}  // namespace

// Never on a robot that lies or dashes: it couldn't have guarded; nor into a blow that it can't have seen. The third
// one decides fights: it is saved for more than a light blow.
void AISpecials::PerformSpecialMove(CharacterState specialState) {
    bool isUnseen = Opponent()->IsInOffense() && !ai.sight.SeesAttack();
    bool isDashing = States::IsOneOf(Opponent()->state, CharacterState::DashForward, CharacterState::DashBackward);
    if (Opponent()->IsDown() || isDashing || isUnseen || Own().specials.IsForestalled()) return;
    const BattleGaugeSystem& gauge = *Own().battleGauge;
    float points = gauge.m_fBattleGaugePoints;
    bool isFirst = specialState == CharacterState::SpecialMove1,
         isSecond = specialState == CharacterState::SpecialMove2;
    if (!isFirst && !isSecond && specialState != CharacterState::SpecialMove3) return;
    bool isCheap = Opponent()->IsInLPAttack();
    if (isCheap && !isFirst && !isSecond) return ai.Attack(0);
    CharacterState best = CharacterState::None;
    if (points == gauge.Threshold(eSP_LEVEL::LEVEL_3) && !isCheap) best = CharacterState::SpecialMove3;
    else if ((isFirst || isSecond) && points >= gauge.Threshold(eSP_LEVEL::LEVEL_2))
        best = CharacterState::SpecialMove2;
    else if (isFirst && points >= gauge.Threshold(eSP_LEVEL::LEVEL_1)) best = CharacterState::SpecialMove1;
    if (best != CharacterState::None && HasTold()) Own().specials.PerformSpecialMove(best);
}

// Whoever is to guard it is told in time. It comes as soon as it can after that, and is told anew when it couldn't.
bool AISpecials::HasTold() {
    bool isTold = IsTold();
    waitsToTell = !isTold && !Opponent()->MayBeginSoon();
    if (!isTold && (ai.otherGuard.HidesHim() || ai.guard.IsTrusted())) return false;
    if (waitsToTell || (isTold && guardableFor < SpecialGuardedIn)) return false;
    told = isTold ? -Never : Time::Now(), guardableFor = 0;
    if (isTold) return true;
    PanelGameNotificationEvents::OnWordEvent(
        Own().IsUserRobot() ? 1 : 2, Localize("k_INGAME_SPECIAL_COMES") + "\n" + Localize("k_INGAME_GUARD_IT"), true);
    return false;
}

// Nobody is given less time because he was busy when the word came; with what he has begun since, he chose that
// himself.
void AISpecials::LetGuard() {
    const AnimationController& opponent = *Opponent();
    bool isNew = opponent.ClipSeconds() < float(Time::Now() - told);
    bool isChosen = isNew && (opponent.IsInOffense() || opponent.IsDashing());
    if (opponent.MayBegin() || opponent.IsInBlock() || isChosen) guardableFor += Time::Delta();
}

// Then no other blow comes.
bool AISpecials::IsTold() const { return Time::Now() - told < SpecialCounts; }

// Nobody is to wait for one that doesn't come.
void AISpecials::TakeBack() {
    const AnimationController& own = Own();
    bool mayCome = IsTold() && !own.IsInOffense() && !own.IsDown() && own.battleGauge->IsInSpecial();
    if (told == -Never || mayCome) return;
    told = -Never;
    PanelGameNotificationEvents::OnWordEvent(Own().IsUserRobot() ? 1 : 2, Localize("k_INGAME_SPECIAL_OFF"), false);
}

bool AISpecials::IsDue() {
    bool isTime = waitsToTell ? Opponent()->MayBeginSoon() : IsTold() && guardableFor >= SpecialGuardedIn;
    bool isDue = isTime && SpecialMoveConditions();
    return isDue && !(m_objSpstate == CharacterState::SpecialMove3 && Opponent()->IsInLPAttack());
}

bool AISpecials::SpecialMoveConditions() { return Own().battleGauge->IsInSpecial() && isSpecialMovePointsAchieved(); }

// What it saves for stays the same until that is done, or it is nearly beaten.
bool AISpecials::isSpecialMovePointsAchieved() {
    float health = Own().m_HealthManager->FactorHealth();
    if (m_objSpstate == CharacterState::None || health < 0.25f) m_objSpstate = GetSpecialMove();
    const BattleGaugeSystem& gauge = *Own().battleGauge;
    switch (m_objSpstate) {
        case CharacterState::SpecialMove1:
            return gauge.m_fBattleGaugePoints >= gauge.Threshold(eSP_LEVEL::LEVEL_1);
        case CharacterState::SpecialMove2:
            return gauge.m_fBattleGaugePoints >= gauge.Threshold(eSP_LEVEL::LEVEL_2);
        case CharacterState::SpecialMove3:
            return gauge.m_fBattleGaugePoints >= gauge.Threshold(eSP_LEVEL::LEVEL_3);
        default:
            return false;
    }
}

// With much health by the robot's rarity, with less by the table, and a robot near its end takes what it can get.
CharacterState AISpecials::GetSpecialMove() {
    const ZELTHealthManager& health = *Own().m_HealthManager;
    float half = health.m_fFightStartHealth / 2;
    if (health.m_CurrentHealth == half || health.m_CurrentHealth < half / 2) return CharacterState::SpecialMove1;
    if (health.m_CurrentHealth < half) {
        auto& row = ai.settings->SpMovePobabilities[0];
        return UpdateSpecialStateWrespBattleguage(DrawSpecialMove({row[0], row[1], row[2]}));
    }
    eRarity rarity = Own().m_CharacterDetailsRef->m_characterRarity;
    std::array<int, 3> weights = {5, 10, 85};
    if (rarity < eRarity::STAR_2) weights = {50, 50, 0};
    else if (rarity == eRarity::STAR_2) weights = {10, 90, 0};
    return UpdateSpecialStateWrespBattleguage(DrawSpecialMove(weights));
}

CharacterState AISpecials::DrawSpecialMove(std::array<int, 3> weights) {
    static constexpr CharacterState moves[] = {CharacterState::SpecialMove1, CharacterState::SpecialMove2,
                                               CharacterState::SpecialMove3};
    float left = Random::Game.Value() * 100;
    for (std::size_t i = 0; i < 3; ++i)
        if ((left -= float(weights[i])) <= 0) return moves[i];
    return CharacterState::None;
}

CharacterState AISpecials::UpdateSpecialStateWrespBattleguage(CharacterState candidate) const {
    float meter = Own().battleGauge->BattleMeterBarValue();
    return meter >= 0.75f ? CharacterState::SpecialMove3 : meter >= 0.5f ? CharacterState::SpecialMove2 : candidate;
}
