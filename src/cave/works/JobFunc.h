#pragma once
#include "cave/map/BuildingFunc.h"
#include "cave/screens/CavePanel.h"
#include "cave/works/WorkRules.h"
#include "config/Items.h"
#include "core/pure/DatetimeHelper.h"
#include "engine/draw/Figure.h"

// A staffed building that makes things. Its panel (like=jobPanel) has a view for each state; the building says which is shown.
class JobFunc : public BuildingFunc {
public:
    struct Progress {
        std::string tip, words;
        float share = 0;
        cave::Goods products, extras;
    };
    virtual std::optional<Progress> overview() const { return {}; }  // its row of the work overview; none: idle
    virtual cave::Goods waiting() const { return {}; } // to be fetched; shown in bubbles above it
    const npcwork& skill() const;                      // of its worker's level; the first without one

    Answer CooperRequire(const script_npc& npc) const override;
    std::string adviceText() const override;
    void EventAfter(script_npc& npc) override;
    void ShowEmoji(script_npc& npc) override;
    void FuncOpenEvent(Object& opened) override;
    void pulledDown() override { dropPiles(waiting()); }
    std::string fateOfGoods() const override { return waiting().empty() ? "" : "\n未收取的产物会留在地上，等居民搬进仓库"; }
    void frame() override;
    void destroyed() override;

protected:
    struct Job {
        int product = 0, copies = 1;                   // ForgingID and ForgingNum
        int kind = 1;                                  // `selected`
        cave::Goods materials;                         // of one copy
        int satiety = 0;                               // of the whole job; becomes the worker's experience
        int seconds = 0;                               // MaxProgressNum
        const char* confirmation = "";
    };
    bool startJob(const Job& job);                     // checks all, pays, calls the worker and saves; or tells why not
    void endJob();                                     // clears it and releases the workers; saves
    int takeFinishedCopies(int period);                // the last one ends the job
    void confirmSoon(const char* tip);
    bool busy() const { return record().ForgingID != 0; }
    void teach(int experience) const;
    void dropPiles(const cave::Goods& goods);
    void harvested(const cave::Goods& goods);          // drops them and says who brings them in

    virtual void advance() = 0;                        // each frame while it is busy
    virtual void freshProgressUI(const Object& panel) = 0;  // each frame while that is open
    virtual bool wantsWorker() const { return record().selected != 0; }
    virtual void callWorker() { CallAllNpcHere(object(), true); }
    virtual void bubbleTapped() { OpenPanelEvent(); }

    static void showView(const Object& panel, std::string_view view);  // and hides the others
    static void showProgress(const Object& panel, const std::string& stage, const std::string& words, float share);
    static std::string clock(int seconds) { return DatetimeHelper::timeLeft(seconds); }
    static std::string timeLeft(int seconds) { return "剩余时间：" + clock(seconds); }
    static std::string copiesLeft(int copies) { return "    剩余数量：" + std::to_string(copies) + "份"; }

private:
    void showBubbles();
    List<Ref<Object>> products;                        // the bubbles
    std::string bubbled;                               // what they show
};

// One that lets the player choose from a list what to make, and how many.
class RecipeFunc : public JobFunc {
public:
    void FuncOpenEvent(Object& opened) override;

protected:
    struct Offer {
        int id = 0;
        std::string icon, name, desc, gain;
        cave::Goods materials;                         // of one copy
        int seconds = 0;                               // of one copy; 0: not told
        int most = works::kMostCopies;                 // whatever the store holds
        bool faster = false;                           // than its table says
        cave::Goods npcwork::*gate = nullptr;          // the column that says which work levels know it; null: all do
        std::string refusal;                           // why it can't be started, as things stand
    };
    virtual List<Offer> offers() const = 0;            // in the list's order
    virtual void start(const Offer& offer, int copies) = 0;
    virtual std::string headline(const Offer& offer) const { return offer.name; }
    virtual std::string wordsOfNeed(int item, int count) const;
    virtual std::string refusalAtStart(const Offer& offer) const { return offer.refusal; }
    virtual const char* nothingChosen() const = 0;
    virtual const char* needsWorker() const { return "请指派修士或者凡人"; }  // null: its list opens without one

    bool mastered(const Offer& offer) const { return !offer.gate || (skill().*offer.gate).has(offer.id); }
    void openList();
    void confirm();
    bool choosing = false;                             // the list is shown

private:
    std::optional<Offer> chosenOffer() const;
    void showOffer(Object& cell, const Offer& offer, const AmountPicker& amount);
    int mostOf(const Offer& offer) const;
    int curSelectId = 0;
};

// Item tiles in a Layout; they are made anew only when the goods have changed.
struct GoodsRow : Component {
    void show(const cave::Goods& goods);

private:
    std::string shown;
};

// The picture at the top of a panel, in which the building's worker does what she does on the map.
struct WorkStage : Control {
    Ref<Figure> figure;
    Ref<Object> asleep;
    FIELDS(figure, asleep)
    Ref<BuildingFunc> building;
    void poll() override;
};

std::string namesOf(const cave::Goods& goods);         // "青石×3 粟米×1"
