/*
 * Keeps the tree of objects and their components: who is alive, who is shown and where each
 * stands. `on` is what was asked of one node, `visible` what comes of it with its parents counted
 * in; show() carries a change down and wakes the components or puts them to sleep. World matrices
 * are worked out on demand: displaced() marks a branch as stale and place() fills a node in again
 * from its parent. Destroying calls the hooks and ends the lives at once, but leaves the memory to
 * World::bury(). Hooks may change the tree, so flags are set before a hook and tested again after
 * it.
 */
#include "engine/object/Object.h"
#include "engine/base/Log.h"
#include "engine/object/Guard.h"
#include "engine/object/Pool.h"
#include "engine/object/Strides.h"
#include "engine/object/World.h"
#include "engine/ui/Area.h"
#include <set>

Vec2 (*areaRule)(const Object&) = nullptr;  // see Area.h

// ---- Making and ending ------------------------------------------------------------------------------------------

Object::Object(std::string_view name) : ownName(name), life(Life::make()) {}

Object& Object::make(std::string_view name, Object* parent) {
    Object& object = World::build(name, parent);
    object.awake = true;
    if (parent) {
        if (parent->area) object.area = std::make_unique<Area>();
    } else {
        World::root(object);
    }
    // Set directly, not through show(), so no hook is called here; components added later are
    // woken by add().
    object.visible = object.parentShown();
    return object;
}

Object::~Object() {
    below.each([](Object& child) { delete &child; });
    parts.each([](Component& part) { delete &part; });
}

void Object::destroy() {
    if (dead) return;
    dead = true;
    // Hidden comes before destroyed, while the object still has its place in the tree. `dead` is
    // set already, so a hook that calls destroy(), activate() or moveTo() on it has no effect.
    if (visible) show(false);
    if (above) above->below.remove(this);
    World::unroot(*this);
    above = nullptr;
    endLives();
    // Only the top of the branch is buried; its destructor deletes the children and components.
    World::bury(*this);
}

// The destroyed hooks of the components run first, then the children end, and the object's own
// life ends last. So a hook further down still finds the lives above it unended.
void Object::endLives() {
    dead = true;
    if (shelf) std::exchange(shelf, nullptr)->lost(shelfPlace);
    parts.each([&](Component& part) {
        if (part.dead) return;
        part.dead = true;
        // add() doesn't call made before the object is awake, so such a component isn't told of
        // its end either.
        if (awake) World::call<&Component::destroyed>(part, "destroyed");
    });
    below.each([](Object& child) { child.endLives(); });
    parts.each([](Component& part) {
        // After the hooks, so that a task or timer started in one of them ends too.
        Tasks::stopAll(part);
        World::endTimers(part);
        Life::end(part.life);
    });
    Life::end(life);
}

Component::Component() : life(Life::make()) {
    // The constructor takes no arguments: owner and class come from the World::Making that add()
    // sets up around it. Thus a component's own constructor can use its owner already, and its
    // Event fields find their home through inMaking().
    if (!World::making) throw Failure("components are made by Object::add");
    owner = World::making->owner;
    info = World::making->info;
}

Component::~Component() = default;

Component& Object::add(ClassInfo& info) {
    if (!info.make) throw Failure(info.name + " can't be made");
    Component* part;
    {
        const World::Making making(*this, info);
        part = info.make();
    }
    parts.add(part);
    World::enlist(*part);
    if (!awake) return *part;
    World::call<&Component::made>(*part, "made");
    // Tested after made, which may have switched the component off, hidden the object or destroyed
    // either.
    if (visible && part->on && !part->dead) part->wake();
    return *part;
}

Object* Object::inMaking() { return World::making ? World::making->owner : nullptr; }

void Component::destroy() {
    // Marked first: a hook below that calls destroy() again returns here, and destroyed is called
    // once.
    if (std::exchange(dead, true)) return;
    sleep();
    World::call<&Component::destroyed>(*this, "destroyed");
    Tasks::stopAll(*this);
    World::endTimers(*this);
    owner->parts.remove(this);
    Life::end(life);
    World::bury(*this);
}

