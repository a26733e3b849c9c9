/*
 * Plays a customer who asks the city questions as the game does, and checks what he is paid and
 * charged. The Customer fixture owns the city, sends questions through AnswerInCity and moves the
 * clock. The cases compare balances before and after, and often ask the same thing twice, since
 * most rewards here may be had once. Within a case the order of the steps matters, as each builds
 * on the state left by the one before.
 */
#include "local/city/city.h"
#include "local/city_answers/stickerbook_answers.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

namespace Vestra {

using namespace platform;

namespace {

struct Customer : World {
  ~Customer() { city->Save(); }
  JsonObject Ask(std::string_view method, JsonObject question = {}) {
    question.Set("method", method);
    return AnswerInCity(*city, question);
  }
  // A refusal is an answer whose "awards" are empty or absent. A question that raises isn't caught
  // here and fails the case.
  bool Pays(std::string_view method, JsonObject question) {
    return !ListOf(Ask(method, question), "awards").IsEmpty();
  }
  int Cash() const { return city->Player().GetInt("cash", 0); }
  void ComesBack(TimeSpan away) {
    clock.Move(away);
    // Runs the registered steps of a new session on the same city object; nothing is loaded again
    // from the file.
    for (const auto& [_, step] : SessionSteps::Entries()) step(*city);
  }

