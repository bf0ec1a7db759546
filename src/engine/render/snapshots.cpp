/*
 * Keeps a queue of drawings and runs the oldest at each call of TakeSnapshot. The functions share
 * the queue in Waiting, which a reset of the world empties.
 */
#include "engine/render/snapshots.h"

#include <algorithm>
#include <deque>

#include "engine/base/log.h"
#include "engine/render/painter.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

struct Request {
    std::string key;
    std::function<void()> draw;
};

std::deque<Request>& Waiting() {
    static std::deque<Request> waiting;
    static const world::OnReset onReset([] { waiting.clear(); });
    return waiting;
}

}  // namespace

void snapshots::Queue(const std::string& key, std::function<void()> draw) {
    // A key that waits already gets the new drawing but keeps its place in the queue.
    auto found = std::ranges::find(Waiting(), key, &Request::key);
    if (found != Waiting().end())
        found->draw = std::move(draw);
    else
        Waiting().push_back({key, std::move(draw)});
}

void snapshots::Cancel(const std::string& key) {
    std::erase_if(Waiting(), [&](const Request& request) { return request.key == key; });
}

bool snapshots::IsWaiting(const std::string& key) {
    return std::ranges::find(Waiting(), key, &Request::key) != Waiting().end();
}

void TakeSnapshot() {
    if (Waiting().empty()) return;
    // Taken out before it runs, so that a drawing can queue its own key again.
    Request next = std::move(Waiting().front());
    Waiting().pop_front();
    Guarded("snapshot", next.draw);
}

}  // namespace engine
