#pragma once
#include <initializer_list>
#include <memory>
#include <string>

class AnimationController;
enum class eMatchType : int;

// How one kind of match is fought, where kinds differ. It lives as long as its fight. Most need no more than this one;
// a kind with rules of its own derives from it and registers itself:
//   const bool registered = FightRules::Register<RingRules>({eMatchType::SUBMISSION, eMatchType::LADDER});
class FightRules {
public:
    virtual ~FightRules() = default;
    // These two are to meet, and nobody has seen them yet.
    virtual void Face(AnimationController& /*player*/, AnimationController& /*opponent*/) {}
    // A count-down has ended, and hands or AI move the robots. Rules of another kind take over from them here.
    virtual void Begin(AnimationController& /*player*/, AnimationController& /*opponent*/) {}
    virtual bool Stun(AnimationController&, float /*seconds*/) { return false; }  // true: they have done it their way
    virtual bool SwapPlayer(int /*robot*/) { return false; }  // the player asks for that team mate; true as above
    // Whether its hit belongs to more than one blow: what that starts waits for the end of it all.
    virtual bool IsInHold(const AnimationController& /*robot*/) const { return false; }
    virtual bool FallsAtZero() const { return true; }         // who has no health left; else he fights on
    virtual bool IsWon() const { return false; }              // by the player, where nobody falls
    virtual std::string EndWord() const { return "K.O."; }    // on the arena's screens
    virtual bool IsKnockOut() const { return true; }          // which the announcer calls at the end
    virtual const char* Controls() const { return nullptr; }  // the panel that comes in place of stick and buttons

    virtual const char* Furniture() const { return nullptr; }  // stands in every arena: the name of a file as theirs

    static std::unique_ptr<FightRules> Of(eMatchType match);
    template <class Rules>
    static bool Register(std::initializer_list<eMatchType> matches) {
        return Add(matches, [] { return std::unique_ptr<FightRules>(new Rules); });
    }

private:
    using Maker = std::unique_ptr<FightRules> (*)();
    static bool Add(std::initializer_list<eMatchType> matches, Maker make);
};
