#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

namespace engine {

/// The whole file. Throws std::system_error if it is missing or can't be read.
std::string ReadFile(const std::filesystem::path& file);

/// The bytes take the place of the file in one step: whoever reads it, even after a power cut, finds the old ones or
/// the new ones, whole. Makes its folder. Throws std::system_error and leaves the old file if there is no room.
void ReplaceFile(const std::filesystem::path& file, std::string_view bytes);

/// For files that the game can do without: what goes wrong is only logged.
std::string LoadFile(const std::filesystem::path& file);  ///< nothing when there is none, or it can't be read
bool StoreFile(const std::filesystem::path& file, std::string_view bytes);  ///< false if it failed

/// A file that can't be read now may be whole all the same: nothing ever takes its place, it only gets the name
/// "....damaged". Nothing happens to an empty one.
void MoveAside(const std::filesystem::path& file);

/// Writes files in the background, one after the other. Of several versions of one file that wait, only the last
/// counts.
class FileWriter {
public:
    ~FileWriter() { Wait(); }

    /// `bytes` is called in the background and must hold all it needs; so is `done`, with the reason if it failed.
    void Write(const std::filesystem::path& file, std::function<std::string()> bytes,
               std::function<void(const std::string& failure)> done);
    /// Returns when everything is on the disk, or has failed.
    void Wait();

private:
    struct Job {
        std::filesystem::path file;
        std::function<std::string()> bytes;
        std::function<void(const std::string&)> done;
    };
    void Work();

    std::mutex m_mutex;
    std::deque<Job> m_jobs;
    std::thread m_worker;  // lives only while there is something to write
    bool m_isWorking = false;
};

}  // namespace engine
