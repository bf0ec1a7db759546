#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {

/// In the tests' own folder, with the server that was built with them.
int Bash(const std::string& script) {
    const fs::path programs = fs::read_symlink("/proc/self/exe").parent_path();
    const fs::path file = fs::temp_directory_path() / "serve.sh";
    std::ofstream(file) << "set -e\nserver=" << programs / "tundrel_server"
                        << "\nserve=" << programs.parent_path().parent_path() / "tools/keep-serving" << R"(
folder=$(mktemp -d); chmod 755 "$folder"
export TUNDREL_DATA=$folder/database
unset TUNDREL_DATABASE
)" << script << "\n";
    return std::system(("bash '" + file.string() + "' 2>&1").c_str());
}

}  // namespace

TEST(KeepServing, HelpsWithoutADatabase) {
    EXPECT_EQ(Bash(R"sh(timeout 120 "$serve" "$server" --help | grep -q -- --listen
[ -z "$(ls "$folder")" ]
rmdir "$folder")sh"),
              0);
}

/// The database's own complaints would lead nowhere.
TEST(KeepServing, RefusesAFolderThatNoDatabaseCanLieIn) {
    EXPECT_EQ(Bash(R"sh(
for name in "it's" "$(printf %090d 1)"; do
    status=0
    TUNDREL_DATA=$folder/$name timeout 60 "$serve" "$server" --listen 127.0.0.1:0 2>"$folder/said" || status=$?
    [ $status = 1 ]
    grep -q "^The database can't lie in $folder/$name" "$folder/said"
    [ ! -e "$folder/$name" ]
done
rm -r "$folder")sh"),
              0);
}

TEST(KeepServing, WaitsForADatabaseThatIsAway) {
    EXPECT_EQ(Bash(R"sh(
hear() { for i in $(seq 600); do ! grep -q "$1" "$folder/said" || return 0; sleep 0.1; done; cat "$folder/said"; false; }
TUNDREL_DATABASE="host='$TUNDREL_DATA' user=tundrel dbname=postgres" \
    "$serve" "$server" --listen 127.0.0.1:0 >"$folder/said" 2>&1 &
serving=$!
hear '^20.* UTC warning: waits for the database'
"$(dirname "$serve")/database" "$TUNDREL_DATA" 2>/dev/null &
database=$!
hear '^20.* UTC The database is there'
hear 'Answers on port'
kill $serving
wait $serving || true
kill -INT $database
wait $database || true
rm -r "$folder")sh"),
              0);
}

/// The folder is named as people name one.
TEST(KeepServing, StartsWhatHasFallenAndEndsAtOnce) {
    EXPECT_EQ(Bash(R"sh(
cd "$folder"
TUNDREL_DATA=database/
"$serve" "$server" --listen 127.0.0.1:0 >"$folder/said" 2>"$folder/errors" &
serving=$!
port() { sed -n '$s/.* //p' "$folder/said"; }
health() (exec 3<>/dev/tcp/127.0.0.1/$(port) && printf 'GET /health HTTP/1.0\r\n\r\n' >&3 && grep -q ' 200 ' <&3) 2>/dev/null
answers() { for i in $(seq 6000); do ! health || return 0; sleep 0.1; done; false; }
answers
kill -KILL $(head -1 "$TUNDREL_DATA/postmaster.pid")
sleep 0.5
answers
kill -KILL $(pgrep -P $serving tundrel_server)
sleep 0.5
answers
kill $serving
wait $serving || true
! health
[ ! -f "$TUNDREL_DATA/postmaster.pid" ]
rm -r "$folder")sh"),
              0);
}
