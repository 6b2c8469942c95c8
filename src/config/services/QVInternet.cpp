#include "config/services/QVInternet.h"

#include <algorithm>

#include "config/PluginsManager.h"
#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Worker.h"
#include "engine/net/Http.h"
#include "engine/net/Udp.h"
#include "platform/internet/AskWebService.h"
#include "platform/internet/Online.h"
#include "platform/manager/ProjectManager.h"

QVInternetConfigData QVInternetConfigData::Load() {
    std::string text = PluginsManager::GetFileData(fileName);
    Result<QVInternetConfigData> sent = FromJson<QVInternetConfigData>(text);
    if (!sent && !text.empty()) Log::Debug("Internet", "{}: {}", fileName, sent.Error());
    QVInternetConfigData config = std::move(sent).Or(Default());
    if (config.timeServersList.empty()) config.timeServersList = Default().timeServersList;
    for (std::string& source : config.timeServersList) source = ProjectManager::Full(source);
    std::erase(config.timeServersList, std::string());
    return config;
}
QVInternetConfigData QVInternetConfigData::Default() {
    return {3000,
            20000,
            5000,
            {400, 401, 404, 408, 410, 444, 451, 502, 504},
            {ProjectManager::GetInstance().internetCheckUrl}};
}

void QVInternet::Watch() {
    static Ref<QVInternet> instance;
    if (!instance) {
        SceneObject* object = SceneObject::New("QVInternetPlugin");
        object->KeepAcrossScenes();
        instance = object->Add<QVInternet>();
        instance->config_ = QVInternetConfigData::Load();
    }
    instance->RestartRoutine("Watching", instance->Watching());
}
void QVInternet::Paused(bool paused) {
    if (paused) StopRoutine("Watching");
    else RestartRoutine("Watching", Watching());
}
void QVInternet::Destroyed() { SetServicesAnswer(true); }

// After each success in a row, the pause between two checks grows by one second, until it exceeds the maximum.
Routine QVInternet::Watching() {
    int pause = config_.updateIntervalInMillisIfNotReachable, growth = 0;
    while (true) {
        // The list ends where its first entry occurs again.
        const std::vector<std::string>& sources = config_.timeServersList;
        for (std::size_t i = 0; i < sources.size() && (i == 0 || sources[i] != sources[0]); ++i) {
            double asked = Time::Unscaled();
            Ask(sources[i]);
            co_await Until([this] { return !isAsking_; });
            std::string service = ProjectManager::ServiceAddress();
            if (time_ > 0 && !service.empty() && sources[i].starts_with(service)) GameClock::SetServer(time_, asked);
            if (time_ > 0) break;
            co_await RealSeconds(1);
        }
        SetServicesAnswer(!config_.invalidHttpCodes.contains(status_));
        GameClock::Suggest(time_);
        pause = time_ > 0 ? pause + growth : config_.updateIntervalInMillisIfNotReachable;
        growth = time_ > 0 && pause <= config_.maxUpdateIntervalInMillis ? 1000 : 0;
        co_await RealSeconds(std::max(pause, 1000) / 1000.0);
    }
}

// Asks this source for the time. The timeout has a minimum, because a number that is missing in the configuration is 0.
void QVInternet::Ask(const std::string& source) {
    isAsking_ = true, ++question_;
    if (!source.starts_with("http")) return AskTimeServer(source);
    HttpRequest request = HttpRequest::Head(source);
    request.deadline = std::max(config_.timeoutInMillis, 1000) / 1000.0;
    request.headers = {{"Cache-Control", "no-cache, no-store"}};
    Http::Send(std::move(request),
               {this, [this, source, question = question_](const HttpReply& reply) {
                    if (!reply.Ok())
                        Log::Debug("Internet", "{}: status {} {}", NameOfService(source), reply.status, reply.error);
                    auto date = DateTime::Parse(reply.Header("Date"));
                    if (reply.Ok() && !date) Log::Debug("Internet", "no date: \"{}\"", reply.Header("Date"));
                    Hear(question, reply.Ok() && date ? date->UnixSeconds() : 0, reply.Ok() ? reply.status : 404);
                }});
}

void QVInternet::AskTimeServer(const std::string& host) {
    engine::Worker::Run([host, number = question_, self = Ref<QVInternet>(this)] {
        std::string question(48, '\0');
        question[0] = 0x1B;  // a client's request in version 3 of the time protocol
        Result<std::string> reply = engine::Udp::Ask(host, 123, question, 5);
        if (!reply) Log::Debug("Internet", "{}: {}", host, reply.Error());
        std::int64_t time = ReadTimeServer(reply.Or({}));
        engine::MainThread::Post([self, number, time] {
            if (self) self->Hear(number, time, time > 0 ? 200 : 404);
        });
    });
}
std::int64_t QVInternet::ReadTimeServer(const std::string& reply) {
    if (reply.size() < 48) return 0;
    std::int64_t since1900 = 0;
    for (std::size_t i = 40; i < 44; ++i) since1900 = since1900 << 8 | static_cast<unsigned char>(reply[i]);
    return std::max<std::int64_t>(since1900 - 2208988800, 0);
}

void QVInternet::Hear(int question, std::int64_t time, int status) {
    if (question == question_) isAsking_ = false, time_ = time, status_ = status;
}
