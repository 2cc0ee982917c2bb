#include "engine/base/Memory.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Cover.h"
#include "engine/draw/Drawable.h"
#include "engine/draw/Gathered.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Guard.h"
#include "engine/object/Loop.h"
#include "engine/object/Strides.h"
#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

namespace {

// Colours come multiplied by alpha, so that light (alpha 0) and cover share one blending.
constexpr const char* kCorners = R"(#version 300 es
precision highp float;
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 place;    // in its page, in 65536ths
layout(location = 2) in vec2 more;     // page, dissolve
layout(location = 3) in vec4 colour;
layout(location = 4) in vec4 light;
uniform vec2 toScreen;
out vec3 texel;                        // the last: its page
out vec4 tint;
out vec3 glow;
out float gone;
void main() {
    gl_Position = vec4(at * toScreen - 1.0, 0.0, 1.0);
    texel = vec3(place / 65536.0, more.x);
    tint = colour;
    glow = light.rgb;
    gone = more.y / 65535.0;
}
)";
constexpr const char* kPixels = R"(
precision highp float;
uniform highp sampler2DArray art;
in vec3 texel;
in vec4 tint;
in vec3 glow;
in float gone;
out vec4 pixel;
#ifdef DISSOLVE
uniform float side;                    // of a page, in texels
// Bent triangle waves: blots that cost little, as all of a frame is drawn with this once anything dissolves.
vec2 wave(vec2 p) { return abs(fract(p) * 2.0 - 1.0); }
float blots(vec2 p) {
    p += 0.45 * wave(p.yx * 0.6 + 0.37);
    vec2 w = wave(p + 0.22 * wave(p.yx * 1.7));
    return 0.5 * (w.x + w.y);
}
#endif
void main() {
    vec4 own = texture(art, texel);
    pixel = vec4(own.rgb * tint.rgb + own.a * glow, own.a * tint.a);
#ifdef DISSOLVE
    // Eaten away in blots; what goes next darkens like burning paper.
    vec2 p = texel.xy * side;
    float left = (blots(p / 28.0) - 0.08) * 1.2 + 0.02 - gone * 1.1;
    float whole = gone > 0.0 ? smoothstep(-0.02, 0.02, left) : 1.0;
    float burnt = gone > 0.0 ? smoothstep(0.0, 0.12, left) : 1.0;
    pixel = vec4(pixel.rgb * burnt, pixel.a) * whole;
#endif
}
)";

struct Program {
    unsigned id = 0;
    int toScreen = -1, side = -1;
};

// An image to draw into; `frame`, `image`: the driver's numbers of its framebuffer and renderbuffer.
struct Target {
    unsigned frame = 0, image = 0;
    int width = 0, height = 0;
};

struct Painter {
    int order;
    std::function<void(Batch&)> paint;
};

struct {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool visible = false;                    // in a window
    bool drawn = false;                      // `target` holds a picture
    bool prepared = false;                   // the driver has had a first picture: see show()
    int width = 1600, height = 720;
    Vec2 shown;                              // the window's size when it last got a picture
    Target target;                           // drawn here first: it can be saved, whatever the window shows
    Target smaller[3];                       // a half, a quarter, an eighth of its size: for blurring
    unsigned buffer = 0, indices = 0, layout = 0;  // the driver's: corners, their order, what a corner holds
    size_t quads = 0;                        // that `indices` has room for
    Program plain, dissolving;
    bool ready = false;                      // both have drawn once: see makeReady()
    Batch batch;
} screen;

std::vector<Painter>& painters() {
    static std::vector<Painter> all;         // may be filled before the screen opens
    return all;
}

unsigned compiled(GLenum kind, const std::string& text) {
    const unsigned shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char why[1000] = "";
    glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    throw Failure(std::string("shader: ") + why);
}

