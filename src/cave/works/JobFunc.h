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
    struct Progress {                                  // a row of the work overview
        std::string tip, words;                        // what is being done, and the time or copies left
        float share = 0;                               // of the bar, 0 to 1
        cave::Goods products, extras;                  // extras: finds of a skilled worker, which come by chance
    };
    virtual std::optional<Progress> overview() const { return {}; }  // none: idle
    virtual cave::Goods waiting() const { return {}; } // ready and not collected yet; shown in bubbles above the building
    const npcwork& skill() const;                      // what its worker's level allows; without a worker that of level 1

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
    struct Job {                                       // the names behind are fields of BuildAttribute, where it is saved
        int product = 0, copies = 1;                   // ForgingID and ForgingNum
        int kind = 1;                                  // selected: a works::Crop on farmland, else 1
        cave::Goods materials;                         // of one copy
        int satiety = 0;                               // of the whole job; becomes the worker's experience
        int seconds = 0;                               // of the whole job (MaxProgressNum); 0 where copies are finished one by one
        const char* confirmation = "";                 // the tip when it has begun
    };
    bool startJob(const Job& job);                     // checks all, pays, calls the worker and saves; or tells why not
    void endJob();                                     // clears it and releases the workers; saves
    int takeFinishedCopies(int period);                // period: s of one copy. Returns how many are done; the last one ends the job
    void confirmSoon(const char* tip);                 // shows it half a second later, after other tips of the start
    bool busy() const { return record().ForgingID != 0; }  // also while a finished job waits to be collected
    void teach(int experience) const;                  // the worker, if there is one
    void dropPiles(const cave::Goods& goods);          // throws them out of the building, for residents to carry
    void harvested(const cave::Goods& goods);          // drops them and says who brings them in

    virtual void advance() = 0;                        // each frame while it is busy
    virtual void freshProgressUI(const Object& panel) = 0;  // each frame while its panel is open
    virtual bool wantsWorker() const { return record().selected != 0; }  // whether the assigned resident may come to work now
    virtual void callWorker() { CallAllNpcHere(object(), true); }  // only the assigned one is taken; the tips tell of all who sleep or rest
    virtual void bubbleTapped() { OpenPanelEvent(); }

    static void showView(const Object& panel, std::string_view view);  // by its name, and hides the others
    static void showProgress(const Object& panel, const std::string& stage, const std::string& words, float share);
    static std::string clock(int seconds) { return DatetimeHelper::timeLeft(seconds); }
    static std::string timeLeft(int seconds) { return "剩余时间：" + clock(seconds); }
    static std::string copiesLeft(int copies) { return "    剩余数量：" + std::to_string(copies) + "份"; }

private:
    void showBubbles();
    List<Ref<Object>> products;                        // the bubbles
    std::string bubbled;                               // the goods that they show, in words
};

// One that lets the player choose from a list what to make, and how many.
class RecipeFunc : public JobFunc {
public:
    void FuncOpenEvent(Object& opened) override;

protected:
    struct Offer {
        int id = 0;                                    // item of its recipe or seed
        std::string icon, name, desc, gain;            // gain: a line on what it yields
        cave::Goods materials;                         // of one copy
        int seconds = 0;                               // of one copy; 0: not told
        int most = works::kMostCopies;                 // copies at once, however much the store holds
        bool faster = false;                           // takes less time than its table says
        cave::Goods npcwork::*gate = nullptr;          // the column that says which work levels know it; null: all do
        std::string refusal;                           // why it can't be started, as things stand
    };
    virtual List<Offer> offers() const = 0;            // in the list's order
    virtual void start(const Offer& offer, int copies) = 0;
    virtual std::string headline(const Offer& offer) const = 0;
    virtual std::string wordsOfNeed(int item, int count) const;  // a material: needed and held
    // What the confirmation says of an offer that has a `refusal`; only asked then.
    virtual std::string refusalAtStart(const Offer& offer) const { return offer.refusal; }
    virtual const char* nothingChosen() const = 0;     // the tip for who confirms without a choice
    virtual const char* needsWorker() const { return "请指派修士或者凡人"; }  // the tip without a worker; null: the list opens without one

    // The worker's level knows it.
    bool mastered(const Offer& offer) const { return !offer.gate || (skill().*offer.gate).has(offer.id); }
    void openList();
    void confirm();
    bool choosing = false;                             // the list is shown

private:
    std::optional<Offer> chosenOffer() const;
    void showOffer(Object& cell, const Offer& offer, const AmountPicker& amount);
    int mostOf(const Offer& offer) const;              // copies that can be made now
    int curSelectId = 0;                               // Offer::id; 0: none
};

// Item tiles in a Layout; they are made anew only when the goods have changed.
struct GoodsRow : Component {
    void show(const cave::Goods& goods);

private:
    std::string shown;                                 // the goods in words
};

// The picture at the top of a panel, in which the building's worker does what she does on the map.
struct WorkStage : Control {
    Ref<Figure> figure;
    Ref<Object> asleep;                                // shown while the worker sleeps
    FIELDS(figure, asleep)
    Ref<BuildingFunc> building;
    void poll() override;
};

std::string namesOf(const cave::Goods& goods);         // "青石×3 粟米×1"
