#pragma once
#include "engine/object/Class.h"
#include "engine/object/Walked.h"

using Layer = uint8_t;  // which layers meet in contacts is the game's table: Contacts::setLayers

struct Area;     // place and size on a canvas: ui/Area.h
struct TaskPromise;

// A thing in the scene: name, place, children and components.
class Object final {
public:
    enum class Keep { World, Local };  // what stays the same when the parent changes

    // Without a parent it stands in the open scene. It starts active.
    static Object& make(std::string_view name, Object* parent = nullptr);

    const std::string& name() const { return ownName; }
    void rename(std::string_view name) { ownName = name; }
    std::string path() const;  // "Canvas/heroUI/btnFight"
    std::string tag;           // what searches know it by: "Enemy", "fightNPC"...
    Layer layer = 0;

    // ---- Activity: its own flag, and whether it and all its parents are active
    bool active() const { return on; }
    bool shown() const { return visible; }
    void activate(bool on);
    void destroy();            // counts as none everywhere at once; its memory goes at the end of the frame
    bool gone() const { return dead; }
    void surviveScenes() { survives = true; }  // for one without a parent, with all below it

    // ---- Tree
    Object* parent() const { return above; }
    void moveTo(Object* parent, Keep keep = Keep::World);  // becomes the last child; null = the scene
    int childCount() const { return below.count(); }
    Object* child(int index) const { return below.at(index); }  // null when there is none
    int index() const;                                          // among its parent's children
    void moveToIndex(int index);                                // from 0; below 0 or too large = last
    void toFront() { moveToIndex(-1); }                         // last child = drawn last
    template <class Visit> void eachChild(Visit&& visit) { below.each(visit); }
    Object* find(std::string_view path) const;                  // "panel/btn", hidden ones too; null when missing
    Object* findBelow(std::string_view name) const;             // a child, else depth first
    bool isBelow(const Object& ancestor) const;                 // itself counts
    static Object* findInScene(std::string_view path);          // "Canvas/panel": the first among shown objects, below it hidden ones too

    // ---- Place. Angles in degrees, counter-clockwise; depth only orders drawing.
    Vec2 localPosition() const { return area ? areaPosition() : at; }
    void setLocalPosition(Vec2 position);
    float localAngle() const { return turn; }
    void setLocalAngle(float degrees);
    Vec2 localScale() const { return size; }
    void setLocalScale(Vec2 scale);
    void setLocalScale(float scale) { setLocalScale(Vec2{scale, scale}); }
    float depth = 0;

    const Affine& world() const { return placed ? matrix : place(); }  // from its own measure to the scene's or canvas's
    Vec2 position() const { const Affine& m = world(); return {m.tx, m.ty}; }
    void setPosition(Vec2 position);
    float angle() const;
    void setAngle(float degrees);
    Vec2 worldScale() const;
    Vec2 right() const { return Vec2::towards(angle()); }  // whatever its scale
    void setRight(Vec2 direction);            // turns its x axis there; no direction changes nothing
    void setUp(Vec2 direction);
    void moveAlong(float distance) { setPosition(position() + right() * distance); }
    Vec2 toWorld(Vec2 local) const { return world()(local); }
    Vec2 toLocal(Vec2 world) const { return this->world().inverse()(world); }
    Vec2 drawnPosition() const;               // where this frame shows it, a little behind position(): see Strides.h

    std::unique_ptr<Area> area;               // only on canvases
    void areaChanged() { displaced(); }       // to be called after changing `area`

    // ---- Components
    template <class T> T& add();
    Component& add(ClassInfo& info);
    template <class T> T* get() const;                         // the first of that class or derived from it
    template <class T> T& need() const;                        // throws when there is none
    template <class T> T& getOrAdd() { if (T* t = get<T>()) return *t; return add<T>(); }
    template <class T> T* getBelow(bool hiddenToo = true) const;  // itself first, then depth first
    template <class T> T* getAbove() const;                    // itself first, then its parents
    template <class T> T& needAbove() const;                   // throws when there is none
    template <class T, class Visit> void eachBelow(Visit&& visit, bool hiddenToo = true);
    template <class Visit> void eachComponent(Visit&& visit) { parts.each(visit); }
    int componentCount() const { return parts.count(); }

