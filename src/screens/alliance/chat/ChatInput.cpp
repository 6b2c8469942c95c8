#include "screens/alliance/chat/ChatInput.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/service/QV_AsyncChat.h"
#include "platform/internet/Online.h"
#include "ui/events/PanelNotificationEvents.h"

void ChatInput::Clean(UIInput& input, RegexPatternType keeps) {
    std::string text = input.Text().substr(std::min(input.Text().find_first_not_of(' '), input.Text().size()));
    std::string kept = RegexCheck::ValidateInput(text, keeps);
    if (kept != text) PanelNotificationTextEvents::AttemptShowText(Localize("k_ALLIANCE_AL_CHAT_SIGN"), 2);
    // The chat limits the bytes of a text, not its letters.
    kept = QV_ChatHandler::Cut(kept);
    if (kept != input.Text()) input.SetText(kept, false);
}

static bool MaySend() {
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    return chat && chat->IsAvailable();
}

bool ChatInput::IsReady(UIInput& input) { return MaySend() && !Trim(input.Text()).empty(); }

std::string ChatInput::Take(UIInput& input) {
    input.Select(true);
    if (!MaySend()) {
        const char* why = QV_AsyncChat::IsConnected() ? "k_ALLIANCE_AL_CHAT_WAIT"
                          : Online()                  ? "k_CHAT_CONNECTING"
                                                      : "k_POP_NETWORK_NULL";
        PanelNotificationTextEvents::AttemptShowText(Localize(why), 3);
        return "";
    }
    std::string text = Trim(input.Text());
    input.SetText("", false);
    return text;
}
