#pragma once

namespace tundrel {

struct TutorialSave;

/// Older games numbered their guided steps otherwise. Turns such a record into one of today.
void RenumberTutorials(TutorialSave& save);

/// What becomes of an older save at the start of the game.
enum class OldSave { Current, Converted, Abandoned };

/// Brings the record of guided steps up to date. A save that never got past the first ones is abandoned: the caller
/// begins a new game. rootStarted: old saves may be abandoned at all.
OldSave MigrateTutorialSave(bool rootStarted);
void BringSaveUpToDate(bool rootStarted);  ///< that, and the new game

}  // namespace tundrel
