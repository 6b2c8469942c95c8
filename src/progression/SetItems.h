#pragma once
#include "player/items/EventSetItemsUsage.h"

class ItemInfo;

// Items that the player uses in a set of an alliance event, where each member may use only a limited number.
namespace SetItems {

// How often the player has used each item in the present set of an alliance event. Null elsewhere, and if nothing is
// limited.
const EventSetItemsUsage::Used* Used();
bool AreSpent();
int Left(const ItemInfo& item);  // how many the player may still use; EventSetItemsUsage::Unlimited elsewhere
void Note(const ItemInfo& item, int count);

}  // namespace SetItems
