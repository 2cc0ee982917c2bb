/*
 * Serves help from one constant table, both as a list of topics and as a small pager for a single
 * subject. The list takes one row per subject, and a tap on it goes through OnClickTip, the same
 * entry that other screens call with a subject number. That function copies the matching rows,
 * opens the panel and hands them to SetInfo, which must get at least one page. From then on the
 * pager's only changing state is the index of the current page.
 */
#include "cave/screens/CavePanel.h"
#include "core/pure/ArrayHelper.h"

// The cave's help: pages of a picture and a few lines.

namespace {

struct Page {
    // Below 100 a building's Type2, or satiety; from 100 general topics. Warehouses show the hall's, quarries the lumber yard's.
    int subject;
    // These point to string literals, so a copied Page stays valid however long a callback keeps
    // it.
    const char *title, *picture, *words;
};
constexpr Page kPages[] = {                            // those of one subject stand together
    {1, "仓库", "img_dongfu_build_cangku", "·居民会把地上的物资搬进最近的仓库，主殿也算一座。\n·所有仓库里的东西是相通的。"},
    {1, "仓库", "img_dongfu_dui_1002", "·每种物品都有堆叠上限，多建仓库可以提高。\n·堆满的物资，居民便不再采集和搬运。"},
    {1, "仓库", "img_dongfu_dui_xiang", "·点选物品可以查看详情，食物可以直接化为饱食度。\n·部分物品可以在仓库与乾坤袋之间转移。"},
    {5, "种植", "img_dongfu_build_nongtian_2", "·先指派居民，再选种子。\n·种植收获作物，育种收获种子。"},
    {14, "商人", "img_dongfu_build_shangpu", "·请离后，商人将在若干个小时后带着全新的商品回到洞府。\n·买卖都用洞府贝钱：出售货物、完成委托可得。\n·标着“本期”的委托，补货时作废。"},
    {15, "林场与石场", "img_dongfu_build_linchang", "·指派居民并选定时长，到时即可收取木石。时长按现实时间算。\n·开工消耗饱食度；熟练的居民另有收获。"},
    {kSatietyHelp, "饱食度", "img_dongfu_build_shitang", "·饱食度通过居民在食堂生产食物获得。\n·炼丹炉、木场、石场的工作需要消耗饱食度。\n·饱食度的上限与食堂有关。"},
    {100, "行走与视角", "img_dongfu_lu_5", "·点击地面即可走过去，点击建筑或树石即可查看。\n·拖动画面移动视角，双指或滚轮缩放。"},
    {101, "建造", "img_dongfu_gongdi_3", "·在建造中选好建筑，拖到地面显示绿色之处，再按确认。\n·空闲的居民会来施工，你也可以亲自动手。\n·拆除会返还全部材料。"},
    {102, "采集", "img_dongfu_shu_song", "·居民会自行砍树、采石，一处最多三人。\n·先有仓库，物资才有处可放。\n·树石采完便不再生长。"},
    {kJobsHelp, "分工", "img_dongfu_zhiwei_caiji", "·在居民列表中点击职位图标，可以让她专事采集、搬运或建造。\n·没有职位的居民先建造，再搬运，最后采集。"},
    {104, "起居", "img_dongfu_build_xiangfang", "·有住处的居民二十二时就寝，六时起身，每睡一小时恢复六点精力。\n·精力耗尽会昏倒片刻。\n·夜里干活要慢上四成。"},
    {104, "起居", "img_dongfu_emoji_chifan", "·居民在八时、十四时与二十时歇手用饭，有食堂便去食堂。\n·三餐不耗饱食度，也不添精力；作坊开工才消耗饱食度。"},
    {105, "科技", "img_dongfu_shi_ling", "·研究科技可以解锁建筑，并获得建造所需的图纸。\n·科技点来自洞府任务，也能从悟道石中凿出。"},
    {106, "时辰", "img_ui_dongfu_diaoyu_shiduan_2", "·洞中一小时，是外界的一分钟。"},
    {106, "时辰", "img_dongfu_build_yedeng", "·离开洞府后，工地仍会以一成的速度推进。\n·长明灯燃着灯芯时，可达两成或四成。"},
    {108, "舆图", "img_dongfu_deco_ting", "·在舆图中可以往来于山谷与高台。\n·两处的建筑各自保留；仓库与科技相通，居民随你迁居。\n·聚灵阵只在你所在之处增长修为。"},
    {kWorkLevelHelp, "熟练度", "img_dongfu_zhiwei_shengchan", "·凡人在丹炉、农田、林场与石场劳作会积累熟练度，最高十级。"},
    {kWorkLevelHelp, "熟练度", "img_dongfu_build_shitang", "·熟练度越高，会做的菜越多，还可能省下食材。"},
    {kWorkLevelHelp, "熟练度", "img_dongfu_build_danlu", "·熟练度越高，能炼的丹越多，耗时越短。"},
    {kWorkLevelHelp, "熟练度", "img_dongfu_build_lingtian_4", "·熟练度越高，能种植和育种的作物越多。"},
};

// The pages of one subject.
struct TipView : Component {
    Ref<Button> LeftBtn, RightBtn;
    Ref<Text> PageText, contentText;
    Ref<Image> contentImage;
    FIELDS(LeftBtn, RightBtn, PageText, contentText, contentImage)
    List<Page> pages;
    // Counts from 0 and stays below pages.count(); the conditions on the two arrows keep it there.
    int curPage = 0;

