#pragma once

class AnimationController;
enum class CharacterState : int;

// One blow, in any kind of fight: who strikes whom, with what, how hard, and whether a guard takes it.
// `ZELTHealthManager::DamageMe` takes the victim's health for it.
struct Blow {
    Blow(AnimationController& attacker, float strength);  // `strength`: a factor on the attacker's damage

    AnimationController& attacker;
    AnimationController& victim;
    CharacterState move;         // the attacker's
    float damage;                // in points of health
    bool isGuarded = false;      // the guard takes a part of the damage
    bool mayBeCritical = true;   // only if it isn't guarded
    bool showsItsDamage = true;  // the screen shows the damage as a number
};
