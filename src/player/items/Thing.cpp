#include "player/items/Thing.h"

#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "player/items/ItemNumbers.h"

void Thing::DropUnused() {
    const ItemNumbers* numbers = ItemNumbers::Of(category);
    if (b < 0 || !numbers || !numbers->second) b = 0;
    if (category == eItemCategory::ENERGY_REFILLS && b >= Number(eEnergyMode::MAX)) b = 0;
}
