#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "data/costs.h"
#include "engine/scene/component.h"

namespace tundrel {

struct FarmnameSave {
    static constexpr const char* Key = "FNS";
    std::string Farmname, OnlineFarmname;
    bool changed = false;  // by the player
};
BOOST_DESCRIBE_STRUCT(FarmnameSave, (), (Farmname, OnlineFarmname, changed))

/// Dresses the farm; there is none outside of it.
class StyleFactory : public engine::Component {
public:
    static engine::Ref<StyleFactory> m_instance;
    using StyleSave = tundrel::StyleSave;

    struct StyleData {
        std::string SkinName;
        bool ExcludeFromBuild = false;
        std::string Icon;
        BOOST_DESCRIBE_CLASS(StyleData, (), (SkinName, ExcludeFromBuild, Icon), (), ())
    };
    struct StyleListData {
        std::string Category;
        std::vector<StyleData> Styles;
        BOOST_DESCRIBE_CLASS(StyleListData, (), (Category, Styles), (), ())
    };
    std::vector<StyleListData> styleDatas;

    static std::string GetFarmName();
    static void SetFarmName(const std::string& name);  ///< at least three letters: the caller has seen to it

private:
    void Created() override { m_instance = this; }
};

}  // namespace tundrel
