#include <map>

#include "city/net/requests/map_requests.h"
#include "city/net/requests/profile_requests.h"
#include "city/net/requests/promotion_requests.h"
#include "city/net/requests/quest_requests.h"
#include "city/net/requests/social_requests.h"
#include "city/net/requests/statistics_requests.h"
#include "city/net/signed_text.h"
#include "city/net/testing.h"

namespace Ostrel {

using namespace platform;
using namespace NetworkRequests;

namespace {

// A server that notes what it is asked, and answers what the test has given it.
struct NotingServer final : HttpService {
  void Serve(Ptr<HttpExchange> exchange) override {
    if (exchange->question.body.empty()) return exchange->AnswerText("pong");
    const JsonObject data = JsonObject::Parse(Network::EncryptData(exchange->question.body))["payload"]
                                .AsObject()["data"]
                                .AsObject();
    JsonObject response{{"sid", "a session"}, {"player", JsonObject{{"player_id", 1}}}};
    if (const auto batch = data.GetArray("batchlist")) {
      const JsonArray given;
      for (const JsonValue& member : *batch) given.Add(Answer(member.AsObject()));
      response = {{"batchResponse", given}};
    }
    exchange->AnswerText(Network::EncryptData(SignedText(JsonObject{{"response", response}}.ToJson())));
  }
  JsonObject Answer(const JsonObject& data) {
    data.Remove("msgidx");
    asked += data.ToJson() + "\n";
    return JsonObject::Parse(answer);
  }
  std::string asked, answer = "{}";
};

struct Asking : PlayedCity {
  Asking() {
    ServeHost("city.localhost", *noting);
    Begin();
  }
  // What the server has been asked since the last time.
  std::string Asked() {
    network->SendCurrentBatch();
    Run(0.1f);
    return std::exchange(noting->asked, "");
  }

