#include "scenes/curtain_call.h"

#include <utility>

#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "scenes/curtain.h"
#include "scenes/first_picture.h"

namespace tundrel {

using namespace engine;

static const KnownType<CurtainCall> known;

void CurtainCall::Created() {
    SceneCover::Created();
    Start(Shut());
}

Routine CurtainCall::Shut() {
    constexpr double Patience = 3;
    TouchSounds::Play("whoosh");
    m_curtain->Close();
    co_await RealSeconds(Curtain::CloseSeconds);
    m_cover.emplace();
    m_isClosing = false;
    if (const auto call = std::exchange(m_waiting, nullptr)) call();
    co_await RealSeconds(Patience);
    if (m_cover) m_picture->SetActive(true);
}

Routine CurtainCall::Leave() {
    if (const auto picture = m_picture->Get<FirstPicture>(); m_picture->IsActive()) co_await picture->Leave();
    m_picture->SetActive(false);
    while (!device::IsReadyToUncover()) co_await NextFrame();
    m_cover.reset();
    Instance = nullptr;
    TouchSounds::Play("whoosh_2");
    m_curtain->Open(0.01f);
    co_await RealSeconds(Curtain::OpenSeconds);
}

}  // namespace tundrel
