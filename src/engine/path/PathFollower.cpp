/*
 * Leads an object from corner to corner and tells once of its arrival: walkTo() sets goal and
 * corners, replan() takes new corners from the grid, step() uses them up.
 */
#include "engine/path/PathFollower.h"
#include "engine/object/Time.h"
#include <utility>

void PathFollower::walkTo(Vec2 to, std::function<void()> arrived) {
    goal = to;
    arrival = std::move(arrived);
    corners = {to};
    replan();
}

void PathFollower::replan() {
    if (!walking() || !grid) return;
    corners = grid->plan(object().position(), goal);
    if (corners.empty()) corners = {object().position()};  // so that the next step still tells of the arrival
}

void PathFollower::halt() {
    corners.clear();
    arrival = {};
}

Vec2 PathFollower::heading() const { return walking() ? (corners[0] - object().position()).unit() : Vec2{}; }

void PathFollower::step() {
    if (!walking()) return;
    Vec2 at = object().position();
    for (float left = maxSpeed * Time::kStep; walking();) {  // left: how far it may still go in this step
        const float far = (corners[0] - at).length();
        if (far > left) return object().setPosition(at + (corners[0] - at) * (left / far));
        at = corners[0];
        left -= far;
        corners.removeAt(0);
    }
    object().setPosition(at);
    // Taken out before it runs, as it may call walkTo() and so set a new arrival, which clearing
    // afterwards would lose.
    if (const auto arrived = std::exchange(arrival, {})) arrived();
}
