#pragma once
#include "engine/base/Ptr.h"

class Gacha;
class GachaItem;

// What a player finds in a loot case if this item is drawn. Free cases, and cases made of shards, give more at a higher
// account level. Cases with robots of different stars have no weak ones then.
Ptr<GachaItem> AsFound(const Gacha& gacha, const Ptr<GachaItem>& item);
