#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <vector>

#include "economy/progress_manager.h"
#include "farm/jobs/process_manager.h"
#include "tutorials/tutorial_manager.h"

namespace tundrel {

struct ProcessElement {
    IDRef iDRef;
    std::vector<ProcessManager::TimeCallLockProcess> timeCallLockProcesses;
};
BOOST_DESCRIBE_STRUCT(ProcessElement, (), (iDRef, timeCallLockProcesses))

struct ProcessInit {
    std::vector<ProcessElement> processElements;
};
BOOST_DESCRIBE_STRUCT(ProcessInit, (), (processElements))

struct ProgressElement {
    int BiomIndex = 0, LevelIndex = 0;
};
BOOST_DESCRIBE_STRUCT(ProgressElement, (), (BiomIndex, LevelIndex))

struct ProgressInit {
    ProgressElement CurrentLevel;
};
BOOST_DESCRIBE_STRUCT(ProgressInit, (), (CurrentLevel))

/// Where a new game begins, if not at the very beginning: newgame/OverrideSavegameReset.
struct OverrideSavegameReset {
    tundrel::ProcessInit ProcessInit;
    tundrel::ProgressInit ProgressInit;
    tundrel::TutorialSave TutorialSave;

    ProgressProfil GetProgressProfil() const;
    static std::optional<OverrideSavegameReset> Load();
};
BOOST_DESCRIBE_STRUCT(OverrideSavegameReset, (), (ProcessInit, ProgressInit, TutorialSave))

}  // namespace tundrel
