/*
 * Reads server objects from JSON, partly from the answer of the played city and partly from short
 * texts written here, and checks the values derived from them. The short texts leave out keys on
 * purpose, to show which ones have a default and which ones raise.
 */
#include "city/net/objects/news_data.h"
#include "city/net/objects/player_data.h"
#include "city/net/objects/quest_data.h"
#include "city/net/testing.h"

namespace Ostrel {

using namespace platform;

namespace {
template <class T>
T Read(std::string_view json) {
  return SimpleJsonHelper::DeserializeObject<T>(json);
}
}  // namespace

TEST_CASE_FIXTURE(PlayedCity, "the player is read from the answer that opens the session") {
  const JsonObject answer = Begin();
  // The part is turned back into text first, so it passes through the same text reader as the
  // short examples below.
  auto player = Read<PlayerInfoData>(answer["player"].ToJson());
  CHECK(player.Money == 2000);
  CHECK(player.MergeUdid->size() == 36);
  CHECK(player.CreationTime);
  CHECK(player.Energies->Basic->RecoveryTimeSpan() == TimeSpan::Minutes(2));

  auto ads = Read<ShowAdData>(answer["showAd"].ToJson());
  CHECK(ads.AdBankMoney.Settings.Timeout == 3600);
  // Without a timer in the answer there is no next time; the next line gives one and gets a time.
  CHECK_FALSE(ads.Energy.CurrentAds.NextAdTime());
  CHECK(Read<ShowAdData::CurrentAds>(R"({"timer":100})").NextAdTime());
  CHECK_FALSE(Read<DailyRollAutoApi>("{}").CurrentDay);

  auto shown = Read<ShowAdResponse>(R"({"awards":[{"type":"cash","count":3}],"transaction_id":"t"})");
  CHECK(shown.Awards()[0]->Count() == 3);
  // The same address twice shows that the awards are converted once and then kept.
  CHECK(&shown.Awards() == &shown.Awards());
}

TEST_CASE_FIXTURE(World, "news have awards or none") {
  auto item = Read<NewsItemData>(R"({"type":"Award","id":7,"awards":[{"type":"cash","count":5}]})");
  CHECK(item.Type() == NewsItemData::NewsType::Award);
  CHECK((*item.Awards())[0]->Type == AwardType::cash);
  auto plain =
      Read<NewsItemData>(R"({"type":"None","action":{"type":"ShowEntity","params":{"entityId":4}}})");
  CHECK_FALSE(plain.Awards());
  // "None" is no NewsType. The item was read all the same, and only the question for its type
  // raises.
  CHECK_THROWS_AS(plain.Type(), Error);
  CHECK(plain.Action->Type() == NewsItemData::ActionType::ShowEntity);
  CHECK(plain.Action->Params.EntityId == 4);
}

TEST_CASE_FIXTURE(PlayedCity, "quests in slots know how long the slot waits") {
  const auto read = [](std::string_view state, std::string_view timeouts) {
    // Doubled braces stand for single ones in Format; the two plain pairs take the state and the
    // timeouts.
    return RandomPromotionQuestData(JsonObject::Parse(
        Format(R"({{"id":1,"slot_id":2,"awards":[],"state":{},"timeouts":{}}})", state, timeouts)));
  };
  const std::string common = R"({"common":{"timeout":600,"skip_cost":5}})";
  const auto created = read(R"({"name":"Created"})", common);
  // The server's "Created" is read as Started, and CanRemove is true because the JSON does not
  // mention it.
  CHECK(created.State == RandomQuestsState::Started);
  CHECK(created.CanRemove);
  // There is no "remove" entry, so the common timeout serves for it: 600 seconds are 10 minutes.
  CHECK(created.Cooldowns.GetCooldown(RandomQuestsState::Deleted).Timeout == TimeSpan::Minutes(10));
  CHECK(read(R"({"name":"Deleted","time":5})", common).CooldownStartedTime);
  CHECK_THROWS_AS(read(R"({"name":"Lost"})", common), Error);
  CHECK_THROWS_AS(read(R"({"name":"Created"})", "{}"), Error);

  PromotionParameters::Character character{.Id = "x",
                                           .Messages = std::vector<PromotionParameters::Message>(3)};
  const int first = character.RandomMessageIndex();
  // Only the first index is random; later ones go round, so with three messages 2 is followed by
  // 0.
  CHECK(character.RandomMessageIndex() == (first + 1) % 3);
  CHECK(Read<PromotionVars::Character>(R"({"stage":1,"id":"x","messageIndex":2})").ToString() == "x:1:2");
}

}  // namespace Ostrel
