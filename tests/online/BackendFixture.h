#pragma once
#include <cstdint>

#include "Asked.h"
#include "engine/base/Files.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "engine/scene/SceneObject.h"
#include "localservice/LocalService.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/records/NoticeCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_User.h"

// The game's client for online services, with a service of its own. They are connected over HTTP.
class BackendFixture : public testing::Test, public engine::Tracked {
protected:
    void SetUp() override {
        engine::Reset();
        Http::SetFrameWait(5);
        Files::Remove(TestFolder() + "/service.jsonl");
        StartService();
        auto* manager = SceneObject::New("OBManager")->Add<OBManager>();
        manager->app_id = "10001", manager->secret_key = "0123456789abcdef0123456789abcdef";
        manager->env = ENVIRONMENT::PRODUCTION;
        Point(service->BackendUrl());
        engine::Frame();
    }
    void TearDown() override {
        ExpireMark();
        engine::Reset();
        service.reset();
    }
    // `offered`: a folder with changed content that the service offers to the game.
    void StartService(const std::string& offered = "") {
        Http::Close();
        service.reset();
        service = std::make_unique<LocalService>(LocalService::Options{.file = TestFolder() + "/service.jsonl",
                                                                       .gameId = "1",
                                                                       .gameName = "GAME",
                                                                       .offered = offered,
                                                                       .clock = [this] { return now; }});
    }
    // The live event whose name begins like this. Moves the clock by up to four weeks, until that event runs. Without
    // such an event, returns an empty value.
    Json Running(const std::string& name) {
        for (int day = 0; day < 28; ++day, now += 86400) {
            std::optional<Json> reply;
            Http::Send(HttpRequest::PostJson(service->Address() + "/qvgamesapi/fetchRunningLeague2.0", "{}"),
                       {this, [&](const HttpReply& http) { reply = Json::Parse(http.body).Or({}); }});
            if (!RunUntil([&] { return reply.has_value(); }, 10)) break;
            for (const Json& league : (*reply)["leagues"].Items())
                if (league["name"].Text().starts_with(name)) return league;
        }
        return {};
    }
    static UserId NewUser(const std::string& name, const TextMap& attributes = {}) {
        auto made = Asked(CreateProfile{{"username", name}, attributes});
        EXPECT_TRUE(made) << made.Error().Message();
        return {"username", name};
    }
    // Up to 50 notices for the user. The service delivers each only once.
    static std::vector<OBNotificationMessage> Mail(const UserId& user) { return Asked(GetNotices{user, 50})->msgs; }
    void Point(const std::string& url) { OBManager::SetBaseUrl(ENVIRONMENT::PRODUCTION, url); }

    std::int64_t now = 1'800'000'000;
    std::unique_ptr<LocalService> service;
};
