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
    : m_storyMode(Make<StoryModeProgressionData>()),
      m_pveCommonData(Make<EventCommonData>()),
      m_allianceEventCommonData(Make<EventCommonData>()),
      m_PvPProgressionData(Make<PvPProgressionData>()),
      m_pvpRivalMode(Make<PvPRivalProgressionData>()),
      m_AllianceSeasonData(Make<AllianceSeasonRecord>()),
      m_tutorial(Make<TutorialProgressionData>()),
      m_unFinishedFightData(Make<UnFinishedFightData>()) {
    m_StoreData = Make<StoreDataProgression>();
    m_SubscriptionData = Make<StoreSubscriptionSaveData>();
    m_OfferData = Make<OfferSaveData>();
    StoreRecords::Instance = Instance = this;
    TutorialProgressionData::Instance = m_tutorial.Get();
}

PlayerProgressionData::~PlayerProgressionData() {
    if (Instance != this) return;
    StoreRecords::Instance = Instance = nullptr;
    TutorialProgressionData::Instance = nullptr;
}

Ptr<StoryModeProgressionData> PlayerProgressionData::GetStoryModeData(int index) const {
    return index < 0 ? m_storyMode : m_storyModeExt.at(std::size_t(index));
}

bool PlayerProgressionData::GetStoryModeDataValid(int index) const { return index >= 0 && index < GetExtStoryCount(); }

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
