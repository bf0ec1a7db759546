#pragma once

#include <string>

#include "engine/ui/text_input.h"

namespace tundrel {

/// A save as text, as the cloud keeps it, takes the place of the developer's own. The old one stays beside it in the
/// same form, so that it can be brought back the same way.
class FirebaseRedeemer : public engine::Component {
public:
    void ConvertDataToSave();  ///< from the file that the field names
    /// From a file in the game's home. Says why it could not be, and then the old save stands.
    static std::string Import(const std::string& fileName);

    static constexpr const char* OldSave = "saveData.before-import-";  ///< with a number and .txt

private:
    void Created() override;

    engine::Ref<engine::TextInput> ConvertingSaveFile;
    BOOST_DESCRIBE_CLASS(FirebaseRedeemer, (engine::Component), (), (), (ConvertingSaveFile))
};

}  // namespace tundrel
