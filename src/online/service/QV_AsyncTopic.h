#pragma once
#include <string>
#include <tuple>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "online/records/QV_Types.h"

class OBUser;
class QV_AsyncMultiplayer;
class QV_Player;
struct OBException;
struct QV_Route;

// A topic of the online service: its calls, which return at once, the events that tell their outcomes, and what it
// keeps for them. The service makes each of them once, in QV_AsyncTopics.cpp. A topic listens to the backend from
// Created on.
class QV_AsyncTopic : public Component {
public:
    using Text = const std::string&;
    using Tag = const std::string&;  // the caller's word for a request; the outcome ends with it
    template <class... Told>
    using SuccessEvent = Event<Told..., Tag>;
    using FailureEvent = Event<int /*code*/, Text, Tag>;

protected:
    static QV_AsyncMultiplayer& Service();
    static const Ptr<QV_Player>& Player();  // none before login and after logout
    static bool isPlayerValid();
    static bool IsPlayers(const OBUser& user);
    static const Ptr<OBUser>& PlayerUser();       // the backend's handle of the player; there while he is valid
    static Ptr<OBUser> UserNamed(Text userName);  // and of anybody

    // Every request passes this gate; false, with the failure announced, when there is no network.
    static bool InitialCheck(Tag tag, bool ignoreRequestCount = false);
    // Every request that passed ends with one of these, before its outcome is told.
    static void OnSuccess(Tag tag, bool ignoreRequestCount = false);
    static void OnFaliure(const OBException& error, Tag tag, bool ignoreRequestCount = false);

    // The common way of an outcome: it ends the request and is told on with the caller's tag, a success only to
    // somebody who is still signed in. `read` makes of the backend's answer what is told; without it, the tag alone.
    using Failed = Event<const OBException&, Tag>;
    void Forward(Failed& failed, FailureEvent& told);
    template <class... Answer, class... Told, class Read = std::nullptr_t>
    void Forward(Event<Answer...>& answered, Event<Told...>& told, Read read = {}) {
        answered.Add(this, [&told, read](Answer... answer) {
            Tag tag = std::get<sizeof...(Answer) - 1>(std::tie(answer...));
            if constexpr (std::is_same_v<Read, std::nullptr_t>) {
                OnSuccess(tag);
                if (isPlayerValid()) told(tag);
            } else {
                auto record = read(answer...);  // the records are up to date before anybody hears of it
                OnSuccess(tag);
                if (isPlayerValid()) told(record, tag);
            }
        });
    }

private:
    friend class QV_AsyncMultiplayer;
    virtual void SignedOut() {}  // whatever belongs to the player is forgotten
    // A request met no network, or a broken service: no outcome of its own follows, so nothing may wait for it.
    virtual void BrokenOff(const OBException&, const QV_Route&) {}
};
