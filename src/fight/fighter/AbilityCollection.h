#pragma once
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class AbilityBase;
enum class eCharacterAbility : int;

class AbilityCollection {
public:
    AbilityCollection();
    ~AbilityCollection();

    static const AbilityCollection& Instance();

    void Initialize();
    void Load();  // a missing or broken file changes nothing
    void Save() {}
    Ptr<AbilityBase> GetAbility(eCharacterAbility a_eAbilityID, bool a_MakeCopy) const;  // null for an unknown ability
    const OrderedMap<eCharacterAbility, Ptr<AbilityBase>>& AbilitiesCollection() const { return m_AbilitiesCollection; }

    std::vector<Ptr<AbilityBase>> m_AbilitiesList;
    OrderedMap<eCharacterAbility, Ptr<AbilityBase>> m_AbilitiesCollection;
};
