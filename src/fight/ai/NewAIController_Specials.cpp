#include "config/Localization.h"
#include "core/CharacterTypes.h"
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

namespace {
// Seconds in which the opponent must have been able to guard since the AI announced its special move.
constexpr float SpecialGuardedIn = 0.53f;
constexpr double SpecialCounts = 1.4;  // seconds after which the AI's announcement of a special move expires
}  // namespace

// Does nothing if the opponent lies or dashes, and so couldn't guard. Answers a light attack by a quick attack, never
// by the strongest special move.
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

// Announces a special move, so that the opponent can guard in time. Returns true once the move may come.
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

// Counts the time since the announcement in which the opponent could guard, or began an attack or a dash instead.
void AISpecials::LetGuard() {
    const AnimationController& opponent = *Opponent();
    bool isNew = opponent.ClipSeconds() < float(Time::Now() - told);
    bool isChosen = isNew && (opponent.IsInOffense() || opponent.IsDashing());
    if (opponent.MayBegin() || opponent.IsInBlock() || isChosen) guardableFor += Time::Delta();
}

bool AISpecials::IsTold() const { return Time::Now() - told < SpecialCounts; }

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

// The AI saves energy for the same special move until it has played it, or until its health is below a quarter.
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

// Compared with the health at the start of the fight: above half, the AI draws by the robot's rarity, below half by the
// table, and below a quarter it takes the cheapest move. A gauge that is at least half full decides instead of the
// draw.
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
