#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "Test.h"
#include "Ui.h"
#include "engine/net/Http.h"
#include "engine/resources/Settings.h"
#include "platform/internet/Online.h"
#include "platform/manager/ProjectManager.h"
#include "screens/frame/PanelNetworkServerErrorPopUp.h"
#include "ui/PanelPopupOk.h"

namespace {

using Kind = AsyncErrorHandler::AsyncErrorTypes;

class NetworkErrors : public testing::Test {
protected:
    void SetUp() override {
        SetOnlineForTests(true);
        popups = SceneObject::New("PopupManager")->Add<PopupManager>();
        handler = SceneObject::New("Errors")->Add<PanelNetworkServerErrorPopUp>();
        engine::RunFrames(2);
    }
    void TearDown() override {
        engine::Reset();
        SetOnlineForTests({});
    }
    void Report(Kind kind, const std::string& text = "") {
        AsyncErrorHandler::OnAsyncNetworkErrorEvent(kind, text);
        engine::RunFrames(30);
    }
    std::size_t Open() const { return popups->Queue().size(); }

    PopupManager* popups = nullptr;
    PanelNetworkServerErrorPopUp* handler = nullptr;
    Ui ui;
};

}  // namespace

TEST_F(NetworkErrors, OneOfflinePopupStaysUntilTheNetworkIsBack) {
    int silent = socket(AF_INET, SOCK_STREAM, 0);  // a service that accepts connections but never answers
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(silent, 10), 0);
    getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    ProjectManager::SetServiceAddress("http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)));
    SetOnlineForTests(false);
    Report(Kind::Offline), Report(Kind::Offline);
    ASSERT_EQ(Open(), 1u);
    std::string text = ui.Text("PanelPopupOk", "labelInfo");
    EXPECT_EQ(engine::Http::Pending(), 0);
    ui.Press("PanelPopupOk", "OnButton_Center");
    EXPECT_GT(engine::Http::Pending(), 0) << "the button must check the connection again";
    ProjectManager::SetServiceAddress("");
    engine::RunFrames(10);
    EXPECT_NE(ui.Text("PanelPopupOk", "labelInfo"), text);
    engine::RunFrames(150);
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelInfo"), text);
    popups->AttemptClosePopup();
    EXPECT_EQ(Open(), 1u) << "the back key must not close the popup";
    SetOnlineForTests(true);
    engine::RunFrames(30);
    EXPECT_EQ(Open(), 0u);
    close(silent);
}

TEST_F(NetworkErrors, EachOfflinePopupShowsThatTheGameTriesAgain) {
    SetOnlineForTests(false);
    Report(Kind::Offline);
    const std::string text = ui.Text("PanelPopupOk", "labelInfo");
    for (int page = 0; page < 2; ++page) {
        ASSERT_TRUE(ui.Press("PanelPopupOk", "OnButton_Center"));
        engine::RunFrames(10);
        EXPECT_NE(ui.Text("PanelPopupOk", "labelInfo"), text) << page;
        popups->CloseSeen();
        engine::RunFrames(180);
        ASSERT_EQ(Open(), 0u);
        Report(Kind::Offline);
    }
}

TEST_F(NetworkErrors, AfterAServiceErrorThePlayerCanRestartTheGame) {
    Report(Kind::Online), Report(Kind::Online);
    EXPECT_FALSE(handler->IsRoutineRunning("DelayedRestart"));
    Report(Kind::serverError, "boom"), Report(Kind::serverError, "boom again");
    ASSERT_EQ(Open(), 1u);
    EXPECT_TRUE(PanelNetworkServerErrorPopUp::bServerError);
    ui.Press("PanelPopupOk", "OnButton_Center");
    EXPECT_EQ(Open(), 0u);
    EXPECT_TRUE(PanelNetworkServerErrorPopUp::GetRestartPrefs());
    Report(Kind::Online);
    EXPECT_FALSE(PanelNetworkServerErrorPopUp::bServerError);
}

TEST_F(NetworkErrors, PopupsAboutMaintenanceAndLockedProfilesHaveNoButton) {
    for (auto [kind, text] : {std::pair{Kind::UserLock, "'username'='anna'"}, {Kind::ServerMaintiance, ""}}) {
        Report(kind, text), Report(kind, text);
        ASSERT_EQ(Open(), 1u);
        EXPECT_FALSE(ui.CanPress("PanelPopupOk", "OnButton_Center"));
        popups->DeactivatePopup();
        engine::RunFrames(30);
    }
}
