#pragma once
#include <string>

#include "engine/base/Event.h"
#include "fight/fighter/FighterPart.h"

enum class CharacterState : int;
enum class eCardTier : int;
enum class eSpCameraState : int;

// A special move that hits is a scene: both robots follow their clips, and the player's taps or swipes change the
// damage.
class SpecialMoves : public FighterPart {
public:
    using FighterPart::FighterPart;

    static inline Event<> OnSpecialOver;

    void PerformSpecialMove(CharacterState value);
    bool MeetsGuard() const;
    // The opponent's attack will land before anybody could see a special move, or has just missed.
    bool IsForestalled() const;
    bool IsOtherLying() const;   // the opponent lies on the floor, where no special move can hit it
    bool IsOtherRising() const;  // the opponent is getting up; a special move waits until that is nearly over
    // Seconds after which a special move that doesn't hit arrives at the opponent's guard, or in the air.
    static constexpr float FailedLandsAt = 0.12f;
    void LandFailed();        // shows that a special move was guarded or misses when it arrives
    bool IsOnItsWay() const;  // a special move that doesn't hit hasn't arrived yet
    bool WillBeGuarded() const { return willBeGuarded; }
    // Starts a special move that hits. Returns true if the first tutorial freezes the scene to explain it.
    bool Connect(CharacterState value);
    void Freeze();
    void TutorialSP();
    void Play(CharacterState value);
    void UpdateHealthOnSPDamageEvent(float damage);
    static float GetDamageMultiplierBaseOnSPReaction(CharacterState reaction);
    void FilmSpecial(CharacterState value, const std::string& name);
    void Film(eSpCameraState state, const std::string& name);
    static void SoundBegin(CharacterState special);
    void SoundTaunt() const;
    void ReportSpecialDone(eCardTier tier, bool isAnswer);
    void TakeTaps();
    void EndSpecialMove();
    void EndSpecialReaction();
    std::string MoveName(CharacterState action) const;

    float specialFactor = 1;    // factor on the damage of special moves, for ring fights
    bool hasTaunted = false;    // the robot has taunted in this round
    bool knowsOpening = false;  // the player has seen OPEN! with enough energy for a special move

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

    CharacterState failing{};  // the special move that doesn't hit and hasn't arrived yet
    bool willBeGuarded = false;
    float damageTaken = 0;   // from the current special move
    float defaultSpeed = 1;  // speed of the clips before the scene was frozen
};
