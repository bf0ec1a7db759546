#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace engine::app {

/// What the command line asks for.
struct Options {
    bool headless = false;
    std::filesystem::path script;  ///< steps to play, see script.h
    std::string scene;             ///< opened in place of the game's first one
    std::filesystem::path home;  ///< where everything is stored; by default the system's folder for the player's files
    std::filesystem::path contactSheet;  ///< a picture of all drawings is written there, instead of a game
    std::filesystem::path screens;       ///< a picture of each panel is written into this folder, instead of a game
    std::string server;                  ///< address of the one that players share; empty: the game has its own
    std::string language;                ///< of these pictures or steps, such as "de"
    int width = 1280;
    int height = 720;
    bool help = false;
};

/// Throws std::invalid_argument with a line that can be shown as it is.
Options ReadOptions(const std::vector<std::string>& arguments);
const char* Help();

}  // namespace engine::app
