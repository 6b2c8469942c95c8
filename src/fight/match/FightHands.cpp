#include "fight/match/FightHands.h"

#include <array>

#include "engine/base/Random.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"

namespace {

using Controls = FightControls;

// Walks towards the opponent until an attack can reach it. Returns false once it can.
bool Approach(const AnimationController& robot, Controls& controls) {
    if (!robot.footing.IsOutOfRange() && !robot.footing.IsFarRange()) return false;
    controls.stick = ANALOG_STATE::RIGHT;
    return true;
}

// Plays like a person who reacts about 0.3 seconds late. `skill`, from 0 to 1: how often it reacts, and how fast.
class HumanLikeHands {
public:
    HumanLikeHands(unsigned seed, float skill) : chance_(seed), skill_(skill) {}

    Controls operator()(AnimationController& robot) {
        me_ = &robot, other_ = robot.Opponent().Get();
        WatchBlows();
        WatchOpenings();
        WatchGuard();
        ExpectBlows();
        Controls now;
        now.tap = chance_.Chance(0.08f + 0.06f * skill_);
        if (Answer(now) || Guard(now) || ContinueCombo(now) || Approach(robot, now)) return now;
        if (robot.bIsReadyToAct && --pause_ <= 0) Strike(now);
        return now;
    }

private:
    bool UsesChance(float share = 1) { return chance_.Chance(share * skill_); }
    int FramesToSee() { return int(chance_.Range(15, 25) - 5 * skill_); }

    void WatchBlows() {
        float clip = other_->ClipSeconds();
        bool isNew = other_->IsInOffense() && (other_->state != seen_ || clip < clip_);
        seen_ = other_->state, clip_ = clip;
        if (isNew) seesBlowIn_ = UsesChance() ? FramesToSee() : -1;
        if (seesBlowIn_ < 0 || seesBlowIn_-- > 0) return;
        float left = other_->SecondsUntilHit();
        if (!other_->IsInOffense() || left < 0) return;
        if (other_->state != CharacterState::PowerfulTurbo) guardFor_ = std::max(guardFor_, 6 + int(60 * left));
        else strikesFirst_ = left > 0.27f;  // the player can't guard this attack, but a quick attack can land before it
    }
    void WatchOpenings() {
        if (!other_->blows.IsOpen()) {
            openFor_ = 0, answerIn_ = -1;
            return;
        }
        if (openFor_ == 0) answerIn_ = chance_.Chance(0.1f + 0.9f * skill_) ? FramesToSee() : -1;
        openFor_ += !other_->blows.IsStoppedByBlow();
    }
    // When the opponent has guarded for a while, this player often guards, too, because after an attack on a guard the
    // player's robot couldn't guard for a moment.
    void WatchGuard() {
        guardSeen_ = other_->IsInBlock() ? guardSeen_ + 1 : 0;
        if (guardSeen_ == 15 && UsesChance()) guardFor_ = 30;
    }
    void ExpectBlows() {
        bool isReeling = me_->IsInAttackReaction() || me_->state == CharacterState::GetUp;
        if (isReeling && !wasReeling_) expectsAnotherHit_ = UsesChance(0.5f);
        wasReeling_ = isReeling;
        if (isReeling && expectsAnotherHit_) guardFor_ = 20;
    }

