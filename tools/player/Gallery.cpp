/*
 * Builds the gallery's pages from templates. A tapped button's name picks the page, and a
 * component on that page fills it with cells through add(), which throws when a template is
 * missing. Gallery and GalleryMotions clear the old content before each change; the other lists
 * are built once, in made().
 */
#include "player/Gallery.h"
#include "engine/base/Text.h"
#include "engine/draw/Figure.h"
#include "engine/draw/art/Named.h"
#include "engine/draw/figure/Rig.h"
#include "engine/object/Scene.h"
#include "engine/object/Templates.h"
#include "engine/ui/Controls.h"

const Registered<Gallery> galleryEntry("Gallery");
const Registered<GalleryPictures> picturesEntry("GalleryPictures");
const Registered<GalleryMotions> motionsEntry("GalleryMotions");
const Registered<GalleryItems> itemsEntry("GalleryItems");
const Registered<GalleryPlays> playsEntry("GalleryPlays");
const Registered<SceneWay> sceneWayEntry("SceneWay");

namespace {

constexpr int kForEver = 0;            // times that a figure plays a motion

Object& add(Object& parent, const std::string& name) {
    Object* made = Templates::make(name);
    if (!made) throw Failure("there is no template " + name);
    Templates::wake(*made, &parent, {});
    return *made;
}

}  // namespace

void Gallery::made() {
    bar->eachChild([this](Object& entry) {
        // An entry with a SceneWay sets its own tap, so it is passed over. The name is copied,
        // since the lambda outlives this loop.
        if (!entry.get<SceneWay>()) entry.need<Button>().onTap([this, name = entry.name()] { open(name); });
    });
    back->need<Button>().onTap([this] { open(bar->child(0)->name()); });
}
// The first child of the bar must bear the name of a page template, as the arrow uses it too.
void Gallery::started() { open(bar->child(0)->name()); }

void Gallery::open(const std::string& name) {
    page->eachChild([](Object& old) { old.destroy(); });
    // The tag is read from the page just made, so this comes before bar and arrows are switched.
    const bool full = add(*page, name).tag == "full";
    bar->activate(!full);
    leave->activate(!full);
    back->activate(full);
    bar->eachChild([&](Object& entry) { entry.need<Button>().surface = entry.name() == name ? "jade" : "paper"; });
}

void GalleryPictures::made() {
    for (const std::string& name : pictures.empty() ? art::allNamed() : pictures) {
        Object& one = add(object(), cell);
        one.rename(name);
        one.findBelow("name")->need<Text>().set(name);
        Image& image = one.findBelow("picture")->need<Image>();
        image.setPicture(name);
        // What stretches is shown stretched, all else at its own size where that fits.
        const Vec2 room = sizeOf(image.object()), own = image.picture.size();
        const Picture::Margins margins = image.picture.margins();
        image.keepRatio = margins == Picture::Margins{};
        // A 300 x 20 picture in a room of 200 x 100: with side margins only it is stretched to 200
        // x 20; with a top or bottom margin too it fills 200 x 100; with none its box is 200 x 20
        // and the ratio is kept.
        setSize(image.object(), {image.keepRatio ? std::min(room.x, own.x) : room.x, margins.top + margins.bottom > 0 ? room.y : std::min(room.y, own.y)});
    }
}

void GalleryItems::made() {
    for (const std::string& item : items) {
        const List<std::string> words = text::split(item, ' ');
        Object& one = add(object(), cell);
        one.findBelow("tile")->need<Image>().setPicture("tile_" + words[0]);
        one.findBelow("icon")->need<Image>().setPicture("icon:" + words[1] + ":" + words[0]);
        const std::string note = words.count() > 2 ? words[2] : "";
        // Just one of the two texts is set; the other keeps what the template gave it.
        one.findBelow(note.starts_with('+') ? "level" : "count")->need<Text>().set(note);
        // The new cell is already counted, so the third item compares 3, provided that the layout
        // began empty. 0 never matches.
        one.findBelow("chosen")->activate(object().childCount() == chosen);
    }
}

void GalleryPlays::made() { object().need<Figure>().play(motion, kForEver); }

void GalleryMotions::made() {
    faces->eachChild([this](Object& face) { face.need<Button>().onTap([this, name = face.name()] { look(name); }); });
    look(faces->child(0)->name());
}

void GalleryMotions::look(const std::string& figure) {
    faces->eachChild([&](Object& face) { face.findBelow("chosen")->activate(face.name() == figure); });
    motions->eachChild([](Object& old) { old.destroy(); });
    constexpr float kOfCell = 125, kPerUnit = 55;      // canvas units: the tallest that a cell holds, and for a unit of the world
    const figures::Rig& rig = figures::Rig::of(figure);
    for (const std::string& motion : figures::Motions::all().names(rig.family)) {
        Object& one = add(*motions, cell);
        one.rename(motion);
        one.findBelow("name")->need<Text>().set(motion);
        Figure& shown = *one.getBelow<Figure>();
        shown.figure = figure;
        // A rig 2 units high is shown at 110; one of 3 units would need 165 and is held at 125.
        shown.height = std::min(kOfCell, kPerUnit * rig.height);
        shown.play(motion, kForEver);
    }
}

void SceneWay::made() {
    object().need<Button>().onTap([this] { Scene::open(to); });
}
