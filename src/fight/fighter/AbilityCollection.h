#pragma once
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class AbilityBase;
enum class eCharacterAbility : int;

// The catalogue of abilities. All robots share its templates, and fight with copies.
class AbilityCollection {
public:
    AbilityCollection();
    ~AbilityCollection();

    static const AbilityCollection& Instance();  // read on first use

    void Initialize();  // reads the catalogue
    void Load();        // a missing or broken file changes nothing
    void Save() {}      // the game never writes the catalogue
    Ptr<AbilityBase> GetAbility(eCharacterAbility a_eAbilityID, bool a_MakeCopy) const;  // null for an unknown ability
    const OrderedMap<eCharacterAbility, Ptr<AbilityBase>>& AbilitiesCollection() const { return m_AbilitiesCollection; }

    std::vector<Ptr<AbilityBase>> m_AbilitiesList;  // in the file's order
    OrderedMap<eCharacterAbility, Ptr<AbilityBase>> m_AbilitiesCollection;
};
