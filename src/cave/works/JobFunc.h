#pragma once
#include "cave/map/BuildingFunc.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "core/pure/Helper.h"
#include "engine/base/Clock.h"

// A staffed building that makes things. Its panel (like=jobPanel) lists offers while it is idle, and else shows the job.
class JobFunc : public BuildingFunc {
public:
    struct Progress {
        std::string title, words;
        float share = 0;
        cave::Goods products;
    };
    virtual Progress progressOfJob() const = 0;        // asked only while it is busy
    virtual bool isRunning() const { return record().selected != 0; }  // for the work overview

    Answer CooperRequire(const script_npc& npc) const override;
    void EventAfter(script_npc& npc) override;
    void ShowEmoji(script_npc& npc) override;
    void FuncOpenEvent(Object& opened) override;
    void pulledDown() override;                        // what waits is left on the ground
    void frame() override;

protected:
    struct Offer {
        int id = 0;
        std::string icon, name, gain;
        cave::Goods materials;                         // of one copy
        int seconds = 0;                               // of one copy
        int most = 99;                                 // copies, whatever the store holds
        bool mastered = true;
    };
    virtual List<Offer> offers() const = 0;
    virtual void start(const Offer& offer, int copies) = 0;
    virtual std::string terms(const Offer& offer, int copies) const;  // under the amount
    virtual void advance() = 0;                        // each frame while it is busy
    virtual bool wantsWorker() const { return record().selected != 0; }
    virtual cave::Goods waiting() const { return {}; } // shown in a bubble above it, and in the panel
    virtual void collect() {}

    bool busy() const { return record().ForgingID != 0; }
    const npcwork& skill() const;                      // of its worker's level; the first without one
    void teach(int experience) const;
    void listOffers();
    void dropPiles(int item, int count);
    int takeFinishedCopies(int period);                // moves the job on by them; the last one ends it
    static std::string timeLeft(int seconds) { return "剩余时间：" + Helper::getFromFenAndMiao(std::max(0, seconds)); }
    static std::string copiesLeft(int copies) { return "    剩余数量：" + std::to_string(copies) + "份"; }

private:
    void confirm();
    void drawPanel();
    void drawBubble();
    std::optional<Offer> chosenOffer() const;          // as things stand now
    int chosen = 0;
    Ref<Object> bubble;
};

// Item tiles in a Layout; they are made anew only when the goods have changed.
struct GoodsRow : Component {
    void show(const cave::Goods& goods);

private:
    std::string shown;
};

std::string namesOf(const cave::Goods& goods, int copies = 1);  // "青石×3 粟米×1"
