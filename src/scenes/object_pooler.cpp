/*
 * Keeps ready-made copies of effects in one ring for each tag and hands them out in turn. Started
 * fills the rings with inactive copies; SpawnFromPool takes the next one, mends what its last user
 * did to it, starts it anew and may set SwitchOff counting. Hold freezes copies and countdowns
 * alike by the beginning of the tag. Queues point into m_pools and running countdowns refer to
 * their queue, so both must stay where they are after Started.
 */
#include "scenes/object_pooler.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/particles.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<ObjectPooler> s_pooler("ObjectPooler");
const KnownType<RandomEnable> s_random("RandomEnable");

}  // namespace

Ref<ObjectPooler> ObjectPooler::instance;

bool FromText(std::string_view text, ObjectPooler::Pool& pool) {
    pool.tag = NextEntry(text, ':');
    pool.prefab = NextEntry(text, ':');
    // A size below 1 is refused, because SpawnFromPool divides by the number of copies.
    return engine::FromText(text, pool.size) && pool.size > 0;
}

void ObjectPooler::Created() {
    // The first pooler stays; a later one removes its own object and leaves instance alone.
    if (instance) return object().Destroy();
    instance = this;
}

void ObjectPooler::Started() {
    for (const Pool& pool : m_pools) {
        Queue& queue = m_poolDictionary[pool.tag];
        queue = {.pool = &pool};
        for (int i = 0; i < pool.size; ++i) queue.copies.push_back(&MakeCopy(pool, std::size_t(i)));
        queue.switchesOff.resize(queue.copies.size());
    }
    for (const auto& tagged : world::FindByTag("UICamera"))
        if (!m_uiCamera) m_uiCamera = tagged->Get<Camera>();
}

Object& ObjectPooler::MakeCopy(const Pool& pool, std::size_t index) {
    Object& copy = Template(pool.prefab).Copy(&object());
    copy.SetActive(false);
    // What is collected later flies over what was collected before.
    if (pool.tag == "FX_ItemCollect")
        for (const auto& particles : copy.GetAllInChildren<ParticleSystem>(true)) particles->Order = int(index);
    return copy;
}

Ref<Object> ObjectPooler::SpawnFromPool(const std::string& tag, Vec3 position, Quat rotation, float deactivateTimer,
                                        bool useUnscaled) {
    const auto found = m_poolDictionary.find(tag);
    if (found == m_poolDictionary.end()) {
        log::Warning("Pool wiht Tag " + tag + " doesn't exist");
        return nullptr;
    }
    Queue& queue = found->second;
    const std::size_t index = queue.next;
    // With 5 copies the turn goes from 4 back to 0.
    queue.next = (index + 1) % queue.copies.size();

    Ref<Object>& copy = queue.copies[index];
    // The new copy gets the same index, so its drawing order stays that of its slot.
    if (!copy) copy = &MakeCopy(*queue.pool, index);  // it went with somebody whom it followed
    if (copy->Parent() != &object()) {
        copy->SetParent(&object());
        // Under another parent the scale may have changed; the template still has the right one.
        copy->SetScale(Template(queue.pool->prefab).Scale());
    }
    const auto screen = copy->Get<Canvas>();
    if (!screen || !screen->IsOverlay()) {
        copy->SetWorldPosition(position);
        copy->SetWorldRotation(rotation);
    }
    copy->SetActive(false);  // its last turn may not have been ended: it has to begin anew
    copy->SetActive(true);
    // Without this the countdown of the last turn would switch off the copy in the middle of the
    // new one.
    Stop(std::exchange(queue.switchesOff[index], {}));
    if (deactivateTimer != -1) queue.switchesOff[index] = Start(SwitchOff(copy, queue, deactivateTimer, useUnscaled));
    return copy;
}

Routine ObjectPooler::SwitchOff(Ref<Object> copy, const Queue& queue, float seconds, bool useUnscaled) {
    for (float left = seconds; left > 0;) {
        co_await NextFrame();
        // While the queue is held nothing is taken off, so the effect keeps the time it had left.
        if (!queue.isHeld) left -= useUnscaled ? clock::UnscaledDelta() : clock::Delta();
    }
    if (copy) copy->SetActive(false);
}

void ObjectPooler::Hold(std::string_view tags, bool on) {
    for (auto& [tag, queue] : m_poolDictionary) {
        // A queue that is already in the wanted state is passed over.
        if (!tag.starts_with(tags) || std::exchange(queue.isHeld, on) == on) continue;
        for (const auto& copy : queue.copies) {
            if (!copy) continue;
            for (const auto& animator : copy->GetAllInChildren<Animator>(true)) animator->Speed = on ? 0 : 1;
            for (const auto& particles : copy->GetAllInChildren<ParticleSystem>(true)) particles->IsHeld = on;
        }
    }
}

void ObjectPooler::WarmUpPools(Vec3 position) {
    for (const auto& [tag, queue] : m_poolDictionary) SpawnFromPool(tag, position);
}

void RandomEnable::SetState(int index) {
    for (std::size_t i = 0; i < Objects.size(); ++i)
        if (Objects[i]) Objects[i]->SetActive(int(i) == index);
}

}  // namespace tundrel
