#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "characters/CharacterTypes.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "plugins/internet/QVAsyncTimer.h"

class EventData;
class RewardItem;
enum class GachaType : int;

// A time in which every player chooses the show that his team stands for, and what that changes in his rewards.
struct PlayerTeamConfig {
    std::string m_id;
    std::int64_t m_startTime = 0, m_endTime = 0;
    std::vector<eShowType> m_showTypeList;
    std::vector<Ptr<RewardItem>> m_selectionRewards;
    OrderedMap<std::string, GachaType> m_gachaTypes;  // by the show's name
    FIELDS(m_id, m_startTime, m_endTime, m_showTypeList, m_selectionRewards, m_gachaTypes)
};

struct ActiveTeamConfig {
    PlayerTeamConfig config;
    eShowType m_SelectedShowType = eShowType::NONE;
    QVAsyncTimer m_expiryTimer;
};

// The player's choice of a show. Without a running configuration there is none, and everything keeps its default.
class PlayerTeamSystem : public engine::Tracked {
public:
    static constexpr const char* ConfigPath = "PlayerTeamSystem/PlayerTeamConfig";
    static Event<> OnTeamSelectedEvent, OnTeamDisolveEvent;

    Ptr<ActiveTeamConfig> m_ActiveTeamConfig;

    void Initialize();
    bool SetValidActiveTeamConfig();  // true when a first one was found just now
    const std::vector<eShowType>* GetMyActiveShowTypeList() const;
    eShowType GetMySelectedShowType(eShowType fallback = eShowType::NONE) const;
    void SelectTeamShowType(eShowType type, bool rewards);
    void CheckForSavedActiveConfigExpiry();
    void UpdateTeamSystemTimer();  // every second
    void CheckForTeamSelectPopupAfterNetworkError();

    GachaType GetGachaTypeForMyShowType(GachaType fallback) const;
    void Override_RwdDataList(std::vector<Ptr<RewardItem>>& list, GachaType type) const;
    void OverrideFightRewardsForPvP_Event(std::vector<Ptr<RewardItem>>& list) const;
    void OverrideRewardsForPvE_SelectEvent(const Ptr<EventData>& event, GachaType type) const;
    void OverrideRewardsForAlliance_SelectEvent(const Ptr<EventData>& event, GachaType type) const;

    std::string Pack() const;
    void Load(std::string_view text);

private:
    std::vector<PlayerTeamConfig> configs_;
};
