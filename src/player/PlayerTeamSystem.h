#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/GachaTypes.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/RewardItem.h"

enum class eShowType : int;

// Players who chose this show get loot cases of type `m_instead` where others get type `m_usual`.
struct ShowGacha {
    eShowType m_showType{-1};
    GachaType m_usual = GachaType::MAX, m_instead = GachaType::MAX;
    FIELDS(m_showType, m_usual, m_instead)
};

// A period in which players choose a show for their team, and how that changes the rewards.
struct PlayerTeamConfig {
    std::string m_id;
    std::int64_t m_startTime = 0, m_endTime = 0;
    std::vector<eShowType> m_showTypeList;
    std::vector<RewardItem> m_selectionRewards;
    std::vector<ShowGacha> m_showGachaList;
    FIELDS(m_id, m_startTime, m_endTime, m_showTypeList, m_selectionRewards, m_showGachaList)

    bool IsRunning(std::int64_t now) const { return m_startTime <= now && now < m_endTime; }
};

// The player's choice of a show. It is only offered in certain periods (PlayerTeamConfig).
class PlayerTeamSystem : public engine::Tracked {
public:
    static constexpr const char* ConfigPath = "PlayerTeamSystem/PlayerTeamConfig.txt";
    static Event<> OnTeamSelectedEvent, OnTeamDisolveEvent;

    void Initialize();
    bool SetValidActiveTeamConfig();  // true if a new period for choosing a show begins now
    const std::vector<eShowType>* GetMyActiveShowTypeList() const;
    eShowType GetMySelectedShowType(eShowType fallback = eShowType{-1}) const;
    void SelectTeamShowType(eShowType type, bool rewards);
    void CheckForSavedActiveConfigExpiry();
    void UpdateTeamSystemTimer();  // ends the player's choice of a show when its period is over; call it every second
    bool MustChoose() const;
    // Asks the player to choose a show, if that is still to be done. During a fight or another popup, it waits until a
    // popup closes.
    void CheckForTeamSelectPopupAfterNetworkError();

    GachaType GetGachaTypeForMyShowType(GachaType usual) const;
    // All shards in the list become shards of this type of loot case. `GachaType::MAX` changes nothing.
    static void Override_RwdDataList(std::vector<RewardItem>& list, GachaType type);
    void OverrideFightRewardsForPvP_Event(std::vector<RewardItem>& list) const;

    std::string Pack() const;
    void Load(std::string_view text);

private:
    void Dissolve();
    const PlayerTeamConfig* Find(std::string_view id) const;

    std::vector<PlayerTeamConfig> configs_;
    PlayerTeamConfig active_;
    bool isActive_ = false;
    eShowType selected_{-1};
};
