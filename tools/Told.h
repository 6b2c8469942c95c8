#pragma once
#include <fmt/format.h>

#include <array>
#include <string>

#include "WordsRead.h"
#include "engine/base/Random.h"
#include "engine/base/Tracked.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/match/FightHands.h"

struct ToldWord {
    int shown = 0, read = 0;   // how often the word was shown; how often for long enough to be read
    int followed = 0;          // words after which the player could act within a few frames
    int worked = 0, idle = 0;  // worked: the player's answer succeeded; idle: the attack to guard against didn't come
    int untrue = 0;            // frames in which the word was still shown, but no longer true
    ToldWord& operator+=(const ToldWord& more) {
        shown += more.shown, read += more.read, followed += more.followed, worked += more.worked, idle += more.idle,
            untrue += more.untrue;
        return *this;
    }
};

// A simulated player who follows the words above the opponent, about 12 to 20 frames after they appear.
class ObedientHands : public engine::Tracked {
public:
    static constexpr std::array<const char*, 7> Words = {"OPEN!", "BREAK THE GUARD", "SPECIAL MOVE!", "LEAP BACK",
                                                         // No word on the screen, but players know that they can break
                                                         // a guard.
                                                         "(he guards)",
                                                         // OPEN! after the player has leapt back from an attack.
                                                         "(OPEN! after that)", "STRIKE FIRST"};
    using Tally = std::array<ToldWord, Words.size()>;

    enum { None = -1, Open, BreakGuard, Special, LeapBack, Guards, OpenFar, StrikeFirst };
    struct Habits {
        int late = -1;              // answers OPEN! this many frames after the word has gone; -1: while it is shown
        bool breaksGuards = false;  // breaks guards even without the word
        bool isListing = false;
        bool waits = false;  // waits for the opponent's attacks while there is no word
    };

    ObedientHands(unsigned seed, Tally& tally, Habits habits)
        : human_(habits.waits ? FightHands::Waiter(seed, {})
                 : seed % 3   ? FightHands::Human(seed, 0.3f * float(seed % 3))
                              : FightHands::Random(seed)),
          chance_(seed),
          tally_(tally),
          habits_(habits) {
        AnimationController::OnStateChangeEvent.Add(this, &ObedientHands::See);
    }

    FightControls operator()(AnimationController& robot) {
        ++frame_;
        FightControls now = human_(robot);
        int word = Read(robot);
        if (word != None) tally_[std::size_t(word)].untrue += !IsTrue(word, *robot.Opponent());
        bool isNew = word != std::exchange(seen_, word) && word != None;
        if (isNew && !isActing_) told_ = word, ++tally_[std::size_t(word)].shown, wait_ = chance_.Range(12, 21);
        if (told_ == None) return now;
        if (isActing_) return GoOn(robot);
        if (habits_.late >= 0 && IsOpening()) {
            if (word == told_) return wait_ = habits_.late, FightControls{.block = now.block};
        } else if (word != told_) {
            told_ = None;
            return now;
        }
        if (--wait_ > 0) return {.block = now.block};
        bool hasAnswered = IsOpening() && robot.blows.hasLanded;
        if (hasAnswered) told_ = None;
        return hasAnswered ? now : Obey(robot);
    }

private:
    int Read(const AnimationController& robot) const {
        int word = words_.Find(Words);
        if (word == Open && robot.Opponent()->state == CharacterState::PowerfulTurbo) return OpenFar;
        if (word != None) return word;
        bool mayBreak = habits_.breaksGuards && robot.footing.IsOpponentInRange(CharacterState::PowerfulTurbo);
        return mayBreak && robot.MayBegin() && robot.Opponent()->IsInBlock() ? Guards : None;
    }
    static bool IsTrue(int word, const AnimationController& other) {
        if (other.IsInAttackReaction() || other.IsGameAboutToGetOver()) return true;
        bool isGuarding = other.IsInBlock() || other.IsInBlockReaction();
        if (word == Open || word == OpenFar) return other.blows.IsOpen() || other.state == CharacterState::Stun;
        if (word == LeapBack || word == StrikeFirst) return other.state == CharacterState::PowerfulTurbo;
        return word != BreakGuard || isGuarding;
    }
    bool IsOpening() const { return told_ == Open || told_ == OpenFar; }
    ToldWord& Now() { return tally_[std::size_t(told_)]; }

