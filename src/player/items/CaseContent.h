#pragma once
#include "engine/base/Ptr.h"

class Gacha;
class GachaItem;

// What a player finds in a case if this item is drawn. Free cases, and those that shards make, give more at a higher
// account level.
Ptr<GachaItem> AsFound(const Gacha& gacha, const Ptr<GachaItem>& item);
