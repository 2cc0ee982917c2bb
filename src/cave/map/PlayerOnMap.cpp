#include "cave/map/PlayerOnMap.h"
#include "cave/helper2.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "core/AudioManager.h"
#include "engine/object/Time.h"
#include "engine/ui/CameraDrag.h"
#include <utility>

static const Registered<PlayerOnMap> entry("PlayerOnMap");

static MapThing* frontmostAt(Vec2 at) {
    MapThing* found = nullptr;
    for (MapThing* thing : model().GetFunctionalObjList())
        if (thing->body().contains(at) && (!found || thing->object().position().y < found->object().position().y)) found = thing;
    return found;
}

void PlayerOnMap::started() {
    camera = Camera::main()->object().need<CameraDrag>();
    seenAt = object().position();
    camera->lookAt(seenAt + Vec2{0, 4.5f});
    camera->tapped.listen(*this, "walk", [this](Vec2 at) { tapped(at); });
    constexpr float kGrip = 0.6f;                      // units by which a finger may miss the building
    camera->grabs = [](Vec2 at) -> CameraDrag::Mover {
        const Ref<script_build> placing = model().placing;
        if (placing && distanceTo(placing->body(), at) < kGrip) return [placing](Vec2 by) { if (placing) placing->dragBy(by); };
        return {};
    };
    repeat("near", 0, 0.1f, [this] { ShowSurroundingEventButton(); });
}

// Parts of the view are covered by the panel and buttons below and by the counts above. How far that place lies outside the rest.
static Vec2 beyondClearView(Vec2 at) {
    constexpr float kPanel = 0.36f, kCounts = 0.2f, kSide = 0.06f;  // shares of the view that are covered
    constexpr float kFigure = 2.7f, kName = 0.5f;      // units: the figure's height, and the room of the name at its feet
    const Rect view = Camera::main()->view();
    const Vec2 low = view.low() + Vec2{kSide * view.width, kPanel * view.height + kName}, high = view.high() - Vec2{kSide * view.width, kCounts * view.height + kFigure};
    return at - Vec2{clamp(at.x, low.x, high.x), clamp(at.y, low.y, std::max(low.y, high.y))};
}

void PlayerOnMap::uncover(Vec2 at) {
    if (const Vec2 beyond = beyondClearView(at); beyond != Vec2{}) camera->glideTo(Camera::main()->view().centre() + beyond);
}

// The view follows the figure when a step takes it out of sight, as work does without a tap. It does not come back for a figure
// that was out of sight before: the player has dragged it away.
void PlayerOnMap::frame() {
    const Vec2 at = object().position(), step = at - std::exchange(seenAt, at), beyond = beyondClearView(at);
    // The way outside is no longer than this step, so the figure was in sight before it; 1.01 is for rounding.
    const auto leaves = [](float beyond, float step) { return beyond * step > 0 && std::fabs(beyond) <= std::fabs(step) * 1.01f ? beyond : 0; };
    const Vec2 by{leaves(beyond.x, step.x), leaves(beyond.y, step.y)};
    if (by != Vec2{}) camera->lookAt(Camera::main()->view().centre() + by);
}

void PlayerOnMap::tapped(Vec2 at) {
    script_npc& player = object().need<script_npc>();
    constexpr double kAfterDrag = 1;                   // seconds in which a touch is hardly meant as a tap
    if (model().placing || player.CarriedItem || Time::real() - camera->lastDragged < kAfterDrag) return;
    MapThing* thing = frontmostAt(at);
    if (thing && thing->object().get<script_build>()) AudioManager::PlayUISound("builder_selectB");
    model().setNearOBJ(thing ? &thing->object() : nullptr);
    nearObjLock = thing != nullptr;
    if (thing && player.IsWorkCounting) return uncover(thing->door());  // he works on; only a tap on the ground ends that
    player.WalkRest();
    if (model().EditMode) return;                      // he stays where he is while one builds
    player.path->StartNewPath(thing ? thing->door() : at, [this, &player] {
        player.play("stand");
        nearObjLock = false;
        byPond = std::ranges::any_of(model().ponds, [this](const Rect& pond) { return distanceTo(pond, object().position()) <= 2; });
    });
    uncover(player.path->destination());
}

void PlayerOnMap::ShowSurroundingEventButton() {
    constexpr float kReach = 1.5f;
    if (model().EditMode) return;
    const Vec2 at = object().position();
    const List<Ref<Object>> now = helper2::SearchObj(object(), kReach);
    if (now == OBJInRangeList) return;
    Object* near = model().NearOBJ();
    if (near && OBJInRangeList.contains(near) && !now.contains(near)) near = nullptr;  // he has left it
    OBJInRangeList = now;
    if (nearObjLock && model().NearOBJ()) return;
    const auto far = [at](const Object& thing) { return distanceTo(thing.need<MapThing>().ground(), at); };
    for (const Ref<Object>& thing : now)
        if (!near || far(*thing) < far(*near)) near = thing.get();
    model().setNearOBJ(near);
}
