#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

struct Outline;

// A shape that notices which others it overlaps. They pass through each other; only walls push.
//
// After each step's movement, Component::touched is called for each new overlap: on the components of both colliders'
// objects and of the nearest Body above each, the colliders that were made first coming first. Colliders below one Body
// don't meet. When a collider is switched off during these calls, its overlaps that weren't told yet are dropped.
//
// Who heard touched() hears parted() later: when they are apart, or when one of the two is switched off, shrunk to nothing,
// given back to its pool or destroyed. It comes also to a component that is off by then, but not to an object that was
// destroyed, or taken from its pool for a new use.
class Collider : public Component {
public:
    enum class Shape : uint8_t { Circle, Box, Capsule, Polygon };

    Shape shape = Shape::Circle;
    Vec2 offset;                       // of its middle from the object's position; local, as all sizes here
    bool wall = false;                 // pushes out each Body whose colliders it meets

    void setRadius(float radius);      // of a circle. With a size of 0, a collider meets nothing
    void setSize(Vec2 size);           // of a box, or of a capsule: over all, as its longer side ends in half circles
    void setPoints(List<Vec2> points); // of a polygon: its corners in order, either way round; it may bend inwards
    float radius() const { return halves.x; }
    Vec2 size() const { return halves * 2; }
    const List<Vec2>& points() const { return corners; }

    Rect bounds() const;               // in the world, at this moment
    Vec2 centre() const;               // in the world
    bool contains(Vec2 world) const;
    Vec2 closest(Vec2 world) const;    // its nearest point; the given one when that is inside
    bool overlaps(const Collider& other) const;
    List<Ref<Collider>> touching() const;          // what it overlapped after the last step and is still on

    static void fields(auto& self, auto&& field) {
        field("shape", self.shape);
        field("offset", self.offset);
        field("radius", self.halves.x);
        field("size", self.givenSize);
        field("points", self.corners);
        field("wall", self.wall);
    }
    void made() override;
    void shown() override;
    void hidden() override;
    void destroyed() override;
    ~Collider() override;

private:
    friend class Contacts;
    Outline outline() const;           // in the world, at this moment
    bool sized() const;
    void resize(Vec2 halves);

    Vec2 halves{0.5f, 0.5f};           // half the size; a circle's radius is x
    Vec2 givenSize;                    // a template's "size", which made() turns into `halves`
    List<Vec2> corners;                // of a polygon
    mutable std::vector<Vec2> worldCorners;  // what outline() last worked out, and points to
    uint32_t order = 0;                // colliders are numbered as they are made
    uint32_t switchedOn = 0;           // a new number each time it is switched on: what it touches then is a new contact
    int place = -1;                    // in State::slots; -1 = it is off
    int contacts = 0;                  // pairs in State::pairs that name this collider
    bool ended = false;                // destroyed, but its memory not freed yet
};
bool nameToValue(std::string_view text, Collider::Shape& shape);

// Moves its object by a velocity, and is where the contacts of the colliders below it are told.
class Body : public Component {
public:
    static constexpr int rank = Rank::Movers;
    Vec2 velocity;                     // units a second
    bool fixed = false;                // walls never push it
    FIELDS(velocity, fixed)
    void shown() override;
    void hidden() override;

private:
    friend class Contacts;
    int place = -1;                    // in State::bodies; -1 = it is off
};

// One side's view of a contact.
class Touch {
public:
    Collider& mine;
    Collider& other;
    Object& object() const { return other.object(); }   // the other collider's own object
};

struct Layers {                        // a set of layers
    uint32_t bits = ~0u;
    static Layers of(std::initializer_list<Layer> layers) {
        Layers set{0};
        for (Layer layer : layers) set.bits |= 1u << layer;
        return set;
    }
    bool has(Layer layer) const { return bits >> layer & 1; }
};

struct RayHit {
    Ref<Collider> collider;
    Vec2 point;                        // in the world, where the ray enters
    float distance = 0;                // from the ray's start; 0 = it starts inside
};

class Contacts {
public:
    // The layers' names for templates, from layer 0 on, and which layers meet. The game gives them once, before the first scene.
    static void setLayers(List<std::string> names, const List<std::pair<Layer, Layer>>& meet);
    static Layer layerNamed(std::string_view name);    // throws when there is none

    // Queries see colliders where they are now, but a changed layer only after the next step. They answer in the order in
    // which the colliders were made; the answer holds until the next query. A radius of 0 asks about a point.
    static const List<Collider*>& inCircle(Vec2 centre, float radius, Layers layers);
    static const List<Collider*>& inBox(Vec2 centre, Vec2 size, float degrees, Layers layers);
    static const List<RayHit>& ray(Vec2 from, Vec2 direction, float length, Layers layers);  // nearest first

    static void pass();                                // once a step: moves bodies, finds what overlaps, and tells it
    static void tellDestroyed();                       // at a frame's end, before the destroyed are freed: who touched them hears parted()
    struct State;                                      // all that Contacts.cpp keeps
};
