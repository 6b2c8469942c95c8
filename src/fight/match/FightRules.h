#pragma once
#include <initializer_list>
#include <memory>
#include <string>

class AnimationController;
struct Blow;
enum class eMatchType : int;

// What is special in one kind of match. Most kinds need only this base class. A kind with rules of its own derives from
// it and registers the derived class:
//   const bool hasRingRules = FightRules::Register<RingRules>({eMatchType::SUBMISSION, eMatchType::LADDER});
class FightRules {
public:
    virtual ~FightRules() = default;
    // Called whenever two robots are about to fight each other: at the start, and after a change of robots.
    virtual void Face(AnimationController& /*player*/, AnimationController& /*opponent*/) {}
    virtual void Begin(AnimationController& /*player*/, AnimationController& /*opponent*/) {}
    // May change what a blow does, just before its victim loses health for it. Automatic fights have no blows: a rule
    // that helps one side also belongs in `AutoFight`.
    virtual void Change(Blow&) const {}
    // Returns true if these rules stun the robot in their own way, so that it isn't stunned as usual.
    virtual bool Stun(AnimationController&, float /*seconds*/) { return false; }
    // The player wants to change robots; returns true if these rules have handled it.
    virtual bool SwapPlayer(int /*robot*/) { return false; }
    // Whether a hit of this robot is part of a longer move. Abilities that the hit triggers then start after the move.
    virtual bool IsInHold(const AnimationController& /*robot*/) const { return false; }
    virtual bool FallsAtZero() const { return true; }  // whether a robot without health is beaten
    virtual bool IsWon() const { return false; }       // whether the player has won; only asked if FallsAtZero is false
    virtual std::string EndWord() const { return "K.O."; }    // what the player reads at the end of the fight
    virtual bool IsKnockOut() const { return true; }          // whether the announcer calls the end a knock-out
    virtual const char* Controls() const { return nullptr; }  // the panel that replaces stick and buttons, or null

    // File of an object that these rules add to the arena, or null.
    virtual const char* Furniture() const { return nullptr; }

    static std::unique_ptr<FightRules> Of(eMatchType match);
    template <class Rules>
    static bool Register(std::initializer_list<eMatchType> matches) {
        return Add(matches, [] { return std::unique_ptr<FightRules>(new Rules); });
    }

private:
    using Maker = std::unique_ptr<FightRules> (*)();
    static bool Add(std::initializer_list<eMatchType> matches, Maker make);
};
