#include "fight/fighter/AbilityCollection.h"

#include "config/iCDNZuvioJSON.h"
#include "core/AbilityTypes.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "fight/fighter/AbilityBase.h"

namespace {

struct AbilityDataSavingWrapper {
    std::vector<Ptr<AbilityBase>> m_ListAbilities;
    FIELDS(m_ListAbilities)
};

}  // namespace

const AbilityCollection& AbilityCollection::Instance() {
    static std::unique_ptr<AbilityCollection> shared;
    [[maybe_unused]] static const bool registered = (engine::OnReset([] { shared.reset(); }), true);
    if (!shared) {
        shared = std::make_unique<AbilityCollection>();
        shared->Initialize();
    }
    return *shared;
}

AbilityCollection::AbilityCollection() = default;
AbilityCollection::~AbilityCollection() = default;

void AbilityCollection::Initialize() {
    Load();
    m_AbilitiesCollection.clear();
    for (auto& ability : m_AbilitiesList) {
        if (m_AbilitiesCollection.contains(ability->m_eAbility))
            Log::Error("Content", "the ability {} stands twice in the catalogue", NameOf(ability->m_eAbility));
        else m_AbilitiesCollection[ability->m_eAbility] = ability;
    }
}

void AbilityCollection::Load() {
    if (auto file = iCDNZuvioJSON::GetObject<AbilityDataSavingWrapper>("AbilityFiles/AbilitiesConfig.txt"))
        m_AbilitiesList = std::move(file->m_ListAbilities);
}

Ptr<AbilityBase> AbilityCollection::GetAbility(eCharacterAbility a_eAbilityID, bool a_MakeCopy) const {
    const Ptr<AbilityBase>* ability = m_AbilitiesCollection.Find(a_eAbilityID);
    if (a_eAbilityID == eCharacterAbility::NONE || !ability) return nullptr;
    return a_MakeCopy ? Make<AbilityBase>(**ability) : *ability;
}
