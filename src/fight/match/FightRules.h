#pragma once
#include <initializer_list>
#include <memory>

class ZELTTagPlayer;
enum class eMatchType : int;

// How one kind of match is fought, where kinds differ. It lives as long as its fight. Most need no more than this one;
// a kind with rules of its own derives from it and registers itself:
//   const bool registered = FightRules::Register<RingMatch>({eMatchType::SUBMISSION, eMatchType::LADDER});
class FightRules {
public:
    virtual ~FightRules() = default;
    // A robot has just been built. True: these rules move it; else the player's hands or the AI do.
    virtual bool Lead(ZELTTagPlayer&) { return false; }

    static std::unique_ptr<FightRules> Of(eMatchType match);
    template <class Rules>
    static bool Register(std::initializer_list<eMatchType> matches) {
        return Add(matches, [] { return std::unique_ptr<FightRules>(new Rules); });
    }

private:
    using Maker = std::unique_ptr<FightRules> (*)();
    static bool Add(std::initializer_list<eMatchType> matches, Maker make);
};