Program program(const char* defines) {
    Program out{glCreateProgram()};
    const std::string pixels = std::string("#version 300 es\n") + defines + kPixels;
    for (const unsigned shader : {compiled(GL_VERTEX_SHADER, kCorners), compiled(GL_FRAGMENT_SHADER, pixels)}) {
        glAttachShader(out.id, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(out.id);
    int good = 0;
    glGetProgramiv(out.id, GL_LINK_STATUS, &good);
    if (!good) throw Failure("shaders don't fit together");
    out.toScreen = glGetUniformLocation(out.id, "toScreen");
    out.side = glGetUniformLocation(out.id, "side");
    return out;
}

void makeBuffers() {
    glGenVertexArrays(1, &screen.layout);
    glBindVertexArray(screen.layout);
    glGenBuffers(1, &screen.buffer);
    glGenBuffers(1, &screen.indices);
    glBindBuffer(GL_ARRAY_BUFFER, screen.buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, screen.indices);
    const auto attribute = [](unsigned index, int size, GLenum type, bool share, size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, share, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, false, offsetof(Vertex, at));
    attribute(1, 2, GL_UNSIGNED_SHORT, false, offsetof(Vertex, u));
    attribute(2, 2, GL_UNSIGNED_SHORT, false, offsetof(Vertex, page));
    attribute(3, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, colour));
    attribute(4, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, light));
}

void copy(const Target& from, const Target& to) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame);
    glBlitFramebuffer(0, 0, from.width, from.height, 0, 0, to.width, to.height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

void sizeTarget(Target& target, int width, int height) {
    if (target.width == width && target.height == height) return;
    if (!target.frame) glGenFramebuffers(1, &target.frame), glGenRenderbuffers(1, &target.image);
    target.width = width;
    target.height = height;
    glBindRenderbuffer(GL_RENDERBUFFER, target.image);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, target.frame);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target.image);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) throw Failure("the screen can't be that large");
}

// Takes a new size, in pixels.
void fit(int width, int height) {
    screen.width = std::max(1, width);
    screen.height = std::max(1, height);
    gathered().screen = Screen::size();
    gathered().unit = std::min(float(screen.width) / kLeastWidth, float(screen.height) / kLeastHeight);
    // Rounded up to quarters: a window pulled larger does not have everything drawn anew at each pixel. By the height alone,
    // as the world's scale is; a canvas unit is never more pixels than that.
    Art::density = clamp(std::ceil(4 * float(screen.height) / kLeastHeight - 0.01f) / 4, 1.f, 4.f);
    if (screen.context && !Atlas::isOpen()) Atlas::open();  // once: later sizes keep it
}

void growIndices(size_t quads) {
    if (quads <= screen.quads) return;
    screen.quads = std::max<size_t>(8192, quads * 2);
    std::vector<uint32_t> all;
    all.reserve(screen.quads * 6);
    for (uint32_t i = 0; i < screen.quads * 4; i += 4) all.insert(all.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(all.size() * 4), all.data(), GL_STATIC_DRAW);
}

// Halved three times, then doubled again.
void blur() {
    Target* steps[] = {&screen.target, &screen.smaller[0], &screen.smaller[1], &screen.smaller[2]};
    for (int i = 1; i < 4; ++i) {
        sizeTarget(*steps[i], (steps[i - 1]->width + 1) / 2, (steps[i - 1]->height + 1) / 2);
        copy(*steps[i - 1], *steps[i]);
    }
    for (int i = 3; i > 0; --i) copy(*steps[i], *steps[i - 1]);
}

void drawQuads(size_t from, size_t to) {
    glDrawElements(GL_TRIANGLES, GLsizei((to - from) * 6), GL_UNSIGNED_INT, reinterpret_cast<const void*>(from * 6 * sizeof(uint32_t)));
}

// Drivers translate a program as it first draws, which takes some of them several frames. So each has drawn a picture of no
// size before anything is shown, rather than in the battle where something first dissolves.
void makeReady(std::initializer_list<const Program*> programs) {
    if (std::exchange(screen.ready, true)) return;
    for (const Program* program : programs) {
        glUseProgram(program->id);
        glUniform2f(program->toScreen, 0, 0);
        drawQuads(0, 1);
    }
}

