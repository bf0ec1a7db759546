#include "engine/services/backend.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/services/local_backend.h"
#include "engine/services/remote_backend.h"
#include "online/rules.h"
#include "support/answers.h"
#include "support/far_side.h"

using namespace engine;
using testing::ElementsAre;
using tundrel::FarSide;

namespace {

/// Of the seconds that were played, which stand there as a text.
int Count(const Value& count) { return count.IsNone() ? 0 : std::stoi(count.Text()); }
std::optional<Value> AddOne(const Value& count) { return Value(std::to_string(Count(count) + 1)); }

/// The same players, the same rules, and either the far side inside the game or the server.
class FarSides : public testing::TestWithParam<const char*> {
protected:
    bool IsLocal() const { return GetParam() == std::string("Local"); }

    std::unique_ptr<Backend> Phone(const std::filesystem::path& memory = {}) {
        if (!IsLocal())
            return std::make_unique<RemoteBackend>(HttpLine::Server{FarSideProcess::Get().Address(), {}}, memory);
        return std::make_unique<LocalBackend>(m_local, memory);
    }
    /// One whose player has just come.
    std::unique_ptr<Backend> NewPhone() {
        auto phone = Phone();
        EXPECT_TRUE(AnswerTo(phone->GetAccounts().SignInAnonymously()).IsDone());
        return phone;
    }
    std::unique_ptr<Backend> PhoneOf(const std::string& player) {
        auto phone = Phone();
        EXPECT_TRUE(AnswerTo(phone->GetAccounts().SignIn(SignIn(player))).IsDone());
        return phone;
    }
    Credential SignIn(const std::string& player) const {
        return IsLocal() ? Credential{"apple.com", "token of " + player, "", ""} : FarSideProcess::SignIn(player);
    }
    static std::string Id(Backend& phone) { return phone.GetAccounts().Current().value().id; }

    void SendGift(const std::string& player, int gems) {
        Value gift;
        gift.Set("Gems", gems);
        if (IsLocal())
            m_local->data.Set("RedeemCode/New/" + player, gift);
        else
            FarSideProcess::Get().Tell({"gift", player, gift.ToJson()});
    }
    void Set(const std::string& name, const Value& value) {
        if (IsLocal())
            m_local->config[name] = value;
        else
            FarSideProcess::Get().Tell({"setting", name, value.ToJson()});
    }
    void Offer(const std::filesystem::path& file) {
        if (IsLocal())
            m_local->files = file.parent_path();
        else
            FarSideProcess::Get().Tell({"file", file});
    }

private:
    std::shared_ptr<LocalServer> m_local = [] {
        auto server = std::make_shared<LocalServer>();
        server->rules = FarSide().Rules();
        return server;
    }();
};

INSTANTIATE_TEST_SUITE_P(All, FarSides, testing::Values("Local", "Server"), [](auto& info) { return info.param; });

}  // namespace

TEST_P(FarSides, KnowAPlayerOnEachOfHisPhones) {
    const auto memory = app::HomeFolder() / "user";
    std::string id;
    {
        auto phone = Phone(memory);
        auto& accounts = phone->GetAccounts();
        EXPECT_FALSE(accounts.Current());
        id = AnswerTo(accounts.SignInAnonymously()).value.id;
        EXPECT_TRUE(Database::IsName(id));
        EXPECT_THAT(AnswerTo(accounts.Link(SignIn("anna"))).value.providers, ElementsAre("apple.com"));
    }
    auto phone = Phone(memory);
    ASSERT_TRUE(phone->GetAccounts().Current());
    EXPECT_EQ(Id(*phone), id);
    EXPECT_THAT(phone->GetAccounts().Current()->providers, ElementsAre("apple.com"));

    auto second = NewPhone();
    EXPECT_NE(Id(*second), id);
    const auto taken = AnswerTo(second->GetAccounts().Link(SignIn("anna")));
    EXPECT_FALSE(taken.IsDone());
    ASSERT_TRUE(taken.updated) << "the account can be entered instead";
    EXPECT_EQ(AnswerTo(second->GetAccounts().SignIn(*taken.updated)).value.id, id);

    const auto another = AnswerTo(second->GetAccounts().Link(SignIn("berta")));
    ASSERT_TRUE(another.updated) << "her farm is not for everybody who signs in on her phone";
    EXPECT_NE(AnswerTo(second->GetAccounts().SignIn(*another.updated)).value.id, id);

    second->GetAccounts().SignOut();
    EXPECT_FALSE(second->GetAccounts().Current());
    EXPECT_FALSE(AnswerTo(second->GetDatabase().Read("PlayerRating/" + id)).IsDone());
}

