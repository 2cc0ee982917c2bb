#pragma once
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/Window.h"

// A great moment, shown one way everywhere: light gathers, flashes in the quality's colour, then come the picture, the
// tiles one by one, and numbers that count. It only shows: grant and save first. A tap skips to the end, the next closes.
//
//     showReveal({.title = "寻得宝物", .tiles = tilesOf("1:300,55001:2")});
//     showReveal({.title = "突破成功", .quality = 5, .picture = "place_meditator", .caption = "筑基初期", .numbers = {{"攻击", 412, 468}}});
struct Reveal {
    struct Tile {
        std::string icon;
        int quality = 1;                               // 0: a picture without a frame, such as a medal
        std::string name;
        int64_t count = 0;                             // shown from 2 on
        std::function<void()> tap;                     // opens its tip
    };
    struct Number {
        std::string name;
        double before = 0, after = 0;                  // below 500 with one decimal, if either has any
        std::string unit;                              // stands behind the number, "%"

        Number(std::string name, auto before, auto after, std::string unit = {})
            : name(std::move(name)), before(double(before)), after(double(after)), unit(std::move(unit)) {}
    };

    std::string title = "获得";
    int quality = 0;                                   // gives the light its colour; 0: the best tile's, else gold
    std::string picture, caption;                      // one large picture, and words; empty: none
    List<Tile> tiles;
    List<Number> numbers;
    std::string sound = "get_itemAwardB";              // at the flash
    std::string againLabel;                            // a second button, "再抽一次": closes, then runs `again`
    std::function<void()> again;
    std::function<void()> closed;                      // runs once it was closed, before `again`
};
void showReveal(Reveal reveal);                        // over everything, also while the game is paused; waits until earlier ones are closed

Reveal::Tile tileOfItem(int item, int64_t count);
Reveal::Tile tileOfEquipment(int id, int quality);
List<Reveal::Tile> tilesOf(const std::string& goods);  // "item:count,item:count"

// Soft rays that turn slowly, behind whatever is precious.
class Rays : public Control {
public:
    int quality = 5;                                   // gives their colour
    FIELDS(quality)
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;
};

// Plays reveals. Template: RevealPanel.
class RevealPanel : public Modal {
public:
    Ref<Burst> burst;
    Ref<Rays> rays;
    Ref<Image> flash, picture;
    Ref<Object> column, heading, tiles, numbers, buttons;
    Ref<Text> txtTitle, txtCaption;
    Ref<Button> btnSkip, btnAgain, btnClose;
    FIELDS(burst, rays, flash, picture, column, heading, tiles, numbers, buttons, txtTitle, txtCaption, btnSkip, btnAgain, btnClose)

    void add(Reveal reveal);

    void made() override;
    void poll() override;
    void lay() override;

private:
    void begin();
    void fillTiles();
    void close(bool again);                            // again: then run the reveal's `again`

    // All in seconds of real time.
    float sinceFlash() const;                          // below 0 while the light gathers
    float tileTime(int index) const;                   // from the flash until this tile comes
    float length() const;                              // from the flash until the last number has counted
    float sinceWhole() const;                          // since all is there, with the buttons; a skip has them wait for a moment
    void showTiles(float time);                        // time: since the flash
    void showNumbers(float time);                      // time: since they were due
    double flashAt = 0, skippedAt = 0;                 // Time::real()

    List<Reveal> queue;                                // the first is on show
    bool sounded = false;                              // the flash has been heard
};
