/*
 * Runs the real `pack` program on small files written to the home folder and checks that a broken
 * one is refused with its name and line, while a good one passes.
 */
#include <gmock/gmock.h>

#include <cstdio>

#include "engine/app/system.h"
#include "engine/data/files.h"

using namespace engine;

/// What `pack` says of a file, or nothing if it takes it.
static std::string Complaint(const std::string& name, const std::string& file, const std::string& bytes) {
    const auto home = app::HomeFolder();
    ReplaceFile(home / file, bytes);
    const auto program = app::PackageFolder().parent_path() / "pack";
    // Changing to the home folder first lets messages begin with the bare file name. The pipe
    // carries standard output only, hence the redirection of errors into it.
    const std::string call = "cd '" + home.string() + "' && '" + program.string() + "' ./out.kvr ./list.txt '" + name +
                             "=" + file + "' 2>&1";
    std::string said;
    FILE* pipe = popen(call.c_str(), "r");
    // An int, since a char could not tell EOF from the byte 0xFF.
    for (int letter; (letter = fgetc(pipe)) != EOF;) said += char(letter);
    return pclose(pipe) == 0 ? "" : said;
}

TEST(Pack, ABrokenAssetStopsTheBuildWithFileAndLine) {
    const struct {
        const char* name;
        const char* file;
        std::string bytes;
        const char* place;
    } cases[] = {
        {"panel", "a.xml", "<object>\n  <object>\n</object>\n", "a.xml:3: "},
        {"panel", "a.xml", "<!-- a card -->\n<objekt/>", "a.xml:2: "},
        {"table", "a.json", "{\"Costs\": [\n1,\n2 3]}", "a.json:3: "},
        {"texts/de", "de.txt",
         "A = 1\nB = Gr\xFC\xDF"
         "e\n",
         "de.txt:2: "},
        {"texts/de", "de.txt", "A = 1\n\nB\n", "de.txt:3: "},
        {"texts/de", "de.txt",
         "\xEF\xBB\xBF"
         "A = 1\nA = 2\n",
         "de.txt:2: "},
        {"sound", "a.ogg", "OggS", "a.ogg:1: "},
        {"sound", "a.wav", "RIFF\xFF", "a.wav:1: sounds are .ogg files"},
        {"font", "a.otf", "OTTO", "a.otf:1: "},
        {"picture", "a.png", "\x89PNG", "a.png:1: "},
        {"other", "a.doc", "", "a.doc:1: "},
    };
    // Only the beginning is compared: "A = 1\n\nB\n" has its faulty B on the third line, so
    // "de.txt:3: " must come first.
    for (const auto& [name, file, bytes, place] : cases)
        EXPECT_THAT(Complaint(name, file, bytes), testing::StartsWith(place)) << bytes;
    EXPECT_EQ(Complaint("texts/de", "de.txt", "# Wörter\nA = Grüße \xF0\x9F\xA6\x99\n"), "");
}
