#include "core/loading_progress.h"

#include <numeric>

namespace tundrel {

template <class Answer>
static std::optional<Answer> Ask(const std::function<std::optional<Answer>()>& mode) {
    return mode ? mode() : std::nullopt;
}

LoadingProgress::Source LoadingProgress::TalentShow, LoadingProgress::Trading, LoadingProgress::Characters,
    LoadingProgress::Grids;

bool LoadingProgress::CanSaveState() {
    const auto show = Ask(TalentShow);
    const auto match = Ask(Trading);
    const auto farm = Ask(IsFarmLoadedAndStyled);
    if (show) {
        if (!show->IsComplete()) return false;
    } else if (match) {
        if (!match->IsComplete()) return false;
    } else if (farm && !*farm) {
        return false;
    }
    return show || match || farm || !IsFarmLoadedAndStyled;
}

BarElement LoadingProgress::GetSceneLoadingBarElement() {
    const float bundle = Scene ? Scene->BundleProgress() : -1;
    return {"", "Scene", bundle < 0 ? -1 : 0.5f * bundle + 0.5f * Scene->SceneProgress()};
}

BarElement LoadingProgress::GetSceneObjectBarElement() {
    const auto objects = Scene ? Scene->ObjectProgress() : std::vector<float>();
    const float sum = std::accumulate(objects.begin(), objects.end(), 0.0f);
    return {"", "SceneObject", objects.empty() ? 0 : sum / float(objects.size())};
}

BarElement LoadingProgress::GetObjectBarElement() {
    const auto share = [](const Source& source) {
        const auto elements = source ? source() : std::nullopt;
        return elements ? std::optional(elements->Share()) : std::nullopt;
    };
    for (const auto& mode : {TalentShow, Trading})
        if (const auto loaded = share(mode)) return {"", "Object", *loaded};
    return {"", "Object", 0.5f * share(Characters).value_or(0) + 0.5f * share(Grids).value_or(0)};
}

}  // namespace tundrel
