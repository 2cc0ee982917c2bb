// How long a full screen of controls takes a frame, 1600 x 720, offscreen: the bag (28 tiles and a detail pane), a talk, settings.
//     bench_ui [FOLDER [WIDTH]]: saves there what it drew, as bag.png and others.
#include "engine/draw/Pictures.h"
#include "engine/draw/Pixels.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include <chrono>
#include <cstdio>

namespace {

// Indentation nests the objects. The names without any are the templates that make() asks for;
// those below are what the functions further down look up with find and findBelow, whose results
// they use without a check, so a name changed here has to change there too. Tabs, sieves, cells
// and answers are empty here and get their children from code, and a Text without text= either
// gets its words there or stays blank.
constexpr const char* kScreens = R"(
tab size=84,74 : Image picture=tab_1 : Button
  name at=-2,0 : Text font=25

tile size=94,94 : Image picture=tile_1 : Button
  chosen size=110,110 hidden : Image picture=tile_select
  icon size=68,68 : Image keepRatio=yes
  num anchor=right+bottom at=-9,15 : Text font=21 align=right numbers=yes colour=#FFFFFF rim=#0D181D rimWidth=2
  level anchor=right+top at=-9,-15 : Text font=18 align=right numbers=yes colour=#FBE6AE rim=#0D181D rimWidth=2

sieve size=48,40 : Image picture=round_box

value size=0,42
  line anchor=bottom+wide at=0,0 size=0,2 : Image picture=white tint=#CDBB97
  name anchor=left at=2,0 : Text align=left font=24 colour=#5E6A6A
  value anchor=right at=-72,0 : Text align=right font=27 numbers=yes
  more anchor=right at=0,0 : Text align=right font=23 numbers=yes colour=#1F7A3C

bag anchor=stretch : Control takesTouches=yes
  scenery anchor=stretch : Image picture=bg_hub
  dim anchor=stretch : Image picture=scrim_3
  panel size=1376,640 at=20,-15 : Entrance
    tabs anchor=left+top pivot=1,1 at=16,-66 size=84,0 : Layout gap=0,10
    sheet anchor=stretch : Image picture=panel_paper
    title anchor=top size=300,62 at=0,-4 : Image picture=title_plate
      name : Text text="储 物 袋" font=34 colour=#FBE6AE
    btnClose anchor=right+top at=-20,-16 : Image picture=disc_close : Button
    room anchor=left+top at=48,-62 : Text text="<color=#5E6A6A>容量</color>" font=23 align=left
      count anchor=right at=8,0 : Text text="128/200" font=26 align=left numbers=yes
    sieves anchor=left+top pivot=1,1 at=758,-42 size=0,40 : Layout way=across gap=10,0
    cells anchor=left+top pivot=0,1 at=42,-100 size=718,0 : Layout way=grid gap=10,10
    btnSort anchor=left+bottom pivot=0,0 at=44,40 size=160,56 : Button surface=paper label=整理 font=25
    btnBreak anchor=left+bottom pivot=0,0 at=220,40 size=160,56 : Button surface=paper label=一键分解 font=25
    page anchor=left+bottom at=758,67 : Text text="第 1 / 5 页" font=22 align=right colour=#5E6A6A
    detail anchor=right+top pivot=1,1 at=-44,-42 size=524,546 : Image picture=panel_cell
      top anchor=top+wide pivot=0.5,1 at=0,-4 size=-28,10 : Image picture=white tint=#6B1717
      head anchor=top+wide pivot=0.5,1 at=0,-14 size=-8,136 : Image picture=white tint=#6B1717
        shade anchor=stretch : Image picture=scrim_2
      tile like=tile anchor=left+top at=80,-76 scale=1.2
      name anchor=left+top at=156,-42 : Text text=赤霄焚天剑 font=32 colour=#FFC3AE align=left
      kind anchor=left+top at=156,-80 : Text text="绝品 · 神兵" font=22 colour=#E6D9C6 align=left
      stars anchor=left+top pivot=0,0.5 at=152,-118 : Layout way=across gap=2,0 cell=30,30
        star1 : Image picture=star_1
        star2 : Image picture=star_1
        star3 : Image picture=star_1
        star4 : Image picture=star_1
        star5 : Image picture=star_2
        star6 : Image picture=star_2
      values anchor=top+wide pivot=0.5,1 at=0,-162 size=-48,0 : Layout gap=0,0
        attack like=value anchor=wide
        critical like=value anchor=wide
        sword like=value anchor=wide
      skill anchor=top+wide pivot=0.5,1 at=0,-300 size=-44,108 : Image picture=round_box tint=#E5402F1A
        edge anchor=left+high pivot=0,0.5 size=6,0 : Image picture=white tint=#E5402F
        name anchor=left+top at=20,-23 : Text align=left font=24 text="<color=#E53026>焚天</color>"
        text anchor=stretch offsets=20,8,16,38 : Text align=left stand=top font=20 text="每击杀 <color=#FF0000>30</color> 只妖兽，召下一道天火，造成 <color=#FF0000>420%</color> 攻击的伤害。"
      set anchor=left+bottom at=26,110 : Text align=left font=22 text="<color=#F4842A>炎帝套装 2/4</color>"
      setMore anchor=right+bottom at=-26,110 : Text align=right font=20 colour=#5E6A6A text="火系伤害 +15%"
      buttons anchor=bottom pivot=0.5,0 at=0,20 : Layout way=across gap=12,0 cell=152,56
        btnBreak : Button surface=paper label=分解
        btnGrow : Button surface=gold label=强化
        btnWear : Button surface=jade label=装备
          red anchor=right+top at=-4,-4 : RedDot

answer size=340,62 : Image picture=answer_plate_1 : Button
  text at=0,2 : Text font=27

settings anchor=stretch : Control takesTouches=yes
  scenery anchor=stretch : Image picture=bg_hub
  note at=0,320 : Text text="直接写在山水上的字" font=24
  panel size=760,560 : Image picture=panel_paper : Entrance
    title anchor=top size=300,62 at=0,-4 : Image picture=title_plate
      name : Text text="设 置" font=34 colour=#FBE6AE
    rows anchor=top+wide pivot=0.5,1 at=0,-70 size=-120,0 : Layout gap=0,14
      music anchor=wide size=0,44
        name anchor=left : Text text=音乐 align=left
        volume anchor=right pivot=1,0.5 size=420,44 : Slider value=0.7
      sound anchor=wide size=0,44
        name anchor=left : Text text=音效 align=left
        volume anchor=right pivot=1,0.5 size=420,18 : Slider value=0.4 look=gold
      power anchor=wide size=0,44
        name anchor=left : Text text=省电 align=left
        on anchor=right pivot=1,0.5 size=76,40 : Toggle on=yes
        off anchor=right pivot=1,0.5 size=76,40 at=-100,0 : Toggle
        check anchor=right pivot=1,0.5 size=44,44 at=-200,0 : Toggle on=yes
      name anchor=wide size=0,52
        name anchor=left : Text text=道号 align=left
        input anchor=right pivot=1,0.5 size=420,50 : Input hint=请输入道号 limit=12
      level anchor=wide size=0,52
        name anchor=left : Text text=境界 align=left
        choice anchor=right pivot=1,0.5 size=420,50 : Choice options=练气;筑基;金丹;元婴
    buttons anchor=bottom pivot=0.5,0 at=0,40 : Layout way=across gap=12,0 cell=152,56
      a : Button surface=red label=注销
      b : Button surface=grey label=离线
      c : Button surface=jade label=保存 pressable=no
      d : Button surface=gold label=一行很长的文字

talk anchor=stretch : Control takesTouches=yes
  scenery anchor=stretch : Image picture=bg_hall
  stage offsets=0,208,0,0 : Scroll down=no
    left anchor=bottom size=700,1000 at=-424,-10 : Image picture=img_npc_pic_1 keepRatio=yes
    right anchor=bottom size=700,1000 at=424,-30 : Image picture=img_npc_pic_2 keepRatio=yes tint=#767A80
  shade anchor=bottom+wide pivot=0.5,0 size=0,280 : Image picture=scrim_2
  answers at=0,40 size=340,0 : Layout gap=0,12
  sheet anchor=bottom+wide pivot=0.5,0 at=0,30 size=-180,180 : Image picture=panel_ink
    speaker anchor=left+top at=145,4 size=260,62 : Image picture=name_plate
      name at=0,2 : Text text="顾 长 风" font=30 colour=#FFF3DC
    words anchor=stretch offsets=52,20,98,46 : Text align=left stand=top font=28 lead=1.55
  auto anchor=right+top at=-204,-83 size=92,42 : Image picture=capsule : Button
    name : Text text=自动 font=22
  skip anchor=right+top at=-100,-83 size=92,42 : Image picture=capsule : Button
    name : Text text=跳过 font=22
)";

