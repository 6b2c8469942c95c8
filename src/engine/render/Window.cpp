#include "engine/render/Window.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>
#include <unistd.h>

#include <chrono>
#include <ctime>
#include <thread>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Canvas.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderCache.h"
#include "engine/render/Target.h"
#include "engine/render/WindowEvents.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

namespace engine::Window {

Event<int, int> OnResize;
Event<Canvas&> OnDraw;
Event<const std::string&> OnNoBrowser;
Event<> OnWake;

namespace {

struct WindowState {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::unique_ptr<Canvas> canvas;
    std::unique_ptr<Target> narrow;  // a copy of the picture, if the window is higher than the picture
    glm::ivec2 pixels{0, 0}, inside{0, 0}, points{0, 0};
    std::unique_ptr<Target> covered;  // the last picture of what lies below a dark layer that covers the whole window
    int targetRate = 0, hiddenPictures = 0, coveredPictures = 0, calmPictures = 0;
    double drawSeconds = 0;
    double usedAt = 0;  // when the player last used a key, a button, the mouse or a finger
    bool focus = true, hidden = false;
    std::string title;
};
WindowState state;

double Clock() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

bool Failed(const char* what) {
    Log::Warn("Window", "{}: {}", what, SDL_GetError());
    Close();
    return false;
}

// The picture is never narrower than 4:3. In a higher window, the rest stays dark.
int PictureHeight(glm::ivec2 size) { return std::min(size.y, size.x * 3 / 4); }

void Measure() {
    glm::ivec2 before = state.pixels;
    SDL_GetWindowSize(state.window, &state.points.x, &state.points.y);
    SDL_GL_GetDrawableSize(state.window, &state.inside.x, &state.inside.y);
    state.pixels = {state.inside.x, PictureHeight(state.inside)};
    if (state.pixels != before && state.pixels.x > 0 && state.pixels.y > 0) OnResize(state.pixels.x, state.pixels.y);
}

void HandleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            return Measure();
        case SDL_WINDOWEVENT_CLOSE:
            return Loop::RequestQuit();
        case SDL_WINDOWEVENT_FOCUS_GAINED:
        case SDL_WINDOWEVENT_FOCUS_LOST:
            state.focus = event.event == SDL_WINDOWEVENT_FOCUS_GAINED;
            if (!state.focus) Input::ReleaseAll();
            else SDL_SetWindowTitle(state.window, state.title.c_str());
            return Loop::Focus(state.focus);
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_RESTORED:
            if (state.hidden == (event.event == SDL_WINDOWEVENT_MINIMIZED)) return;
            state.hidden = !state.hidden;
            return Loop::Pause(state.hidden);
        default:
            return;
    }
}

// Keeps the screen from switching off while somebody plays, because the desktop doesn't notice gamepads.
void KeepScreenOn() {
    constexpr double SecondsUntilAway = 5 * 60;
    const bool isPlayed = state.focus && !state.hidden && Clock() - state.usedAt < SecondsUntilAway;
    if (isPlayed == !SDL_IsScreenSaverEnabled()) return;
    isPlayed ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Poll() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (WindowEvents::IsFromPlayer(event)) state.usedAt = Clock();
        if (event.type == SDL_QUIT) Loop::RequestQuit();
        else if (event.type == SDL_WINDOWEVENT) HandleWindow(event.window);
        else if (event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_F11)
            SetFullscreen(!IsFullscreen());
        else WindowEvents::HandleInput(event, state.points, PictureHeight(state.points));
    }
    KeepScreenOn();
}

