/*
 * Lists what can be had for a sect's contribution points and lets the player take it from the row.
 * Both panels set zmid and pass a list of offers to show(), which gives that zmid to each row, so
 * points and posts are those held in that sect. A row binds its labels and its button to
 * conditions on its offer, so taking one alters the row without refilling the list. showLibrary()
 * opens the screen first and chooses the sect afterwards.
 */
#include "sect/screens/Libraries.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/art/Palette.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/techniques/TechniqueCells.h"
#include "sect/techniques/TechniquePicker.h"
#include "state/GameRuning.h"
#include "state/Sect.h"

using sect::Offer;

namespace {

// One offer of a library. Template: zongmenCangjinggeRander.
struct cangjinggeRander : Component {
    Ref<gongFaRander> icon;
    Ref<Text> txtName, txtDesc, txtZhiwei, txtNeedBangPoint;
    Ref<Button> btnStudy;
    Ref<Image> imgHasStudy, price;
    FIELDS(icon, txtName, txtDesc, txtZhiwei, txtNeedBangPoint, btnStudy, imgHasStudy, price)
    int zmid = 0;
    // The row's own copy, since the bound functions below go on reading it after Init() has
    // returned.
    Offer offer;

    // Looks at the post held in this library's sect, not in the player's present one. The required
    // post itself is enough.
    bool hasPost() const { return getZhiWei(game, zmid) >= offer.post; }

    void Init(int sectId, const Offer& listed) {
        zmid = sectId;
        offer = listed;
        // Arts have the same numbers in Offer::Kind and Technique::Kind.
        offer.kind == Offer::Goods ? showGoods(SD::Item_Dic.at(offer.id)) : showArt(Technique(offer.kind, offer.id));
        txtZhiwei->set("职位要求 " + sect::postName(offer.post));
        // One of three things is shown: the mark of an owned offer, the required post while that
        // is lacking, or the button. Their conditions exclude each other.
        txtZhiwei->visibleIf([this] { return !sect::isOwned(offer) && !hasPost(); });
        txtNeedBangPoint->shows([this] {
            const std::string points = std::to_string(offer.points);
            // At a price of 200, 199 points turn it red and 200 do not. The button doesn't depend
            // on this; takeOffer() refuses.
            return getBangPoint(game, zmid) < offer.points ? Helper::getColorName(points, "#E5402F") : points;
        });
        price->visibleIf([this] { return !sect::isOwned(offer); });
        imgHasStudy->visibleIf([this] { return sect::isOwned(offer); });
        btnStudy->visibleIf([this] { return !sect::isOwned(offer) && hasPost(); }).onTap([this] { take(); });
        partOf<RedDot>(btnStudy->object(), "helps").visibleIf([this] { return sect::isWorthTaking(offer); });
    }

    void showArt(const Technique& art) {
        icon->show(art);
        icon->onTap([art] { showTechniqueTips(art); });
        txtName->set(art.name + "  <size=20>" + gradeName(art.quality) + "  " + art.cooldown() + "</size>");
        txtDesc->set(art.describe() + art.company());
    }

    void showGoods(const Item& item) {
        icon->show(item.icon, item.colorlevel);
        icon->isArt = false;
        icon->onTap([id = item.id] { showItmTips(id, 1); });
        txtName->set(item.name);
        txtDesc->set(wordsOf(item, art::kJade7));
        btnStudy->label = "兑换";
    }

    void take() {
        const std::string refusal = sect::takeOffer(zmid, offer);
        // Goods count as learnt only if they are talisman arts. The kind is tested first because
        // the numbers of techniques are not looked up among the items.
        const bool learnt = offer.kind != Offer::Goods || SD::Item_Dic.at(offer.id).type == ItemKind::TalismanArt;
        showTips(!refusal.empty() ? refusal : learnt ? "参悟成功" : "兑换成功");
    }
};

struct Library : Component {
    Ref<ListView> listContent;
    Ref<Balance> bangPoint;
    FIELDS(listContent, bangPoint)
    int zmid = 0;

    void made() override { bangPoint->amount->shows([this] { return shortNumber(getBangPoint(game, zmid)); }); }

    void show(List<Offer> offers) {
        // Finds the first offer worth taking, so that the list opens there: the third one gives 2,
        // none gives 0. This must happen before the offers are moved into the list.
        const auto marked = std::ranges::find_if(offers, sect::isWorthTaking);
        const int sought = marked != offers.end() ? int(marked - offers.begin()) : 0;
        listContent->rewind();
        listContent->fill<cangjinggeRander>(std::move(offers), [this](cangjinggeRander& row, const Offer& offer) { row.Init(zmid, offer); });
        // Scrolling comes after the filling, when the row that it seeks is in the list.
        listContent->scrollTo(sought);
    }
};

// A sect's own scriptures; the immortals have divine abilities alone.
struct cangjinggePanel : Library {
    Ref<TabBar> tabs;                                  // abilities, mind arts, goods: in the order of Offer's kinds
    FIELDS_AFTER(Library, tabs)

    void made() override {
        // This made() replaces the base's, which has to be called by hand or the balance would
        // stay unbound.
        Library::made();
        const auto wanted = [](int tab) {              // the guide's third step asks for one art of either kind, the ability first
            constexpr int kStudying = 3;
            const zongMenData& data = game.zongMenData;
            // With nothing learnt only tab 0 is wanted; with an ability but no mind art only tab
            // 1; with both, neither.
            const bool isLacking = tab == 0 ? data.dicShentong.empty() : !data.dicShentong.empty() && data.dicXinFa.empty();
            return sect::guide::step() == kStudying && isLacking;
        };
        const auto hasHelp = [this](int tab) { return sect::helps(sect::libraryOffers(zmid, Offer::ShenTong + tab)); };
        // The goods' tab gets no mark. The other two show one in the player's own library alone,
        // and not while they are the open tab.
        for (const int tab : {0, 1})
            tabs->markIf(tab, [=, this] { return zmid == sect::own() && tabs->chosen() != tab && (wanted(tab) || hasHelp(tab)); });
        tabs->onChosen([this](int tab) { show(sect::libraryOffers(zmid, Offer::ShenTong + tab)); });
    }

    void shown() override { showSect(sect::own()); }   // for who opens it by its name; showLibrary() then tells which sect it is

    void showSect(int id) {
        // Must precede choose(), whose handler lists the offers of zmid.
        zmid = id;
        const bool all = zmid != kImmortals;
        for (const int tab : {1, 2}) tabs->tab(tab).object().activate(all);
        // Chosen even if the tab stays the same, because the handler of onChosen is what fills the
        // list for the new sect. The immortals fall back to tab 0, as their other two are hidden.
        tabs->choose(all ? tabs->chosen() : 0);
    }
};

// What every sect offers.
struct WenDaoPanel : Library {
    void shown() override {
        zmid = sect::own();
        show(sect::wenDaoOffers());
    }
};

const Registered<cangjinggeRander> rowEntry("cangjinggeRander");
const Registered<cangjinggePanel> libraryEntry("cangjinggePanel");
const Registered<WenDaoPanel> wenDaoEntry("WenDaoPanel");

}  // namespace

void showLibrary(int zmid) {
    openScreen("cangjingGePanel")->need<cangjinggePanel>().showSect(zmid);
}
