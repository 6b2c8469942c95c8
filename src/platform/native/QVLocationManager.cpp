#include "platform/native/QVLocationManager.h"

#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "platform/manager/ProjectManager.h"

QVLocation QVLocationManager::lastKnownLocation;
bool QVLocationManager::isAsking = false;

void QVLocationManager::AskForLocation() {
    // After a `Reset`, the answer to an earlier question won't come.
    static const bool resets = (engine::OnReset([] { isAsking = false; }), true);
    if (std::exchange(isAsking, resets)) return;
    engine::Place::Find([](std::optional<engine::Place::Position> position) {
        if (position && QVLocation{*position}.IsKnown()) Answer({*position});
        else AskService();
    });
}

void QVLocationManager::AskService() {
    std::string url = ProjectManager::Full(ProjectManager::GetInstance().countryUrl);
    Http::Send(HttpRequest::Head(url, 20), {[](const HttpReply& reply) {
                   auto latitude = engine::ReadDouble(reply.Header("latitude"));
                   auto longitude = engine::ReadDouble(reply.Header("longitude"));
                   Answer(latitude && longitude ? QVLocation{{*latitude, *longitude}} : QVLocation());
               }});
}

void QVLocationManager::Answer(const QVLocation& found) {
    if (found.IsKnown()) lastKnownLocation = found;
    isAsking = false;
}
