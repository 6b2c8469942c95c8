#include <signal.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <systemd/sd-bus.h>

#include <cstdio>
#include <filesystem>
#include <future>

#include "Test.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/desktop/Alarm.h"
#include "engine/desktop/Greeting.h"
#include "engine/desktop/Notices.h"
#include "engine/desktop/Place.h"
#include "engine/desktop/SecondStart.h"

TEST(Desktop, ASecondStartTellsTheRunningGameWhichScreenToOpen) {
    std::string folder = TestFolder() + "/" + std::string(150, 'x');  // longer than a socket's address can be
    Files::MakeFolder(folder);
    EXPECT_FALSE(SecondStart::Tell(folder, {"STORY", ""}, 10)) << "no game is running";
    SecondStart::Listen(folder);
    EXPECT_FALSE(SecondStart::Tell(folder, {"EVENTS", ""}, 0.1)) << "the running game doesn't answer";
    auto second = std::async([&] { return SecondStart::Tell(folder, {"STORY", "leave"}, 10); });
    std::vector<std::string> heard;
    while (heard.size() < 2)
        if (auto call = SecondStart::Heard()) heard.push_back(call->screen + "/" + call->token);
    EXPECT_EQ(heard, (std::vector<std::string>{"EVENTS/", "STORY/leave"}));
    EXPECT_TRUE(second.get());
    EXPECT_FALSE(SecondStart::Heard());
}

// In this test, the message bus is a socket that accepts connections but never answers.
TEST(Desktop, AMessageBusThatDoesNotAnswerCountsAsMissing) {
    std::string path = TestFolder() + "/bus", before = std::getenv("DBUS_SESSION_BUS_ADDRESS");
    sockaddr_un address{AF_UNIX, {}};
    path.copy(address.sun_path, sizeof address.sun_path - 1);
    int bus = socket(AF_UNIX, SOCK_STREAM, 0);
    ASSERT_EQ(bind(bus, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    listen(bus, 10);
    setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + path).c_str(), 1);
    double start = Time::Wall();
    EXPECT_FALSE(engine::Alarm::Set(2'000'000'000, "--remind"));
    engine::GreetDesktop();
    EXPECT_STREQ(std::getenv("DBUS_SESSION_BUS_ADDRESS"), "disabled:");
    EXPECT_FALSE(engine::Alarm::IsPossible());
    EXPECT_LT(Time::Wall() - start, 5);
    setenv("DBUS_SESSION_BUS_ADDRESS", before.c_str(), 1);
    close(bus);
}

// An update deletes the running program's file and creates a new one.
TEST(Desktop, TheProgramKnowsItsFileAfterAnUpdate) {
    if (std::getenv("IS_UPDATED")) {
        Files::Remove(Files::Program());
        EXPECT_TRUE(std::filesystem::read_symlink("/proc/self/exe").string().ends_with("(deleted)"));
        EXPECT_TRUE(Files::Program().ends_with("/old")) << Files::Program();
        return;
    }
    std::string old = TestFolder() + "/old";
    if (link(Files::Program().c_str(), old.c_str())) std::filesystem::copy_file(Files::Program(), old);
    std::string filter = " --gtest_filter=Desktop.TheProgramKnowsItsFile* >&2";
    EXPECT_EQ(std::system(("GAME_CONTENT='" + Files::ContentFolder() + "' IS_UPDATED=1 " + old + filter).c_str()), 0);
}

TEST(Desktop, TheDistanceBetweenPlacesIsInKilometres) {
    EXPECT_NEAR(engine::Place::Kilometres({35.68, 139.76}, {34.69, 135.50}), 402, 3);
    EXPECT_EQ(engine::Place::Kilometres({35.68, 139.76}, {35.68, 139.76}), 0);
}

// A message bus for this test only, with a service that records notifications instead of showing them.
class ShownNotices : public testing::Test {
protected:
    ShownNotices() {
        std::FILE* started = popen("dbus-daemon --session --fork --print-address=1 --print-pid=1 2>/dev/null", "r");
        char address[500] = "";
        if (std::fscanf(started, "%499s %d", address, &daemon) != 2) daemon = 0;
        pclose(started);
        setenv("DBUS_SESSION_BUS_ADDRESS", address, 1);
        if (!daemon) return;
        static const sd_bus_vtable calls[] = {
            SD_BUS_VTABLE_START(0), SD_BUS_METHOD("Notify", "susssasa{sv}i", "u", Notify, SD_BUS_VTABLE_UNPRIVILEGED),
            SD_BUS_VTABLE_END};
        sd_bus_open_user(&server);
        sd_bus_add_object_vtable(server, nullptr, Path, Name, calls, this);
        sd_bus_request_name(server, Name, 0);
    }
    ~ShownNotices() override {
        sd_bus_flush_close_unref(server);
        if (daemon) kill(daemon, SIGTERM);
    }
    static int Notify(sd_bus_message* call, void* test, sd_bus_error*) {
        const char *program, *icon, *title, *text;
        std::uint32_t before;
        sd_bus_message_read(call, "susss", &program, &before, &icon, &title, &text);
        static_cast<ShownNotices*>(test)->shown += std::string(title) + ": " + text + "\n";
        return sd_bus_reply_method_return(call, "u", 7);
    }
    template <class F>
    bool Until(F condition) {
        for (int i = 0; i < 500 && !condition(); ++i) {
            while (sd_bus_process(server, nullptr) > 0) continue;
            Notices::Handle();
            engine::Frame();
            usleep(2000);
        }
        return condition();
    }
    static constexpr const char *Name = "org.freedesktop.Notifications", *Path = "/org/freedesktop/Notifications";
    sd_bus* server = nullptr;
    int daemon = 0;
    std::string shown;
};

TEST_F(ShownNotices, AClickOnANotificationReportsTheScreenToOpen) {
    if (!daemon) GTEST_SKIP() << "this machine has no message bus";
    static std::string screen;
    Notices::OnClick.Add([](const std::string& wanted, const std::string& token) { screen = wanted + "/" + token; });
    ASSERT_TRUE(Notices::Show({"A case", "Gold & <b>more</b>", "LOOT"}));
    ASSERT_TRUE(Until([&] { return !shown.empty(); }));
    EXPECT_EQ(shown, "A case: Gold &amp; &lt;b&gt;more&lt;/b&gt;\n");
    EXPECT_FALSE(Until([] { return Notices::Count() == 0; })) << "the notification is still visible";
    // A click on another program's notification.
    sd_bus_emit_signal(server, Path, Name, "ActionInvoked", "us", 8, "default");
    sd_bus_emit_signal(server, Path, Name, "ActivationToken", "us", 7, "leave");
    sd_bus_emit_signal(server, Path, Name, "ActionInvoked", "us", 7, "default");
    sd_bus_emit_signal(server, Path, Name, "NotificationClosed", "uu", 7, 2);
    EXPECT_TRUE(Until([] { return Notices::Count() == 0; }));
    engine::Frame();
    EXPECT_EQ(screen, "LOOT/leave");
}
