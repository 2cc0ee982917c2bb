/*
 * Finds out from the window's system whether the window can be seen, how many pixels it has and
 * whether the display is still there. On X11 an event watch keeps the shared `covered` flag up to
 * date for isSeen(), and a lost connection, noticed either by Xlib or by endWithDisplay(), leads
 * to end(), which runs the stored last act and leaves the process. watchCover() has to be called
 * for each new window, as the event mask and gravity it sets belong to one window.
 */
#include "engine/draw/Cover.h"
#include <EGL/egl.h>
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <cstdlib>
#include <poll.h>

static bool covered = false;
static std::function<void()> lastAct;

void whenDisplayGoes(std::function<void()> last) { lastAct = std::move(last); }

[[noreturn]] static void end() {
    if (const std::function<void()> act = std::exchange(lastAct, nullptr)) act();  // once: what it does may find the display gone, too
    // Leaves without destructors or exit handlers, which might still turn to the display.
    std::_Exit(1);
}

// A window that was not shown yet counts as seen: it waits for its first picture.
bool isSeen(SDL_Window* window) { return !covered && !(SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED); }

Vec2 pixelsOf(SDL_Window* window) {
    int width = 0, height = 0;
    // These are the calling thread's current display and surface; where EGL has none, SDL's idea
    // of the size has to do.
    const EGLDisplay display = eglGetCurrentDisplay();
    const EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
    if (!eglQuerySurface(display, surface, EGL_WIDTH, &width) || !eglQuerySurface(display, surface, EGL_HEIGHT, &height))
        SDL_GetWindowSize(window, &width, &height);
    return {float(std::max(1, width)), float(std::max(1, height))};
}

#ifdef SDL_VIDEO_DRIVER_X11
static int noteCover(void*, SDL_Event* event) {
    if (event->type != SDL_SYSWMEVENT || event->syswm.msg->subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& told = event->syswm.msg->msg.x11.event;
    // Partly covered still counts as seen.
    if (told.type == VisibilityNotify) covered = told.xvisibility.state == VisibilityFullyObscured;
    return 0;
}
static int endWithoutDisplay(Display*) { end(); }
#endif

void keepPicture([[maybe_unused]] SDL_Window* window, [[maybe_unused]] bool keep) {
#ifdef SDL_VIDEO_DRIVER_X11
    SDL_SysWMinfo info{};
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    XSetWindowAttributes own{};
    own.background_pixel = kBackground;  // where there is no picture yet
    // NorthWestGravity keeps the old pixels at the upper left corner; ForgetGravity drops them,
    // and the background shows.
    own.bit_gravity = keep ? NorthWestGravity : ForgetGravity;
    XChangeWindowAttributes(info.info.x11.display, info.info.x11.window, CWBackPixel | CWBitGravity, &own);
#endif
}

void watchCover(SDL_Window* window) {
    covered = false;
#ifdef SDL_VIDEO_DRIVER_X11
    SDL_SysWMinfo info{};
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    // Xlib ends the process itself if this handler returns, so end() has to run inside it.
    XSetIOErrorHandler(endWithoutDisplay);
    keepPicture(window, true);
    XWindowAttributes now{};
    XGetWindowAttributes(info.info.x11.display, info.info.x11.window, &now);
    // XSelectInput replaces this client's whole mask; without the old one SDL would no longer get
    // its own events.
    XSelectInput(info.info.x11.display, info.info.x11.window, now.your_event_mask | VisibilityChangeMask);
    // SDL leaves these events off by default, and noteCover() would hear nothing.
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    SDL_DelEventWatch(noteCover, nullptr);  // of a former window
    SDL_AddEventWatch(noteCover, nullptr);
#endif
}

void endWithDisplay([[maybe_unused]] SDL_Window* window) {
#ifdef SDL_VIDEO_DRIVER_X11
    SDL_SysWMinfo info{};
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    pollfd line{.fd = ConnectionNumber(info.info.x11.display), .events = 0, .revents = 0};  // asks for nothing: told only of a broken line
    // With a timeout of 0 this returns at once, giving 0 while the line holds.
    if (poll(&line, 1, 0) > 0) end();
#endif
}