void drawGathered(const Colour& ground) {
    Gathered& all = gathered();
    sizeTarget(screen.target, screen.width, screen.height);
    glBindFramebuffer(GL_FRAMEBUFFER, screen.target.frame);
    glViewport(0, 0, screen.width, screen.height);
    glClearColor(ground.r, ground.g, ground.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    all.quads = int(all.vertices.size() / 4);
    all.drawCalls = all.vertices.empty() ? 0 : 1;
    if (all.vertices.empty()) return;

    growIndices(size_t(all.quads));
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(all.vertices.size() * sizeof(Vertex)), all.vertices.data(), GL_STREAM_DRAW);
    glBindTexture(GL_TEXTURE_2D_ARRAY, Atlas::texture());
    makeReady({&screen.plain, &screen.dissolving});
    const Program& program = all.dissolves ? screen.dissolving : screen.plain;
    glUseProgram(program.id);
    glUniform2f(program.toScreen, 2 / float(screen.width), 2 / float(screen.height));
    if (program.side >= 0) glUniform1f(program.side, float(Atlas::side()));
    if (all.blurred) {
        drawQuads(0, all.blurred / 4);
        blur();
        ++all.drawCalls;
    }
    drawQuads(all.blurred / 4, size_t(all.quads));
}

// An error in one painter leaves the others' work on the screen.
template <class Call>
void safely(const char* what, Call&& call) {
    try {
        call();
    } catch (...) {
        reportError("Screen", what, nullptr);
    }
}

}  // namespace

void Screen::open(int width, int height, bool window) {
    close();
    Memory::prepare();
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // an input method itself shows what is being typed
    if (window) SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    else SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) throw Failure(std::string("no screen: ") + SDL_GetError());
    screen.visible = window;
    SDL_Rect room;                           // of the display, without the system's bars
    if (window && !SDL_GetDisplayUsableBounds(0, &room)) width = std::min(width, room.w), height = std::min(height, room.h);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    screen.window = SDL_CreateWindow("", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                     SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | (window ? SDL_WINDOW_RESIZABLE : 0));
    if (screen.window) screen.context = SDL_GL_CreateContext(screen.window);
    if (!screen.context) {
        const std::string why = SDL_GetError();
        close();
        throw Failure("no way to draw: " + why);
    }
    if (window) {
        SDL_GL_SetSwapInterval(1);
        watchCover(screen.window);
        SDL_SetWindowMinimumSize(screen.window, int(kLeastWidth / 2), int(kLeastHeight / 2));
        SDL_GetWindowSize(screen.window, &width, &height);
    }
    screen.plain = program("");
    screen.dissolving = program("#define DISSOLVE\n");
    makeBuffers();
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    fit(width, height);
    static const bool joined = [] {          // once, however often a screen is opened
        Loop::on(Phase::Draw, "screen", [] { if (screen.context) draw(); });
        return true;
    }();
    (void)joined;
}

