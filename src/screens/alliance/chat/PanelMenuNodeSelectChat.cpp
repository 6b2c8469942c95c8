#include "screens/alliance/chat/PanelMenuNodeSelectChat.h"

#include "alliance/events/AllianceEventProgressionData.h"
#include "config/GameSwitches.h"
#include "engine/base/Text.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/service/QV_AsyncChat.h"
#include "progression/MapPosition.h"

LAYOUT_CLASS(PanelMenuNodeSelectChat);

static Ptr<QV_ChatChannel> EventRoom() {
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    return chat ? chat->GetChannel(engine::Replace(
                      QV_ChatChannel::EventRoom, QV_ServerLayer::ClanSpecificChatChannelPrefix, QV_SignedIn::ClanId()))
                : nullptr;
}

Ptr<QV_ChatChannel> PanelMenuNodeSelectChat::Room() const { return EventRoom(); }
static const AllianceEventProgressionData* RecordNow() {
    return AllianceEventProgressionData::Of(MapPosition::Current().m_AllianceEvent);
}
static const EventSetData* SetNow() { return RecordNow() ? RecordNow()->ActiveEventSet() : nullptr; }

static std::int64_t Began() { return SetNow() ? SetNow()->m_StartTimeStamp : 0; }

std::int64_t PanelMenuNodeSelectChat::Since() const { return Began(); }
bool PanelMenuNodeSelectChat::IsReadBy(const std::string& userName) const {
    const EventSetData* set = SetNow();
    return set && set->GroupOf(userName) >= 0;
}
bool PanelMenuNodeSelectChat::IsHeard(const std::string& userName) const {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    return clan && clan->HasMember(userName);
}
RegexPatternType PanelMenuNodeSelectChat::Signs() const {
    return RegexPatternType::pattern_multi_language_numbers_some_specials_only_for_chat;
}
bool PanelMenuNodeSelectChat::IsOpen() {
    return GameSwitches::Now().m_coOpEventCharEnabled && QV_SignedIn::Clan() && EventRoom();
}
int PanelMenuNodeSelectChat::CountUnread() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    auto isHeard = [&clan](const std::string& userName) { return clan && clan->HasMember(userName); };
    return EventRoom() ? EventRoom()->NewMessagesCount(Began(), isHeard) : 0;
}
bool PanelMenuNodeSelectChat::HasNews() {
    const auto* record = RecordNow();
    return IsOpen() && record && record->CurrentBattleGroup() && CountUnread() > 0;
}