// count, level: as they are written on the tile.
struct Item { int quality; const char *name, *count, *level; };
// Seven to a row: seven tiles of 94 with six gaps of 10 take 718, just the width of the template's
// cells. The quality, 1 to 7, also picks the tile's picture. An item has either a count or a
// level, and the other stays an empty string. The third one is shown in the detail pane as well,
// so its place in the list matters.
constexpr Item kItems[] = {{7, "龙珠", "", "+9"}, {7, "符剑", "", "+7"}, {6, "赤霄焚天剑", "", "+8"}, {6, "战甲", "", "+6"}, {5, "戒", "", "+5"}, {5, "道袍", "", "+3"}, {5, "剑阵", "", "+6"},
                           {4, "玉佩", "", "+4"}, {4, "云靴", "", "+2"}, {4, "雪莲", "12", ""}, {4, "古卷", "3", ""}, {3, "腰带", "", "+1"}, {3, "青羽", "26", ""}, {3, "灵符", "48", ""},
                           {3, "晶", "64", ""}, {3, "火石", "8", ""}, {2, "葫芦", "99", ""}, {2, "灵草", "120", ""}, {2, "灵芝", "85", ""}, {2, "丹", "40", ""}, {2, "灵石", "512", ""},
                           {1, "根", "233", ""}, {1, "木", "640", ""}, {1, "石", "418", ""}, {1, "书", "2", ""}, {1, "竹", "77", ""}, {1, "米", "900", ""}, {1, "铜钱", "999", ""}};