// ---- Activity ---------------------------------------------------------------------------------------------------

void Component::wake() {
    if (live) return;
    live = true;
    wokenAt = World::stepNumber();
    World::call<&Component::shown>(*this, "shown");
    // The shown hook may have put it to sleep again; then it doesn't wait for its start.
    if (live && !begun) World::awaitStart(*this);
}

void Component::sleep() {
    if (!live) return;
    live = false;
    World::call<&Component::hidden>(*this, "hidden");
}

void Component::enable(bool enable) {
    if (on == enable || dead) return;
    on = enable;
    // Under a hidden object only the wish is noted, and show() wakes the component later.
    // Switching off calls sleep() alone, which doesn't stop tasks and timers as hiding the object
    // does.
    if (!owner->visible) return;
    on ? wake() : sleep();
}

void Object::activate(bool activate) {
    if (on == activate || dead) return;
    on = activate;
    if (shelf) shelf->switched(shelfPlace, on);
    // With a hidden parent, activate(true) changes only `on`: visible is false and stays so. When
    // the parent is shown, its show() finds the child's `on` set and shows it too.
    if (visible != (on && parentShown())) show(on);
}

// A hook may hide the object, give it back to its pool or destroy it: then the rest of it isn't shown.
void Object::show(bool now) {
    if (visible == now) return;
    visible = now;
    if (now) {
        Strides::settle(*this);
        parts.each([&](Component& part) {
            if (visible && part.on && !part.dead) part.wake();
        });
        below.each([&](Object& child) {
            // A hook of an earlier child may have moved this one elsewhere, hence the look at
            // `above`.
            if (visible && child.on && !child.visible && child.above == this) child.show(true);
        });
        return;
    }
    parts.each([](Component& part) {
        part.sleep();
        Tasks::stopAll(part);
        World::endTimers(part);
    });
    below.each([&](Object& child) {
        // The child's `on` is left alone, so it comes back with its parent.
        if (!visible && child.visible) child.show(false);
    });
}

void Object::takenAnew() {
    // This outdates what was noted under the earlier use: an Event listener from outside that came
    // at use 4 no longer holds at use 5.
    ++life->use;
    parts.each([](Component& part) { ++part.life->use; });
    below.each([](Object& child) {
        if (!child.pooled) child.takenAnew();  // a pooled one was handed out by itself
    });
}

// The nearest pooled object, itself included, or else the root. It bounds what is taken anew
// together: for a child of a pooled P under a root R the answer is P.
Object& Object::top() {
    Object* at = this;
    while (!at->pooled && at->above) at = at->above;
    return *at;
}

// ---- Tree -------------------------------------------------------------------------------------------------------

std::string Object::path() const { return above ? above->path() + "/" + ownName : ownName; }

void Object::moveTo(Object* parent, Keep keep) {
    // isBelow() counts the object itself, so this refuses any parent that would close the tree
    // into a ring.
    if (dead || (parent && parent->isBelow(*this))) return;
    // These are read before the tree changes, as they depend on the old parents. Under the same
    // parent the local values already give the same place; the object merely becomes the last
    // child.
    const bool keepWorld = keep == Keep::World && parent != above;
    const Vec2 oldPlace = keepWorld ? position() : Vec2{};
    const float oldAngle = keepWorld ? angle() : 0;
    const Vec2 oldSize = keepWorld ? worldScale() : Vec2{};

    if (above) above->below.remove(this);
    World::unroot(*this);
    above = parent;
    if (parent) parent->below.add(this);
    else World::root(*this);
    if (parent && parent->area && !area) area = std::make_unique<Area>();  // in the parent's middle, unless its place is kept
    displaced();
    if (keepWorld) {
        const Vec2 outer = parent ? parent->worldScale() : Vec2{1, 1};
        // A world scale of 2 under a parent of 4 gives 0.5 here. A parent scale of 0 can't be
        // divided by, so that axis keeps its local size.
        setLocalScale({outer.x ? oldSize.x / outer.x : size.x, outer.y ? oldSize.y / outer.y : size.y});
        setAngle(oldAngle);
        setPosition(oldPlace);
    }
    Strides::settle(*this);
    const bool shall = on && awake && parentShown();
    if (visible != shall) show(shall);
}

