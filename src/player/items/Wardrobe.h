#pragma once
#include <string>

#include "core/ItemCategory.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"

class CharOutfit;
enum class eCharOutFitIDs : int;

// Outfits. Everybody owns the default looks.
namespace Wardrobe {

inline ItemInfo ItemOf(eCharOutFitIDs outfit) { return {eItemCategory::CHAR_OUTFIT, int(outfit)}; }
Ptr<CharOutfit> Find(eCharOutFitIDs outfit);  // null for default looks
bool IsOwned(eCharOutFitIDs outfit);
std::string NameKey(eCharOutFitIDs outfit);   // text key; the key with "_desc" has a description
std::string WhoWears(eCharOutFitIDs outfit);  // names of all robots that the outfit fits: "K7R, Marshal"

}  // namespace Wardrobe
