#include "screens/alliance/chat/UIChatMessage.h"

#include <algorithm>

#include "alliance/AllianceTexts.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/chat/QV_ChatChannel.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_User.h"
#include "ui/ChangingText.h"

// Breaks words that are longer than a line.
static std::string WithBreaks(const std::string& text) {
    constexpr int LineLength = 36;
    std::u32string broken;
    int letters = 0;
    for (char32_t sign : Utf8::Decode(text)) {
        letters = sign == ' ' ? 0 : letters + 1;
        if (letters > LineLength) broken += '\n', letters = 1;
        broken += sign;
    }
    return Utf8::Encode(broken);
}

static std::string RoleOfAuthor(const std::string& userName) {
    static constexpr const char* Colors[] = {"A9B6C9", "FFC533", "F5F8FC", "A9B6C9", "3CCB6C"};
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Ptr<QV_User> member = clan ? clan->GetMember(userName) : nullptr;
    if (!member) return "";
    const std::size_t role = std::min(std::size_t(Number(member->clanRole)), std::size(Colors) - 1);
    return fmt::format("[{}]{}[-]", Colors[role], AllianceTexts::Role(member->clanRole));
}

UIChatMessage UIChatMessage::Of(const QV_ChatMessage& message) {
    bool isMine = message.IsMine();
    return {.type = eChatType::MESSAGE,
            .id = message.id,
            .displayName =
                isMine ? Localize("k_ALLIANCE_AL_CHAT_YOU") : PlayerNames::Of(message.fromName, message.displayName),
            .userName = message.fromName,
            .role = isMine ? "" : RoleOfAuthor(message.fromName),
            .message = WithBreaks(message.message),
            .timeStamp = message.timeStampSec,
            .IsMyMessage = isMine};
}

// A duration, rounded down to whole days, hours, minutes or seconds.
static std::pair<std::int64_t, const char*> Roughly(std::int64_t seconds) {
    constexpr std::pair<std::int64_t, const char*> units[] = {{86400, "d"}, {3600, "h"}, {60, "m"}};
    for (auto [length, sign] : units)
        if (seconds >= length) return {seconds / length, sign};
    return {seconds, "s"};
}

std::string UIChatMessage::Ago(std::int64_t timeStamp) {
    const std::int64_t age = GameClock::Seconds() - timeStamp;
    if (age < 60) return Localize("k_ALLIANCE_AL_CHAT_NOW");
    auto [count, unit] = Roughly(age);
    return Localize("k_ALLIANCE_AL_CHAT_AGO", count, unit);
}

void UIChatMessage::ShowAgo(engine::UILabel& label, std::int64_t timeStamp) {
    ChangingText::Show(label, [timeStamp] { return timeStamp ? Ago(timeStamp) : ""; });
}

// Shows at least one second, because a chat line disappears only a moment after its time is over.
std::string UIChatMessage::TimeLeftTxt(std::int64_t endTime) {
    auto [count, unit] = Roughly(std::max<std::int64_t>(1, endTime - GameClock::Seconds()));
    return Localize("k_ALLIANCE_AL_CHAT_EXPIRE", std::to_string(count) + unit);
}
