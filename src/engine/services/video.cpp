#include "engine/services/video.h"

#include <filesystem>

namespace engine {

std::unique_ptr<Video> Video::Make() { return std::make_unique<StillVideo>(); }

Request<Answer<bool>> StillVideo::Prepare(const std::string& file) {
    return m_line.Ask<bool>([state = m_state, name = std::filesystem::path(file).stem().string()] {
        state->picture = sprites::Find(name);
        state->isPrepared = true;
        return Answer<bool>::Done(true);
    });
}

}  // namespace engine
