#pragma once
#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

#include "Test.h"
#include "engine/base/Files.h"
#include "engine/net/Http.h"
#include "engine/resources/Settings.h"
#include "engine/scene/SceneObject.h"
#include "localservice/LocalService.h"
#include "online/backend/OBManager.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"
#include "platform/internet/Online.h"
#include "platform/manager/ProjectManager.h"

using S = QV_AsyncMultiplayer;

// The whole online client with a service of its own. `Begin` starts the client again without its settings, as on
// another device.
class OnlineService : public testing::Test, public engine::Tracked {
protected:
    void SetUp() override {
        Http::SetFrameWait(5);
        Files::Remove(TestFolder() + "/service.jsonl");
        service = std::make_unique<LocalService>(LocalService::Options{
            .file = TestFolder() + "/service.jsonl", .gameName = "GAME", .clock = [this] { return now.load(); }});
        Begin();
    }
    void TearDown() override {
        ExpireMark();
        engine::Reset();
        service.reset();
    }
    void Begin() {
        engine::Reset();
        Settings::DeleteAll();
        ProjectManager::SetServiceAddress(service->Address());
        SetOnlineForTests({});
        QV_ServerLayer::IsClanEnabled = true;
        S::Init();
        EXPECT_TRUE(RunUntil([] { return S::IsTimerInitialized; }, 5));
    }
    bool SignUp(const std::string& name, S::NewProfile profile = {}) {
        return Comes(S::OnLoginSuccessEvent,
                     [&] { S::Instance->CreateLogin(name, QV_Login_Type::UserName, profile); }) &&
               RunUntil([] { return !S::IsBusy(); }, 5);
    }
    bool SignIn(const std::string& name) {
        return Comes(QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent,
                     [&] { S::Instance->Login(name, QV_Login_Type::UserName); });
    }

    std::atomic<std::int64_t> now = 1'800'000'000;  // atomic, because the service's threads read it
    std::unique_ptr<LocalService> service;
};
