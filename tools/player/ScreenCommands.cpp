/*
 * Turns text commands into presses, drags and typing in the running game, and reports or checks
 * what its object tree holds. Paths are resolved by lookUp and objectAt; spotToPress and spotOf
 * then turn an object into a screen point for Player or Pointer. A handler throws Failure when its
 * command can't be carried out, and otherwise returns text, empty when there is nothing to tell.
 * Wheel, pinch and type feed Pointer directly, so they run Player::frame afterwards to let the
 * game take the input in. The initializer at the end registers the handlers.
 */
#include "core/pure/DatetimeHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Memory.h"
#include "engine/base/Text.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/object/World.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include "player/Live.h"
#include "player/LoggedErrors.h"
#include "player/OpenBattle.h"
#include "player/Player.h"
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

// What is in sight comes first. Hidden objects are found too, so that a refusal can say that they are hidden.
Object* lookUp(const std::string& path) {
    if (Object* found = Object::findInScene(path)) return found;
    const size_t cut = path.rfind('/');
    if (cut != path.npos) {
        // The parent is looked up by the same rules: "Canvas/shop/buy" is tried whole, then
        // "Canvas/shop", then "Canvas", and the names cut off are sought with findBelow on the way
        // back. A missing parent makes the whole path null.
        const Object* parent = lookUp(path.substr(0, cut));
        return parent ? parent->findBelow(path.substr(cut + 1)) : nullptr;
    }
    Object* found = nullptr;
    // The search is run for its side effect: found is overwritten at each root that is tried, and
    // so ends null when no root matches.
    World::roots().first([&](Object& root) { return (found = root.name() == path ? &root : root.findBelow(path)) != nullptr; });
    return found;
}
// Throws when there is none, and names the part of the path that isn't there.
Object& objectAt(const std::string& path) {
    if (Object* found = lookUp(path)) return *found;
    const size_t cut = path.rfind('/');
    if (cut == path.npos) throw Failure("there is no " + path);
    // The inner call throws first if the parent is missing too, so the message names the topmost
    // gap: without a shop, "Canvas/shop/buy" gives "Canvas has no shop", not a complaint about
    // buy.
    throw Failure(objectAt(path.substr(0, cut)).path() + " has no " + path.substr(cut + 1));
}

// Where to press a control; refused when a finger could not. Live, a player takes a moment to see it, and waits until he can.
Vec2 spotToPress(const std::string& path) {
    constexpr double kLook = 0.3, kLongest = 60;       // seconds
    if (Live::on) Player::waitReal(kLook);
    // The path is resolved anew on each try, because frames run in between and the control may
    // appear, vanish or be replaced meanwhile.
    const auto pressable = [&] {
        Object* object = lookUp(path);
        Control* control = object ? object->get<Control>() : nullptr;
        return control && Pointer::refusal(*control).empty();
    };
    // Outside live play this ends before the first lookup, and the checks below decide at once.
    // Live, it ends when the control can be pressed or 60 seconds are over; the same checks then
    // tell what is still wrong.
    for (const double end = Time::real() + kLongest; Live::on && !pressable() && Time::real() < end;) Player::frame();
    Object& object = objectAt(path);
    Control* control = object.get<Control>();
    if (!control) throw Failure(path + " is no control");
    const std::string refusal = Pointer::refusal(*control);
    if (!refusal.empty()) throw Failure(path + " is " + refusal);
    return Pointer::spotOf(object);
}

std::string tap(const List<std::string>& words) { return Player::press(spotToPress(words[0])), ""; }
std::string hold(const List<std::string>& words) { return Player::press(spotToPress(words[0]), Player::number(words[1])), ""; }

Vec2 spotInWorld(Vec2 at) {
    if (!Camera::main()) throw Failure("this scene has no world");
    const Vec2 spot = Camera::main()->toScreen(at), screen = Canvas::screenSize();
    if (!Rect{0, 0, screen.x, screen.y}.contains(spot)) throw Failure("that point is off the screen");
    return spot;
}

// The middle of a control, or of what stands in the world.
Vec2 spotOf(const std::string& path) {
    const Object& object = objectAt(path);
    // Things under a canvas get their point from Pointer, others through the camera. Unlike
    // spotToPress, this doesn't ask whether a finger could press there, so drag and wheel also
    // take objects that are no controls.
    return object.getAbove<Canvas>() ? Pointer::spotOf(object) : spotInWorld(object.position());
}

