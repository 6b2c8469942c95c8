#include "save/SaveSections.h"

#include "alliance/AllianceManager.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/inbox/Inbox.h"
#include "core/SaveChanges.h"
#include "online/service/KeptCalls.h"
#include "player/PlayerData.h"
#include "player/ProfileSelectData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/UntoldRewards.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProgressionData.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/daily/QV_DailyReward.h"
#include "progression/events/EventManager.h"
#include "progression/quests/AchivementManager.h"
#include "progression/quests/QuestSystemManager.h"
#include "progression/versus/PvPProgressionData.h"

using engine::Json;

namespace {

std::string TextOf(const Json& value) {
    if (!value.IsText()) throw std::runtime_error("it is no text");
    return value.Text();
}

SaveSection OfPlayer(std::string key, int flag, std::function<std::string(const PlayerData&)> pack,
                     std::function<void(PlayerData&, const std::string&)> read) {
    return {std::move(key), flag,
            [pack]() -> std::optional<Json> {
                const PlayerData* player = PlayerData::Instance;
                return player ? std::optional<Json>(pack(*player)) : std::nullopt;
            },
            [read](const Json& value) {
                if (PlayerData* player = PlayerData::Instance) read(*player, TextOf(value));
            }};
}

template <class T>
SaveSection Of(std::string key, int flag, Json (*pack)(const T&), void (*read)(T&, const Json&)) {
    return {std::move(key), flag,
            [pack]() -> std::optional<Json> { return T::Instance ? std::optional(pack(*T::Instance)) : std::nullopt; },
            [read](const Json& value) {
                if (T::Instance) read(*T::Instance, value);
            }};
}

SaveSection OfEvents(std::string key, TextMap EventManager::*records,
                     std::function<void(EventManager&, TextMap)> read = {}) {
    return {std::move(key), SaveChanges::EXISTING_EVENT_DATA,
            [records]() -> std::optional<Json> {
                if (!EventManager::Instance) return std::nullopt;
                Json saved = Json::Object();
                for (auto& [id, record] : (*EventManager::Instance).*records) saved.Set(id, record);
                return saved;
            },
            [records, read](const Json& value) {
                if (!EventManager::Instance) return;
                TextMap saved;
                for (auto& [id, record] : value.Members()) saved[id] = record.Text();
                if (read) read(*EventManager::Instance, std::move(saved));
                else (*EventManager::Instance).*records = std::move(saved);
            }};
}

SaveSection OfDailyRewards(const std::string& calendar) {
    return {"DailyRewardSaveData_" + calendar, SaveChanges::DAILY_REWARD,
            [calendar]() -> std::optional<Json> {
                std::string text = QV_DailyReward::SaveString(calendar);
                return text.empty() ? std::nullopt : std::optional<Json>(text);
            },
            [calendar](const Json& value) { QV_DailyReward::Load(calendar, TextOf(value)); }};
}

std::vector<SaveSection> MakeSections() {
    using Save = SaveChanges;
    std::vector<SaveSection> sections;
    sections.push_back(OfPlayer(
        "MyPlayer", Save::MY_PLAYER, [](const PlayerData& player) { return player.Pack(); },
        [](PlayerData& player, const std::string& text) { player.Load(text); }));
    sections.push_back({"Inbox", Save::MY_PLAYER, []() -> std::optional<Json> { return Inbox::Pack(); }, &Inbox::Load});
    sections.push_back(OfPlayer(
        "MyCharacters", Save::MY_CHARACTERS, [](const PlayerData& player) { return player.PackCharacters(); },
        [](PlayerData& player, const std::string& text) { player.LoadCharacters(text); }));
    sections.push_back(OfPlayer(
        "Xp_Level", Save::XP_LEVEL, [](const PlayerData& player) { return player.m_XpLevels->Pack(); },
        [](PlayerData& player, const std::string& text) { player.m_XpLevels->LoadData(text); }));
    sections.push_back({"Untold", Save::XP_LEVEL,
                        []() -> std::optional<Json> {
                            return PlayerData::Instance ? std::optional(UntoldRewards::Pack()) : std::nullopt;
                        },
                        [](const Json& value) {
                            if (PlayerData::Instance) UntoldRewards::Load(value);
                        }});
    sections.push_back(OfPlayer(
        "Wallet", Save::WALLET, [](const PlayerData& player) { return player.m_wallet->Pack(); },
        [](PlayerData& player, const std::string& text) { player.m_wallet->LoadData(text); }));
    sections.push_back(OfPlayer(  // a summary of the player, for choosing between two saves
        "profile", Save::MY_CHARACTERS | Save::XP_LEVEL | Save::WALLET,
        [](const PlayerData& player) {
            ProfileSelectData& glance = *player.m_profileSelectData;
            glance.m_playerLevel = player.m_XpLevels->GetCurrentXpLevel();
            glance.m_goldCurrency = player.m_wallet->Gold();
            return glance.Pack();
        },
        [](PlayerData& player, const std::string& text) { player.m_profileSelectData->Load(text); }));
    sections.push_back(Of<AllianceWallet>(
        "AllianceParcels", Save::ALLIANCE, [](const AllianceWallet& wallet) { return Json(wallet.parcels.Pack()); },
        [](AllianceWallet& wallet, const Json& value) { wallet.parcels.Load(TextOf(value)); }));
    sections.push_back({"KeptCalls", Save::PROGRESSION, []() -> std::optional<Json> { return KeptCalls::Own().Pack(); },
                        [](const Json& value) { KeptCalls::Own().Load(TextOf(value)); }});
    sections.push_back(
        {"StoryModeData", Save::STORY_MODE,
         []() -> std::optional<Json> {
             const SeasonDataList& story = *StoryModeManager::Instance().m_defaultStory;
             return story.Count() > 0 ? std::optional<Json>(StoryModeManager::Instance().PackDefaultStory())
                                      : std::nullopt;
         },
         [](const Json& value) { StoryModeManager::Instance().m_defaultStory->Load(TextOf(value), -1); }});
    // Extended stories are saved as differences from their files. Saves without "KillerKey" contain the whole stories.
    static bool onlyDifferences = false;
    sections.push_back({"KillerKey", Save::STORY_MODE, []() -> std::optional<Json> { return Json("2"); },
                        [](const Json& value) { onlyDifferences = TextOf(value) == "2" || TextOf(value) == "v2"; }});
    sections.push_back({"StoryModeDataExt", Save::STORY_MODE,
                        []() -> std::optional<Json> {
                            const StoryModeManager& stories = StoryModeManager::Instance();
                            if (stories.m_extendedStoryList.empty()) return std::nullopt;
                            return stories.PackStoryExtended_Story_ExtendedStory();
                        },
                        [](const Json& value) {
                            StoryModeManager& stories = StoryModeManager::Instance();
                            if (!std::exchange(onlyDifferences, false)) stories.LoadStoryExtended_Story(TextOf(value));
                            else stories.LoadStoryExtended_Story_ExtendedStory(TextOf(value));
                        }});
    sections.push_back({"progessionData", Save::PROGRESSION,
                        []() -> std::optional<Json> {
                            const PlayerProgressionData* progress = PlayerProgressionData::Instance;
                            return progress ? std::optional<Json>(progress->Pack()) : std::nullopt;
                        },
                        [](const Json& value) {
                            if (PlayerProgressionData* progress = PlayerProgressionData::Instance)
                                progress->Load(value);
                        }});
    sections.push_back({"VersusBots", Save::PROGRESSION,
                        []() -> std::optional<Json> {
                            const PlayerProgressionData* progress = PlayerProgressionData::Instance;
                            return progress ? std::optional<Json>(progress->m_PvPProgressionData->bots.Pack())
                                            : std::nullopt;
                        },
                        [](const Json& value) {
                            if (PlayerProgressionData* progress = PlayerProgressionData::Instance)
                                progress->m_PvPProgressionData->bots.Load(value);
                        }});
    sections.push_back(OfEvents("clanExistingEventsData", &EventManager::ClanCachedData));
    sections.push_back(OfEvents("expireExistingEventsData", &EventManager::ExpireCachedData));
    sections.push_back(OfEvents("existingEventsData", &EventManager::CachedData, &EventManager::LoadCacheData));
    sections.push_back(Of<AchivementManager>(
        "AchSaveData", Save::ACHIEVEMENT, [](const AchivementManager& all) { return all.Pack(); },
        [](AchivementManager& all, const Json& value) { all.LoadData(value); }));
    sections.push_back(Of<QuestSystemManager>(
        "DoneWithoutAccount", Save::PROGRESSION, [](const QuestSystemManager& quests) { return quests.Pack(); },
        [](QuestSystemManager& quests, const Json& value) { quests.Load(value); }));
    sections.push_back(Of<AllianceManager>(
        "AllianceData", Save::ALLIANCE, [](const AllianceManager& alliance) { return Json(alliance.Pack()); },
        [](AllianceManager& alliance, const Json& value) { alliance.Load(TextOf(value)); }));
    sections.push_back(OfPlayer(
        "ModesUnlocked", Save::MY_PLAYER, [](const PlayerData& player) { return player.m_XpLevels->ModesUnlocked; },
        [](PlayerData& player, const std::string& text) { player.m_XpLevels->ModesUnlocked = text; }));
    sections.push_back(OfDailyRewards("RewardData_Month"));
    sections.push_back(OfDailyRewards("RewardData_Week"));
    sections.push_back({"DailyRewardSaveData_Others", SaveChanges::DAILY_REWARD,
                        []() -> std::optional<Json> {
                            const auto others = QV_DailyReward::SaveOthers();
                            return others.empty() ? std::nullopt : std::optional(engine::ToJson(others));
                        },
                        [](const Json& value) {
                            QV_DailyReward::LoadOthers(
                                engine::FromJson<engine::OrderedMap<std::string, std::string>>(value).Or({}));
                        }});
    return sections;
}

}  // namespace

const std::vector<SaveSection>& SaveSections() {
    static const std::vector<SaveSection> sections = MakeSections();
    return sections;
}
