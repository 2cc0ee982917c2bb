#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

struct Outline;

// Colliders overlap; nothing pushes (but static walls). Contacts are told after each step's movement, in order of
// making, to the components of both objects and of the nearest Body above each. Colliders below one Body don't meet.
//
// Component::touched and parted come in pairs. The end comes on leaving, switching off, shrinking to nothing,
// returning and destroying: also to a component that is off by then, but not to one destroyed or taken anew. Of an
// object that goes off while contacts are told, the rest of that step's are dropped.
class Collider : public Component {
public:
    enum class Shape : uint8_t { Circle, Box, Capsule, Polygon };

    Shape shape = Shape::Circle;
    Vec2 offset;                       // local
    bool wall = false;                 // pushes out the moving bodies it meets

    void setRadius(float radius);      // a size of 0 switches it off
    void setSize(Vec2 size);           // box; capsule: over all, round at the ends of the longer side
    void setPoints(List<Vec2> points); // polygon, local; it may bend inwards
    float radius() const { return halves.x; }
    Vec2 size() const { return halves * 2; }
    const List<Vec2>& points() const { return corners; }

    Rect bounds() const;               // in the world, at this moment
    Vec2 centre() const;
    bool contains(Vec2 world) const;
    Vec2 closest(Vec2 world) const;
    bool overlaps(const Collider& other) const;
    List<Ref<Collider>> touching() const;          // what it overlapped at the last pass and is still on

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

    Vec2 halves{0.5f, 0.5f};
    Vec2 givenSize;
    List<Vec2> corners;
    mutable std::vector<Vec2> worldCorners;
    uint32_t order = 0;                // of making
    uint32_t switchedOn = 0;           // a new number is a new contact
    int place = -1;                    // among those that are on
    int contacts = 0;                  // that name this collider
    bool ended = false;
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
    int place = -1;                    // among those that are on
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
    Vec2 point;
    float distance = 0;
};

class Contacts {
public:
    // Which layers meet, and their names for templates. The game gives its table once, before the first scene.
    static void setLayers(List<std::string> names, const List<std::pair<Layer, Layer>>& meet);
    static Layer layerNamed(std::string_view name);    // throws when there is none
    static const std::string& nameOf(Layer layer);

    // Queries see colliders where they are now, in order of making; the answer holds until the next query. That a collider
    // which is on has changed its layer is seen after the next pass.
    static const List<Collider*>& inCircle(Vec2 centre, float radius, Layers layers);
    static const List<Collider*>& inBox(Vec2 centre, Vec2 size, float degrees, Layers layers);
    static const List<Collider*>& at(Vec2 point, Layers layers);
    static const List<RayHit>& ray(Vec2 from, Vec2 direction, float length, Layers layers);  // by distance; 0 = starts inside

    static void pass();                                // once a step: move bodies, find pairs, tell
    // At the end of a frame, before its dead are freed: who touched them hears the end.
    static void tellDestroyed();
    struct State;
};