    bool Answer(Controls& now) {
        strikesFirst_ &= other_->IsInOffense();
        if (strikesFirst_ && me_->bIsReadyToAct) {
            strikesFirst_ = false, guardFor_ = 0;
            return now.light = true;
        }
        if (answerIn_ < 0 || answerIn_-- > 0) return false;
        guardFor_ = 0;
        if (me_->bIsReadyToAct || me_->blows.MayFlowOn()) StrikeOpen(now);
        else answerIn_ = 0;
        return true;
    }
    void StrikeOpen(Controls& now) {
        using enum CharacterState;
        bool isHeavy = openFor_ < 9 && me_->footing.IsOpponentInRange(PowerfulRightHook) && UsesChance();
        now.heavy = isHeavy, now.light = !isHeavy;
        if (isHeavy) now.stick = ANALOG_STATE::DOWN;
        else if (!me_->footing.IsOpponentInRange(LeftPunch)) now.stick = ANALOG_STATE::RIGHT;
    }
    bool Guard(Controls& now) {
        if (guardFor_ <= 0) return false;
        --guardFor_;
        return now.block = true;
    }
    bool ContinueCombo(Controls& now) {
        bool mayContinue = me_->blows.MayFlowInto(CharacterState::LeftUppercut);
        if (mayContinue && !couldContinue_) continuesCombo_ = chance_.Chance(0.05f + 0.6f * skill_);
        couldContinue_ = mayContinue;
        if (!mayContinue || !continuesCombo_) return false;
        if (!me_->blows.MayFlowOn()) return now.heavy = true;
        now.stick = AnotherBlow();
        return now.light = true;
    }
    void Strike(Controls& now) {
        pause_ = int(float(chance_.Range(3, 20)) * (1.3f - 0.8f * skill_));
        if (!other_->IsDown() && UsesChance(0.3f)) {
            guardFor_ = chance_.Range(20, 45);
            return;
        }
        now.special = HasSavedEnough(*me_->battleGauge) && !other_->IsInBlock() && chance_.Chance(0.5f);
        if (now.special) {
            savesEnergy_ = MaySave();
            return;
        }
        now.heavy = chance_.Chance((other_->IsInOffense() ? 0.15f : 0.35f) * (1 - 0.7f * skill_));
        now.light = !now.heavy;
        now.stick = AnotherBlow();
        now.tag = chance_.Chance(0.01f);
    }
    // Picks the direction of the stick for the next attack. The more skilled the simulated player, the more often it
    // avoids the last two directions, because opponents guard against repeated attacks.
    ANALOG_STATE AnotherBlow() {
        ANALOG_STATE stick = chance_.Pick(sticks_);
        for (int left = 3; left > 0 && (stick == last_[0] || stick == last_[1]) && UsesChance(); --left)
            stick = chance_.Pick(sticks_);
        last_ = {stick, last_[0]};
        return stick;
    }
    // The third special move is the strongest, so the player may save energy for it.
    bool MaySave() { return chance_.Chance(0.2f + 0.5f * skill_); }
    bool HasSavedEnough(const BattleGaugeSystem& gauge) const {
        bool saves = savesEnergy_ && me_->FactorHealth() > 0.25f;
        return gauge.IsInSpecial() && (!saves || gauge.mCurrentSplevel == gauge.MAX_SPLVL_UNLOCKED);
    }

    engine::Random chance_;
    float skill_;
    AnimationController *me_ = nullptr, *other_ = nullptr;
    CharacterState seen_{};
    float clip_ = 0;
    // Frames until the player sees an attack, and until the player uses an opening; -1: never.
    int seesBlowIn_ = -1, answerIn_ = -1;
    int openFor_ = 0, guardSeen_ = 0, guardFor_ = 0, pause_ = 0;
    bool strikesFirst_ = false, wasReeling_ = false, expectsAnotherHit_ = false, couldContinue_ = false,
         continuesCombo_ = false;
    bool savesEnergy_ = MaySave();
    std::array<ANALOG_STATE, 2> last_{};
    std::vector<ANALOG_STATE> sticks_ = {ANALOG_STATE::NULL_, ANALOG_STATE::NULL_, ANALOG_STATE::RIGHT,
                                         ANALOG_STATE::UP,    ANALOG_STATE::DOWN,  ANALOG_STATE::LEFT};
};

// Repeats one attack. For attacks with a short reach, the robot first walks closer.
HeadlessFight::Hands OneBlow(bool FightControls::*button, ANALOG_STATE stick) {
    bool isShort = stick == ANALOG_STATE::NULL_ || (button == &Controls::light && stick == ANALOG_STATE::LEFT);
    return [=, frame = 0](AnimationController& robot) mutable {
        Controls now;
        if (Approach(robot, now)) return now;
        if (isShort && !robot.footing.IsCloseRange()) {
            now.stick = ANALOG_STATE::RIGHT;
            return now;
        }
        now.stick = stick;
        now.*button = ++frame % 3 == 0;
        return now;
    };
}

}  // namespace

HeadlessFight::Hands FightHands::Nothing() {
    return [](AnimationController&) { return Controls(); };
}
HeadlessFight::Hands FightHands::Light(ANALOG_STATE stick) { return OneBlow(&Controls::light, stick); }
HeadlessFight::Hands FightHands::Heavy(ANALOG_STATE stick) { return OneBlow(&Controls::heavy, stick); }

