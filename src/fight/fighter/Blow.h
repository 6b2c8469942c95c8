#pragma once

class AnimationController;
enum class CharacterState : int;

struct Blow {
    Blow(AnimationController& attacker, float strength);  // `strength`: a factor on the attacker's damage

    AnimationController& attacker;
    AnimationController& victim;
    CharacterState move;     // the attack, as the state of the attacker
    float damage;            // in points of health
    bool isGuarded = false;  // the guard takes a part of the damage
    bool mayBeCritical = true;
    bool showsItsDamage = true;  // the screen shows the damage as a number
};