int Object::index() const { return above ? above->below.indexOf(this) : World::roots().indexOf(this); }

void Object::moveToIndex(int index) {
    if (!above) return;
    above->below.remove(this);
    // The index counts without the object itself: of A, B, C, moving A to 1 gives B, A, C, and to
    // 2 or -1 gives B, C, A.
    if (index < 0 || index >= above->below.count()) above->below.add(this);
    else above->below.insert(index, this);
}

Object* Object::find(std::string_view path) const {
    const size_t cut = path.find('/');
    const std::string_view first = path.substr(0, cut);
    Object* child = below.first([&](Object& c) { return c.ownName == first; });
    if (!child || cut == path.npos) return child;
    if (Object* found = child->find(path.substr(cut + 1))) return found;
    // Another child of the same name may hold the rest.
    Object* found = nullptr;
    below.first([&](Object& c) { return &c != child && c.ownName == first && (found = c.find(path.substr(cut + 1))); });
    return found;
}

Object* Object::findBelow(std::string_view name) const {
    // A match straight below wins over a deeper one in an earlier branch. As find() takes paths,
    // "panel/title" works at any depth.
    if (Object* direct = find(name)) return direct;
    Object* found = nullptr;
    below.first([&](Object& child) { return (found = child.findBelow(name)) != nullptr; });
    return found;
}

bool Object::isBelow(const Object& ancestor) const {
    for (const Object* at = this; at; at = at->above)
        if (at == &ancestor) return true;
    return false;
}

namespace {
// Only what the path's first name stands for must be shown: find() takes the rest of the path among hidden ones too.
Object* findShown(Object& from, std::string_view first, std::string_view rest) {
    if (!from.shown()) return nullptr;
    if (from.name() == first)
        if (Object* found = rest.empty() ? &from : from.find(rest)) return found;
    for (int i = 0; i < from.childCount(); ++i)
        if (Object* found = findShown(*from.child(i), first, rest)) return found;
    return nullptr;
}
}  // namespace

Object* Object::findInScene(std::string_view path) {
    const size_t cut = path.find('/');
    Object* found = nullptr;
    World::roots().first([&](Object& root) {
        return (found = findShown(root, path.substr(0, cut), cut == path.npos ? std::string_view{} : path.substr(cut + 1)));
    });
    return found;
}

// ---- Place ------------------------------------------------------------------------------------------------------

void Object::displaced() {
    // place() asks the parent's world() first, so above a placed node all is placed. Moving again
    // before anyone asks for the place therefore ends here at once.
    if (!placed) return;               // then nothing below it is placed either
    placed = false;
    for (int i = 0; i < below.count(); ++i) below.at(i)->displaced();
}

[[gnu::noinline]]                      // so that world(), asked all the time, stays small
const Affine& Object::place() const {
    const Affine local = Affine::of(localPosition(), turn, size);
    matrix = above ? above->world() * local : local;
    placed = true;
    return matrix;
}

Vec2 Object::areaPosition() const { return areaRule ? areaRule(*this) : area->position; }

void Object::setLocalPosition(Vec2 position) {
    if (!area) return stand(position, above && placed ? above->toWorld(position) : position);
    // The rule may add to the area's own position, so that is shifted by the difference: at 10,
    // with the rule giving 110 and 130 wanted, it becomes 30.
    area->position += position - areaPosition();
    displaced();
}

void Object::setPosition(Vec2 position) {
    if (!above) return setLocalPosition(position);
    const Affine& outer = above->world();
    // A parent that neither turns nor scales needs no inverse: under one at (100, 50), the world's
    // (130, 70) is (30, 20) locally.
    const bool onlyShifts = outer.a == 1 && outer.b == 0 && outer.c == 0 && outer.d == 1;
    if (!onlyShifts || area) return setLocalPosition(outer.inverse()(position));
    const Vec2 shift{outer.tx, outer.ty}, local = position - shift;
    stand(local, local + shift);       // not `position`: rounded as place() would
}