  const Ptr<LocalCity> city = New<LocalCity>(InFolder(Folders().data, "city.json"));
  // Has to stay below the city, because members are initialised in the order of their declaration
  // and Cash() reads the city.
  const int cashAtFirst = Cash();
};

}  // namespace

TEST_CASE_FIXTURE(Customer, "the stickerbook pays for what is full, and only once") {
  const JsonObject firstPage{{"collectionId", 1}}, firstStage{{"stageId", 1}};
  CHECK_FALSE(Pays("Stickerbook\\FinishStage", firstStage));
  // These four buildings fill the first page. The page is tried before each sticker is pasted, so
  // it is refused with 0, 1, 2 and 3 stickers in place and pays after the fourth.
  for (const int building : {33, 34, 62, 35}) {
    CHECK_FALSE(Pays("Stickerbook\\FinishCollection", firstPage));
    const JsonObject sticker{{"stickerId", GrantBuildingStickers(*city, building)[0]}};
    CHECK(GrantBuildingStickers(*city, building).IsEmpty());
    CHECK(Pays("Stickerbook\\PasteSticker", sticker));
    CHECK_FALSE(Pays("Stickerbook\\PasteSticker", sticker));
  }
  CHECK(Ask("Stickerbook\\FinishCollection", firstPage)["stickers"].ToJson() == "[11]");
  CHECK_FALSE(Pays("Stickerbook\\FinishCollection", firstPage));

  const JsonObject stage = Ask("Stickerbook\\FinishStage", firstStage);
  CHECK((stage.GetInt("newStageId") == 2 && stage.GetInt("remainingScore") == 30));
  CHECK_FALSE(Pays("Stickerbook\\FinishStage", firstStage));
}

TEST_CASE_FIXTURE(Customer, "what is bought with diamonds is charged at the game's own price") {
  // No time passes, but the steps of a session have run before the first price is compared.
  ComesBack({});
  const struct {
    std::string_view method, question;
    int price;
  } cases[] = {{"BuyItems", R"({"itemIds":[111,111]})", 2},
               {"BuyItemAndUse", R"({"itemId":116})", 10},
               {"BuyItemAndUse", R"({"itemId":116,"count":21})", 3},
               {"Bank\\BuyResource", R"({"resource":"material","quantity":20})", 2},
               {"Bank\\BuyResource", R"({"resource":"money","package_id":2})", 15},
               {"Chests\\BuyChest", R"({"chest_id":1})", 5}};
  for (const auto& [method, question, price] : cases) {
    const int before = Cash();
    Ask(method, JsonObject::Parse(question));
    CHECK_MESSAGE(before - Cash() == price, question);
  }
  // A negative count has to raise, not be taken as a purchase.
  CHECK_THROWS(Ask("BuyItemAndUse", {{"itemId", 116}, {"count", -50}}));
}

TEST_CASE_FIXTURE(Customer, "a payment counts once, however often the store reports it") {
  const JsonObject order{{"orderId", "t1"}, {"productId", "cash_pack_2"}};
  const std::string receipt = JsonObject{{"Payload", JsonObject{{"json", order.ToJson()}}.ToJson()}}.ToJson();
  const JsonObject payment{{"product_id", "cash_pack_2"}, {"transaction_id", "t1"}, {"receipt", receipt}};
  // The receipt is for cash_pack_2, so CheckReceipt raises before the transaction is recorded.
  // That leaves "t1" unused for the proper payment below.
  CHECK_THROWS(Ask("Payment\\ProcessPayment",
                   {{"product_id", "cash_pack_6"}, {"transaction_id", "t1"}, {"receipt", receipt}}));
  CHECK(Ask("Payment\\ProcessPayment", payment).GetInt("paymentSum") == 5);
  CHECK(Ask("Payment\\ProcessPayment", payment).GetBool("credited_before", false));
  CHECK(Cash() == cashAtFirst + 300);
  CHECK(city->Profile().GetInt("paymentCount") == 1);
}

TEST_CASE_FIXTURE(Customer, "a change of the purse that the merge game sends again is booked once") {
  const auto earns = [&](std::string_view run, int number) {
    const int before = Cash();
    Ask("Merge", {{"type", "cash"}, {"count", 5}, {"run", run}, {"number", number}});
    return Cash() - before;
  };
  CHECK(earns("a", 1) == 5);
  CHECK(earns("a", 3) == 5);  // the second was lost with a device
  CHECK(earns("b", 1) == 5);
  // Run "a" has reached 3 by now, so 3 and 1 are known and book nothing, while 4 is new. Run "b"
  // keeps a number of its own.
  CHECK(earns("a", 3) == 0);
  CHECK(earns("a", 1) == 0);
  CHECK(earns("a", 4) == 5);
  CHECK(earns({}, 0) == 5);  // an older game doesn't number them
  CHECK(earns({}, 0) == 5);
}

TEST_CASE_FIXTURE(Customer, "films and helps come back with time") {
  const auto filmsLeft = [&] {
    return SectionOf(SectionOf(city->Section("showAd"), "energy"), "current_ads").GetInt("count");
  };
  const auto helps = [&](int sceneId) {
    return Pays("Assistance\\AssistBot", {{"game_friend_id", 1000}, {"sceneId", sceneId}});
  };
  // Each pass uses up one film and one help, and a second help at the same place is refused. After
  // five passes even the untouched place 6 gets none.
  for (int i = 1; i <= 5; ++i) CHECK((Pays("ShowAd", {{"placement", 2}}) && helps(i) && !helps(i)));
  CHECK((filmsLeft() == 0 && !helps(6)));
  ComesBack(TimeSpan::Minutes(150));
  CHECK(filmsLeft() == 2);
  // The count stops at 5 after a whole day, and place 1 can be helped again.
  ComesBack(TimeSpan::Days(1));
  CHECK((filmsLeft() == 5 && helps(1)));
}

TEST_CASE_FIXTURE(Customer, "a contest pays at its end, by the first tier that reaches the player's rank") {
  const JsonObject group{{"group_id", 4}};
  CHECK(ListOf(Ask("Leaderboards\\GetGroupInfo", group), "scores").Size() == 10);
  CHECK_FALSE(Pays("Leaderboards\\GetAward", group));
  // The score is written straight into the board, since no event is played here to earn it.
  city->List("leaderboards")[0].AsObject().Set("score", 400);  // the second best
  ComesBack(TimeSpan::Days(9));
  CHECK(Pays("Leaderboards\\GetAward", group));
  CHECK_FALSE(Pays("Leaderboards\\GetAward", group));
  CHECK(Cash() == cashAtFirst + 10);
  // The award has been taken, so the next session clears the board away.
  ComesBack({});
  CHECK(city->List("leaderboards").IsEmpty());
}

}  // namespace Vestra
