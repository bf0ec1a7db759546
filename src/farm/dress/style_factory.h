#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <string>
#include <vector>

#include "data/style_table.h"
#include "engine/scene/component.h"

namespace tundrel {

class EventArgs;

/// The looks that the player owns.
struct SkinningSave {
    static constexpr const char* Key = "SKSK";
    std::vector<std::string> UnlockedSkins;

    static SkinningSave Load();
    bool Owns(const std::string& skin) const;
    void Unlock(const std::string& skin);  ///< and stores it
};
BOOST_DESCRIBE_STRUCT(SkinningSave, (), (UnlockedSkins))

/// Which look each part of the own farm wears, and what the farm is called. Looks can be tried on: between
/// ActivateChanging and its end the farm shows what SetBaseSkin asks for, and the save knows nothing of it.
class StyleFactory : public engine::Component {
public:
    static inline engine::Ref<StyleFactory> Instance;

    // --- What there is
    struct StyleData {
        std::string SkinName;
        std::string Icon;
        BOOST_DESCRIBE_CLASS(StyleData, (), (SkinName, Icon), (), ())
    };
    struct StyleListData {
        std::string Category;
        std::vector<StyleData> Styles;
        BOOST_DESCRIBE_CLASS(StyleListData, (), (Category, Styles), (), ())
    };
    std::vector<StyleListData> styleDatas;
    std::string GetCategoryBySkinKey(const std::string& skin) const;  ///< "" if there is no such look
    std::string GetIconBySkinKey(const std::string& skin) const;

    static std::string GetStandardItem(const std::string& category);
    /// The look itself, or the standard one for a name that this game doesn't know.
    static std::string KnownSkin(const std::string& category, const std::string& skin);

    // --- What the farm wears
    std::string GetCurrentSelectedSkind(const std::string& category) const;       ///< as it is saved
    bool IsSelected(const std::string& category, const std::string& skin) const;  ///< as it is shown
    void Choose(const std::string& category, const std::string& skin);            ///< for good, and nothing else
    void DressFarm();                                                             ///< each farm scene begins with it

    void ActivateChanging();
    void ConfirmAndSaveStyling();  ///< all that was tried on stays
    void CancelStyling();          ///< all that was tried on goes
    bool IsInBaseSkinning = false;

    void ResetStyles(bool resetData);

private:
    void Created() override;
    void ReadCatalogue();
    void Read();
    void StyleObject(const EventArgs& look);
    const StyleTableSave& Visible() const { return copieForCancel ? *copieForCancel : intiStyles; }

    StyleTableSave intiStyles;                     // one entry for each category
    std::optional<StyleTableSave> copieForCancel;  // while looks are tried on
};

}  // namespace tundrel
