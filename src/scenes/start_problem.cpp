#include "scenes/start_problem.h"

#include <optional>
#include <system_error>

#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "engine/app/system.h"
#include "engine/base/error_file.h"
#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "game/game_data_manager.h"

namespace tundrel {

static const auto known = engine::KnownType<StartProblem>().Call<&StartProblem::Leave>();

static std::optional<SavingPause> s_pause;
static const engine::world::OnReset s_onReset([] { s_pause.reset(); });

static std::string LookForProblem() {
    try {
        engine::app::ClaimHomeFolder();
        engine::log::KeepErrors(engine::app::HomeFolder() / "errors.txt");
        return FileBasedPrefs::IsUnreadable() ? "FarmIsUnreadable" : "";
    } catch (const std::system_error& problem) {
        engine::log::Error(problem.what());
        return problem.code() == std::errc::operation_would_block ? "FarmIsOpen" : "FarmHasNoPlace";
    } catch (const std::exception& problem) {
        engine::log::Error(problem.what());
        return "FarmHasNoPlace";
    }
}

std::string StartProblem::Find() {
    const auto problem = LookForProblem();
    if (!problem.empty()) s_pause.emplace();  // what lies there is not ours to change
    return problem;
}

void StartProblem::Created() {
    GameDataManager::SetLocaKeyByCode(OptionsSettings::ForThisDevice().Language);
    m_title->SetText(LocaHelper::GetFeedbackMessageHeader(Message));
    m_words->SetText(LocaHelper::GetFeedbackMessageText(Message));
}

void StartProblem::Leave() { engine::app::Quit(); }

}  // namespace tundrel
