/*
 * Reads each NAME=FILE argument into an archive entry, choosing its kind by the file's ending or,
 * for XML, by the top element, and checks it on the way. A failed check throws; main reports it
 * and goes on with the next argument, so one run can show the faults of several files. Only if
 * nothing was reported are the list and then the bundle written. The exit code is 0 on success, 1
 * after a report and 2 for too few arguments.
 */
#include <ft2build.h>
#include FT_FREETYPE_H

#include <bit>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "atlas.h"
#include "core/texts.h"
#include "engine/assets/archive.h"
#include "engine/assets/sheet.h"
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
    // An empty file passes: inserting nothing sets the failbit of bytes, while the test looks at
    // stream.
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
    const auto top = document.document_element();
    for (auto [name, kind] : {std::pair{"object", Kind::Template},
                              {"use", Kind::Template},
                              {"animator", Kind::Animator},
                              {"rig", Kind::Rig},
                              {"motions", Kind::Text}})
        if (top.name() == std::string_view(name)) return kind;
    throw Broken(file, LineOf(text, std::size_t(std::max<std::ptrdiff_t>(0, top.offset_debug()))),
                 "the game reads no <" + std::string(top.name()) + ">");
}

void CheckJson(const fs::path& file, const std::string& text) {
    // The reader stands outside the try because the handler asks it where it stopped.
    engine::json::Reader reader(text);
    try {
        reader.Skip();
        reader.ExpectEnd();
    } catch (const engine::json::BrokenText& error) {
        throw Broken(file, LineOf(text, reader.Place()), error.what());
    }
}

/// Words that were saved in another alphabet than UTF-8 would reach the players as boxes.
void CheckLetters(const fs::path& file, const std::string& text) {
    for (std::size_t i = 0; i < text.size();) {
        const int ones = std::countl_one(static_cast<unsigned char>(text[i]));  // from 2 on, the letter's bytes
        const std::size_t end = i + std::size_t(std::max(1, ones));
        // 0xC3 begins with two ones, so it and one more byte make a letter; ASCII begins with none
        // and takes one byte. Exactly one marks a continuation byte, which can't begin a letter.
        // The test of end keeps the loop below from reading past a letter that is cut off.
        bool isLetter = ones != 1 && ones <= 4 && end <= text.size();
        for (std::size_t at = i + 1; isLetter && at < end; ++at) isLetter = (text[at] & 0xC0) == 0x80;
        if (!isLetter) throw Broken(file, LineOf(text, i), "a letter here is no UTF-8");
        i = end;
    }
}

void CheckWords(const fs::path& file, const std::string& text) {
    try {
        tundrel::texts::Parse(text);
    } catch (const tundrel::texts::BrokenLine& error) {
        throw Broken(file, std::size_t(error.number), error.reason);
    }
}

void CheckFont(const std::string& bytes) {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    const bool reads =
        FT_Init_FreeType(&library) == 0 && FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()),
                                                              FT_Long(bytes.size()), 0, &face) == 0;
    // This also frees the face if one was opened.
    FT_Done_FreeType(library);
    if (!reads) throw std::runtime_error("is no font");
}

Entry Read(const std::string& name, const fs::path& file) {
    if (fs::is_directory(file)) return {name, Kind::Sprites, BakedSheet(file)};
    const std::string ending = file.extension();
    std::string bytes = Load(file);
    if (ending == ".png") return {name, Kind::Sprites, SinglePicture(file, bytes)};
    if (ending == ".ogg") {
        // Decoded only as a test: the samples are dropped and the entry carries the file's own
        // bytes.
        engine::Samples::FromOgg(bytes);
        return {name, Kind::Sound, std::move(bytes)};
    }
    if (ending == ".otf" || ending == ".ttf") {
        CheckFont(bytes);
        return {name, Kind::Font, std::move(bytes)};
    }
    for (const char* sound : {".wav", ".mp3", ".flac"})
        if (ending == sound) throw std::runtime_error("sounds are .ogg files");
    if (!std::set<std::string>{".xml", ".json", ".txt", ".csv", ".tsv"}.contains(ending))
        throw std::runtime_error("the game has no use for a file of this kind");
    CheckLetters(file, bytes);
    // CheckLetters accepts these three bytes as one letter, so they can go after it. They hold no
    // line break, and the lines counted later stay right.
    if (bytes.starts_with("\xEF\xBB\xBF")) bytes.erase(0, 3);  // a mark that some editors put first
    if (ending == ".xml") {
        Kind kind = CheckXml(file, bytes);
        return {name, kind, std::move(bytes)};
    }
    if (ending == ".json")
        CheckJson(file, bytes);
    else if (name.starts_with("texts/"))
        CheckWords(file, bytes);
    return {name, Kind::Text, std::move(bytes)};
}

void Save(const fs::path& file, const std::string& bytes) {
    fs::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    stream << bytes;
    // Output is buffered, so a full disk may show only when close flushes it; the test has to come
    // after.
    stream.close();
    if (!stream) throw std::runtime_error(file.string() + " can't be written");
}

/// As engine::Manifest reads it.
std::string List(const std::string& bundle, const std::vector<Entry>& entries) {
    std::string list = bundle + "\n";
    // A sheet is read back to list the sprites in it, and its entry's own name is left out; other
    // kinds give one line each.
    for (const Entry& entry : entries) {
        // The kind serves as an index, so KindNames must follow the order of the enumerators.
        const std::string kind = engine::archive::KindNames[int(entry.kind)];
        if (entry.kind != Kind::Sprites)
            list += kind + " " + entry.name + "\n";
        else
            for (auto& sprite : engine::Sheet::FromBytes(entry.bytes).entries)
                list += kind + " " + sprite.info.name + "\n";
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
        // Without an equals sign, npos + 1 wraps to 0 and the whole argument is both name and
        // file.
        const fs::path file = argument.substr(equals + 1);
        try {
            entries.push_back(Read(std::string(argument.substr(0, equals)), file));
        } catch (const Broken& error) {
            // Broken has to be caught before its base std::exception, or file and line would be
            // put in front twice.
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
