#pragma once
#include <string>

#include "engine/base/Event.h"
#include "fight/fighter/FighterPart.h"

enum class CharacterState : int;
enum class eCardTier : int;
enum class eSpCameraState : int;

// A fighter's special moves: one begins by connecting, being blocked or missing. One that connects is a scene of its
// own, in which both robots follow their clips and the player taps for more or less damage.
class SpecialMoves : public FighterPart {
public:
    using FighterPart::FighterPart;

    static inline Event<> OnSpecialOver;

    void PerformSpecialMove(CharacterState value);
    bool MeetsGuard() const;
    bool IsForestalled() const;  // the other one's blow lands before anybody could see the special move
    bool IsOtherLying() const;   // nobody is lifted from the floor
    bool IsOtherRising() const;  // on his feet he is met before he can guard
    // One that is guarded or goes past him: its fist arrives so many seconds after its beginning.
    static constexpr float FailedLandsAt = 0.12f;
    void LandFailed();        // in each step: when it does
    bool IsOnItsWay() const;  // until then
    bool WillBeGuarded() const { return willBeGuarded; }
    // One that connects begins; true: the first guided fight explains it, and freezes it meanwhile.
    bool Connect(CharacterState value);
    void Freeze();
    void TutorialSP();  // goes on with the frozen one
    void Play(CharacterState value);
    void UpdateHealthOnSPDamageEvent(float damage);  // on the one whom it hits
    static float GetDamageMultiplierBaseOnSPReaction(CharacterState reaction);
    void FilmSpecial(CharacterState value, const std::string& name);
    void Film(eSpCameraState state, const std::string& name);
    static void SoundBegin(CharacterState special);
    void SoundTaunt() const;
    void ReportSpecialDone(eCardTier tier, bool isAnswer);  // to the player's quests
    void TakeTaps();                                        // what the player's tapping has earned, or saved
    // Their clips are over: the performer's ends the scene, the victim's brings what the tapping has earned.
    void EndSpecialMove();
    void EndSpecialReaction();
    std::string MoveName(CharacterState action) const;  // as players read it

    float specialFactor = 1;    // on their damage, where other rules price them
    bool hasTaunted = false;    // in this round
    bool knowsOpening = false;  // the player has read OPEN! while he had one

private:
    void BlockedSpecialMove(CharacterState value);
    void MissedSpecialMove(CharacterState value);
    void Fail(CharacterState value, bool isGuarded);
    void MeetGuard(CharacterState special);
    void ShowSPMissVFX(CharacterState value);
    void UpdateBGPSpecial();
    void PlaceForSpecial(CharacterState value);
    bool HasMoreToTake() const;
    bool MayTaunt(CharacterState special) const;
    void Taunt();
    int Side() const;

    CharacterState failing{};  // the special move that is on its way
    bool willBeGuarded = false;
    float taken = 0;         // from the one that is going on
    float defaultSpeed = 1;  // of the clips, before one was frozen
};