void Screen::close() {
    Pictures::stop();                        // none draws on while the program ends
    if (!screen.window) return;
    if (screen.context) {
        Atlas::close();
        SDL_GL_DeleteContext(screen.context);  // and all that was made in it
    }
    SDL_DestroyWindow(screen.window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    screen = {};
}

Vec2 Screen::size() { return {float(screen.width), float(screen.height)}; }

void Screen::resize(int width, int height) { fit(width, height); }

Batch& Screen::batch() { return screen.batch; }

void Screen::add(int order, std::function<void(Batch&)> painter) {
    std::vector<Painter>& all = painters();
    const auto after = std::find_if(all.begin(), all.end(), [&](const Painter& p) { return p.order > order; });
    all.insert(after, {order, std::move(painter)});
}

static void gather() {
    gathered().clear();
    Atlas::nextFrame();

    const Camera* camera = Camera::main();
    Strides::Drawn drawn;                              // until the end of this function all stands where it is drawn
    if (camera) drawn.put(camera->object(), camera->drawnMiddle());
    const auto lookThrough = [&](bool world) {
        if (world) {
            const Rect seen = camera->view();
            screen.batch.view({2 / seen.width, 0, 0, 2 / seen.height, -2 * seen.centre().x / seen.width, -2 * seen.centre().y / seen.height});
        } else {
            const Vec2 half = gathered().room() / 2;
            screen.batch.view({1 / half.x, 0, 0, 1 / half.y, 0, 0});
        }
    };
    if (camera) {
        lookThrough(true);
        safely("world", [&] { drawWorld(screen.batch, camera->view()); });
    }
    for (const Painter& painter : painters()) {
        const bool world = painter.order < Screen::kCanvas;
        if (world && !camera) continue;
        lookThrough(world);
        safely("painter", [&] { painter.paint(screen.batch); });
    }
}

void Screen::draw() {
    if (!screen.context) throw Failure("the screen is not open");
    const bool laidOut = !Pictures::lacking();         // else sizes were missing: drawn again, all would still lie wrongly
    gather();
    if (laidOut && Pictures::waitBriefly()) gather();
    while (Atlas::crowded()) gather();                 // what gave way gets another place
    if (Pictures::holdBack()) return Loop::again();
    drawGathered(Camera::main() ? Camera::main()->background : Colour::hex(kBackground));
    screen.drawn = true;
}

static void clearWindow() {
    const Colour ink = Colour::hex(kBackground);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glClearColor(ink.r, ink.g, ink.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}
// Until the first picture of a new size is drawn, the last one is shown whole in the middle.
static void lay(Vec2 window) {
    const Vec2 drawn{float(screen.target.width), float(screen.target.height)};
    const Vec2 shown = drawn * std::min(window.x / drawn.x, window.y / drawn.y), corner = (window - shown) / 2;
    if (drawn != window) clearWindow();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen.target.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, screen.target.width, screen.target.height, toInt(corner.x), toInt(corner.y), toInt(corner.x + shown.x),
                      toInt(corner.y + shown.y), GL_COLOR_BUFFER_BIT, drawn == window ? GL_NEAREST : GL_LINEAR);
}

static void present() {
    endWithDisplay(screen.window);           // ends the game if the display has gone: the swap would never return
    SDL_GL_SwapWindow(screen.window);
}

void Screen::show() {
    if (!screen.drawn) return;
    if (!screen.visible) return glFinish();
    if (SDL_GetWindowFlags(screen.window) & SDL_WINDOW_HIDDEN) {
        // The driver takes long over its first picture, in which some things are only coming in: the window opens with the next.
        if (!std::exchange(screen.prepared, true)) return glFinish();
        SDL_ShowWindow(screen.window);
    }
    const Vec2 window = pixelsOf(screen.window), before = std::exchange(screen.shown, window);
    if (before != window) {                  // some drivers learn the new size by one more picture, and put that wherever the old one ends
        (window - before).length() > window.length() / 4 ? clearWindow() : lay(window);  // after a jump it would look broken there
        present();
    }
    lay(window);
    present();
}

void Screen::readyToStretch() {
    lay(pixelsOf(screen.window) / 2);        // any other size than the picture's: the driver stretches once, unseen
    glFinish();
}

void Screen::save(const std::string& png) {
    if (!screen.context) throw Failure("the screen is not open");
    const auto [width, height] = std::pair(screen.target.width, screen.target.height);
    Pixels upsideDown(width, height), out(width, height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen.target.frame);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.rgba.data());
    for (int y = 0; y < out.height; ++y) std::copy_n(upsideDown.at(0, out.height - 1 - y), size_t(out.width) * 4, out.at(0, y));
    for (size_t i = 3; i < out.rgba.size(); i += 4) out.rgba[i] = 255;  // a screen is opaque, whatever rounding left
    out.save(png);
}