// The object hangs under its parent once it is woken, which is why callers can ask for its index
// right away. It goes when the screen above it is destroyed, so a caller must not keep the
// reference longer than that.
Object& make(const char* name, Object& parent) {
    Object* made = Templates::make(name);
    Templates::wake(*made, &parent, {});
    return *made;
}
// The path starts at the object's own children and may go down by slashes, as in "sheet/words". It
// has to exist, since the result is used unchecked.
Text& text(Object& of, const char* path) { return of.find(path)->need<Text>(); }

// Serves the tiles of the grid and the larger one in the detail pane, which has the same parts
// because it is made like them. Quality 4, 雪莲, "12" and "" give the background tile_4, the icon
// item_雪莲, the number 12 and no level. The icon is described under its name before the image is
// told to show it.
void fillTile(Object& tile, const Item& item) {
    const std::string icon = std::string("item_") + item.name;
    Picture::describe(icon, item.name, item.quality);
    tile.need<Image>().setPicture("tile_" + std::to_string(item.quality));
    tile.find("icon")->need<Image>().setPicture(icon);
    text(tile, "num").set(item.count);
    text(tile, "level").set(item.level);
}

// Fills the empty containers of the template in the order in which their children are to stand.
// Later steps count on that order: the chosen tile and the rows of values are found by their
// index.
Object& makeBag(Object& canvas) {
    Object& bag = make("bag", canvas);
    for (const char* name : {"全部", "装备", "丹药", "材料", "符箓", "功法"}) {
        Object& tab = make("tab", *bag.findBelow("tabs"));
        text(tab, "name").set(name);
        // The first tab looks different from the others, as the one that is open.
        if (tab.index() == 0) tab.need<Image>().setPicture("tab_2");
    }
    constexpr std::pair<const char*, uint32_t> kSieve[] = {{"传", 0xF29CB4}, {"绝", 0xE5402F}, {"破", 0xEBA727}, {"天", 0xB14CE0}, {"地", 0x3C7FE6}, {"玄", 0x56B046}, {"黄", 0xA99B80}};
    for (const auto& [sign, colour] : kSieve) {
        Object& sieve = make("sieve", *bag.findBelow("sieves"));
        sieve.need<Image>().tint = Colour::hex(colour);
        // The template of a sieve is a bare box, so its sign is added here as a child with a text
        // of its own.
        Text& name = Object::make("sign", &sieve).add<Text>();
        name.set(sign);
        // This replaces the whole style: what isn't named here falls back to its default.
        name.style = {.size = 24, .rim = Colour::hex(0x0D181D), .rimWidth = 1.5f};
    }
    for (const Item& item : kItems) fillTile(make("tile", *bag.findBelow("cells")), item);
    // The template hides the frame around a tile, so it has to be switched on. Child 2 is made
    // from kItems[2], the item that the detail pane shows.
    bag.findBelow("cells")->child(2)->find("chosen")->activate(true);
    // The search goes by way of the detail pane, because the grid holds tiles too.
    fillTile(*bag.findBelow("detail")->find("tile"), kItems[2]);
    // In the order of the template's rows: attack, critical, sword. The last has nothing to add,
    // so its third text is empty.
    const char* values[][3] = {{"攻击", "1,284", "+96"}, {"暴击", "18.5%", "+2%"}, {"剑系伤害", "32%", ""}};
    for (int i = 0; i < 3; ++i) {
        Object& row = *bag.findBelow("values")->child(i);
        text(row, "name").set(values[i][0]), text(row, "value").set(values[i][1]), text(row, "more").set(values[i][2]);
    }
    return bag;
}