  const Ptr<NotingServer> noting = New<NotingServer>();
};

std::string Read(const RequestPtr& request, std::string_view answer) {
  const auto error = request->OnResponse(JsonObject::Parse(answer));
  return error ? error->Msg : "";
}

}  // namespace

TEST_CASE_FIXTURE(Asking, "calls say what the server needs, and nothing that has no value") {
  NetworkRequest& calls = *network->Request;
  const auto asks = [this](std::string_view expected) { CHECK(Asked() == std::string(expected) + "\n"); };

  calls.ClickBuilding(7, {});
  asks(R"({"sceneId":7,"bonus":null,"method":"Building\\ClickBuilding"})");
  calls.DeactivateDisaster(static_cast<DisasterType>(1), 3, 7);
  asks(R"({"sceneId":7,"disaster":[1,3],"method":"Building\\ClickBuilding"})");
  calls.DoMerge(CheatType::money, -5);
  asks(R"({"type":"money","count":-5,"method":"Merge"})");
  calls.DoCheat(CheatType::item, 2, 10104);
  asks(R"({"type":"item","count":2,"itemId":10104,"method":"Cheat"})");
  calls.BuyItem(5, 3);
  asks(R"({"itemIds":[5,5,5],"method":"BuyItems"})");
  calls.ClearVar("seen");
  asks(R"({"name":"seen","value":null,"method":"SetClientVar"})");
  calls.FinishTutorial();
  asks(R"({"step":999,"method":"UpdateTutorialStep"})");
  calls.AttachProfile(Socials::Facebook, "a", false, {}, {});
  asks(R"({"bindRemote":false,"networkId":0,"socialId":"a","networks":null,"method":"AttachProfile"})");
  calls.SaveNeedItems({New<ItemResource>(12, 3)});
  asks(R"({"items":{"12":3},"method":"SaveNeedItems"})");
  calls.BingoQuestSkip(4, 10, {}, {});
  asks(R"({"quest_id":4,"skip_cash":10,"method":"Bingo\\SkipQuest"})");
}

TEST_CASE_FIXTURE(Asking, "the catalogue's requests say what the server needs") {
  const std::pair<RequestPtr, std::string_view> requests[] = {
      {FlushTimerRequest(FlushTimerType::Production, 9, 5, {}, false),
       R"({"sceneId":9,"cash":5,"free_tutor":false,"method":"FlushTimer"})"},
      {FlushTimerRequest(FlushTimerType::Event, 9, 5, 2, true),
       R"({"type":"flushEvent","eventId":2,"sceneId":9,"cash":5,"free_tutor":true,"method":"FlushTimer"})"},
      {OpenLocationRequest("valley", false), R"({"location":"valley","method":"OpenLocation"})"},
      {FinishBuildingRequest(4, {}),
       R"({"sceneId":4,"bonus":null,"enabled":true,"method":"Building\\FinishBuilding"})"},
      {NetworkRequests::Quest::CompleteQuestRequest(3), R"({"quest_id":3,"method":"Quest\\CompleteQuest"})"},
      {NetworkRequests::Quest::SkipExerciseRequest(3, 1, 20, 77),
       R"({"quest_id":3,"exercise_id":1,"skip_cash":20,"skip_booster_id":77,"method":"Quest\\SkipExercise"})"},
      {SeaJourneys::SeaJourneysGiveQuestRequest(3, 2, true),
       R"({"stage_id":2,"quest_id":3,"slot_id":3,"speed_up":true,"method":"SeaJourneys\\GiveQuest"})"},
      {NetworkRequests::Promotion::RemovePromotionVarRequest(8, "v"),
       R"({"promotion_id":8,"name":"v","method":"Promotion\\SetPromotionVar"})"},
      {NetworkRequests::Assistance::GetAwardRequest(6, {}, true), R"({"award_id":6,"method":"GetAward"})"},
      {NetworkRequests::Assistance::GetAwardRequest(6, 2, true),
       R"({"award_id":6,"promotion_id":2,"stop":true,"method":"GetAward"})"},
      {SetSkinRequest(5, {}), R"({"scene_id":5,"method":"Skins\\ChangeForSceneObject"})"},
      {ShowAdRequest({}, AdPlacementType::LuckyWheel, "t"),
       R"({"provider":0,"transaction_id":"t","placement":1,"method":"ShowAd"})"},
      {ResolveRequestRequest::Expire({4}),
       R"({"accepted":[],"declined":null,"expired":[4],"granted":[],"method":"Request\\ResolveRequest"})"},
      {UseAssistanceRequest(0, 3, FriendHelpType::delete_, "k"),
       R"({"sceneId":3,"entity_id":0,"type":"delete","assistKey":"k","method":"Assistance\\UseAssistance"})"},
      {QuestCashSpendRequest({.Type = QuestCashSpendType::buyBankMoney, .Cash = 9, .EntityId = 17}),
       R"({"promotion_id":0,"quest_id":0,"exercise_id":0,"cash_spend_type":"buyBankMoney","item_id":0,)"
       R"("building_id":17,"booster_id":0,"cash":9,"level":1,"duplicates":0,"type_quest":-1,)"
       R"("method":"Statistics\\QuestCashSpend"})"},
  };
  for (const auto& [request, data] : requests) CHECK(request->Data.ToJson() == data);
}

TEST_CASE_FIXTURE(Asking, "answers become values, and faults are told") {
  std::string heard;
  const auto hear = [&](const auto& value) { heard += Format("{};", value); };

  std::optional<Resources> bought = Resources();
  CHECK(Read(BuyEntityRequest({.SceneId = 4}, {network, [&](int, const auto& awards) { bought = awards; }}),
             "{}") == "");
  CHECK_FALSE(bought);

  using FriendState = FriendRequestAnswer::State;
  const auto invite = [&](std::string_view answer) {
    FriendRequestAnswer read{.state = FriendState::Accepted};
    Read(SendFriendRequestRequest(5, false,
                                  {network, [&](const FriendRequestAnswer& value) { read = value; }}),
         answer);
    return read;
  };
  CHECK(invite(R"({"state":"sent"})").state == FriendState::Sent);
  const auto declined = invite(R"({"state":"declined","reason":"limitReached","left":0})");
  CHECK((declined.reason == FriendRequestAnswer::Reason::LimitReached && declined.Left == 0));
  CHECK_THROWS_AS(invite(R"({"state":"lost"})"), Error);

  Read(ResolveRequestRequest::ReceiveGift(5, {network, hear}), R"({"granted":[4]})");
  Read(ResolveRequestRequest::ReceiveGift(5, {network, hear}), R"({"granted":[4,5]})");
  Read(NetworkRequests::Promotion::GetPaymentSumByTimeRequest(0, {network, hear}), "{}");
  CHECK(std::exchange(heard, "") == "false;true;0;");

  const auto gifts = [&](std::string_view answer) {
    Read(GetEncouragementsRequest(
             {network, [&](const std::vector<CommunityGift>& gifts) { hear(gifts.size()); }}),
         answer);
  };
  gifts(R"({"error":1})");
  gifts(R"({"origins":[{"id":3,"type":1}],"encouragements":[{"id":8,"createdAt":5,"originId":3}]})");
  CHECK(heard == "0;1;");
  CHECK_THROWS_AS(gifts(R"({"origins":[],"encouragements":[{"id":8,"createdAt":5,"originId":3}]})"), Error);

  noting->answer = R"({"prolonged_end_time":5,"next_prolongation_time":60})";
  TimeSpan next;
  network->ObserveRequest(NetworkRequests::Promotion::ProlongPromotionRequest(3))
      .Subscribe(network, [&](const NetworkRequests::Promotion::Prolonged& prolonged) {
        next = prolonged.NextProlongationTime;
        CHECK(prolonged.TimeLeft == TimeSpan());
      });
  Asked();
  CHECK(next == TimeSpan::Minutes(1));
}

}  // namespace Ostrel
