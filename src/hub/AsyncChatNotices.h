#pragma once
#include "engine/base/Tracked.h"
#include "online/records/QV_Types.h"

struct QV_ChatMessage;

// Tells the player by a notice or a sound when a chat message arrives while the player is looking at something else.
class AsyncChatNotices : public engine::Tracked {
public:
    AsyncChatNotices();
    ~AsyncChatNotices() { ExpireMark(); }
    void Update();  // runs a moment after the message, so that an open chat has marked it as read

private:
    List<QV_ChatMessage> untold_;
};
