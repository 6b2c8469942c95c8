#pragma once
#include <string>

#include "core/ItemCategory.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"

class CharOutfit;
enum class eCharOutFitIDs : int;

// The player's outfits. The robots' own looks are everybody's.
namespace Wardrobe {

inline ItemInfo ItemOf(eCharOutFitIDs outfit) { return {eItemCategory::CHAR_OUTFIT, int(outfit)}; }
Ptr<CharOutfit> Find(eCharOutFitIDs outfit);  // none for the robots' own looks
bool IsOwned(eCharOutFitIDs outfit);
std::string NameKey(eCharOutFitIDs outfit);   // of a text; with "_desc" it says more
std::string WhoWears(eCharOutFitIDs outfit);  // all whom it fits: "K7R, Marshal"

}  // namespace Wardrobe
