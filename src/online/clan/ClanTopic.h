#pragma once
#include <memory>

#include "online/service/QV_AsyncTopic.h"

namespace engine {
class Json;
}
class OBClan;
class QV_ChatHandler;
class QV_Clan;

// What the topics about alliances share.
class ClanTopic : public QV_AsyncTopic {
protected:
    static bool MayAsk();       // somebody is signed in, and alliances are on
    static Ptr<QV_Clan> Own();  // the player's alliance, or none
    static bool IsOwn(const OBClan& clan);

    // Calls `say` with the chat, when there is one, to tell other devices what they should ask the service for.
    template <class Say>
    static void TellOthers(Say say) {
        if (QV_ChatHandler* chat = Chat()) say(*chat);
    }

    // As Forward, for refusals that tell which value was wrong.
    using RefusedEvent = Event<int /*code*/, Text, std::shared_ptr<const engine::Json> /*details, or none*/, Tag>;
    void ForwardRefusal(Failed& failed, RefusedEvent& told);

private:
    static QV_ChatHandler* Chat();
};
