#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "online/records/QV_Types.h"

class QV_AsyncMultiplayer;
class QV_Player;

// A part of the online service with work of its own, such as a loop or data that it keeps for the player.
class QV_AsyncTopic : public Component {
public:
    using Text = const std::string&;

protected:
    static const Ptr<QV_Player>& Player();
    static bool isPlayerValid();

private:
    friend class QV_AsyncMultiplayer;
    virtual void SignedOut() {}  // deletes everything that belongs to the player
};
