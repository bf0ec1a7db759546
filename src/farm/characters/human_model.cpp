#include "farm/characters/human_model.h"

#include "engine/scene/type.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"

namespace tundrel {

static const engine::KnownType<HumanModel> known;

static uint WornBy(const Worker& worker) {
    uint sum = 0;
    for (const auto& slot : worker.Equipment().EquipSlots) sum = sum * 31 + slot.DynID;
    return sum;
}

void HumanModel::SkinHuman(const engine::Shared<Worker>& worker, HumanType humanType) {
    m_worker = worker;
    if (!selectedHuman) {
        const auto body = worker->GetSkinning().Gender == 0 ? MaleObject : WomanObject;
        m_kind = humanType;
        Dress(*body);
        ShowBody(*body);
        Animator()->SetInt("Holds", body->Holds);
    } else {
        m_worn = WornBy(*worker);
    }
    m_elements.Collect(*selectedHuman, BlobShadow);
    if (IsBodyOf(*worker)) Frame();
}

void HumanModel::Dress(HumanObject& body) {
    const auto& data = ItemFactory::Instance->data;
    const auto& skins = m_worker->GetSkinning().Gender == 0 ? data.MaleSkins : data.WomanSkins;
    body.SkinHuman(*m_worker, skins.at(std::size_t(m_kind)), m_kind);
    m_worn = WornBy(*m_worker);
}

void HumanModel::SkinBoss(int number) {
    MaleObject->SkinBoss(number);
    ShowBody(*MaleObject);
    Animator()->SetInt("Boss", number);
    m_elements.Collect(*selectedHuman, BlobShadow);
}

void HumanModel::ShowBody(HumanObject& body) {
    WomanObject->object().SetActive(false);
    MaleObject->object().SetActive(false);
    selectedHuman = &body.object();
    selectedHuman->SetActive(true);
    if (const auto animator = Animator()) animator->KeepsState = true;
}

engine::Ref<engine::Animator> HumanModel::Animator() const {
    return selectedHuman ? selectedHuman->Get<engine::Animator>() : nullptr;
}

void HumanModel::SetAnimationMoveSpeed(float speed) {
    const auto animator = Animator();
    if (!animator) return;
    ResetAllAnimation();
    animator->SetFloat("Speed", speed);
}

void HumanModel::ResetAllAnimation() {
    const auto animator = Animator();
    if (!animator) return;
    animator->SetFloat("Speed", 0);
    for (const char* pose :
         {"IsThinking",       "IsWorking",   "IsKitchen1",  "IsKitchen2",   "IsBoothWorkshop2", "IsOnlineShop1",
          "IsOnlineShop2",    "IsKnittery1", "IsKnittery2", "IsStitchery1", "IsStitchery2",     "IsBoothShowcase1",
          "IsBoothShowcase2", "IsToolbox",   "IsBoothWork", "IsUniversal1", "IsUniversal2",     "IsUniversal3",
          "IsUniversal4",     "IsTailor1",   "IsTailor2",   "IsLumber1",    "IsLumber2",        "IsResearch1",
          "IsResearch2",      "IsDeco1",     "IsDeco2",     "IsSpindle1",   "IsSpindle2",       "IsMetal1",
          "IsMetal2",         "IsMetal3",    "IsWaving"})
        animator->SetBool(pose, false);
}

void HumanModel::Trigger(const char* animation) {
    if (const auto animator = Animator()) animator->SetTrigger(animation);
}

void HumanModel::Started() {
    if (const auto animator = Animator()) FallOutOfStep(*animator);
}

void HumanModel::Frame() {
    if (selectedHuman && m_worker && WornBy(*m_worker) != m_worn) Dress(*selectedHuman->Get<HumanObject>());
    if (!selectedHuman || m_entry) return;
    if (DraworderManager::Instance) {
        if (!m_worker && InitOnDefault) {
            m_worker =
                std::make_shared<Worker>(0, std::string(Worker::WORKER), HumanSkinning{}, InventoryOwner::Me, false);
            m_worker->SetSpawnedMesh(&object());
        }
        if (m_worker) m_entry.Register(m_worker);
        return;
    }
    m_elements.Collect(*selectedHuman, {});
    m_elements.SetOrderByDepth(object().WorldPosition().z, 1000);
}

void HumanModel::SetDrawOrder(int& counter) {
    if (selectedHuman) m_elements.Collect(*selectedHuman, BlobShadow);
    m_elements.SetOrder(counter);
}

}  // namespace tundrel
