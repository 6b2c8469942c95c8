#include <malloc.h>
#include <sys/stat.h>

#include <charconv>
#include <cstdio>
#include <optional>
#include <string_view>

#include "GameScenes.h"
#include "config/Localization.h"
#include "core/GameVersion.h"
#include "core/LocalTime.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/desktop/Greeting.h"
#include "engine/desktop/SecondStart.h"
#include "engine/input/Input.h"
#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/render/WindowIcon.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "hub/ClosedReminders.h"
#include "hub/LastProgress.h"
#include "hub/ShortcutManager.h"
#include "save/PlayerSaveData.h"

namespace {

constexpr const char* Help = R"(iron-night [OPTION]... [ADDRESS]
  --fullscreen     fills the screen; F11 does the same later
  --screen=NAME    begins there: STORY, EVENTS, VERSUS or ALLIANCE; so does the address iron-night:NAME
  --remind         shows what waits for the player, without the game: a timer calls this
  --frames=N       ends after N frames of the game
  --picture=FILE   and keeps the last picture as a PNG
When the game runs already, it comes to the front and goes there. Progress is kept in ~/.local/share/robot-fighting.)";

struct Arguments {
    std::optional<int> help;  // exit code after showing the help
    int frames = 0;           // closes the game after this many frames; 0 means never
    bool remind = false;
    std::string_view screen, picture;
    engine::Window::Options window;
};

bool Read(std::string_view argument, std::string_view name, std::string_view& value) {
    if (!argument.starts_with(name)) return false;
    value = argument.substr(name.size());
    return true;
}

Arguments ReadArguments(int count, char** texts) {
    Arguments arguments;
    for (int i = 1; i < count; ++i) {
        std::string_view text = texts[i], value;
        if (Read(text, "--frames=", value)) std::from_chars(value.begin(), value.end(), arguments.frames);
        else if (Read(text, "--screen=", value)) arguments.screen = value;
        else if (Read(text, "--picture=", value)) arguments.picture = value;
        else if (Read(text, "iron-night:", value)) arguments.screen = value;
        else if (text == "--remind") arguments.remind = true;
        else if (text == "--fullscreen") arguments.window.fullscreen = true;
        else arguments.help = text == "--help" ? 0 : 2;
    }
    return arguments;
}

// Only one game may run in each data folder, because two would overwrite each other's progress.
bool IsOnlyOne(const Arguments& arguments) {
    std::string folder = Files::DataFolder();
    if (Files::Claim(folder + "/running")) return SecondStart::Listen(folder), true;
    // Seconds to wait for an answer of the game that is running. If it has only just started, it answers once its
    // window is open.
    constexpr double patience = 10;
    bool told = SecondStart::Tell(folder, {std::string(arguments.screen), SecondStart::Token()}, patience);
    if (!told) Window::Tell("The game is running already, and doesn't answer.");
    return false;
}

void SetIcon() {
    for (const char* icons : {"/../../icons/hicolor", "/../package/icons"})
        if (std::string file = Files::ContentFolder() + icons + "/64x64/apps/iron-night.png"; Files::Exists(file))
            return Window::SetIcon(file);
}

void ReadWindowSettings(Window::Options& window) {
    window.width = Settings::GetInt("windowWidth"), window.height = Settings::GetInt("windowHeight");
    window.maximized = Settings::GetBool("maximized");
    window.fullscreen |= Settings::GetBool("fullscreen");
}

// Stores the size only if the player has changed it, because the window may open in another size on another screen.
void StoreWindowSettings(const Window::Options& opened) {
    const Window::Options now = Window::Shown();
    if (now.fullscreen != opened.fullscreen) Settings::SetBool("fullscreen", now.fullscreen);
    Settings::SetBool("usesPad", Input::UsesPad());
    if (now.fullscreen) return;
    Settings::SetBool("maximized", now.maximized);
    if (now.maximized || (now.width == opened.width && now.height == opened.height)) return;
    Settings::SetInt("windowWidth", now.width), Settings::SetInt("windowHeight", now.height);
}

}  // namespace

int main(int count, char** texts) {
    umask(077);  // other users of this machine can't read the files that the game writes
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    Arguments arguments = ReadArguments(count, texts);
    if (arguments.help) return std::puts(Help), *arguments.help;
    if (arguments.remind) return ClosedReminders::Tell();
    if (!Files::Exists(Files::ContentFolder() + "/text/menu.csv"))
        return Window::Tell("The game's own files are missing in " + Files::ContentFolder()), 1;
    if (!IsOnlyOne(arguments)) return 0;
    for (const std::string& folder : Seats::Folders()) Files::RemoveHalfWritten(folder);
    chmod(Files::DataFolder().c_str(), 0700);
    engine::Log::SetFile(engine::Files::DataFolder() + "/log.txt");
    engine::Log::Info("Game", "version {}, on {}", GameVersion, LocalTime().Text("yyyy-MM-dd HH:mm:ss"));
    if (PlayerSaveData::GiveBackPlace()) engine::Reset();
    engine::GreetDesktop();
    arguments.window.title = Localize("k_UI_GAME_TITLE");
    ReadWindowSettings(arguments.window);
    bool drawn = engine::Window::Open(arguments.window);
    const Window::Options opened = Window::Shown();
    if (Settings::GetBool("usesPad") && Window::HasPad()) Input::ExpectPad();
    if (drawn) SetIcon();
    if (!drawn && !arguments.frames) Window::Tell("The game can't draw here: it needs OpenGL 3.3.");
    ShortcutManager::SetLaunchScreen(arguments.screen);
    GameScenes::Register();
    if (Scenes::Load("_Start")) Window::ShowFrame();
    Scenes::Load("_Intro");
    if (arguments.frames == 0 && drawn) {
        engine::Window::Run();
        StoreWindowSettings(opened);
        SendLastProgress();
    }
    for (int frame = 0; frame < arguments.frames && !engine::Loop::IsQuitting(); ++frame) {
        if (drawn) engine::Window::Step();
        else engine::Frame();
    }
    if (drawn && !arguments.picture.empty()) (void)engine::Window::Capture().Write(std::string(arguments.picture));
    engine::Reset();
    engine::Window::Close();
    // If the game was started again while this one was closing, it begins anew, with the screen that was asked for.
    if (auto late = SecondStart::Heard()) SecondStart::Become(*late);
    return drawn || arguments.frames ? 0 : 1;
}
