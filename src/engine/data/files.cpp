/*
 * Reads files whole and replaces them by way of a ".new" file that is renamed over the old one.
 * LoadFile and StoreFile run ReadFile and ReplaceFile inside Guarded, which logs what they throw.
 * FileWriter queues jobs under a mutex for a worker thread that passes them one by one to
 * ReplaceFile; the thread ends when the queue is empty, and a later Write starts another.
 */
#include "engine/data/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <system_error>
#include <utility>

#include "engine/base/log.h"

namespace engine {

namespace {

// Takes its reason from errno, so it has to come right after the failed call.
[[noreturn]] void Fail(const std::filesystem::path& file) {
    throw std::system_error(errno, std::generic_category(), file.string());
}

/// An open file that closes itself.
class Handle {
public:
    Handle(const std::filesystem::path& file, int flags)
        : m_file(file), m_number(open(file.c_str(), flags | O_CLOEXEC, 0600)) {
        if (m_number < 0) Fail(file);
    }
    ~Handle() { close(m_number); }
    Handle(const Handle&) = delete;

    std::size_t Read(char* buffer, std::size_t size) {
        for (;;) {
            const auto count = read(m_number, buffer, size);
            if (count >= 0) return std::size_t(count);
            if (errno != EINTR) Fail(m_file);
        }
    }
    void Write(std::string_view bytes) {
        // One write may take only part of the bytes: what it took is cut off and the rest goes
        // round again, as it does after an interrupting signal.
        while (!bytes.empty()) {
            const auto count = write(m_number, bytes.data(), bytes.size());
            if (count < 0 && errno != EINTR) Fail(m_file);
            if (count > 0) bytes.remove_prefix(std::size_t(count));
        }
    }
    void Flush() {
        if (fsync(m_number) != 0) Fail(m_file);
    }

private:
    // Only a reference: the path must outlive the handle.
    const std::filesystem::path& m_file;
    int m_number;
};

}  // namespace

void MoveAside(const std::filesystem::path& file) {
    std::error_code problem;
    // If the size can't be read, file_size gives the largest number and not 0, so the file doesn't
    // pass for empty.
    if (!std::filesystem::exists(file, problem) || std::filesystem::file_size(file, problem) == 0) return;
    auto aside = file;
    aside += ".damaged";
    for (int number = 2; std::filesystem::exists(aside, problem); ++number) {
        aside = file;
        aside += ".damaged" + std::to_string(number);
    }
    std::filesystem::rename(file, aside, problem);
    if (problem) log::Error("a damaged file stays where it is: " + problem.message());
}

std::string ReadFile(const std::filesystem::path& file) {
    Handle handle(file, O_RDONLY);
    std::string bytes;
    char buffer[65536];
    while (const auto count = handle.Read(buffer, sizeof buffer)) bytes.append(buffer, count);
    return bytes;
}

void ReplaceFile(const std::filesystem::path& file, std::string_view bytes) {
    auto fresh = file;
    fresh += ".new";
    std::error_code problem;  // opening the file tells it
    std::filesystem::create_directories(file.parent_path(), problem);
    try {
        Handle handle(fresh, O_WRONLY | O_CREAT | O_TRUNC);
        handle.Write(bytes);
        // The bytes must reach the disk before the rename, or a power cut could leave the final
        // name on an incomplete file.
        handle.Flush();
        std::filesystem::rename(fresh, file);
    } catch (...) {
        unlink(fresh.c_str());
        throw;
    }
    try {
        Handle(file.parent_path(), O_RDONLY | O_DIRECTORY).Flush();  // the new name must outlive a power cut, too
    } catch (const std::system_error&) {
        // Some disks refuse to flush a folder. The file is in its place all the same.
    }
}

std::string LoadFile(const std::filesystem::path& file) {
    std::string bytes;
    Guarded("reading a file", [&] {
        if (std::filesystem::exists(file)) bytes = ReadFile(file);
    });
    return bytes;
}

bool StoreFile(const std::filesystem::path& file, std::string_view bytes) {
    return Guarded("writing a file", [&] { ReplaceFile(file, bytes); });
}

void FileWriter::Write(const std::filesystem::path& file, std::function<std::string()> bytes,
                       std::function<void(const std::string&)> done) {
    std::lock_guard lock(m_mutex);
    // The done of a job dropped here is never called. A job being written has already left the
    // queue, so the new version follows it.
    std::erase_if(m_jobs, [&](const Job& job) { return job.file == file; });
    m_jobs.push_back({file, std::move(bytes), std::move(done)});
    if (m_isWorking) return;
    // The worker clears m_isWorking under this mutex and doesn't take it again, so the join can't
    // wait for a lock held here.
    if (m_worker.joinable()) m_worker.join();  // it has nothing left to do but end
    m_isWorking = true;
    m_worker = std::thread([this] { Work(); });
}

void FileWriter::Work() {
    for (;;) {
        // Taken from the queue under the lock but run without it, so bytes and done may call Write
        // themselves.
        Job job;
        {
            std::lock_guard lock(m_mutex);
            m_isWorking = !m_jobs.empty();
            if (!m_isWorking) return;
            job = std::move(m_jobs.front());
            m_jobs.pop_front();
        }
        std::string failure;
        try {
            ReplaceFile(job.file, job.bytes());
        } catch (const std::exception& problem) {
            failure = problem.what();
        }
        job.done(failure);
    }
}

void FileWriter::Wait() {
    // The worker leaves only when it finds the queue empty, so joining it covers the waiting jobs
    // too.
    if (m_worker.joinable()) m_worker.join();
}

}  // namespace engine
