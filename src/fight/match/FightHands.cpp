#include "fight/match/FightHands.h"

#include "engine/base/Random.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"

namespace {

using Controls = FightControls;

// Walks up to the opponent until a blow can reach it.
bool Approach(const AnimationController& robot, Controls& controls) {
    if (!robot.footing.IsOutOfRange() && !robot.footing.IsFarRange()) return false;
    controls.stick = ANALOG_STATE::RIGHT;
    return true;
}

class HumanHands {
public:
    HumanHands(unsigned seed, float skill) : chance_(seed), skill_(skill) {}

    Controls operator()(AnimationController& robot) {
        Controls now;
        const AnimationController& other = *robot.opponentAnimController;
        now.tap = chance_.Chance(0.08f + 0.06f * skill_);
        if (other.IsInOffense() && !sawAttack_) {  // a new attack: seen in time, or not
            sawAttack_ = true;
            guardIn_ = chance_.Chance(0.15f + 0.6f * skill_) ? int(chance_.Range(14, 24) - 8 * skill_) : -1;
        }
        sawAttack_ = other.IsInOffense();
        if (guardIn_ >= 0 && guardIn_-- == 0) guardFor_ = 22;
        if (other.IsInBlock() && guardSeen_ == 0) waits_ = chance_.Chance(skill_);
        guardSeen_ = other.IsInBlock() ? guardSeen_ + 1 : 0;
        if (other.blows.IsOpen() && !sawOpen_)
            answerIn_ = chance_.Chance(0.1f + 0.85f * skill_) ? int(chance_.Range(14, 22) - 8 * skill_) : -1;
        sawOpen_ = other.blows.IsOpen();
        if (answerIn_ >= 0 && answerIn_-- == 0) {
            guardFor_ = 0;
            now.light = true;
            return now;
        }
        if (guardFor_ > 0) {
            --guardFor_;
            now.block = true;
            return now;
        }
        if (robot.blows.MayFlowOn() && !goesOn_)
            goesOn_ = chance_.Chance(0.05f + 0.6f * skill_) ? 1 : 2;  // sees that it hit
        if (!robot.blows.MayFlowOn()) goesOn_ = 0;
        if (goesOn_ == 1) {
            now.light = true, now.stick = chance_.Pick(sticks_);
            return now;
        }
        if (waits_ && guardSeen_ > 12) {  // who strikes into a guard stands open: he lets the other one do that
            guardFor_ = 24;
            now.block = true;
            return now;
        }
        if (Approach(robot, now) || !robot.bIsReadyToAct || --pause_ > 0) return now;
        pause_ = int(float(chance_.Range(3, 20)) * (1.3f - 0.8f * skill_));
        now.special = HasSavedEnough(*robot.battleGauge) && !other.IsInBlock() && chance_.Chance(0.5f);
        if (now.special) {
            saves_ = chance_.Chance(0.3f);
            return now;
        }
        now.heavy = chance_.Chance(other.IsInOffense() ? 0.15f : 0.35f);
        now.light = !now.heavy;
        now.stick = chance_.Pick(sticks_);
        now.tag = chance_.Chance(0.01f);
        return now;
    }

private:
    bool HasSavedEnough(const BattleGaugeSystem& gauge) const {
        return gauge.IsInSpecial() && (!saves_ || gauge.mCurrentSplevel == gauge.MAX_SPLVL_UNLOCKED);
    }

    engine::Random chance_;
    float skill_;
    bool saves_ = chance_.Chance(0.3f);  // for his strongest special move
    bool sawAttack_ = false, sawOpen_ = false, waits_ = false;
    int answerIn_ = -1;                                         // to a blow that it has guarded
    int guardSeen_ = 0;                                         // for so many frames
    int guardIn_ = -1, guardFor_ = 0, pause_ = 0, goesOn_ = 0;  // 1: a blow follows the one that has landed
    std::vector<ANALOG_STATE> sticks_ = {ANALOG_STATE::NULL_, ANALOG_STATE::NULL_, ANALOG_STATE::RIGHT,
                                         ANALOG_STATE::UP,    ANALOG_STATE::DOWN,  ANALOG_STATE::LEFT};
};

// From as far away as the blow reaches: the left arm is the shorter one.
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
            now.block = buttons[next % buttons.size()].block;  // held until the next one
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

HeadlessFight::Hands FightHands::Human(unsigned seed, float skill) { return HumanHands(seed, skill); }
