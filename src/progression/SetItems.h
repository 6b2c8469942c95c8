#pragma once
#include "player/items/EventSetItemsUsage.h"

class ItemInfo;

// The items that the player uses on the map of an alliance's set. Each member may use only a limited number there.
namespace SetItems {

const EventSetItemsUsage::Used* Used();  // by the player; null elsewhere, and if nothing is limited
bool AreSpent();                         // nothing that is limited is left
int Left(const ItemInfo& item);          // how many the player may still use; EventSetItemsUsage::Unlimited elsewhere
// Notes items that the player has used. The stock doesn't tell this, because items can also be sold or given away.
void Note(const ItemInfo& item, int count);

}  // namespace SetItems