// With a name typed in, a button held down and a list open.
Object& makeSettings(Object& canvas) {
    // The states are reached by way of the pointer, as a player would, with a frame after each
    // step so that a press is taken in before its release. These frames last 0 seconds, so no time
    // passes for the controls.
    Object& settings = make("settings", canvas);
    Slider& music = settings.findBelow("music")->find("volume")->need<Slider>();
    music.changed.listen(settings, "volume", [](float) {});       // without a listener a slider is only a bar
    Loop::frame(0, false);
    // Pressing and releasing the input comes before the typing, which names no target of its own.
    Pointer::press(0, Pointer::spotOf(*settings.findBelow("input")));
    Loop::frame(0, false);
    Pointer::release(0);
    Loop::frame(0, false);
    Pointer::type("顾长风");
    // Nothing releases this press, so the button is still held while the screen is measured.
    Pointer::press(0, Pointer::spotOf(*settings.findBelow("a")));
    Loop::frame(0, false);
    // Opened by a call and not by a tap, since pointer 0 is busy holding the button.
    settings.findBelow("choice")->need<Choice>().lift({}, true);
    return settings;
}

// Only the speech and the answers come from code; the two figures, the name and the small buttons
// stand in the template. Three answers of 62 with two gaps of 12 make a column 210 high.
Object& makeTalk(Object& canvas) {
    Object& talk = make("talk", canvas);
    // The colour tag and the line break are there on purpose: the text then has to be split into
    // runs and lines, as real speech is.
    text(talk, "sheet/words").set("师弟且慢。此门之后便是<color=#E5C426>九劫秘境</color>，妖气已漫过山门。\n你若信我，便随我一同御剑入阵；若有顾虑，守在此处也好。");
    for (const char* words : {"一同入阵", "守住山门", "先问清缘由"}) {
        Object& answer = make("answer", *talk.findBelow("answers"));
        text(answer, "text").set(words);
        // The first answer gets another plate than the one in the template.
        if (answer.index() == 0) answer.need<Image>().setPicture("answer_plate_2");
    }
    return talk;
}

// The clock starts at no particular moment, so only the difference of two readings means
// something. It never runs backwards, which keeps those differences from being negative.
double milliseconds() { return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

}  // namespace

// Sets up the screen, the art and the templates, then treats the screens one after the other:
// make, let settle, save if asked, measure, destroy. Only layout and drawing are timed; the steps
// of components run in Loop::frame, which the measured rounds don't call.
int main(int count, char** words) {
    // The width is the second word, so it can't be given without a folder.
    const int width = count > 2 ? std::atoi(words[2]) : 1600;
    Screen::open(width, 720, false);
    Art::open("assets/art");
    Templates::addText(kScreens, "bench");
    // Made by hand, as the templates hold no canvas. All three screens hang under this one in
    // turn.
    Object& canvas = Object::make("Canvas");
    canvas.add<Canvas>();

    // The name is used for the file and the printed line. Settings comes last because it leaves
    // pointer 0 pressed; a screen after it would begin with that press.
    for (const auto& [name, screen] : {std::pair{"bag", &makeBag}, std::pair{"talk", &makeTalk}, std::pair{"settings", &makeSettings}}) {
        Object& shown = screen(canvas);
        // A third of a second passes, so that the start of a panel's Entrance is neither saved nor
        // measured.
        for (int i = 0; i < 20; ++i) Loop::frame(1.0 / 60, false);
        Screen::draw();
        if (count > 1) Screen::save(std::string(words[1]) + "/" + name + ".png");
        // Larger than any real time, so the first round replaces both. The least of 200 rounds is
        // kept, as other work on the machine can only make a round longer.
        double layout = 1e9, draw = 1e9;
        for (int i = 0; i < 200; ++i) {
            const double start = milliseconds();
            Canvas::layoutAll();
            // One reading ends the layout and begins the drawing, so nothing between the two goes
            // uncounted.
            const double laid = milliseconds();
            Canvas::drawAll(Screen::batch(), false);
            layout = std::min(layout, laid - start);
            draw = std::min(draw, milliseconds() - laid);
            // Drawing only gathers into the batch, which would otherwise grow through all 200
            // rounds. This empties it in rounds 0, 10, 20 and so on, after both times are taken,
            // so sending it out isn't part of the result.
            if (i % 10 == 0) Screen::draw();  // what was gathered goes out
        }
        std::printf("%s: layout %.3f ms, drawing %.3f ms a frame, %d draw calls\n", name, layout, draw, Screen::batch().drawCalls());
        // The canvas is shared, so a screen left on it would be laid out and drawn along with the
        // next and add to its times.
        shown.destroy();
    }
    // The objects go first, while the screen they were drawn on is still open.
    Loop::clear();
    Screen::close();
}
