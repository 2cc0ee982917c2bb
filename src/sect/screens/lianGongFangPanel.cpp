/*
 * Shows the technique in training and credits it with mastery in step(). freshInfo() is the one
 * place that sets art; it runs on opening, on the fresh message and when training is stopped. The
 * bound texts and the bar follow art and its points without further calls. Choosing is left to the
 * technique list, which opens on the suggested art.
 */
#include "config/C.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ScreenKit.h"
#include "sect/SectRules.h"
#include "sect/techniques/TechniqueCells.h"
#include "sect/techniques/TechniquePicker.h"

namespace {

// The training room: one technique gains mastery as time goes by.
struct lianGongFangPanel : Component {
    Ref<Text> txtzhiwei, txtLianGongFangName, txtSpeed, txtXinFaName, txtGrade, txtShuLianDuName, txtShuLiandu, txtHint;
    Ref<Slider> myslider;
    Ref<gongFaRander> icon;
    Ref<Button> btnSelectXinFa, btnselectShenTong, CloseXiuLian;
    Ref<Object> idle, training, aura;
    FIELDS(txtzhiwei, txtLianGongFangName, txtSpeed, txtXinFaName, txtGrade, txtShuLianDuName, txtShuLiandu, txtHint, myslider, icon,
           btnSelectXinFa, btnselectShenTong, CloseXiuLian, idle, training, aura)
    static void messages(auto&& on) { on("fresh", &lianGongFangPanel::freshInfo); }
    // Empty while nothing is trained, so each reader tests it first.
    std::optional<Technique> art;

    void made() override {
        btnSelectXinFa->onTap([this] { pick(ArtList::TrainXinFa, Technique::XinFa); });
        btnselectShenTong->onTap([this] { pick(ArtList::TrainShenTong, Technique::ShenTong); });
        // An empty argument ends the training; freshInfo() then empties art and brings back the
        // buttons for choosing.
        CloseXiuLian->onTap([this] { techniques::train({}), freshInfo(); });
        markFor(btnSelectXinFa, {Technique::XinFa});
        markFor(btnselectShenTong, {Technique::ShenTong});
        // Both kinds count here, since the two choosing buttons are hidden during training and
        // this one leads back to them.
        markFor(CloseXiuLian, {Technique::XinFa, Technique::ShenTong});
        txtShuLianDuName->shows([this] { return art ? C::getXinFaShuLianDu(art->level()) : ""; });
        txtShuLiandu->shows([this] { return !art ? "0/0" : art->needExp() == 0 ? "已修至最高境界" : std::to_string(art->exp()) + "/" + std::to_string(art->needExp()); });
        // 30 of 120 points fill a quarter of the bar. At the highest level needExp() is 0, so that
        // case gives a full bar before the division is reached.
        myslider->shows([this] { return !art ? 0 : art->needExp() == 0 ? 1 : float(art->exp()) / float(art->needExp()); });
        txtHint->shows([this] { return hint(); });
    }

    // The list opens on the art that comes next.
    void pick(ArtList list, int kind) {
        const std::optional<Technique> next = techniques::nextToTrain();
        // The suggestion is passed on only if it is of the kind being listed; 0 means that no art
        // is sought.
        pickTechnique(list, object(), next && next->kind == kind ? next->id : 0);
    }

    // A red dot on the button behind which the art lies that he should train next.
    static void markFor(Ref<Button>& button, List<int> kinds) {
        partOf<RedDot>(button->object(), "helps").visibleIf([kinds] {
            const std::optional<Technique> next = techniques::nextToTrain();
            return next && kinds.contains(next->kind);
        });
    }

    std::string hint() const {
        if (!art) return "";
        if (art->needExp() == 0) return techniques::nextToTrain() ? "停止练功后，可另选一门功法" : "所学皆已圆满，新功法可去藏经阁参悟";
        return (art->ripe() ? "所积甚厚，正逐重进阶，请稍候\n" : "离开后照常积累，回到此处便可进阶\n") + techniques::untilPerfect(*art);
    }

    void shown() override {
        txtzhiwei->set(sect::postName(sect::post()));
        txtLianGongFangName->set(C::getLianGongFang(sect::post() + 1));  // rooms count from 1, posts from 0
        txtSpeed->set("熟练度 +" + std::to_string(techniques::trainingSpeed()) + "/秒");
        freshInfo();
    }

    void step() override {
        // The level is read before and after crediting. A rise from 2 to 4 in one step gives a
        // single tip, naming level 4.
        const int before = art ? art->level() : 0;
        techniques::creditTraining();
        if (art && art->level() > before) showTips(art->name + "进阶至" + C::getXinFaShuLianDu(art->level()));
    }

    void freshInfo() {
        art = techniques::inTraining();
        // These nodes and those of the next loop are never active together: one set is for
        // choosing, the other for training.
        for (Object* node : {idle.get(), &btnSelectXinFa->object(), &btnselectShenTong->object()}) node->activate(!art);
        for (Object* node : {training.get(), aura.get(), &CloseXiuLian->object()}) node->activate(art.has_value());
        txtXinFaName->set(art ? art->name : "请选择心法或神通");
        // Everything below reads *art, which must not happen while it is empty.
        if (!art) return;
        icon->show(*art);
        txtGrade->set(gradeName(art->quality) + " · " + C::elementName(art->xi));
    }
};

const Registered<lianGongFangPanel> entry("lianGongFangPanel");

}  // namespace
