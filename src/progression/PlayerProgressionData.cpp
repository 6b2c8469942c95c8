#include "progression/PlayerProgressionData.h"

#include "engine/base/Json.h"
#include "player/TutorialProgressionData.h"
#include "player/offers/OfferSaveData.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreDataProgression.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventCommonData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"

using engine::Json;

PlayerProgressionData* PlayerProgressionData::Instance = nullptr;

PlayerProgressionData::PlayerProgressionData()
    : StoreRecords{Make<StoreDataProgression>(), Make<StoreSubscriptionSaveData>(), Make<OfferSaveData>()},
      StoryRecords{Make<StoryModeProgressionData>(), {}},
      EventRecords{Make<EventCommonData>(), Make<EventCommonData>(), Make<AllianceSeasonRecord>(), {}},
      PvPRecords{Make<PvPProgressionData>(), Make<PvPRivalProgressionData>()},
      m_tutorial(Make<TutorialProgressionData>()),
      m_unFinishedFightData(Make<UnFinishedFightData>()) {
    Instance = this;
    StoreRecords::Instance = this, StoryRecords::Instance = this;
    EventRecords::Instance = this, PvPRecords::Instance = this;
    TutorialProgressionData::Instance = m_tutorial.Get();
}

PlayerProgressionData::~PlayerProgressionData() {
    if (Instance != this) return;
    Instance = nullptr;
    StoreRecords::Instance = nullptr, StoryRecords::Instance = nullptr;
    EventRecords::Instance = nullptr, PvPRecords::Instance = nullptr;
    TutorialProgressionData::Instance = nullptr;
}

// Calls `visit` for each record that saves itself as text, with its key in the save.
template <class Visit>
void PlayerProgressionData::ForEachText(Visit visit) const {
    visit("storeData", *m_StoreData);
    visit("subscriptionData", *m_SubscriptionData);
    visit("offerData", *m_OfferData);
    visit("pveCommonData", *m_pveCommonData);
    visit("allianceCommonData", *m_allianceEventCommonData);
    visit("PvPProgression", *m_PvPProgressionData);
    visit("pvpRivalMode", *m_pvpRivalMode);
    visit("allianceSeason", *m_AllianceSeasonData);
    visit("unfinishedFight", *m_unFinishedFightData);
}

Json PlayerProgressionData::Pack() const {
    Json saved = kept_ ? *kept_ : Json::Object();
    saved.Set("tutorial", m_tutorial->Pack());
    saved.Set("tutorialLeft", m_tutorial->PackLeft());
    PackStories(saved);
    ForEachText([&](std::string_view key, const auto& record) { saved.Set(key, record.Pack()); });
    saved.Set("scoreValidation", ToJson(ScoreValidation));
    return saved;
}

void PlayerProgressionData::Load(const Json& saved) {
    kept_ = std::make_unique<Json>(saved);
    m_tutorial->Load(saved["tutorial"]);
    m_tutorial->LoadLeft(saved["tutorialLeft"]);
    LoadStories(saved);
    ForEachText([&](std::string_view key, auto& record) {
        if (saved.Has(key)) record.Load(saved[key].Text());
    });
    if (StoreDataManager::Instance) StoreDataManager::Instance->ValidateData(*m_StoreData);
    ScoreValidation.clear();
    for (const auto& [key, value] : saved["scoreValidation"].Members()) ScoreValidation[key] = value.Text();
}