HeadlessFight::Hands FightHands::Row(unsigned seed, std::vector<Controls> buttons, int frames) {
    return [chance = engine::Random(seed), buttons = std::move(buttons), frames, left = 0,
            next = std::size_t(0)](AnimationController& robot) mutable {
        Controls now;
        if (Approach(robot, now)) return now;
        if (--left > 0) {
            if (!robot.footing.IsCloseRange()) now.stick = ANALOG_STATE::RIGHT;
            now.block = buttons[next % buttons.size()].block;
            return now;
        }
        left = frames + chance.Range(-frames / 5, frames / 5 + 1);
        return buttons[++next % buttons.size()];
    };
}

HeadlessFight::Hands FightHands::BlockAndHeavy() {
    return [frame = 0](AnimationController& robot) mutable {
        Controls now;
        if (Approach(robot, now)) return now;
        now.heavy = ++frame % 90 == 0;
        now.block = frame % 90 > 40;
        return now;
    };
}

HeadlessFight::Hands FightHands::Counter() {
    return [openFor = 0](AnimationController& robot) mutable {
        // In frames: how long the opponent has been open before the player notices, and how long the player then
        // attacks.
        constexpr int seen = 15, given = 6;
        Controls now;
        if (Approach(robot, now)) return now;
        openFor = robot.Opponent()->blows.IsOpen() ? openFor + 1 : 0;
        bool isAnswering = openFor >= seen && openFor < seen + given;
        now.block = !isAnswering;
        now.light = openFor == seen + 1;
        if (isAnswering) now.stick = ANALOG_STATE::RIGHT;
        return now;
    };
}

HeadlessFight::Hands FightHands::Patient(unsigned seed) {
    return [chance = engine::Random(seed), openFor = 0, turboFor = 0, quietFor = 0,
            heeds = true](AnimationController& robot) mutable {
        // In frames. `seen`: how long the opponent has been open before the player notices. `given`: how long the
        // player then attacks. `leaps`: how long after the start of a guard breaker the player leaps back. `patience`:
        // how long the player waits for the opponent to attack.
        constexpr int seen = 15, given = 6, leaps = 32, patience = 90;
        const AnimationController& other = *robot.Opponent();
        Controls now;
        if (Approach(robot, now)) return now;
        openFor = other.blows.IsOpen() ? openFor + 1 : 0;
        turboFor = other.state == CharacterState::PowerfulTurbo ? turboFor + 1 : 0;
        if (openFor == 1 || turboFor == 1) heeds = chance.Chance(0.75f);
        if (turboFor == leaps && heeds) return Controls{.stick = ANALOG_STATE::LEFT, .dash = true};
        bool isQuiet = !other.IsInOffense() && !other.IsInReaction() && openFor == 0;
        quietFor = isQuiet ? quietFor + 1 : 0;
        if (quietFor > patience) {
            now.light = quietFor == patience + 2;
            now.stick = chance.Chance(0.5f) ? ANALOG_STATE::RIGHT : ANALOG_STATE::DOWN;
            if (quietFor > patience + 4) quietFor = 0;
            return now;
        }
        bool isAnswering = heeds && openFor >= seen && openFor < seen + given;
        now.block = !isAnswering;
        if (!isAnswering || openFor != seen + 1) return now;
        now.heavy = other.IsInHPAttack(), now.light = !now.heavy;
        now.stick = now.heavy ? ANALOG_STATE::DOWN : ANALOG_STATE::RIGHT;
        return now;
    };
}

HeadlessFight::Hands FightHands::Random(unsigned seed) {
    return [chance = engine::Random(seed), now = Controls()](AnimationController&) mutable {
        if (!chance.Chance(0.2f)) return Controls{.stick = now.stick, .block = now.block};
        now.stick = ANALOG_STATE(chance.Range(0, 5));
        now.dash = chance.Chance(0.1f);
        now.light = chance.Chance(0.4f);
        now.heavy = chance.Chance(0.3f);
        now.block = chance.Chance(0.2f);
        now.special = chance.Chance(0.1f);
        now.tag = chance.Chance(0.05f);
        now.tap = chance.Chance(0.5f);
        return now;
    };
}

HeadlessFight::Hands FightHands::Human(unsigned seed, float skill) { return HumanLikeHands(seed, skill); }
