#include "local/city.h"
#include "platform/object/random.h"

// News, stickers, skins, chests, boards and the fortune wheel. The stored city says what they hold.
namespace Vestra {

using namespace platform;

namespace {

JsonObject Give(LocalCity& city, const JsonArray& awards) {
  city.AddAwards(awards);
  return {{"awards", awards}};
}

// --- News

JsonObject MarkNewsRead(LocalCity& city, const JsonObject&) {
  const JsonObject news = city.Section("news");
  for (const JsonValue& item : ListOf(news, "items"))
    AddId(ListOf(news, "read"), item.AsObject().GetNonNullInt("id"));
  return {};
}

// Once each.
JsonObject GetNewsAward(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("article_id");
  const JsonObject news = city.Section("news");
  const auto item = FindIn(ListOf(news, "items"), "id", id);
  const JsonArray awarded = ListOf(news, "awarded");
  const bool again = RemoveId(awarded, id);
  awarded.Add(id);
  return Give(city, item && !again ? item->GetArray("awards").value_or(JsonArray()) : JsonArray());
}

// --- The book of stickers

template <class Change>
JsonObject ForStickers(LocalCity& city, const JsonObject& question, std::string_view list, Change change) {
  const JsonArray ids = ListOf(city.Section("stickerbook"), list);
  for (const JsonValue& id : ListOf(question, "stickerIds")) change(ids, id.ToInt());
  return {};
}

JsonObject UnlockStickerbook(LocalCity& city, const JsonObject&) {
  city.Section("stickerbook").Set("locked", false);
  return {};
}
JsonObject LearnSticker(LocalCity& city, const JsonObject& question) {
  return ForStickers(city, question, "learned_stickers", AddId);
}
JsonObject SeeSticker(LocalCity& city, const JsonObject& question) {
  return ForStickers(city, question, "unseen_stickers", RemoveId);
}
JsonObject AchieveSticker(LocalCity& city, const JsonObject& question) {
  for (const char* list : {"achieved_stickers", "unseen_stickers", "unpasted_stickers"})
    AddId(ListOf(city.Section("stickerbook"), list), question.GetNonNullInt("stickerId"));
  return {};
}
JsonObject PasteSticker(LocalCity& city, const JsonObject& question) {
  RemoveId(ListOf(city.Section("stickerbook"), "unpasted_stickers"), question.GetNonNullInt("stickerId"));
  return {};
}
JsonObject FinishStage(LocalCity& city, const JsonObject& question) {
  const JsonObject book = city.Section("stickerbook");
  const int stage = question.GetNonNullInt("stageId");
  AddId(ListOf(book, "awarded_stages"), stage);
  book.Set("current_stage", stage + 1);
  return {{"newStageId", stage + 1}, {"remainingScore", book.GetInt("stage_score", 0)}};
}
JsonObject FinishCollection(LocalCity& city, const JsonObject& question) {
  AddId(ListOf(city.Section("stickerbook"), "awarded_collections"), question.GetNonNullInt("collectionId"));
  return {};
}

// --- Skins. A building wears one at most.

JsonObject ChangeSkin(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("scene_id");
  const JsonArray skins = city.List("skins");
  for (const JsonValue& skin : skins) RemoveId(ListOf(skin.AsObject(), "used"), sceneId);
  if (const auto worn = FindIn(skins, "id", question.GetInt("skin_id", 0)))
    AddId(ListOf(*worn, "used"), sceneId);
  return {};
}
JsonObject RemoveFlagNew(LocalCity& city, const JsonObject& question) {
  if (const auto skin = FindIn(city.List("skins"), "id", question.GetNonNullInt("skin_id")))
    skin->Set("isNew", false);
  return {};
}

// --- Chests, the wheel and the daily energy

JsonObject BuyChest(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("chest_id");
  const JsonObject chests = city.Section("chests"), free = SectionOf(chests, "freeChests");
  if (const int left = free.GetInt(std::to_string(id), 0); left > 1) {
    free.Set(std::to_string(id), left - 1);
  } else {
    free.Remove(std::to_string(id));
  }
  const auto chest = FindIn(ListOf(chests, "settings"), "id", id);
  const JsonArray possible = chest ? ListOf(*chest, "availableAwards") : JsonArray();
  if (possible.IsEmpty()) return Give(city, {});
  const JsonObject award =
      JsonObject::Parse(possible[RandomInt(0, static_cast<int>(possible.Size()))].ToJson());
  const JsonObject range = SectionOf(award, "count");
  award.Set("count", RandomInt(range.GetInt("from", 1), range.GetInt("to", 1) + 1));
  return Give(city, JsonArray::Of(award));
}

JsonObject GetWheel(LocalCity& city, const JsonObject&) { return city.Section("luckyWheel"); }

JsonObject SpinWheel(LocalCity& city, const JsonObject&) {
  const JsonObject wheel = SectionOf(city.Section("luckyWheel"), "wheel");
  const JsonArray sectors = ListOf(wheel, "sectors");
  const int stop = RandomInt(0, static_cast<int>(sectors.Size()));
  const JsonObject answer =
      Give(city, sectors.IsEmpty() ? JsonArray() : ListOf(sectors[stop].AsObject(), "awards"));
  wheel.Set("isFirstWheel", false);
  answer.Set("sector_id", stop);
  answer.Set("wheel", wheel);
  return answer;
}

JsonObject GetDailyEnergy(LocalCity& city, const JsonObject&) {
  constexpr int day = 86400;
  const JsonObject daily = city.Section("dailyExpeditionEnergy");
  if (daily.GetLong("next_free_energy_time", 0) > ServerSeconds()) return Give(city, {});
  daily.Set("next_free_energy_time", ServerSeconds() + day);
  return Give(city, JsonArray::Of(JsonObject{{"type", "expedition_energy"},
                                             {"count", daily.GetInt("award_energy_count", 0)}}));
}

// --- Boards of groups

JsonObject Board(LocalCity& city, const JsonObject& question) {
  return FindIn(city.List("leaderboards"), "id", question.GetNonNullInt("group_id")).value_or(JsonObject());
}
JsonObject GetGroupScores(LocalCity& city, const JsonObject& question) {
  return {{"scores", ListOf(Board(city, question), "scores")}};
}
JsonObject GetGroupAward(LocalCity& city, const JsonObject& question) {
  const JsonObject board = Board(city, question);
  const auto own = FindIn(ListOf(board, "scores"), "playerId", city.Player().GetInt("player_id", 0));
  if (!own || board.GetBool("awarded", false)) return Give(city, {});
  board.Set("awarded", true);
  const auto tier = FindIn(ListOf(board, "awardTiers"), "rank", own->GetInt("rank", 0));
  return Give(city, tier ? ListOf(*tier, "awards") : JsonArray());
}

const CityAnswers answers{
    {"News\\MarkRead", MarkNewsRead},
    {"News\\GetAward", GetNewsAward},
    {"Stickerbook\\UnlockStickerbook", UnlockStickerbook},
    {"Stickerbook\\LearnSticker", LearnSticker},
    {"Stickerbook\\SeeSticker", SeeSticker},
    {"Stickerbook\\AchieveSticker", AchieveSticker},
    {"Stickerbook\\PasteSticker", PasteSticker},
    {"Stickerbook\\FinishStage", FinishStage},
    {"Stickerbook\\FinishCollection", FinishCollection},
    {"Skins\\ChangeForSceneObject", ChangeSkin},
    {"Skins\\RemoveFlagNew", RemoveFlagNew},
    {"Chests\\BuyChest", BuyChest},
    {"LuckyWheel\\GetWheel", GetWheel},
    {"LuckyWheel\\SpinWheel", SpinWheel},
    {"Expedition\\GetDailyEnergy", GetDailyEnergy},
    {"Leaderboards\\GetGroupInfo", Board},
    {"Leaderboards\\GetGroupScores", GetGroupScores},
    {"Leaderboards\\GetAward", GetGroupAward},
};

}  // namespace
}  // namespace Vestra
