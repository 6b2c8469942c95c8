#include "fight/fighter/Blow.h"

#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"

// Only ring fights have critical hits in special moves. There, their own rules move the robots.
Blow::Blow(AnimationController& attacker, float strength)
    : attacker(attacker),
      victim(*attacker.Opponent()),
      move(attacker.state),
      damage(strength * attacker.ContenderRef()->damage),
      mayBeCritical(!attacker.IsEnabled() || !attacker.isInCenamaticActionOrReaction()) {}
