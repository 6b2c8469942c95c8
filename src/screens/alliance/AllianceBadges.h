#pragma once

// How many things wait for the player in his alliance.
namespace AllianceBadges {

// Unread chat texts and new requests for items, without those of bots.
int Texts();
void SeeWishes();
int Invites();
int Private();
int Requests();     // requests to join, if the player may accept them
int Events();       // events in which the player can do something
int War();          // -1 if the player can do something in the war now, else 0
int Multipliers();  // multipliers of points that the player may start
int All();          // everything but multipliers and, for members, invitations

}  // namespace AllianceBadges