    // The list must not be empty, since pages[0] is read at once. The title comes from that first
    // page and stays while the pages turn.
    void SetInfo(List<Page> all) {
        pages = std::move(all);
        object().need<Window>().title = pages[0].title;
        // Picture, words and counter are given as functions that read curPage, so the arrows need
        // only change the number.
        contentImage->shows([this] { return pages[curPage].picture; });
        contentText->shows([this] { return pages[curPage].words; });
        PageText->shows([this] { return std::to_string(curPage + 1) + "/" + std::to_string(pages.count()); });
        LeftBtn->pressableIf([this] { return curPage > 0; }).onTap([this] { --curPage; });
        // With four pages the last index is 3: 3 + 1 < 4 fails, and the counter reads 4/4.
        RightBtn->pressableIf([this] { return curPage + 1 < pages.count(); }).onTap([this] { ++curPage; });
        for (const Ref<Button>& arrow : {LeftBtn, RightBtn}) arrow->object().activate(pages.count() > 1);
    }
};

// The list of all subjects.
struct imgHelpPanel : Component {
    void made() override {
        List<Page> topics;
        // Each row is compared only with the last topic taken, so the three rows of subject 1 give
        // one entry, but a subject split across the table would be listed twice.
        for (const Page& page : kPages)
            if (topics.empty() || topics.back().subject != page.subject) topics.add(page);
        // The key is a bool and false sorts before true: 100 gives false and comes ahead of 14,
        // which gives true.
        ArrayHelper::OrderBy(topics, [](const Page& page) { return page.subject < 100; });  // general ones first
        fillList<Button>(nodeBelow(object(), "topics"), "helpTopic", topics, [](Button& cell, const Page& topic) {
            cell.label = topic.title;
            // The topic is captured by value because the list it comes from ends with this method,
            // long before a tap.
            cell.onTap([topic] { OnClickTip(topic.subject); });
        });
    }
};

const Registered<TipView> viewEntry("TipView");
const Registered<imgHelpPanel> topicsEntry("imgHelpPanel");

}  // namespace

void OnClickTip(int subject) {
    List<Page> pages;
    // Copies in table order, so the order of the rows is the order of the pages.
    std::ranges::copy_if(kPages, std::back_inserter(pages), [subject](const Page& page) { return page.subject == subject; });
    // A subject without rows opens nothing, which also keeps SetInfo from an empty list.
    if (!pages.empty()) openCavePanel("TipView").need<TipView>().SetInfo(pages);
}
