// How long a screen full of item tiles takes a frame, and what all shared widgets look like.
//     bench_widgets [FOLDER]: saves their pictures there, as tiles.png and others.
#include "config/C.h"
#include "config/Items.h"
#include "config/SD.h"
#include "config/Story.h"
#include "core/GameManager.h"
#include "core/SceneHelper.h"
#include "core/widgets/ArtNames.h"
#include "core/widgets/Cells.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Features.h"
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/MeshText.h"
#include "core/widgets/ShopRows.h"
#include "core/widgets/Talk.h"
#include "core/widgets/Touchables.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Pixels.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/ui/Pointer.h"
#include "state/GameRuning.h"
#include <chrono>
#include <cstdio>

namespace {

// Builds one canvas from the text template below, fills it with item tiles and sample rows, then
// steps through tips, dialogs, rewards and talk panels by simulated taps, with a picture at chosen
// frames. `main` opens the services and makes the canvas, and `play` runs the whole show through
// `frames`, `tap` and `shoot`. The stages share that one canvas and run in a fixed order, since
// several of them close a panel before the next opens. The last stage swaps the samples for 200
// tiles and times them.
constexpr const char* kScreens = R"(
Canvas like=commonCanvas
  scenery anchor=stretch : Image picture=bg_hub
  sheet size=1376,640 : Image picture=panel_paper
    tiles anchor=left+top pivot=0,1 at=50,-50 size=820,0 : Layout way=grid
    rows anchor=right+top pivot=1,1 at=-50,-50 size=380,0 : Layout gap=14,14
)";

// Empty without an argument: then nothing is saved, but every stage still runs.
std::string folder;
Object* canvas;

// Each step counts as 1/60 s whatever the machine needs for it, so `frames(30)` is half a second
// of animation.
void frames(int count) {
    while (count-- > 0) Loop::frame(1.0 / 60, false);
}
// Spends a frame of its own, with or without a folder, so the moments of later pictures don't
// depend on saving.
void shoot(const char* name) {
    Loop::frame(1.0 / 60, true);
    if (!folder.empty()) Screen::save(folder + "/" + name + ".png");
}
// Press and release fall in separate frames, so the control sees a finger go down and come up. A
// refusal is only printed: the tap is still sent, and the run goes on.
void tap(Object& control) {
    const std::string refusal = Pointer::refusal(control.need<Control>());
    if (!refusal.empty()) std::printf("%s can't be tapped: %s\n", control.path().c_str(), refusal.c_str());
    Pointer::press(0, Pointer::spotOf(control));
    frames(1);
    Pointer::release(0);
    frames(1);
}

// Items of every quality, then the states a tile can be in.
void showTiles(Object& tiles) {
    const int all[] = {1, 2, 3, 6, 916, 4401, 4402, 4403, 55001, 55002, 7700, 76001, 988, 401, 36, 7701, 922, 955, 80131, 1002, 200001};
    // Ids ending in 01 get 12800, to show a long number; others get 1 to 90, such as 17 for item
    // 916 (916 % 90 = 16).
    for (const int id : all) Helper::AddItem(id, id % 100 == 1 ? 12800 : id % 90 + 1, tiles);
    // The quality is set by hand over the item's own; the ids merely cycle through 4401 to 4404.
    for (int quality = 1; quality <= 7; ++quality) Helper::AddItem(4401 + quality % 4, 5, tiles)->need<itemRander>().quality = quality;
    Helper::AddItem(2, 300, tiles)->need<itemRander>().showShouTong();
    Helper::AddItem(988, 3, tiles)->need<itemRander>().showRandom2(12.5);
    itemRander& both = Helper::AddItem(922, 2, tiles)->need<itemRander>();
    both.showRandom(30);
    both.showRandom2(5);
    Helper::addPrefabitem("itemRanderNpc", tiles)->need<itemRanderNpc>().init(55001, 4, &tiles, {});
    itemRanderNpc& locked = Helper::addPrefabitem("itemRanderNpc", tiles)->need<itemRanderNpc>();
    locked.init(55402, 4, &tiles, {});
    locked.NotUse();
}

