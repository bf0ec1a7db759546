#pragma once

#include <functional>

#include "engine/base/shared.h"
#include "engine/input/picking.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/object.h"
#include "visitors/applicant.h"
#include "visitors/special_base_event.h"

namespace tundrel {

class HumanModel;
class Worker;

/// Where an applicant stands at the gate, with the sign over his head.
class HireHumanObject : public engine::Component {
public:
    void InitHuman(std::function<void(HumanModel& model)> afterLoad);  ///< once the figure is there
    void SetMark(bool professional);
    bool IsUnder(const engine::Ray& tap) const { return m_humanModel && OverrideCollider->Hit(tap); }
    engine::Vec3 FeetPosition() const { return SpawnTransform->WorldPosition(); }

private:
    void Shown() override { Start(Wave()); }
    engine::Routine Wave();

    engine::Ref<engine::SpriteRenderer> renderer;
    std::string NormalImage, ProfessionalImage;
    engine::Ref<engine::Object> SpawnTransform;
    engine::Ref<engine::BoxCollider> OverrideCollider;
    engine::Ref<HumanModel> m_humanModel;

    BOOST_DESCRIBE_CLASS(HireHumanObject, (engine::Component), (), (),
                         (renderer, NormalImage, ProfessionalImage, SpawnTransform, OverrideCollider))
};

/// Somebody at the gate would like to work here.
class HumanHireSpecialEvent : public SpecialBaseEvent {
public:
    std::string GetSerializedType() const override;
    std::string GetSerializedInformation() const override { return m_offer.ToText(); }
    void SetEventDeSerializedInformation(const std::string& information) override;
    void InitSpecialEvent(bool Created) override;
    bool CheckEventClick(const engine::Camera& mainCamera) override;
    void EventAction() override;
    void ReleaseEvent() override;
    void TriggerEventState(const EventArgs& answer) override;
    void Show(bool on) override;

    const Applicant& Offer() const { return m_offer; }

private:
    void Created() override;
    void InitEvent();
    static void MoveSpawnedHuman(const engine::Shared<Worker>& worker);

    Applicant m_offer;
    engine::Shared<Worker> m_worker;  // whom the sheet shows; not one of the farm
    engine::Ref<HireHumanObject> spawnedObject;

    BOOST_DESCRIBE_CLASS(HumanHireSpecialEvent, (SpecialBaseEvent), (), (), ())
};

}  // namespace tundrel
