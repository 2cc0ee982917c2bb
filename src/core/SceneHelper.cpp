/*
 * Helpers that load bundles, run delayed actions, fill or empty parent objects and animate a
 * number in a text. Pooled objects come from FactroyManager and go back through its Despawn; cells
 * and effects are placed under their parent in the same way. The two tasks suspend while they wait
 * and act only after that.
 */
#include "core/SceneHelper.h"
#include "core/FactroyManager.h"
#include "engine/base/Log.h"
#include "engine/object/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"

static const Registered<deleteZhuxianJianButtle> markerEntry("deleteZhuxianJianButtle");

// The path and the action are taken by value because the task still uses them after the wait, when
// the caller's own may be gone. An empty action is allowed here.
Task Helper::WebRequestLoadAB2(Component&, std::string uriPath, std::function<void(Bundle)> loadABFinishedAction) {
    Log::debug("loadAB2:" + uriPath);
    const Bundle bundle = Bundle::open(uriPath);
    const bool loaded = co_await bundle.loading();
    if (!loaded) Log::error(uriPath + "/ERROR/there is no such bundle");
    Log::debug("loadAB2:" + uriPath + (loaded ? "成功" : "失败"));
    if (loaded && loadABFinishedAction) loadABFinishedAction(bundle);
}

Task Helper::DelayToInvoke(Component&, std::function<void()> action, float delaySeconds) {
    co_await seconds(delaySeconds);
    // Called without a check, so the action must not be empty.
    action();
}

void Helper::RemoveAllChildren(Object& parent) {
    parent.eachChild([](Object& child) { child.destroy(); });
}

void Helper::RemoveAllChildrenPool(Object& parent) {
    parent.eachChild([](Object& child) { FactroyManager::Despawn(child); });
}

// Resets position and scale after the move, so that what the object had before does not show under
// the new parent. Its angle is left alone.
static void put(Object& thing, Object& parent) {
    thing.moveTo(&parent, Object::Keep::Local);
    thing.setLocalPosition({});
    thing.setLocalScale(1);
}

Object* Helper::addPrefabitem(std::string_view prefabName, Object& parent) {
    Object* item = FactroyManager::CreactUIPrefab(prefabName);
    if (item) put(*item, parent);
    return item;
}

void Helper::clearSkillButtle(Object& skillPre) {
    skillPre.eachChild([](Object& child) {
        // Looks at direct children only; a marker deeper down does not keep its branch.
        if (!child.get<deleteZhuxianJianButtle>()) FactroyManager::Despawn(child);
    });
}

static void showEffect(std::string_view name, Object& parent) {
    Object* effect = FactroyManager::CreactSkillBullet(name, {}, 0, true);  // true: of the hero's side
    if (!effect) return;
    put(*effect, parent);
    FactroyManager::Despawn(effect, 0.9f);  // s
}
void Helper::showAddHpFx(Object& parent) { showEffect("bullet_41403", parent); }
void Helper::showAddFeiJian(Object& parent) { showEffect("bullet_40910_4", parent); }

void Helper::IncreaseAnim(Text& text, int type, int startValue, int targetValue) {
    const Ref<Text> shown = text;
    const auto show = [shown, type, targetValue](float value) {  // ends on the exact number: a float rounds large ones
        // On the way the value is rounded down, so 12.7 shows 12. A float can't hold 16777217 and
        // makes it 16777216, so on arrival the whole number itself is written.
        const int now = value == float(targetValue) ? targetValue : toInt(std::floor(value));
        shown->set((type == 1 ? "+" : "") + std::to_string(now));
    };
    numberTo(text.object(), "IncreaseAnim", [startValue] { return float(startValue); }, float(targetValue), 0.8f, show).realTime();
}

bool isPadUI() {
    const Vec2 screen = Canvas::screenSize();
    // 1920 by 1080 gives 1.78 and counts as a pad, 2400 by 1080 gives 2.22 and does not; exactly 2
    // does not either.
    return screen.x / screen.y < 2;
}
void logScreenSize() {
    const Vec2 screen = Canvas::screenSize();
    Log::debug("屏幕分辨率:" + std::to_string(toInt(screen.x)) + "-" + std::to_string(toInt(screen.y)));
}
