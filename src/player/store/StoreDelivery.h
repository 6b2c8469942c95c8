#pragma once
#include <vector>

class RewardItem;
class StoreDataItem;
struct StoreCustomer;

// Gives `count` packs that the player has bought. `choice` is the chosen bundle of a container. Returns everything that
// was given.
std::vector<RewardItem> ProcessStoreItem(const StoreDataItem& storeItem, int count, int choice,
                                         const StoreCustomer& customer);