TEST_P(FarSides, TellNothingFromAFailure) {
    auto phone = NewPhone();
    const auto nothing = AnswerTo(phone->GetDatabase().Read("PlayerRating/" + Id(*phone)));
    EXPECT_TRUE(nothing.IsDone());
    EXPECT_TRUE(nothing.value.IsNone());
    EXPECT_FALSE(AnswerTo(phone->GetDatabase().Read("PlayerRating/somebody")).IsDone());
}

TEST_P(FarSides, WriteSeveralPlacesInOneGoOrNone) {
    auto phone = PhoneOf("ben"), other = PhoneOf("ben");
    const std::string id = Id(*phone), rating = "PlayerRating/" + id, save = "PlayerSaves/" + id;
    ASSERT_EQ(Id(*other), id);
    const auto farm = [](const char* xp) {
        return *Value::FromJson(R"({"PlayedTime":"60","PlayerXP":")" + std::string(xp) + "\"}");
    };
    const auto store = [](const char* text) {
        return *Value::FromJson(R"({"uid":"","savefile":")" + std::string(text) + "\"}");
    };

    EXPECT_TRUE(
        AnswerTo(phone->GetDatabase().Update("", {{rating, farm("500")}, {save, store("red \\\"barn\\\"\\n ü")}}))
            .value);
    EXPECT_EQ(AnswerTo(other->GetDatabase().Read(save + "/savefile")).value.Text(), "red \"barn\"\n ü");

    const Database::Known none{rating, {}}, right{rating, farm("500")};
    EXPECT_FALSE(AnswerTo(other->GetDatabase().Update("", {{rating, farm("7")}, {save, store("new")}}, none)).value);
    EXPECT_EQ(AnswerTo(phone->GetDatabase().Read(save)).value["savefile"].Text(), "red \"barn\"\n ü");
    EXPECT_TRUE(AnswerTo(other->GetDatabase().Update("", {{rating, farm("600")}, {save, store("blue")}}, right)).value);
    EXPECT_EQ(AnswerTo(phone->GetDatabase().Read(rating)).value, farm("600"));

    EXPECT_FALSE(AnswerTo(phone->GetDatabase().Update("", {{rating, farm("many")}, {save, store("green")}})).IsDone());
    EXPECT_EQ(AnswerTo(phone->GetDatabase().Read(save)).value["savefile"].Text(), "blue") << "half a write";
    EXPECT_TRUE(AnswerTo(phone->GetDatabase().Update("", {{rating, {}}})).value);
    EXPECT_TRUE(AnswerTo(phone->GetDatabase().Read(rating)).value.IsNone());
}

TEST_P(FarSides, CountTogether) {
    auto phone = PhoneOf("dora"), other = PhoneOf("dora");
    const std::string place = "PlayerRating/" + Id(*phone) + "/PlayedTime";
    std::vector<Value> seen;
    const auto look = [&](const Value& current) {
        seen.push_back(current);
        return AddOne(current);
    };
    EXPECT_EQ(Count(AnswerTo(phone->GetDatabase().Change(place, AddOne)).value.value), 1);
    EXPECT_EQ(Count(AnswerTo(other->GetDatabase().Read(place)).value), 1);
    EXPECT_EQ(Count(AnswerTo(other->GetDatabase().Change(place, look)).value.value), 2);
    EXPECT_THAT(seen, ElementsAre(Value(), "1")) << "reading keeps nothing";
    seen.clear();
    EXPECT_EQ(Count(AnswerTo(phone->GetDatabase().Change(place, look)).value.value), 3);
    EXPECT_THAT(seen, ElementsAre("1", "2")) << "the first phone still believes in 1";
    const auto given = AnswerTo(other->GetDatabase().Change(place, [](const Value&) { return std::nullopt; }));
    EXPECT_TRUE(given.IsDone());
    EXPECT_FALSE(given.value.committed);
    EXPECT_EQ(Count(given.value.value), 3);

    std::vector<Request<Answer<Database::Committed>>> requests;
    for (int i = 0; i < 10; ++i)
        for (auto* one : {phone.get(), other.get()}) requests.push_back(one->GetDatabase().Change(place, AddOne));
    for (auto& request : requests) EXPECT_TRUE(AnswerTo(request).IsDone());
    EXPECT_EQ(Count(AnswerTo(other->GetDatabase().Read(place)).value), 23);
}

