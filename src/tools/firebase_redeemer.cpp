/*
 * Swaps the current save for one read from a text file in the game's home folder, after writing
 * the current one to a numbered file there. The handler passes the text of the field to Import,
 * which answers with an empty string on success and otherwise with the reason, ready to be shown.
 */
#include "tools/firebase_redeemer.h"

#include <filesystem>

#include "core/file_based_prefs.h"
#include "engine/app/system.h"
#include "engine/data/files.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "tools/tool_scene.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<FirebaseRedeemer>().Call<&FirebaseRedeemer::ConvertDataToSave>();

static std::filesystem::path NextOldSave() {
    // The first number without a file is taken: with 1 and 2 there, the name ends in 3.txt, and
    // earlier copies stay.
    for (int number = 1;; ++number) {
        const auto file = app::HomeFolder() / (FirebaseRedeemer::OldSave + std::to_string(number) + ".txt");
        if (!std::filesystem::exists(file)) return file;
    }
}

void FirebaseRedeemer::Created() { ConvertingSaveFile->SetText("saveData.txt"); }

void FirebaseRedeemer::ConvertDataToSave() {
    const std::string file = ConvertingSaveFile->GetText();
    ToolScene::Instance->SetMaySave(true);
    const std::string problem = Import(file);
    ToolScene::Instance->SetMaySave(false);
    if (problem.empty())
        ToolScene::Say("The farm of " + file + " is yours now.");
    else
        ToolScene::Refuse("Your farm stays as it is: " + problem);
}

std::string FirebaseRedeemer::Import(const std::string& fileName) {
    // A plain name equals its own last path part; "a/b.txt" is refused because that part is
    // "b.txt". The two dot names pass this comparison and need their own check.
    if (fileName.empty() || std::filesystem::path(fileName).filename() != fileName || fileName == "." ||
        fileName == "..")
        return "the file lies in " + app::HomeFolder().string() + ", so it is named without a folder";
    try {
        auto save = FileBasedPrefs::GetFileFromString(ReadFile(app::HomeFolder() / fileName));
        if (!save) return fileName + " is not a whole save";
        if (FileBasedPrefs::IsUnreadable()) return "it can't be opened now, so it can't be kept either";
        // The copy comes first: an exception here reaches the catch before ApplySaveGame has
        // touched the inventory.
        ReplaceFile(NextOldSave(), FileBasedPrefs::GetFileToString());
        Inventory::Instance().ApplySaveGame(std::move(*save));
    } catch (const std::exception& error) {
        return error.what();
    }
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::WaitForWriter();
    return FileBasedPrefs::HasFailed() ? "the new save could not be written" : "";
}

}  // namespace tundrel