    FightControls Obey(AnimationController& robot) {
        isActing_ = true, passed_ = 0, couldAct_ = hasBegun_ = hasStopped_ = false;
        ++Now().read;
        began_ = fmt::format("{} {:.2f} at {:.2f} m, he {} {:.2f}", NameOf(robot.state), robot.ClipSeconds(),
                             robot.footing.OpponentDistance(), NameOf(robot.Opponent()->state),
                             robot.Opponent()->ClipSeconds());
        Look(robot);
        using enum ANALOG_STATE;
        if (told_ == BreakGuard || told_ == Guards) return {.stick = UP, .heavy = true};
        if (told_ == LeapBack) return {.stick = LEFT, .dash = true};
        if (told_ == Special) return {.block = true};
        bool isSpecial = IsOpening() && robot.battleGauge->IsInSpecial() && chance_.Chance(0.5f);
        if (isSpecial) return began_ += " special", FightControls{.special = true};
        bool isHeavy = told_ != StrikeFirst && chance_.Chance(0.5f);
        began_ += isHeavy ? " heavy" : " light";
        return {.light = !isHeavy, .heavy = isHeavy};
    }
    FightControls GoOn(AnimationController& robot) {
        constexpr int most = 100;  // frames to wait for an effect of the player's answer
        Look(robot);
        if (told_ == LeapBack && robot.Opponent()->blows.IsOpen()) End(true, ""), seen_ = None;
        passed_ += !robot.IsHeldUp();
        if (passed_ > most && hasStopped_) Forget();
        else if (passed_ > most) Now().idle += told_ == Special, End(false, "nothing");
        return {.block = told_ == Special};
    }
    // Doesn't count the present word as read, for example because an earlier attack has already hit the opponent.
    void Forget() {
        --Now().read, Now().followed -= couldAct_;
        told_ = None, isActing_ = false;
    }
    // A word counts as followed if the player can act within a few frames.
    void Look(const AnimationController& robot) {
        constexpr int soon = 6;
        if (couldAct_ || passed_ > soon) return;
        couldAct_ = robot.MayBegin() || robot.IsInBlock() || hasBegun_;
        Now().followed += couldAct_;
    }
    void See(AnimationController* fighter, CharacterState before, CharacterState now) {
        if (!isActing_) return;
        bool isPlayer = fighter->IsUserRobot(), isHit = States::IsAttackReaction(now);
        isHit |= !isPlayer && States::IsSpecialReaction(now);
        if (isPlayer && (isHit || States::IsSpecialReaction(now))) End(false, "was hit");
        else if (isPlayer) hasBegun_ = true;
        else if (isHit && (told_ == LeapBack || (IsOpening() && !hasBegun_))) Forget();
        else if (isHit && told_ == Special) hasStopped_ = true;
        else if (told_ == Special && States::IsSpecialFail(now)) End(true, "");
        else if (told_ == LeapBack && before == CharacterState::PowerfulTurbo) End(true, "");
        else if (told_ != Special && told_ != LeapBack) {
            if (isHit) End(true, "");
            if (States::IsBlockReaction(now)) End(false, "guarded");
        }
    }
    void End(bool hasWorked, const char* why) {
        Now().worked += hasWorked;
        if (!hasWorked && habits_.isListing)
            fmt::print("  frame {}: {} {} after {}, begun in {}\n", frame_, Words[std::size_t(told_)], why, passed_,
                       began_);
        told_ = None, isActing_ = false;
    }

    HeadlessFight::Hands human_;
    engine::Random chance_;
    Tally& tally_;
    Habits habits_;
    WordsRead words_;
    int frame_ = 0, seen_ = None, told_ = None, wait_ = 0, passed_ = 0;
    bool isActing_ = false, couldAct_ = false, hasBegun_ = false, hasStopped_ = false;
    std::string began_;
};