std::string touch(const List<std::string>& words) {
    const Vec2 spot = spotInWorld({float(Player::number(words[0])), float(Player::number(words[1]))});
    return Player::press(spot, words.count() > 2 ? Player::number(words[2]) : 0), "";
}

std::string wheel(const List<std::string>& words) {
    // The pointer has to be in place before the roll, since roll takes no position of its own.
    Pointer::move(0, words.count() > 1 ? spotOf(words[1]) : Canvas::screenSize() * 0.5f);
    Pointer::roll(float(Player::number(words[0])));
    Player::frame();
    return {};
}

// Two fingers beside the middle of the screen; their distance changes by the factor.
std::string pinch(const List<std::string>& words) {
    constexpr int kFrames = 10;        // that the fingers take
    const float factor = float(Player::number(words[0]));
    if (factor < 0.1f || factor > 5) throw Failure("fingers reach from 0.1 to 5");
    const Vec2 middle = Canvas::screenSize() * 0.5f, half{100 * Canvas::pixelsPerUnit(), 0};  // half: from the middle to a finger at first
    for (int i = 0; i <= kFrames; ++i) {
        // With factor 2, each finger is 100 canvas units from the middle at i = 0, 150 at i = 5
        // and 200 at i = 10. The first of the eleven passes puts the fingers down, the other ten
        // move them.
        const Vec2 apart = half * (1 + (factor - 1) * float(i) / kFrames);
        const auto put = i == 0 ? Pointer::press : Pointer::move;
        put(0, middle - apart);
        put(1, middle + apart);
        Player::frame();
    }
    Pointer::release(0);
    Pointer::release(1);
    Player::frame();
    return {};
}

std::string frames(const List<std::string>& words) {
    const double rate = Player::number(words[0]);
    if (rate < 1 || rate > 1000) throw Failure("from 1 to 1000 frames a second");
    // The step is the inverse of the rate, 0.02 s for 50 frames a second; the bounds above also
    // keep zero out of the division. It stays set for the commands that follow.
    Player::frameSeconds = 1 / rate;
    return {};
}

std::string type(const List<std::string>& words) {
    // Going through tap means that a field which can't be pressed is refused before its text is
    // touched.
    tap({words[0]});
    // Emptied first, so that the typed words replace the old text instead of joining it.
    objectAt(words[0]).need<Input>().set({});
    Pointer::type(words[1]);
    Player::frame();
    return {};
}

std::string drag(const List<std::string>& words) {
    const Vec2 from = spotOf(words[0]);
    const float unit = Canvas::pixelsPerUnit();
    // Y changes its sign because the command counts up as positive, while screen positions grow
    // downwards. At 2 pixels a unit, X 0 and Y 100 end 200 pixels above the start. The last
    // argument is the drag's length in seconds.
    Player::drag(from, from + Vec2{float(Player::number(words[1])), -float(Player::number(words[2]))} * unit, 0.2);
    return {};
}

std::string stick(const List<std::string>& words) {
    constexpr float kFull = 80;        // canvas units; somewhat beyond the joystick's reach, so that 1 pushes it all the way
    const Vec2 middle = Pointer::spotOf(objectAt("joystick"));
    // The words are shares of kFull: 0.5 and 0 push 40 canvas units to the right, which
    // pixelsPerUnit turns into pixels.
    const Vec2 push = Vec2{float(Player::number(words[0])), -float(Player::number(words[1]))} * (kFull * Canvas::pixelsPerUnit());
    Player::drag(middle, middle + push, Player::number(words[2]));
    return {};
}

