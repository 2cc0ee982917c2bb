#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/contact/Collider.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Cover.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Pixels.h"
#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include <SDL2/SDL.h>
#include <chrono>
#include <thread>

namespace {

constexpr int kMouse = 0;              // the mouse is touch 0, as a first finger may be: they are not used at once

void followSize(SDL_Window* window) {
    const Vec2 size = pixelsOf(window);
    if (size == Screen::size()) return;
    const float before = Art::density;
    Screen::resize(int(size.x), int(size.y));
    Screen::show();                    // the last picture, at once: the next may take long
    keepPicture(window, true);         // switchFullScreen() turned it off
    if (Art::density != before) Pictures::drawAhead();
}

// An input method works while there is something to write, and shows its words beside it.
void tellWhereToWrite() {
    static Rect told;
    const Input* input = Input::current();
    if (bool(input) != bool(SDL_IsTextInputActive())) input ? SDL_StartTextInput() : SDL_StopTextInput();
    if (!input) return void(told = {});
    const Vec2 middle = Pointer::spotOf(input->object()), size = sizeOf(input->object()) * Canvas::pixelsPerUnit();
    const Rect field{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    if (field == told) return;
    told = field;
    const SDL_Rect rect{int(field.x), int(field.y), int(field.width), int(field.height)};
    SDL_SetTextInputRect(&rect);
}

// F11 or Alt+Enter, to the whole display and back.
bool switchesFullScreen(const SDL_KeyboardEvent& key) {
    const SDL_Keycode sym = key.keysym.sym;
    return !key.repeat && (sym == SDLK_F11 || (sym == SDLK_RETURN && key.keysym.mod & KMOD_ALT));
}

// Letters that steer go by their place: W A S D lie together in every layout. A key means the same until it is let go, also
// when the layout changes meanwhile: else it would count as held for ever.
int codeOf(const SDL_KeyboardEvent& key) {
    static std::array<int, SDL_NUM_SCANCODES> pressed{};
    const SDL_Scancode place = key.keysym.scancode;
    const bool steers = !Input::current() && place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z;
    if (key.type == SDL_KEYDOWN && !key.repeat) pressed[place] = steers ? 'a' + place - SDL_SCANCODE_A : key.keysym.sym;
    return pressed[place];
}

void switchFullScreen(SDL_Window* window) {
    Screen::readyToStretch();
    keepPicture(window, false);        // the size jumps: in a corner, or cut off, it would look broken
    const Vec2 before = pixelsOf(window);
    SDL_SetWindowFullscreen(window, SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    for (int tries = 0; tries < 50 && pixelsOf(window) == before; ++tries) SDL_Delay(5);  // draws nothing until the size has changed
}

// What the window tells goes to the pointer; the loop hands it to the controls.
void readWindow() {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    const Vec2 size = Screen::size();
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
            case SDL_QUIT: Loop::quit(); break;
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
                    Pointer::press(kMouse, Vec2{float(event.button.x), float(event.button.y)});
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT) Pointer::release(kMouse);
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.which != SDL_TOUCH_MOUSEID) Pointer::move(kMouse, Vec2{float(event.motion.x), float(event.motion.y)});
                break;
            case SDL_MOUSEWHEEL: Pointer::roll(float(event.wheel.y)); break;
            case SDL_FINGERDOWN: Pointer::press(int(event.tfinger.fingerId), Vec2{event.tfinger.x, event.tfinger.y} * size); break;
            case SDL_FINGERMOTION: Pointer::move(int(event.tfinger.fingerId), Vec2{event.tfinger.x, event.tfinger.y} * size); break;
            case SDL_FINGERUP: Pointer::release(int(event.tfinger.fingerId)); break;
            case SDL_TEXTINPUT: Pointer::type(event.text.text); break;
            case SDL_KEYDOWN:
                if (switchesFullScreen(event.key)) {
                    switchFullScreen(window);
                    break;
                }
                [[fallthrough]];
            case SDL_KEYUP: Pointer::key(codeOf(event.key), event.type == SDL_KEYDOWN); break;
            default: break;
        }
    }
    if (isSeen(window)) followSize(window);  // asking for the size costs a trip to the display
    tellWhereToWrite();
}

double secondsOfRefresh() {            // of the display that the window is on
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_DisplayMode mode{};
    const bool known = window && !SDL_GetCurrentDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(window)), &mode) && mode.refresh_rate > 0;
    return 1.0 / (known ? mode.refresh_rate : 60);
}

bool isHidden() { return !isSeen(SDL_GL_GetCurrentWindow()) && !(Engine::awaited && Engine::awaited()); }

// Rests as a phone's game does that nobody sees: time and music stand still.
void restUntilSeen() {
    Audio::rest(true);
    for (const TouchPoint& touch : Pointer::touches()) Pointer::release(touch.id);  // a hidden window isn't told when they are let go
    for (; isHidden() && !Loop::quitting(); readWindow()) SDL_WaitEventTimeout(nullptr, 200);
    Audio::rest(false);
}

// Cameras, figures, canvases and the screen join by themselves.
void joinLoop() {
    static bool joined = false;
    if (std::exchange(joined, true)) return;
    Loop::on(Phase::Loads, "replies", [] {
        if (Http::inLoop) Http::frame();   // else a script calls it between frames
        WebSocket::frame();
    });
    Loop::on(Phase::Contacts, "contacts", Contacts::pass);
    Loop::on(Phase::End, "contacts of the destroyed", Contacts::tellDestroyed);
    Loop::on(Phase::End, "sound", Audio::frame);
}

}  // namespace

bool Engine::hasDisplay() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return false;
    const std::string driver = SDL_GetCurrentVideoDriver();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return driver != "offscreen" && driver != "dummy";
}

void Engine::open(const EngineOptions& options) {
    Art::open(options.assets + "/art");
    if (!options.cache.empty()) Pictures::keepIn(options.cache);
    Pictures::mayLag = options.window;
    Screen::open(options.width, options.height, options.window);
    SDL_SetWindowTitle(SDL_GL_GetCurrentWindow(), options.title.c_str());
    Audio::open(options.assets + "/sound", options.sound);
    Templates::addFolder(options.assets + "/templates/builtin");
    joinLoop();
}

// The display sets the pace: each picture stays for whole refreshes, as few as the wanted frame rate allows. Most displays
// take some finished pictures ahead, and make the game wait only when these are enough. Where a display never makes it wait,
// the sleep below keeps the same pace.
void Engine::run() {
    constexpr int kAhead = 3;          // pictures that may be finished before they are due
    int refreshes = 1;                 // for which a picture stays
    double last = Clock::realSeconds();
    double due = last;                 // when the next picture's turn comes
    while (!Loop::quitting()) {
        readWindow();
        if (isHidden()) restUntilSeen(), last = Clock::realSeconds();
        const double refresh = secondsOfRefresh();
        const int wanted = std::max(1, toInt(1 / (refresh * Time::frameRate()) + 0.05));  // 59 a second count as 60
        if (wanted != refreshes) SDL_GL_SetSwapInterval(refreshes = wanted);
        const double stay = refreshes * refresh;       // seconds

        const double now = Clock::realSeconds();
        Loop::frame(now - std::exchange(last, now));
        Screen::show();
        due = std::max(due + stay, Clock::realSeconds());
        const double early = due - kAhead * stay - Clock::realSeconds();
        if (early > 0) std::this_thread::sleep_for(std::chrono::duration<double>(early));
    }
}

void Engine::close() {
    Loop::clear();
    Http::close();
    Pictures::stop();
    Audio::close();
    Screen::close();
}
