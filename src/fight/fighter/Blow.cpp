#include "fight/fighter/Blow.h"

#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"

// Hits of a special move can only be critical in ring fights, where the AnimationController is disabled.
Blow::Blow(AnimationController& attacker, float strength)
    : attacker(attacker),
      victim(*attacker.Opponent()),
      move(attacker.state),
      damage(strength * attacker.ContenderRef()->damage),
      mayBeCritical(!attacker.IsEnabled() || !attacker.isInCenamaticActionOrReaction()) {}
