/*
 * Puts an event's buildings on the map, takes them away at its end, and adds what the player
 * collects to his contest score. Steps registered in PromotionSteps prepare a waiting round: an
 * empty list of quests, and free cells for the buildings. PlaceEntities later builds on those
 * cells and notes the scene ids in the promotion's variables, where the step for the end finds
 * them.
 */
#include "local/city_answers/promotions/event_answers.h"

#include "city/config/configs_lib/entity_tables.h"
#include "local/city_answers/buildings/buildings.h"
#include "local/stored_object.h"

// What the server does for the events of the citizens beside their quests: contests, and a craft chain's
// buildings.

namespace Vestra {

using namespace platform;

namespace {

JsonObject PlaceEntities(LocalCity& city, const JsonObject& question) {
  const auto event = ListedPromotion::Asked(city, question);
  const JsonArray wanted = ListOf(event.Listing(), "entities"), sceneIds = ListOf(question, "scene_ids");
  // Checked before the first building is added, so a refused question leaves the map as it was.
  // The game has to send one scene id for each listed entity.
  if (event.Vars().Contains("placedEntities") || wanted.Size() != sceneIds.Size())
    Raise("The promotion {} has not so many things left to place", event.Id);
  for (std::size_t i = 0; i < wanted.Size(); ++i) {
    const JsonObject entity = wanted[i].AsObject(), cell = entity["pos"].AsObject();
    city.List("entities")
        .Add(JsonObject{{"entityId", entity["id"]},
                        {"sceneId", sceneIds[i]},
                        {"x", cell["x"]},
                        {"y", cell["y"]},
                        {"dir", entity["dir"]},
                        {"location", entity["loc"]},
                        {"stored", false}});
    // Marks the building as finished. Without this entry the population limit would count it as
    // still under construction.
    city.Section("readyBuildings")
        .Set(std::to_string(sceneIds[i].ToInt()), JsonObject{{"sceneId", sceneIds[i]}});
  }
  event.Vars().Set("placedEntities", sceneIds);
  return {};
}

void RemovePlacedEntities(LocalCity& city, const ListedPromotion& event, Ostrel::PromotionStatus state) {
  if (!Ostrel::PromotionStatusExt::HasEnded(state)) return;
  for (const JsonValue& sceneId : event.Vars().GetArray("placedEntities").value_or(JsonArray())) {
    // The crafts are handed out while the building still exists. The ids are still known at this
    // point because ListedPromotion::Enter runs the steps before WaitAgain clears the variables.
    Buildings::HandOutCrafts(city, sceneId.ToInt());
    Buildings::Remove(city, sceneId.ToInt());
  }
  event.Vars().Remove("placedEntities");
}

// The player may have bought that land, and built on it: then all of them move along together.
void FindRoom(LocalCity& city, const ListedPromotion& event, Ostrel::PromotionStatus state) {
  const auto entities = event.Listing().GetArray("entities");
  if (state != Ostrel::PromotionStatus::waitToStart || !entities) return;
  constexpr int span = 40;
  for (int step = 0; step < span * span; ++step) {
    // Tries the listed cells first, then shifts of up to 39 cells down in x and up in y: step 1 is
    // (-1, 0), step 41 is (-1, 1). One shift serves the whole group, so its layout is kept. The
    // new cells go into the listing, from which PlaceEntities reads them; if no shift fits, the
    // listing stays unchanged.
    const int dx = -(step % span), dy = step / span;
    const auto fits = [&](const JsonValue& entity) {
      const JsonObject cell = entity.AsObject()["pos"].AsObject();
      return Buildings::IsFree(city, entity.AsObject().GetText("loc"), entity.AsObject().GetNonNullInt("id"),
                               {cell.GetNonNullInt("x") + dx, cell.GetNonNullInt("y") + dy});
    };
    if (!std::ranges::all_of(*entities, fits)) continue;
    for (const JsonValue& entity : *entities) {
      const JsonObject cell = entity.AsObject()["pos"].AsObject();
      cell.Set("x", cell.GetNonNullInt("x") + dx);
      cell.Set("y", cell.GetNonNullInt("y") + dy);
    }
    return;
  }
}

// The game wants a list of quests from the first moment on.
void BeginQuests(LocalCity& city, const ListedPromotion& event, Ostrel::PromotionStatus state) {
  using enum Ostrel::PromotionType;
  if (state != Ostrel::PromotionStatus::waitToStart ||
      !(event.Is(random_quests_chain) || event.Is(craft_chain)))
    return;
  SectionOf(city.Section("promotions"), "promotion_quests")
      .Set(std::to_string(event.Id), JsonObject{{"quests", JsonArray()}});
}

const PromotionSteps eventSteps{{"quests of events", BeginQuests},
                                {"room for events", FindRoom},
                                {"placed entities", RemovePlacedEntities}};
const CityAnswers eventAnswers{{"Promotion\\PlaceEntities", PlaceEntities}};

}  // namespace

void ScoreInEvent(LocalCity& city, const ListedPromotion& event, const JsonArray& awards) {
  const auto board = FindIn(city.List("leaderboards"), "id", event.Vars().GetInt("groupId", 0));
  // A board without an "awardTime" takes no score, as the missing time reads as 0. Otherwise
  // awards with counts 3 and 2 add 5 until that time comes.
  if (!board || ServerSeconds() >= board->GetLong("awardTime", 0)) return;
  for (const JsonValue& award : awards)
    board->Set("score", board->GetInt("score", 0) + award.AsObject().GetNonNullInt("count"));
}

}  // namespace Vestra