void MoveToMiddle() {
    glm::ivec2 size = state.pixels;
    int foot = (state.inside.y - size.y) / 2;
    if (foot < 1) return;
    state.narrow->Use(size.x, size.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, state.narrow->Framebuffer());
    glBlitFramebuffer(0, 0, size.x, size.y, 0, foot, size.x, foot + size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// On a screen with about 60 Hz, one game frame runs before each picture if possible, so that movements are even.
class Pace {
public:
    int Due() {
        double now = Clock(), passed = std::min(now - last_, 0.25);
        last_ = now;
        interval_ += (passed - interval_) * 0.05;
        owed_ += passed / Time::FrameSeconds;
        if (std::abs(interval_ / Time::FrameSeconds - 1) < 0.02 && owed_ > 0.3 && owed_ < 1.7) {
            owed_ += (1 - owed_) * 0.1;  // slowly corrects the difference between the clocks of screen and game
            owed_ -= 1;
            return 1;
        }
        // Down to about 8 pictures a second, the game keeps its speed.
        int most = std::clamp(int(interval_ / Time::FrameSeconds) + 2, 4, 8), due = std::min(int(owed_), most);
        owed_ = due == most ? 0 : owed_ - due;  // on even slower machines, the game slows down
        return due;
    }

private:
    double last_ = Clock(), interval_ = Time::FrameSeconds, owed_ = 0;
};

class Watch {
public:
    bool HasSlept() {
        constexpr double Longest = 5;
        const double before = std::exchange(seen_, Time::SinceBoot());
        return seen_ - before > Longest;
    }

private:
    double seen_ = Time::SinceBoot();
};

bool CanRun(const char* program) {
    const char* path = std::getenv("PATH");
    return std::ranges::any_of(Split(path ? path : "", ":"), [program](const std::string& folder) {
        return access((folder + "/" + program).c_str(), X_OK) == 0;
    });
}

void WaitForRate(double pictureBegan) {
    if (state.targetRate <= 0) return;
    double rest = 1.0 / state.targetRate - (Clock() - pictureBegan) - 0.001;
    if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
}

glm::ivec2 FirstSize(const Options& options) {
    constexpr glm::ivec2 Usual(1280, 720);
    const glm::ivec2 asked(options.width, options.height);
    SDL_Rect room{};
    if (options.offscreen || SDL_GetDisplayUsableBounds(0, &room)) return asked.x > 0 ? asked : Usual;
    if (asked.x > 0 && asked.x <= room.w && asked.y <= room.h) return asked;
    const int width = std::min(room.w, room.h * 16 / 9) * 2 / 3;
    return glm::max(Usual, glm::ivec2(width, width * 9 / 16));
}

}  // namespace

bool Open(const Options& options) {
    Close();
    if (options.offscreen) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    }
    SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());
    if (SDL_Init(SDL_INIT_VIDEO)) return Failed("no display");
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (options.maximized) flags |= SDL_WINDOW_MAXIMIZED;
    if (options.fullscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    const glm::ivec2 size = FirstSize(options);
    state.window =
        SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
    if (!state.window) return Failed("no window");
    state.title = options.title;
    state.usedAt = Clock();
    ShaderCache::MakeRoom();
    state.context = SDL_GL_CreateContext(state.window);
    ShaderCache::MakeRoom();
    if (!state.context) return Failed("no OpenGL 3.3");
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    SDL_GL_SwapWindow(state.window);
    SDL_GL_SetSwapInterval(options.offscreen ? 0 : 1);
    if (!options.offscreen) SDL_SetWindowMinimumSize(state.window, 480, 320);
    SDL_StopTextInput();
    gl::Opened();
    state.canvas = std::make_unique<Canvas>();
    state.narrow = std::make_unique<Target>(Target::Kind::Shown);
    state.covered = std::make_unique<Target>(Target::Kind::Shown);
    Log::Info("Window", "{}", reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
    Measure();
    WindowEvents::ReadLabels();
    return true;
}

void Close() {
    state.canvas.reset();
    state.narrow.reset();
    state.covered.reset();
    if (state.context) {
        gl::DeleteNow();
        gl::Closed();
        SDL_GL_DeleteContext(state.context);
    }
    if (state.window) SDL_DestroyWindow(state.window);
    WindowEvents::ClosePads();
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER);
    state = {};
}

bool IsOpen() { return state.context; }

Options Shown() {
    const Uint32 flags = state.window ? SDL_GetWindowFlags(state.window) : 0;
    return {.title = state.title,
            .width = state.points.x,
            .height = state.points.y,
            .maximized = (flags & SDL_WINDOW_MAXIMIZED) != 0,
            .fullscreen = IsFullscreen()};
}

void Run() {
    Pace pace;
    Watch watch;
    while (IsOpen() && !Loop::IsQuitting()) {
        double began = Clock();
        if (watch.HasSlept()) Log::Info("Window", "awake again"), OnWake();
        Poll();
        int due = pace.Due();
        // Without a new game frame, the Low quality level draws no new picture.
        bool isSame = due == 0 && Renderer::GetQuality() == Renderer::Quality::Low;
        for (; due > 0 && !Loop::IsQuitting(); --due) Frame();
        if (state.hidden) std::this_thread::sleep_for(std::chrono::milliseconds(15));
        else if (isSame) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        else ShowFrame();
        WaitForRate(began);
    }
}

void Step() {
    Poll();
    Frame();
    ShowFrame();
}

namespace {

void DrawScene() {
    // A hidden scene is still drawn now and then, because its first drawings are slow.
    state.hiddenPictures = state.canvas->HidesScene() ? state.hiddenPictures + 1 : 0;
    state.calmPictures = Renderer::Look().isCalm ? state.calmPictures + 1 : 0;
    if (state.hiddenPictures % 8 == 0)
        Renderer::Draw(state.pixels.x, state.pixels.y, state.calmPictures && state.calmPictures % 2 == 0);
}

void Copy(unsigned from, unsigned to) {
    glm::ivec2 size = state.pixels;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from), glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

// Draws what lies below a dark layer that covers the whole window. Three of four pictures take it from an earlier
// picture.
void DrawUnderCover() {
    constexpr int Kept = 4;
    bool isKept = state.coveredPictures++ % Kept && state.covered->Size() == state.pixels;
    if (isKept) return Copy(state.covered->Framebuffer(), 0);
    DrawScene();
    state.canvas->End(Canvas::Layers::UnderCover);
    state.covered->Use(state.pixels.x, state.pixels.y);
    Copy(0, state.covered->Framebuffer());
}

}  // namespace

