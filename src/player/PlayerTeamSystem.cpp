#include "player/PlayerTeamSystem.h"

#include "config/Localization.h"
#include "config/iCDNZuvioJSON.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/LaunchEvents.h"
#include "core/SaveChanges.h"
#include "core/ShowTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "player/items/InboxMessage.h"
#include "ui/PopupManager.h"

Event<> PlayerTeamSystem::OnTeamSelectedEvent, PlayerTeamSystem::OnTeamDisolveEvent;

namespace {

struct ConfigFile {
    std::vector<PlayerTeamConfig> m_teamConfigs;
    FIELDS(m_teamConfigs)
};

void MarkPlayer() { SaveChanges::Changed(SaveChanges::MY_PLAYER); }

}  // namespace

void PlayerTeamSystem::Initialize() {
    ConfigFile file;
    iCDNZuvioJSON::ReadInto(ConfigPath, file, "02_PlayerData/PlayerTeamConfig");
    configs_ = std::move(file.m_teamConfigs);
}

const PlayerTeamConfig* PlayerTeamSystem::Find(std::string_view id) const {
    auto config = std::ranges::find(configs_, id, &PlayerTeamConfig::m_id);
    return config == configs_.end() ? nullptr : &*config;
}

bool PlayerTeamSystem::SetValidActiveTeamConfig() {
    CheckForSavedActiveConfigExpiry();
    if (isActive_) return false;
    auto running = std::ranges::find_if(configs_, [](auto& config) { return config.IsRunning(GameClock::Seconds()); });
    if (running == configs_.end()) return false;
    active_ = *running;
    isActive_ = true;
    selected_ = eShowType::NONE;
    MarkPlayer();
    return true;
}

const std::vector<eShowType>* PlayerTeamSystem::GetMyActiveShowTypeList() const {
    return isActive_ ? &active_.m_showTypeList : nullptr;
}

eShowType PlayerTeamSystem::GetMySelectedShowType(eShowType fallback) const {
    return isActive_ && selected_ != eShowType::NONE ? selected_ : fallback;
}

bool PlayerTeamSystem::MustChoose() const {
    return isActive_ && selected_ == eShowType::NONE && active_.m_showTypeList.size() > 1;
}

void PlayerTeamSystem::CheckForTeamSelectPopupAfterNetworkError() {
    PopupManager::OnPopupCloseEvent.RemoveAll(this);
    if (!MustChoose() || !PopupManager::Instance) return;
    if (PopupManager::Instance->PopupActive() || LaunchEvents::State() == eGameState::GAME)
        PopupManager::OnPopupCloseEvent.Add(this, &PlayerTeamSystem::CheckForTeamSelectPopupAfterNetworkError);
    else PopupManager::Instance->Activate("PanelPopupBrandEvent", "", {});
}

void PlayerTeamSystem::SelectTeamShowType(eShowType type, bool rewards) {
    if (!isActive_) return;
    selected_ = type;
    if (rewards && !active_.m_selectionRewards.empty())
        InboxMessage::Push(Localize("k_SHOW_CHOSEN"), Localize("k_SHOW_CHOSEN_INFO"), active_.m_selectionRewards, 0,
                           "SHOW_" + active_.m_id);
    MarkPlayer();
    OnTeamSelectedEvent();
}

void PlayerTeamSystem::Dissolve() {
    OnTeamDisolveEvent();
    isActive_ = false;
    selected_ = eShowType::NONE;
    MarkPlayer();
}

void PlayerTeamSystem::CheckForSavedActiveConfigExpiry() {
    if (isActive_ && !active_.IsRunning(GameClock::Seconds())) Dissolve();
}

void PlayerTeamSystem::UpdateTeamSystemTimer() { CheckForSavedActiveConfigExpiry(); }

GachaType PlayerTeamSystem::GetGachaTypeForMyShowType(GachaType usual) const {
    if (isActive_ && selected_ != eShowType::NONE)
        for (const ShowGacha& show : active_.m_showGachaList)
            if (show.m_showType == selected_ && show.m_usual == usual) return show.m_instead;
    return usual;
}

void PlayerTeamSystem::Override_RwdDataList(std::vector<RewardItem>& list, GachaType type) {
    if (type == GachaType::MAX) return;
    for (RewardItem& item : list)
        if (item.m_ItemCategory == eItemCategory::GACHA_SHARDS) item.m_subType1 = Number(type);
}

void PlayerTeamSystem::OverrideFightRewardsForPvP_Event(std::vector<RewardItem>& list) const {
    for (RewardItem& item : list)
        if (item.m_ItemCategory == eItemCategory::GACHA || item.m_ItemCategory == eItemCategory::GACHA_SHARDS)
            item.m_subType1 = Number(GetGachaTypeForMyShowType(GachaType(item.m_subType1)));
}

std::string PlayerTeamSystem::Pack() const {
    return isActive_ ? fmt::format("{}|{}", TextRecord::Escape(active_.m_id), Number(selected_)) : std::string();
}

void PlayerTeamSystem::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, '|');
    isActive_ = fields.size() >= 2;
    if (!isActive_) return;
    active_ = {};  // a period that the configuration no longer has counts as over
    active_.m_id = TextRecord::Unescape(fields[0]);
    if (const PlayerTeamConfig* config = Find(active_.m_id)) active_ = *config;
    selected_ = ParseEnum(fields[1], eShowType::NONE);
}
