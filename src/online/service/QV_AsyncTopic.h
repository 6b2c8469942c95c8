#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "online/records/QV_Types.h"

class QV_AsyncMultiplayer;
class QV_Player;

// A part of the online service that has work of its own: a queue, a loop, something that it keeps for the player. The
// service makes each of them once, in QV_AsyncTopics.cpp.
class QV_AsyncTopic : public Component {
public:
    using Text = const std::string&;

protected:
    static const Ptr<QV_Player>& Player();  // none before login and after logout
    static bool isPlayerValid();

private:
    friend class QV_AsyncMultiplayer;
    virtual void SignedOut() {}  // whatever belongs to the player is forgotten
};