    // ---- Messages by name reach every component of this object whose class lists the name (ClassInfo shows how)
    void send(std::string_view message, const std::any& argument = {});
    void sendUp(std::string_view message, const std::any& argument = {});  // itself, then each parent

    // ---- For the engine
    Life* lifeOf() const { return life; }
    uint32_t useNumber() const { return life->use; }  // how often it was taken anew from its pool
    void takenAnew();                          // a pool hands it out: a new use number for the whole tree
    bool pooled = false;
    class Shelf* shelf = nullptr;              // of its pool; told when it is switched on or off
    uint32_t shelfPlace = 0;
    Object& top();                             // the pooled object it belongs to, else its outermost parent
    static Object* inMaking();                 // whose component is being made just now; null when none is
    ~Object();

private:
    friend class World;
    friend class Strides;
    friend class Component;
    explicit Object(std::string_view name);
    void show(bool visible);                   // with all below it that is active; runs the hooks
    void stand(Vec2 local, Vec2 inWorld);      // the same new position in both measures
    void displaced();                          // its world matrix, and those below it, must be worked out anew
    const Affine& place() const;               // works the world matrix out
    Vec2 areaPosition() const;
    static bool isKind(ClassInfo& info, Component& component, ClassInfo& wanted, bool (*test)(Component&));

    std::string ownName;
    Life* life;
    Object* above = nullptr;
    Walked<Object> below;
    Walked<Component> parts;
    Vec2 at, size{1, 1};                       // local position (on a canvas `area` has it) and scale
    float turn = 0;                            // local angle, degrees
    struct {                                   // what the step `moved` changed, for Strides
        Vec2 by, grown;                        // of the local position and scale
        float turned = 0;                      // degrees
        uint32_t moved = 0, settled = 0;       // numbers of steps; settled: when Strides::settle or follow last placed it
    } stride;
    mutable Affine matrix;                     // what world() tells
    mutable bool placed = false;               // `matrix` is up to date
    bool on = true, visible = false, dead = false, survives = false;  // told by active(), shown(), gone()
    bool awake = false;                        // `made` has run on its components
    bool rooted = false;                       // parentless, in the scene
    bool parentShown() const { return above ? above->visible : rooted; }
    void endLives();                           // destroyed, with all below it: every Ref to them is empty from now on
};

// One behaviour of one object. Hooks run in this order:
// made (once, at the origin) · shown (each activation) · started (once, before the first tick) ·
// step (fixed) · frame · lateFrame · hidden · destroyed.
class Component {
public:
    virtual ~Component();
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    Object& object() const { return *owner; }
    bool enabled() const { return on; }
    void enable(bool on);          // runs only its own shown and hidden; calls still work when it is off
    bool running() const { return on && owner->shown(); }
    void destroy();                // only this component
    const ClassInfo& type() const { return *info; }

    virtual void made() {}
    virtual void shown() {}
    virtual void started() {}
    virtual void step() {}
    virtual void frame() {}
    virtual void lateFrame() {}
    virtual void hidden() {}
    virtual void destroyed() {}
    virtual void touched(const Touch&) {}  // a collider of this object, or below it, began to overlap another
    virtual void parted(const Touch&) {}

    // ---- Timers, in scaled seconds; they end when the object is switched off.
    // Ticks after `first` seconds, then every `period`. The name is for cancel(); a second one of that name runs beside it.
    void repeat(std::string_view name, float first, float period, std::function<void()> tick);
    void cancel(std::string_view name);
    void cancelAll();
    void after(float seconds, std::function<void()> action);  // once
    void stopTasks();              // of this component; one that is running goes on to its next wait

    Life* lifeOf() const { return life; }  // for Ref

protected:
    Component();

private:
    void wake();                   // it and its object are on now: calls shown()
    void sleep();                  // one of them is off now: calls hidden()
    friend class Object;
    friend class World;
    friend class Tasks;
    friend struct TaskPromise;
    Object* owner = nullptr;
    ClassInfo* info = nullptr;
    Life* life;
    TaskPromise* tasks = nullptr;  // the first of a linked list
    bool on = true;                // its own switch: enable()
    bool live = false;             // between shown() and hidden()
    bool begun = false;            // started() was called
    bool dead = false;
    bool timed = false;            // may have timers
    uint64_t wokenAt = 0;          // number of the step in which it was last woken
};

#include "engine/object/Object.inl"
