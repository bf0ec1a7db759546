#include <gmock/gmock.h>

#include "online/phones.h"
#include "online/redeem_modul.h"

using namespace tundrel;
using engine::Value;

namespace {

struct GiftTest : testing::Test {
    Phones phones;
    static const engine::Credential Anna;

    static std::string Own(const char* folder) { return std::string(folder) + "/" + FirebaseManager::GetFirebaseID(); }
    void Send(int gems, const char* time = "today") {
        phones.server->data.Set(Own("RedeemCode/New"), *Value::FromJson(R"({"Gems":)" + std::to_string(gems) +
                                                                        R"(,"ItemList":"empty","DatumTime":")" + time +
                                                                        R"(","SaveGame":"empty"})"));
    }
    static void Look() {
        FirebaseManager::Instance->checkForVersionAndRedeem();
        PlayFrames(20);
    }
    /// As the player does who claims it.
    static int Claim() {
        const auto& parcel = RedeemParcel::Waiting();
        const int gems = parcel ? parcel->Gems : 0;
        RedeemParcel::SettleGoods();
        return gems;
    }
    std::size_t Receipts() const { return phones.server->data.At(Own("RedeemCode/Archive")).GetChildren().size(); }
};
const engine::Credential GiftTest::Anna{"apple.com", "anna"};

}  // namespace

TEST_F(GiftTest, AGiftComesOnceAndLeavesAReceipt) {
    phones.Take("phone");
    Send(50);
    Look();
    Look();
    EXPECT_TRUE(FirebaseManager::Instance->hasReceviedRedeem);
    EXPECT_FALSE(phones.server->data.At(Own("RedeemCode/New")));
    EXPECT_EQ(phones.server->data.At(Own("RedeemCode/Archive") + "/Reward0/Gems").Whole(), 50);

    phones.Take("phone", false);
    ASSERT_TRUE(RedeemParcel::Waiting()) << "it waits on the phone";
    EXPECT_EQ(Claim(), 50);
    phones.GoOnline();
    Send(50);  // the far side has put back what it had yesterday
    Look();
    EXPECT_FALSE(RedeemParcel::Waiting());
    EXPECT_FALSE(phones.server->data.At(Own("RedeemCode/New")));
    Send(50, "tomorrow");
    Look();
    EXPECT_EQ(Claim(), 50);
    EXPECT_EQ(Receipts(), 2u);
}

/// Whatever question goes wrong, and in whichever frame the game is killed.
TEST_F(GiftTest, NothingLosesOrDoublesIt) {
    for (int trouble = 0; trouble < 24; ++trouble) {
        phones.Take("phone");
        Send(50, std::to_string(trouble).c_str());
        FirebaseManager::Instance->m_checkedVersion =
            FirebaseManager::WaitingInput;  // so that only the gift is asked for
        FirebaseManager::Instance->checkForVersionAndRedeem();
        if (trouble < 12) {
            PlayFrames(trouble);
            phones.Kill();
            phones.Take("phone");
        } else {
            PlayFrames((trouble - 12) / 2);
            trouble % 2 ? phones.line->LoseNext() : phones.line->FailNext();
            PlayFrames(20);
        }
        int gems = 0;
        for (int look = 0; look < 4; ++look) {
            Look();
            gems += Claim();
        }
        EXPECT_EQ(gems, 50) << "trouble " << trouble;
        EXPECT_EQ(Receipts(), std::size_t(trouble) + 1);
    }
}

TEST_F(GiftTest, OfTwoPhonesOneIsFaster) {
    phones.Take("first").CheckSignIn(Anna);
    PlayFrames(20);
    phones.Take("second").CheckSignIn(Anna);
    PlayFrames(20);
    Send(50);
    const Value gift = phones.server->data.At(Own("RedeemCode/New"));
    Look();
    EXPECT_EQ(Claim(), 50);
    phones.Take("first");
    Look();
    EXPECT_FALSE(RedeemParcel::Waiting());
    EXPECT_EQ(Receipts(), 1u);
}

TEST_F(GiftTest, RubbishIsNoGift) {
    phones.Take("phone");
    for (const char* rubbish : {R"({"Gems":-5})", R"("50")", R"({"Gems":"many"})", R"({"ItemList":"empty"})"}) {
        phones.server->data.Set(Own("RedeemCode/New"), *Value::FromJson(rubbish));
        Look();
        EXPECT_FALSE(RedeemParcel::Waiting()) << rubbish;
    }
    EXPECT_EQ(Receipts(), 0u);
}
