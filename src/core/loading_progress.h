#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/ref.h"

namespace tundrel {

/// One share of the loading bar.
struct BarElement {
    std::string Message, Tag;
    float Percentage = 0;  ///< 0 to 1; -1 when it has not begun
};

/// What a scene says about its own loading. The scene's loader object is one of these.
class SceneLoading {
public:
    virtual ~SceneLoading() = default;
    virtual bool AllIsLoaded() const = 0;
    virtual float BundleProgress() const = 0;  ///< of the scene's own bundle; -1 while there is none
    virtual float SceneProgress() const = 0;
    virtual std::vector<float> ObjectProgress() const = 0;  ///< of each bundle that the scene needs besides
};

/// How far the game is with loading, for the bar and for whoever has to wait.
struct LoadingProgress {
    static inline engine::Ref<SceneLoading> Scene;

    /// What a part of the game has to load, and what of it is there. None while that part does not run.
    struct Elements {
        std::vector<std::string> required;
        std::vector<std::string> loaded;
        float Share() const { return required.empty() ? 0 : float(loaded.size()) / float(required.size()); }
        bool IsComplete() const { return !required.empty() && required.size() == loaded.size(); }
    };
    /// Each part of the game sets its own once.
    using Source = std::function<std::optional<Elements>()>;
    static Source TalentShow, Trading, Characters, Grids;

    /// Set by whoever dresses the farm; none while there is no farm on the screen.
    static inline std::function<std::optional<bool>()> IsFarmLoadedAndStyled;
    /// ... and are all there who live on it? Also true without a farm.
    static inline std::function<bool()> IsFarmPeopled;
    static bool IsFarmReady() { return IsFarmLoadedAndStyled && IsFarmLoadedAndStyled().value_or(false); }
    /// May the game be saved now? Not while a match or the farm is still being put together.
    static bool CanSaveState();

    static bool AllIsLoaded() { return Scene && Scene->AllIsLoaded(); }
    static BarElement GetSceneLoadingBarElement();
    static BarElement GetSceneObjectBarElement();
    static BarElement GetObjectBarElement();
};

}  // namespace tundrel
