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
        std::function<void()> tap;
    };
    struct Number {
        std::string name;
        double before = 0, after = 0;                  // small ones show one decimal, if either has any
        std::string unit;                              // "%"

        Number(std::string name, auto before, auto after, std::string unit = {})
            : name(std::move(name)), before(double(before)), after(double(after)), unit(std::move(unit)) {}
    };

    std::string title = "获得";
    int quality = 0;                                   // of the light; 0: that of the best tile, else gold
    std::string picture, caption;
    List<Tile> tiles;
    List<Number> numbers;
    std::string sound = "get_itemAwardB";              // at the flash
    std::string againLabel;                            // a second button, "再抽一次": closes, then runs `again`
    std::function<void()> again;
    std::function<void()> closed;
};
void showReveal(Reveal reveal);                        // over all, also while the game stands still; after one that is on show

Reveal::Tile tileOfItem(int item, int64_t count);
Reveal::Tile tileOfEquipment(int id, int quality);
List<Reveal::Tile> tilesOf(const std::string& goods);  // "item:count,item:count"

// Soft rays that turn slowly, behind whatever is precious.
class Rays : public Control {
public:
    int quality = 5;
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
    bool finished() const { return sinceWhole() >= 0; }  // its buttons are there

    void made() override;
    void poll() override;
    void lay() override;

private:
    void begin();
    void fillTiles();
    void close(bool again);
    float sinceFlash() const;                          // real seconds; below 0 while the light gathers
    float tileTime(int index) const;
    float length() const;
    float sinceWhole() const;                          // a little later after a skip
    void showTiles(float time);
    void showNumbers(float time);

    List<Reveal> queue;                                // the first is on show
    double flashAt = 0, skippedAt = 0;
    bool sounded = false;
};