TEST_P(FarSides, HandOutAGiftOnce) {
    auto phone = PhoneOf("carl"), other = PhoneOf("carl");
    const std::string place = "RedeemCode/New/" + Id(*phone);
    SendGift(Id(*phone), 50);
    std::int64_t found[2] = {};
    const auto take = [&](Backend& backend, std::int64_t& gems) {
        return backend.GetDatabase().Change(place, [&](const Value& gift) {
            gems = gift["Gems"].Whole();
            return Value();
        });
    };
    const auto one = take(*phone, found[0]), two = take(*other, found[1]);
    EXPECT_TRUE(AnswerTo(one).value.committed);
    EXPECT_TRUE(AnswerTo(two).value.committed);
    EXPECT_EQ(found[0] + found[1], 50);
    Value own;
    own.Set("Gems", 1000);
    EXPECT_FALSE(AnswerTo(phone->GetDatabase().Update(place, {{"", own}})).IsDone()) << "only operators give";
}

TEST_P(FarSides, RefuseWhatIsNotAllowed) {
    auto phone = NewPhone(), other = NewPhone();
    const std::string id = Id(*phone), stranger = Id(*other);
    auto& data = phone->GetDatabase();
    for (const std::string& path : {"PlayerSaves/" + stranger, std::string("PlayerSaves"), std::string(),
                                    "PlayerSaves/" + id + "/../" + stranger, std::string("RedeemCode")})
        EXPECT_FALSE(AnswerTo(data.Read(path)).IsDone()) << path;
    const std::pair<std::string, Value> writes[] = {
        {"PlayerRating/" + stranger + "/PlayerXP", "1"},
        {"PlayerRating/" + id + "/PlayerXP/more", "1"},
        {"PlayerRating/" + id + "/Secret", "1"},
        {"PlayerRating/" + id, 5},
        {"FarmersLeague/A/1/PlayerCount", 40},
        {"FarmersLeague/Info/ActivGroup", "C"},
        {"FarmersLeague/A", {}},
        {"FarmersLeague/A/1/Player/" + stranger + "/Score", 0},
        {"DeleteFlags/" + id + "/datumtime", "soon"},
        {"Anything", "else"},
    };
    for (auto& [path, value] : writes) EXPECT_FALSE(AnswerTo(data.Update("", {{path, value}})).IsDone()) << path;
    EXPECT_TRUE(AnswerTo(data.Update("PlayerRating/" + id, {{"PlayerXP", "1"}})).IsDone());
}

TEST_P(FarSides, BeginTheLeaguesPeriodByThemselves) {
    const Value info = AnswerTo(NewPhone()->GetDatabase().Read("FarmersLeague/Info")).value;
    EXPECT_THAT(info["ActivGroup"].Text(), testing::AnyOf("A", "B", "C"));
    EXPECT_EQ(info["TimeStamp"].Text().substr(10), " 18:00:00");
}

TEST_P(FarSides, ShowTheirClock) {
    auto phone = NewPhone();
    const auto offset = AnswerTo(phone->GetDatabase().Read(".info/serverTimeOffset"));
    ASSERT_TRUE(offset.IsDone());
    constexpr std::int64_t TicksTo1970 = 621'355'968'000'000'000, TicksPerMs = 10'000;
    const auto shown = (clock::UtcTicks() - TicksTo1970) / TicksPerMs + offset.value.Whole();
    const auto right = IsLocal() ? (clock::UtcTicks() - TicksTo1970) / TicksPerMs : std::time(nullptr) * 1000;
    EXPECT_NEAR(double(shown), double(right), 5000);
}

TEST_P(FarSides, GiveSettingsAndFiles) {
    auto phone = NewPhone();
    Set("BalancingSetup", 3);
    Set("FarmersLeague", true);
    EXPECT_TRUE(phone->GetConfig().Get("FarmersLeague").IsNone()) << "nothing is fetched yet";
    EXPECT_TRUE(AnswerTo(phone->GetConfig().Fetch()).IsDone());
    EXPECT_EQ(phone->GetConfig().Get("BalancingSetup").Whole(), 3);
    EXPECT_TRUE(phone->GetConfig().Get("FarmersLeague").Flag());

    const auto file = app::HomeFolder() / "files" / "1.0.52_tent.kvr",
               target = app::HomeFolder() / "Downloads" / "tent";
    std::filesystem::create_directories(file.parent_path());
    const std::string canvas(700'000, 'x');
    std::ofstream(file) << canvas;
    Offer(file);
    std::int64_t bytes = 0;
    const auto progress = [&](const FileStore::Progress& now) { bytes = now.bytes; };
    EXPECT_TRUE(AnswerTo(phone->GetFiles().Download("store/Assets/1.0.52_tent.kvr", target, progress)).IsDone());
    EXPECT_EQ(bytes, 700'000);
    EXPECT_EQ(std::filesystem::file_size(target), canvas.size());
    for (const char* none : {"nothing.kvr", "../user", "..", ""})
        EXPECT_FALSE(AnswerTo(phone->GetFiles().Download(none, app::HomeFolder() / "none")).IsDone()) << none;
    EXPECT_FALSE(std::filesystem::exists(app::HomeFolder() / "none"));
}
