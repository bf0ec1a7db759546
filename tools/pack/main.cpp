#include <filesystem>
#include <fstream>
#include <iostream>
#include <pugixml.hpp>
#include <sstream>

#include "atlas.h"
#include "engine/assets/archive.h"
#include "engine/audio/samples.h"
#include "engine/data/json_codec.h"

// pack OUT.kvr LIST.txt NAME=FILE...: makes a bundle of assets, the first one is its main asset, and a list of what it
// offers for the manifest. What does not read as it should ends the build with its file and line.

namespace fs = std::filesystem;
using engine::archive::Entry;
using engine::archive::Kind;

namespace {

struct Broken : std::runtime_error {
    Broken(const fs::path& file, std::size_t line, const std::string& what)
        : std::runtime_error(file.string() + ":" + std::to_string(line) + ": " + what) {}
};

std::string Load(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream bytes;
    bytes << stream.rdbuf();
    if (!stream) throw Broken(file, 1, "can't be read");
    return std::move(bytes).str();
}

std::size_t LineOf(const std::string& text, std::size_t character) {
    return 1 + std::count(text.begin(), text.begin() + std::min(character, text.size()), '\n');
}

Kind CheckXml(const fs::path& file, const std::string& text) {
    pugi::xml_document document;
    auto result = document.load_buffer(text.data(), text.size());
    if (!result) throw Broken(file, LineOf(text, result.offset), result.description());
    std::string_view root = document.document_element().name();
    if (root == "animator") return Kind::Animator;
    return root == "object" ? Kind::Template : root == "rig" ? Kind::Rig : Kind::Text;
}

void CheckJson(const fs::path& file, const std::string& text) {
    engine::json::Reader reader(text);
    try {
        reader.Skip();
        reader.ExpectEnd();
    } catch (const engine::json::BrokenText& error) {
        throw Broken(file, LineOf(text, reader.Place()), error.what());
    }
}

Entry Read(const std::string& name, const fs::path& file) {
    if (fs::is_directory(file)) return {name, Kind::Sprites, BakedSheet(file).ToBytes()};
    const std::string ending = file.extension();
    std::string bytes = Load(file);
    if (ending == ".xml") {
        Kind kind = CheckXml(file, bytes);
        return {name, kind, std::move(bytes)};
    }
    if (ending == ".png") return {name, Kind::Sprites, SinglePicture(file, bytes).ToBytes()};
    if (ending == ".ogg") {
        engine::Samples::FromOgg(bytes);
        return {name, Kind::Sound, std::move(bytes)};
    }
    if (ending == ".otf" || ending == ".ttf") return {name, Kind::Font, std::move(bytes)};
    if (ending == ".json")
        CheckJson(file, bytes);
    else if (ending != ".txt" && ending != ".csv" && ending != ".tsv")
        throw Broken(file, 1, "the game has no use for a file of this kind");
    return {name, Kind::Text, std::move(bytes)};
}

void Save(const fs::path& file, const std::string& bytes) {
    fs::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    stream << bytes;
    stream.close();
    if (!stream) throw std::runtime_error(file.string() + " can't be written");
}

/// As engine::Manifest reads it.
std::string List(const std::string& bundle, const std::vector<Entry>& entries) {
    std::string list = bundle + "\n";
    for (const Entry& entry : entries) {
        const std::string kind = engine::archive::KindNames[int(entry.kind)];
        if (entry.kind != Kind::Sprites)
            list += kind + " " + entry.name + "\n";
        else
            for (auto& sprite : engine::Sheet::FromBytes(entry.bytes).sprites) list += kind + " " + sprite.name + "\n";
    }
    return list;
}

}  // namespace

int main(int count, char** values) {
    if (count < 3) return 2;
    const fs::path target = values[1], list = values[2];
    std::vector<Entry> entries;
    bool isBroken = false;
    auto report = [&](const std::string& what) {
        std::cerr << what << "\n";
        isBroken = true;
    };
    for (int i = 3; i < count; ++i) {
        std::string_view argument = values[i];
        auto equals = argument.find('=');
        const fs::path file = argument.substr(equals + 1);
        try {
            entries.push_back(Read(std::string(argument.substr(0, equals)), file));
        } catch (const Broken& error) {
            report(error.what());
        } catch (const std::exception& error) {
            report(Broken(file, 1, error.what()).what());
        }
    }
    if (isBroken) return 1;
    try {
        Save(list, List(target.stem(), entries));
        Save(target, engine::archive::Write(entries));
    } catch (const std::exception& error) {
        report(error.what());
    }
    return isBroken;
}