void Object::stand(Vec2 local, Vec2 inWorld) {
    // Before `at` changes, since the distance is measured from the old place. `inWorld` must be
    // the world's point for `local`, but counts only while the matrix is valid.
    if (Strides::counts(*this)) stride.by += local - at;
    at = local;
    if (!placed) return;
    matrix.tx = inWorld.x, matrix.ty = inWorld.y;  // turn and size stay as they were worked out
    for (int i = 0; i < below.count(); ++i) below.at(i)->displaced();
}

void Object::setLocalAngle(float degrees) {
    if (Strides::counts(*this)) stride.turned += degrees - turn;
    turn = degrees;
    displaced();
}

void Object::setLocalScale(Vec2 scale) {
    if (Strides::counts(*this)) stride.grown += scale - size;
    else if (size != scale) stride.grown = {};  // set between steps, as when it turns round: the last step's growth no longer fits
    size = scale;
    displaced();
}

float Object::angle() const {
    float sum = turn;
    // The sum isn't wrapped: 350 under 20 gives 370.
    for (const Object* at = above; at; at = at->above) sum += at->turn;
    return sum;
}

void Object::setAngle(float degrees) { setLocalAngle(degrees - (above ? above->angle() : 0)); }

Vec2 Object::worldScale() const {
    Vec2 product = size;
    // Multiplied axis by axis, without regard to turns: a child turned by 90 degrees under a scale
    // of (2, 1) still reports (2, 1).
    for (const Object* at = above; at; at = at->above) product = product * at->size;
    return product;
}

void Object::setRight(Vec2 direction) {
    // A direction shorter than about a millionth has no usable angle, so the object stays as it
    // is.
    if (direction.squared() > 1e-12f) setAngle(direction.degrees());
}
void Object::setUp(Vec2 direction) {
    if (direction.squared() > 1e-12f) setAngle(direction.degrees() - 90);
}

// ---- Components and messages ------------------------------------------------------------------------------------

bool Object::isKind(ClassInfo& info, Component& component, ClassInfo& wanted, bool (*test)(Component&)) {
    // The test runs once for each pair of classes and its answer is kept, so it must depend on the
    // component's class alone, not on its state. New places are 0, not asked yet.
    if (info.kinds.size() <= size_t(wanted.id)) info.kinds.resize(size_t(wanted.id) + 1);
    signed char& known = info.kinds[size_t(wanted.id)];
    if (!known) known = test(component) ? 1 : -1;
    return known > 0;
}

static std::set<std::string, std::less<>>& listedMessages() {
    // Made at the first call, so classes can enlist while the globals of other sources are still
    // being set up.
    static std::set<std::string, std::less<>> names;
    return names;
}

void ClassInfo::enlist() {
    static int count = 0;
    id = count++;
    for (const Message& message : messages) listedMessages().insert(message.name);
}

// That this object has no receiver is common; that no class at all has one is a slip.
void Object::send(std::string_view message, const std::any& argument) {
    if (!listedMessages().contains(message)) return Log::once(Log::Level::Error, "there is no receiver of " + std::string(message));
    parts.each([&](Component& part) {
        // Neither `on` nor `live` is asked, so switched-off components get messages too. An error
        // in one handler doesn't keep the message from the others.
        for (const ClassInfo::Message& known : part.info->messages)
            if (known.name == message) guarded(*this, message, [&] { known.handle(part, argument); });
    });
}

void Object::sendUp(std::string_view message, const std::any& argument) {
    // A receiver doesn't end the climb: the object and then its ancestors get the message. The
    // parent is read after sending, so a receiver that moves the object changes the way up.
    for (Ref<Object> at = this; at; at = at ? at->above : nullptr) at->send(message, argument);  // a receiver may destroy it
}
