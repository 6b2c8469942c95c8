#pragma once

// The numbers on the badges of the alliance screen.
namespace AllianceBadges {

// Unread texts in the alliance's chat, and new requests for items that the player can give. Bots don't count.
int Texts();
void SeeWishes();
int Invites();
int Private();
int Requests();  // requests to join, if the player may accept them
int Events();  // events that the player hasn't joined, or in which the player can open maps for the alliance or join a
               // battle group
int War();     // -1 if the player can sign the alliance up, send defenders or attack now, else 0
int Multipliers();  // multipliers of points that the player may start
int All();          // everything but multipliers and, for members, invitations

}  // namespace AllianceBadges