void showRows(Object& rows) {
    Object& goods = Object::make("goods", &rows);
    goods.add<Layout>().way = Layout::Way::Across;
    for (const int item : {955, 55402}) {
        const wuyi_shop row{.id = 1, .itemid = item, .needitem = item == 955 ? 2 : 1, .price = 1200, .num = 3, .limit = 10};
        Helper::addPrefabitem("itemBuyRander", goods)->need<itemBuyRander>().init(row, rows, ShopRow::MayDay);
    }
    Object& cost = Object::make("cost", &rows);
    cost.add<Layout>().way = Layout::Way::Across;
    for (const int item : {1, 2, 4401}) Helper::addPrefabitem("needItemRander", cost)->need<needItemRander>().init(item, 1250);
    Helper::addPrefabitem("attrAddRander", rows)->need<attrAddRander>().Init("攻击", "+12%");
    Helper::addPrefabitem("attrRander", rows)->need<attrRander>().Init(4, 12);
    Helper::addPrefabitem("bulletRander", rows)->need<BulletRander>().init("bullet_101", 48);
    Object& buffs = Object::make("buffs", &rows);
    buffs.add<Layout>().way = Layout::Way::Across;
    for (const int buff : {1, 2, 7, 8, 9, 12}) Helper::addPrefabitem("buffRander", buffs)->need<buffRander>().Init(buff, buff);
}

