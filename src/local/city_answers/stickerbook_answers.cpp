/*
 * Keeps the player's sticker progress as lists of ids in the city's section "stickerbook" and pays
 * awards from the shipped tables. An earned sticker enters three lists at once: as achieved, which
 * lasts, and as unseen and unpasted, which later answers clear. Pasting pays for the single
 * sticker, and a collection pays once all its stickers are earned and pasted. Stages run beside
 * this on a score of their own. Being in a list, or no longer in it, is what keeps an award from
 * being paid again.
 */
#include "local/city_answers/stickerbook_answers.h"

#include "city/config/configs_lib/progress_tables.h"
#include "core/collections/sequences.h"
#include "local/city/city_tables.h"
#include "local/shipped_table.h"

// The book of stickers. Nothing in it pays twice.
namespace Vestra {

using namespace platform;
using ConfigsLib::DbStickerbook;
using ConfigsLib::DbStickers;

namespace {

// Callers change the returned list in place, and the change is kept in the city.
JsonArray BookList(LocalCity& city, std::string_view name) {
  return ListOf(city.Section("stickerbook"), name);
}

bool IsInBook(LocalCity& city, std::string_view list, int id) {
  return Contains(BookList(city, list), JsonValue(id));
}

// Gives a reference into the table, not a copy; FinishStage compares its address and steps on to
// the next row from it. An unknown id raises an error.
template <class Row>
const Row& BookRow(const std::vector<Row>& rows, int id) {
  const auto found = std::ranges::find(rows, id, &Row::Id);
  if (found == rows.end()) Raise("The stickerbook has nothing with the id {}", id);
  return *found;
}

bool EarnSticker(LocalCity& city, int id) {
  // This check guards the other two lists: a sticker that was already seen or pasted does not
  // become unseen or unpasted again.
  if (IsInBook(city, "achieved_stickers", id)) return false;
  for (const char* list : {"achieved_stickers", "unseen_stickers", "unpasted_stickers"})
    AddId(BookList(city, list), id);
  return true;
}

// The caller chooses with cause which column must equal the id: EntityId for a building,
// CollectionId for a collection. Only stickers new to the player are returned.
JsonArray GrantStickers(LocalCity& city, DbStickers::DbStickerTriggerType trigger,
                        int DbStickers::DbSticker::* cause, int id) {
  const JsonArray earned;
  for (const auto& sticker : ShippedTable<DbStickers>().Stickers) {
    if (sticker.Trigger == trigger && sticker.*cause == id && EarnSticker(city, sticker.Id))
      earned.Add(sticker.Id);
  }
  return earned;
}

JsonObject UnlockStickerbook(LocalCity& city, const JsonObject&) {
  city.Section("stickerbook").Set("locked", false);
  return {};
}

JsonObject LearnSticker(LocalCity& city, const JsonObject& question) {
  for (const JsonValue& id : ListOf(question, "stickerIds"))
    AddId(BookList(city, "learned_stickers"), id.ToInt());
  return {};
}

JsonObject SeeSticker(LocalCity& city, const JsonObject& question) {
  for (const JsonValue& id : ListOf(question, "stickerIds"))
    RemoveId(BookList(city, "unseen_stickers"), id.ToInt());
  return {};
}

JsonObject AchieveSticker(LocalCity& city, const JsonObject& question) {
  EarnSticker(city, question.GetNonNullInt("stickerId"));
  return {};
}

JsonObject PasteSticker(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("stickerId");
  // The removal doubles as the test. A second request for the same sticker finds nothing to remove
  // and is answered without awards.
  if (!RemoveId(BookList(city, "unpasted_stickers"), id)) return city.Give({});
  return city.Give(CityTables::Drop(BookRow(ShippedTable<DbStickers>().Stickers, id).Awards));
}

JsonObject FinishStage(LocalCity& city, const JsonObject& question) {
  const JsonObject book = city.Section("stickerbook");
  const auto& stages = ShippedTable<DbStickerbook>().Stages;
  const auto& stage = BookRow(stages, question.GetNonNullInt("stageId"));
  // Points above the target carry over: a score of 130 against a target of 100 leaves 30 for the
  // next stage.
  const int beyond = book.GetInt("stage_score", 0) - stage.TargetScore;
  // The last stage is never won, since there is no row after it to move on to.
  const bool isWon = stage.Id == book.GetInt("current_stage") && beyond >= 0 && &stage != &stages.back();
  if (isWon) {
    AddId(BookList(city, "awarded_stages"), stage.Id);
    // The next stage is the following row of the table, whatever its id.
    book.Set("current_stage", std::next(&stage)->Id);
    book.Set("stage_score", beyond);
  }
  // Read after the change above, so it tells the new stage and the carried score, or the unchanged
  // ones if nothing was won.
  const JsonObject answer{{"newStageId", book["current_stage"]}, {"remainingScore", book["stage_score"]}};
  answer.Set("awards", city.Give(isWon ? CityTables::Drop(stage.Awards) : JsonArray())["awards"]);
  return answer;
}

JsonObject FinishCollection(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("collectionId");
  const auto& collection = BookRow(ShippedTable<DbStickerbook>().Collections, id);
  // Earning is not enough: one sticker that still waits to be pasted keeps the collection open.
  const bool isFull = std::ranges::all_of(collection.Elements, [&](const auto& place) {
    return IsInBook(city, "achieved_stickers", place.StickerId) &&
           !IsInBook(city, "unpasted_stickers", place.StickerId);
  });
  if (!isFull || IsInBook(city, "awarded_collections", id))
    return {{"awards", JsonArray()}, {"stickers", JsonArray()}};
  AddId(BookList(city, "awarded_collections"), id);
  const JsonObject answer = city.Give(CityTables::Drop(collection.Awards));
  // A completed collection can earn stickers in turn. They start out unpasted, so their own awards
  // come only with pasting.
  answer.Set("stickers", GrantStickers(city, DbStickers::DbStickerTriggerType::CompleteCollection,
                                       &DbStickers::DbSticker::CollectionId, id));
  return answer;
}

const CityAnswers stickerbookAnswers{
    {"Stickerbook\\UnlockStickerbook", UnlockStickerbook},
    {"Stickerbook\\LearnSticker", LearnSticker},
    {"Stickerbook\\SeeSticker", SeeSticker},
    {"Stickerbook\\AchieveSticker", AchieveSticker},
    {"Stickerbook\\PasteSticker", PasteSticker},
    {"Stickerbook\\FinishStage", FinishStage},
    {"Stickerbook\\FinishCollection", FinishCollection},
};

}  // namespace

// Takes the stickers whose trigger is a finished building and whose EntityId is this one.
JsonArray GrantBuildingStickers(LocalCity& city, int entityId) {
  return GrantStickers(city, DbStickers::DbStickerTriggerType::FinishBuilding,
                       &DbStickers::DbSticker::EntityId, entityId);
}

}  // namespace Vestra
