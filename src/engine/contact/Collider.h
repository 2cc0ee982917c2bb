#pragma once
#include "engine/object/Object.h"

// Colliders overlap; nothing pushes (but static walls). Contacts are told after each step's movement, in order of
// making, to the components of both objects and of the nearest Body above each.
class Collider : public Component {
public:
    enum class Shape : uint8_t { Circle, Box, Capsule, Polygon };

    Shape shape = Shape::Circle;
    Vec2 offset;                       // local
    bool wall = false;                 // pushes out the moving bodies it meets

    void setRadius(float radius);      // a size of 0 switches it off
    void setSize(Vec2 size);           // box; capsule: whole length and thickness
    void setPoints(List<Vec2> points); // polygon, local
    float radius() const { return halves.x; }
    Vec2 size() const { return halves * 2; }
    const List<Vec2>& points() const { return corners; }

    Rect bounds() const;               // in the world, at this moment
    Vec2 centre() const;
    bool contains(Vec2 world) const;
    Vec2 closest(Vec2 world) const;
    bool overlaps(const Collider& other) const;
    List<Ref<Collider>> touching() const;          // what it overlapped at the last pass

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

private:
    friend class Contacts;
    Vec2 halves{0.5f, 0.5f};
    Vec2 givenSize;
    List<Vec2> corners;
    uint32_t switchedOn = 0;           // a new number is a new contact
    int place = -1;
};
bool nameToValue(std::string_view text, Collider::Shape& shape);

// Moves its object by a velocity, and is where the contacts of the colliders below it are told.
class Body : public Component {
public:
    static constexpr int rank = Rank::Movers;
    Vec2 velocity;                     // units a second
    bool fixed = false;                // walls never push it

    static void fields(auto& self, auto&& field) { field("velocity", self.velocity); field("fixed", self.fixed); }
    void shown() override;
    void hidden() override;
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

    // Queries see colliders where they are now, triggers too; the answer holds until the next query. Nearest last
    // is not promised: order of making.
    static const List<Collider*>& inCircle(Vec2 centre, float radius, Layers layers);
    static const List<Collider*>& inBox(Vec2 centre, Vec2 size, float degrees, Layers layers);
    static const List<Collider*>& at(Vec2 point, Layers layers);
    static const List<RayHit>& ray(Vec2 from, Vec2 direction, float length, Layers layers);  // by distance

    static void pass();                                // once a step: move bodies, find pairs, tell
};