double milliseconds() { return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// Keeps the least time of 200 rounds for each part, as other work on the machine can only make a
// round longer. The two minima may come from different rounds.
void measure(const char* what) {
    double layout = 1e9, draw = 1e9;
    for (int i = 0; i < 200; ++i) {
        const double start = milliseconds();
        Canvas::layoutAll();
        const double laid = milliseconds();
        Canvas::drawAll(Screen::batch(), false);
        layout = std::min(layout, laid - start);
        draw = std::min(draw, milliseconds() - laid);
        // Comes after both clocks are read, so sending the batch out isn't counted in either time.
        if (i % 10 == 0) Screen::draw();  // what was gathered goes out
    }
    std::printf("%s: layout %.3f ms, drawing %.3f ms a frame, %d draw calls\n", what, layout, draw, Screen::batch().drawCalls());
}

// Frames are waited for so that each picture shows its moment.
void play() {
    Object& tiles = *canvas->findBelow("tiles");
    showTiles(tiles);
    showRows(*canvas->findBelow("rows"));
    frames(3);
    shoot("tiles");

    // Chosen by its place among the tiles, so a change to the front of the list in `showTiles`
    // changes which item's tip is pictured.
    tap(*tiles.child(11));
    frames(30);
    shoot("tip");
    tap(*canvas->find("ItemTips")->findBelow("btnClose"));
    ShowEquip(1001);
    frames(30);
    shoot("equip");
    canvas->find("ItemTips")->activate(false);

    showConfimPanel("确定花费120瓦片，提升12小时归真经验吗？", [] { showTips("修为大涨"); });
    frames(20);
    shoot("confirm");
    // The confirm dialog was given a callback that shows a tip; this tap sets it off for the next
    // picture.
    tap(*canvas->find("ConfimPanel")->findBelow("btnOK"));
    frames(20);
    shoot("sliding");
    showMessage("洞府灵气充盈，可以闭关了。");
    frames(20);
    shoot("message");
    tap(*canvas->find("MessagePanel")->findBelow("btnOK"));

    showGetItem("1:3000,3:10,922:1,916:1");
    // The picture's own frame counts too: this one shows frame 49 after the panel opens, and the
    // next one frame 65 (49 + 15 + 1).
    frames(48);
    shoot("gathering");
    frames(15);
    shoot("bursting");
    std::string many = "1:500";
    int kinds = 0;
    // At most 59 kinds join the first one, 60 in all. Ids up to 3 are passed over without being
    // counted, and amounts run from 1 to 40.
    for (const auto& [id, row] : SD::Item_Dic)
        if (id > 3 && ++kinds < 60) many += "," + std::to_string(id) + ":" + std::to_string(id % 40 + 1);
    showGetItem(many);
    frames(110);
    shoot("rewards");
    tap(*canvas->find("GetItemPanel")->findBelow("btnClose"));

    showADLoading();
    frames(20);
    shoot("advert");
    hideADLoading();

    // The answers and the next ids pair up by place. All three ids are 2, so each answer leads to
    // the row set below.
    SD::story_dic.set(1, {.id = 1, .lefthero = "img_npc_pic_1:顾长风:0", .righthero = "img_qiling_2:剑灵:1", .desc = "师弟且慢。此门之后便是<color=#E5C426>九劫秘境</color>，妖气已漫过山门。\n你若信我，便随我一同御剑入阵；若有顾虑，守在此处也好。", .select = "一同入阵|守住山门|先问清缘由", .npcnextid = "2|2|2"});
    SD::story_dic.set(2, {.id = 2, .lefthero = "img_npc_pic_5:樵夫:0", .desc = "小兄弟，前头是落雁坡，夜里别去！"});
    SD::eventTable_dic.set(1, {.id = 1, .startStoryid = 2});
    Shared<npcInfo> friendly{npcInfo{.id = 1, .name = "白浅", .npcpic = 7, .zongmen = 4}};
    showNpcEvent(friendly, 1, nullptr);
    frames(40);
    shoot("typing");
    frames(120);
    shoot("talk");
    tap(*canvas->findBelow("TalkPanelNpc")->findBelow("listSelectBtns_1"));
    frames(60);
    shoot("disciple");
    tap(*canvas->findBelow("TalkPanelNpc")->findBelow("btnCloseAll"));
    showJuQing(1, nullptr);
    frames(60);
    shoot("event");
    tap(*canvas->findBelow("TalkPanel")->findBelow("btnSkip"));
    frames(2);

    // A number as over monsters, in the world, and a card with a gleam, on the canvas.
    canvas->findBelow("sheet")->activate(false);
    // Made without a parent, so it stands in the world and not on the canvas; the camera below is
    // there to show it.
    Object& number = Object::make("number");
    number.add<MeshText>().HAlignType = MeshText::Center;
    number.need<MeshText>().color2 = Colour::hex(0xFF9A2E);
    number.need<MeshText>().set("12680");
    // The scenery stretches over the whole canvas and would hide the world behind it. It stays off
    // from here on, also while measuring.
    canvas->findBelow("scenery")->activate(false);
    Object::make("camera").add<Camera>();
    Object& card = Object::make("card", canvas);
    card.add<Image>().setPicture("btn_stage_1");
    card.add<SweepImage>();
    card.setLocalPosition({-300, 0});
    // 60 * 4.22 is 253.2, cut to 253 frames.
    frames(int(60 * 4.22));            // until the card's gleam is halfway across
    shoot("number");
    card.destroy();
    canvas->findBelow("sheet")->activate(true);

    Helper::RemoveAllChildrenPool(tiles);
    // With the rows off too, the times below are mainly those of the tiles.
    canvas->findBelow("rows")->activate(false);
    // Two items take turns, so tiles added one after the other never show the same one.
    for (int i = 0; i < 200; ++i) Helper::AddItem(i % 2 ? 4401 : 955, i, tiles);
    measure("200 item tiles");
}

}  // namespace

int main(int count, char** words) {
    if (count > 1) folder = words[1];
    Screen::open(1600, 720, false);
    Art::open("assets/art");
    openServices("assets", "");
    Templates::addFolder("assets/templates/builtin/ui");
    // Must come before `Canvas` is made from it. On the sheet, 1376 wide, the tiles span 50 to 870
    // and the rows 946 to 1326, which leaves 76 between them.
    Templates::addText(kScreens, "bench");
    // Must come before `play`, which reads the item table and puts its own story rows into the
    // loaded ones.
    SD::load("assets/tables");
    describeArt();
    game.lv = 3;
    canvas = Templates::make("Canvas");
    Templates::wake(*canvas, nullptr, {});
    play();
    // The objects go while the screen is still open.
    Loop::clear();
    Screen::close();
}
