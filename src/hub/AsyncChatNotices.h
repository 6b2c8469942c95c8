#pragma once
#include "engine/base/Tracked.h"
#include "online/records/QV_Types.h"

struct QV_ChatMessage;

// Tells the player by a notice or a sound when a chat message arrives while the player is looking at something else.
class AsyncChatNotices : public engine::Tracked {
public:
    AsyncChatNotices();
    ~AsyncChatNotices() { ExpireMark(); }
    void Update();  // called every second, because an open chat first needs a moment to mark a message as read

private:
    List<QV_ChatMessage> untold_;
};