std::string date(const List<std::string>& words) {
    std::tm time{};
    int year, month, day, hour = 0, minute = 0, second = 0;
    // The skipped separator, T or blanks, isn't counted, so a bare date gives 3 and passes with
    // the time left at midnight. Fewer than 3 means that year, month or day is missing.
    if (std::sscanf(words[0].c_str(), "%d-%d-%d%*[T ]%d:%d:%d", &year, &month, &day, &hour, &minute, &second) < 3)
        throw Failure(words[0] + " is no date such as 2026-01-31T08:00:00");
    // A tm counts years from 1900 and months from 0.
    time.tm_year = year - 1900;
    time.tm_mon = month - 1;
    time.tm_mday = day;
    time.tm_hour = hour;
    time.tm_min = minute;
    time.tm_sec = second;
    const double utc = double(timegm(&time)) * 1000;    // the date is the device's own
    // timegm has read the local time as if it were UTC, so the zone's offset is taken off: with
    // 480 minutes, 08:00 becomes 00:00 UTC.
    Clock::set(utc - Clock::zoneMinutes(utc) * 60000.0);
    return {};
}

void listTree(const Object& object, int depth, std::string& out) {
    out += std::string(size_t(depth) * 2, ' ') + object.name();
    if (!object.active()) out += " (hidden)";
    if (const Text* text = object.get<Text>()) out += " \"" + text->text + "\"";
    if (const Button* button = object.get<Button>(); button && !button->label.empty()) out += " [" + button->label + "]";
    out += "\n";
    // Children follow their parent, two blanks deeper, and those of a hidden object are listed as
    // well.
    for (int i = 0; i < object.childCount(); ++i) listTree(*object.child(i), depth + 1, out);
}

// Whether these words are in sight there.
bool says(const Object& object, const std::string& words) {
    // An inactive object ends its whole branch, so words on active children beneath it don't count
    // as seen.
    if (!object.active()) return false;
    const Text* text = object.get<Text>();
    const Button* button = object.get<Button>();
    bool found = (text && text->text.find(words) != words.npos) || (button && button->label.find(words) != words.npos);
    for (int i = 0; i < object.childCount() && !found; ++i) found = says(*object.child(i), words);
    return found;
}

std::string seen(const List<std::string>& words) {
    const Object& object = objectAt(words[0]);
    if (!object.shown()) throw Failure(words[0] + " is hidden");
    if (words.count() > 1 && !says(object, words[1])) throw Failure(words[0] + " doesn't say " + words[1]);
    return {};
}
std::string unseen(const List<std::string>& words) {
    // objectAt throws for a path that doesn't exist, so a misspelt one fails here rather than
    // passing as unseen.
    if (objectAt(words[0]).shown()) throw Failure(words[0] + " is shown");
    return {};
}

std::string tree(const List<std::string>& words) {
    std::string out;
    listTree(objectAt(words[0]), 0, out);
    // listTree ends each line with a break, and writes at least the line of the object itself, so
    // there is one to remove.
    out.pop_back();
    return out;
}

// All that exists, hidden and pooled things too. tools/endure finds this line by "objects,".
std::string objects(const List<std::string>&) {
    int objects = 0, components = 0;
    // A lambda can't name itself, so it gets itself as an argument. The return type is spelt out
    // because the recursive call needs it before it could be deduced.
    const auto count = [&](auto& self, Object& object) -> void {
        ++objects;
        components += object.componentCount();
        object.eachChild([&](Object& child) { self(self, child); });
    };
    for (int i = 0; i < World::roots().count(); ++i) count(count, *World::roots().at(i));
    return std::to_string(objects) + " objects, " + std::to_string(components) + " components, " +
           std::to_string(Memory::inUse()) + " MB";
}

std::string logged(const List<std::string>& words) {
    if (!words.empty()) {
        if (words[0] != "clean") throw Failure("usage: log [clean]");
        if (const List<std::string> errors = loggedErrors(); !errors.empty()) throw Failure("an error was logged: " + errors[0]);
        return {};
    }
    std::string out;
    Log::each([&](const Log::Line& line) { out += line.text + "\n"; });
    // The log may have no lines, and pop_back on an empty string is undefined.
    if (!out.empty()) out.pop_back();
    return out;
}

std::string shot(const List<std::string>& words) {
    Player::frame(true);
    // A bare file name has an empty parent path, and then there is no folder to make.
    if (const fs::path folder = fs::path(words[0]).parent_path(); !folder.empty()) fs::create_directories(folder);
    Screen::save(words[0]);
    if (words.count() < 2) return {};
    return words[0] + "  " + DatetimeHelper::getUTCStringDayTime(Clock::utcNow()) + "  " + words[1] + (game.fightCtrl ? ": " + toldOfBattle() : "");
}