void DrawFrame() {
    if (!IsOpen()) return;
    double began = Clock();
    gl::DeleteNow();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    state.canvas->Begin(state.pixels.x, state.pixels.y);
    OnDraw(*state.canvas);
    bool isCovered = state.canvas->HasCover() && Renderer::GetQuality() == Renderer::Quality::Low;
    if (!isCovered) state.coveredPictures = 0;
    isCovered ? DrawUnderCover() : DrawScene();
    state.canvas->End(isCovered ? Canvas::Layers::FromCover : Canvas::Layers::All);
    state.drawSeconds = Clock() - began;
}

void ShowFrame() {
    DrawFrame();
    if (!IsOpen()) return;
    MoveToMiddle();
    SDL_GL_SwapWindow(state.window);
    glFinish();
}

Picture Capture() {
    if (!IsOpen()) return {};
    state.coveredPictures = state.calmPictures = 0;
    DrawFrame();
    int width = state.pixels.x, height = state.pixels.y;
    std::vector<std::uint8_t> row(std::size_t(4) * width);
    Picture picture(width, height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    for (int y = 0; y < height; ++y) {
        glReadPixels(0, height - 1 - y, width, 1, GL_RGBA, GL_UNSIGNED_BYTE, picture.At(0, y));
        for (int x = 0; x < width; ++x) picture.At(x, y)[3] = 255;
    }
    return picture;
}

glm::ivec2 Pixels() { return state.pixels; }
bool IsOnBattery() { return SDL_GetPowerInfo(nullptr, nullptr) == SDL_POWERSTATE_ON_BATTERY; }
int ScreenHeight() {
    SDL_DisplayMode mode{};
    int display = state.window ? SDL_GetWindowDisplayIndex(state.window) : -1;
    return display >= 0 && SDL_GetDesktopDisplayMode(display, &mode) == 0 ? mode.h : 0;
}
bool HasFocus() { return state.focus; }
bool HasPad() {
    for (int i = 0; i < SDL_NumJoysticks(); ++i)
        if (SDL_IsGameController(i)) return true;
    return false;
}
void CallPlayer(const std::string& notice) {
    if (!state.window || state.focus) return;
    SDL_SetWindowTitle(state.window, (notice + " - " + state.title).c_str());
    SDL_FlashWindow(state.window, SDL_FLASH_UNTIL_FOCUSED);
}
void ToFront(const std::string& token) {
    if (!state.window) return;
    const char* driver = SDL_GetCurrentVideoDriver();
    // Wayland accepts the token only when a window appears, so this hides the window and shows it again.
    if (!token.empty() && driver && std::string_view(driver) == "wayland") {
        SDL_setenv("XDG_ACTIVATION_TOKEN", token.c_str(), 1);
        SDL_HideWindow(state.window);
        SDL_ShowWindow(state.window);
    }
    if (state.hidden) SDL_RestoreWindow(state.window);
    SDL_RaiseWindow(state.window);
}
void Tell(const std::string& text) {
    constexpr std::size_t Letters = 90;  // a longer line doesn't fit on a small screen
    Log::Error("Window", "{}", text);
    if (isatty(STDERR_FILENO)) return;
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Iron Night", BreakLines(text, Letters).c_str(), nullptr);
}
bool IsFullscreen() { return state.window && SDL_GetWindowFlags(state.window) & SDL_WINDOW_FULLSCREEN_DESKTOP; }
void SetFullscreen(bool fullscreen) {
    if (state.window) SDL_SetWindowFullscreen(state.window, fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}
void SetTargetFrameRate(int pictures) { state.targetRate = pictures; }
void SetTextInput(bool on) { on ? SDL_StartTextInput() : SDL_StopTextInput(); }
void CopyText(const std::string& text) {
    if (SDL_SetClipboardText(text.c_str())) Log::Warn("Window", "nothing copied: {}", SDL_GetError());
}
std::string CopiedText() {
    char* text = SDL_GetClipboardText();
    std::string copied = text ? text : "";
    SDL_free(text);
    return copied;
}
bool OpenAddress(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) return false;
    // Looks for the program first, because SDL reports success even if there is none to open the page.
    if (CanRun("xdg-open")) return SDL_OpenURL(address.c_str()) == 0;
    CopyText(address);
    OnNoBrowser(address);
    return false;
}
double DrawSeconds() { return state.drawSeconds; }

}  // namespace engine::Window
