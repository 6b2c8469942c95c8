#pragma once
#include "engine/base/Tracked.h"
#include "online/records/QV_Types.h"

struct QV_ChatMessage;

// Tells the player of texts that came while he was looking at something else.
class AsyncChatNotices : public engine::Tracked {
public:
    AsyncChatNotices();
    ~AsyncChatNotices() { ExpireMark(); }
    void Update();  // a moment later: a chat that is open has shown them meanwhile

private:
    List<QV_ChatMessage> untold_;
};
