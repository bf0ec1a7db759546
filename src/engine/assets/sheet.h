#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/texture.h"

namespace engine {

/// The sprites of one drawing as they lie in a bundle: each picture is packed by itself, so that only what is drawn is
/// ever unpacked.
struct Sheet {
    struct Entry {
        SpriteInfo info;
        std::string_view packed;  // lies where the sheet was read from
    };
    std::vector<Entry> entries;

    static Sheet FromBytes(std::string_view bytes);  ///< throws archive::Damaged
};

/// Puts a sheet together.
class SheetWriter {
public:
    void Add(const SpriteInfo& info, const Picture& picture);
    std::string ToBytes() const;

private:
    std::vector<std::pair<SpriteInfo, std::string>> m_entries;
};

/// Throws archive::Damaged if it isn't as large as the sprite says.
Picture Unpack(const Sheet::Entry& entry);

}  // namespace engine
