#pragma once

// What waits for the player in his alliance, as the tabs count it.
namespace AllianceBadges {

// By people in the alliance's chat, that he has not read, and their wishes there. What else happens calls nobody: its
// latest news stand on the first page.
int Texts();
void SeeWishes();   // he has
int Invites();      // into alliances, that he has not read
int Private();      // of other players to him alone
int Requests();     // of players who want to join, when he may let them in
int Events();       // that he has not gone into, or where a battle group would take him
int War();          // -1: it waits for something that only he can do; else 0
int Multipliers();  // of the alliance's points, that he may start
int All();          // for the player to do or answer

}  // namespace AllianceBadges