// What a frame costs: the game's own work, and gathering its pictures. Filling the pixels is left out.
std::string measure(const List<std::string>& words) {
    const auto now = [] { return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count(); };
    // Within this function, game is this list of times and hides the player's state of the same
    // name.
    List<double> game, drawing;                        // ms, of each frame
    if (words.count() > 1) Pointer::press(0, spotToPress(words[1]));
    for (const double end = Time::real() + Player::number(words[0]) - Player::kRounding; Time::real() < end;) {
        const double start = now();
        Player::frame();
        const double played = now();
        Screen::draw();
        game.add(played - start);
        drawing.add(now() - played);
        Screen::show();                                // else the graphics driver piles up the corners of all frames
    }
    if (words.count() > 1) Pointer::release(0);
    // With no frame measured, as for 0 seconds, there is nothing to index below.
    if (game.empty()) return {};
    for (List<double>* times : {&game, &drawing}) std::sort(times->begin(), times->end());
    // Whole-number division picks the place in the sorted list: of 60 frames, 50 percent reads
    // index 30 and 95 percent index 57. A percent below 100 keeps the index inside the list.
    const auto percentile = [](const List<double>& times, int percent) { return text::format(times[times.count() * percent / 100], "F3"); };
    return "game " + percentile(game, 50) + " ms (95% under " + percentile(game, 95) + "), drawing " + percentile(drawing, 50) + " ms, " +
           std::to_string(Screen::batch().quads()) + " pictures";
}

std::string size(const List<std::string>& words) {
    const double width = Player::number(words[0]), height = Player::number(words[1]);
    if (width < 100 || height < 100 || width > 4096 || height > 4096) throw Failure("the screen can't have that size");
    Screen::resize(int(width), int(height));
    Player::frame();
    return {};
}

std::string scene(const List<std::string>& words) {
    Scene::open(words[0]);
    Player::frame();
    // The scene's name is compared after a frame, since the change shows only then; a name that
    // still differs means that the scene didn't open.
    if (Scene::name() != words[0]) throw Failure("there is no scene " + words[0]);
    Player::frame();                                   // the first in the new scene
    return {};
}

// Runs while the program's static objects are initialized. The two numbers are the fewest and the
// most words a command takes, which is why handlers index the required ones without a test and
// check the count for the optional ones.
[[maybe_unused]] const bool known = [] {
    Player::add("tap PATH", 1, 1, tap);
    Player::add("hold PATH SECONDS", 2, 2, hold);
    Player::add("touch X Y [SECONDS]", 2, 3, touch);   // a point of the world
    Player::add("wheel NOTCHES [PATH]", 1, 2, wheel);  // up is positive
    Player::add("pinch FACTOR", 1, 1, pinch);
    Player::add("frames PER_SECOND", 1, 1, frames);
    Player::add("type PATH TEXT", 2, 2, type);
    Player::add("drag PATH X Y", 3, 3, drag);          // by so many canvas units, up is positive
    Player::add("stick X Y SECONDS", 3, 3, stick);     // -1..1 each way
    Player::add("wait SECONDS", 1, 1, [](const auto& words) { return Player::wait(Player::number(words[0])), std::string(); });
    Player::add("real SECONDS", 1, 1, [](const auto& words) { return Player::waitReal(Player::number(words[0])), std::string(); });
    Player::add("date ISO", 1, 1, date);
    Player::add("tree PATH", 1, 1, tree);
    Player::add("seen PATH [WORDS]", 1, 2, seen);
    Player::add("unseen PATH", 1, 1, unseen);
    Player::add("objects", 0, 0, objects);
    Player::add("log [clean]", 0, 1, logged);
    Player::add("measure SECONDS [PATH]", 1, 2, measure);  // with a finger on that control
    Player::add("shot FILE.png [WORDS]", 1, 2, shot);
    Player::add("record [FILE]", 0, 1, [](const auto& words) { return Audio::record(words.empty() ? "" : words[0]), std::string(); });
    Player::add("size WIDTH HEIGHT", 2, 2, size);      // of the screen, pixels
    Player::add("scene NAME", 1, 1, scene);
    return true;
}();

}  // namespace
