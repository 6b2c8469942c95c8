#pragma once

// How many things wait for the player in his alliance. The badge of a tab only shows whether there are any.
namespace AllianceBadges {

// Unread chat texts and new requests for items, without those of bots. Other news has no badge; the latest is on the
// alliance's first page.
int Texts();
void SeeWishes();   // called when the player has seen the requests for items
int Invites();      // unread invitations into alliances
int Private();      // unread private messages
int Requests();     // requests to join, if the player may accept them
int Events();       // events to enter, to begin a set in, or with a place for the player in a battle group
int War();          // -1 if the player can do something in the war now, else 0
int Multipliers();  // multipliers of the alliance's points that the player may start
int All();          // badge of the alliance's tab: everything but multipliers and, for members, invitations

}  // namespace AllianceBadges
