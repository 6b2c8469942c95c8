#pragma once

class ItemInfo;
struct UserStats;

// What the player uses on the map of a set of his alliance. Each member may use only so many things there.
namespace SetItems {

const UserStats* Used();         // what he has used; null elsewhere, and where nothing is limited
bool AreSpent();                 // nothing that is limited is left
int Left(const ItemInfo& item);  // that he may still use; EventSetItemsUsage::Unlimited elsewhere
// He has used them. So it is told, and not by his stock, from which he may also sell or give away.
void Note(const ItemInfo& item, int count);

}  // namespace SetItems
