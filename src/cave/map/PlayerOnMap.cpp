#include "cave/map/PlayerOnMap.h"
#include "cave/helper2.h"
#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "core/AudioManager.h"
#include "engine/object/Time.h"
#include "engine/ui/CameraDrag.h"

static const Registered<PlayerOnMap> entry("PlayerOnMap");

static MapThing* frontmostAt(Vec2 at) {
    MapThing* found = nullptr;
    for (MapThing* thing : model().GetFunctionalObjList())
        if (thing->body().contains(at) && (!found || thing->object().position().y < found->object().position().y)) found = thing;
    return found;
}

void PlayerOnMap::started() {
    camera = Camera::main()->object().need<CameraDrag>();
    camera->lookAt(object().position() + Vec2{0, 4.5f});
    camera->tapped.listen(*this, "walk", [this](Vec2 at) { tapped(at); });
    constexpr float kGrip = 0.6f;                      // a finger may miss it by so much
    camera->grabs = [](Vec2 at) -> CameraDrag::Mover {
        const Ref<script_build> placing = model().placing;
        if (placing && distanceTo(placing->body(), at) < kGrip) return [placing](Vec2 by) { if (placing) placing->dragBy(by); };
        return {};
    };
    repeat("near", 0, 0.1f, [this] { ShowSurroundingEventButton(); });
}

// What was tapped, and who goes there, stand clear of the panel and the buttons at the lower edge.
void PlayerOnMap::uncover(const MapThing& thing) {
    constexpr float kCovered = 0.36f;                  // of the view's height
    const Rect view = Camera::main()->view();
    const float feet = std::min(thing.door().y, thing.ground().y) - 0.5f, below = view.y + kCovered * view.height - feet;
    if (below > 0) camera->glideTo(view.centre() - Vec2{0, below});
}

void PlayerOnMap::tapped(Vec2 at) {
    script_npc& player = object().need<script_npc>();
    if (model().placing || player.CarriedItem || Time::real() - camera->lastDragged < 1) return;
    MapThing* thing = frontmostAt(at);
    if (thing && thing->object().get<script_build>()) AudioManager::PlayUISound("builder_selectB");
    model().setNearOBJ(thing ? &thing->object() : nullptr);
    nearObjLock = thing != nullptr;
    if (thing) uncover(*thing);
    if (thing && player.IsWorkCounting) return;
    player.WalkRest();
    if (model().EditMode) return;
    player.path->StartNewPath(thing ? thing->door() : at, [this, &player] {
        player.play("stand");
        nearObjLock = false;
        byPond = std::ranges::any_of(model().ponds, [this](const Rect& pond) { return distanceTo(pond, object().position()) <= 2; });
    });
}

void PlayerOnMap::ShowSurroundingEventButton() {
    constexpr float kReach = 1.5f;
    if (model().EditMode) return;
    const Vec2 at = object().position();
    const List<Ref<Object>> now = helper2::SearchObj(object(), kReach);
    if (now == OBJInRangeList) return;
    Object* near = model().NearOBJ();
    if (near && OBJInRangeList.contains(near) && !now.contains(near)) near = nullptr;
    OBJInRangeList = now;
    if (nearObjLock && model().NearOBJ()) return;
    const auto far = [at](const Object& thing) { return distanceTo(thing.need<MapThing>().ground(), at); };
    for (const Ref<Object>& thing : now)
        if (!near || far(*thing) < far(*near)) near = thing.get();
    model().setNearOBJ(near);
}
