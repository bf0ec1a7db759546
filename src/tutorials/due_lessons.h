#pragma once

namespace tundrel {

/// What has come about since the player was here last is taught as soon as he sees his farm: one lesson, the first that
/// is due. Others begin where he does something new; `grep BeginLesson` finds them.
void BeginDueLessons();

}  // namespace tundrel
