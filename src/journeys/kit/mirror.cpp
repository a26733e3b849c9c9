/*
 * Reads the same city from the running game and from the JSON that its server keeps, and turns
 * both into flat lists of named numbers. Readers come in pairs, such as Goods() and GoodsAt(), and
 * a pair can agree only while both build the very same names, so a wording changed on one side
 * must change on the other. Most pairs stand in the table `mirrored`. Energy, minutes and small
 * quests are added by Disagreements() itself, which keeps them out of CityInGame(). The merge game
 * is compared in the same way with its save on disk.
 */
#include "journeys/kit/mirror.h"

#include <cmath>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/goods/skins_db.h"
#include "city/config/progress/events_db.h"
#include "city/config/stickers/stickerbook_data.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/production_queue_state.h"
#include "city/entities/states/timer_states.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/quest_manager.h"
#include "city/quests/regular/regular_quest_manager.h"
#include "core/constants/environment.h"
#include "local/local_servers.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/net/wire/network_thread.h"
#include "platform/text/texts.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/quest_local.h"

namespace Journeys {

using namespace platform;
using namespace Ostrel;
using Vestra::LocalCity;
using Vestra::MergeItemLocal;
using Vestra::UserData;

namespace {

// Reading leaves no trace at the server.
JsonObject PartOf(const JsonObject& object, std::string_view name) {
  // A missing part reads as an empty object, so calls can be nested and end in the default of the
  // last getter.
  return object.GetObject(name).value_or(JsonObject());
}
JsonArray RowsOf(const JsonObject& object, std::string_view name) {
  // A missing list reads as an empty one, and the loops over it do nothing.
  return object.GetArray(name).value_or(JsonArray());
}

// --- What he owns

Belongings Energies() { return {{"energy", TheProfile().Energy->Value()}}; }
// Energy has no row in `mirrored`: CityInGame() would then carry it into the lasting state, though
// it changes by the clock.
Belongings EnergiesAt(const JsonObject& city) {
  const JsonObject pools = PartOf(PartOf(city, "player"), "energies");
  return {{"energy", PartOf(pools, "basic").GetInt("energy", 0)}};
}

Belongings Purse() {
  const ProfileController& city = TheProfile();
  return {{"coins", city.GetCurrencyCount(AwardType::money)},
          {"diamonds", city.GetCurrencyCount(AwardType::cash)},
          {"material", city.GetCurrencyCount(AwardType::material)},
          {"level", city.Level->Value.Get()},
          {"experience", city.Level->Exp.Get()}};
}
// A city that has no level yet counts as level 1; the other numbers start from 0.
Belongings PurseAt(const JsonObject& city) {
  const JsonObject player = PartOf(city, "player");
  return {{"coins", player.GetInt("money", 0)},
          {"diamonds", player.GetInt("cash", 0)},
          {"material", player.GetInt("material", 0)},
          {"level", player.GetInt("level", 1)},
          {"experience", player.GetInt("experienceOnLevel", 0)}};
}

Belongings Goods() {
  Belongings goods;
  for (const auto& item : TheInventory().Items()) goods[Format("goods {}", item.Data->Id)] = item.Count;
  return goods;
}
Belongings GoodsAt(const JsonObject& city) {
  Belongings goods;
  const JsonObject store = PartOf(city, "inventory");
  for (const auto& [id, _] : store) goods[Format("goods {}", id)] = store.GetInt(id, 0);
  // The wheel's gift is booked when the game next speaks of the wheel.
  const JsonObject gifts = PartOf(PartOf(city, "luckyWheel"), "awards");
  // Added, not set, since the gift may be of goods that he has already: 3 of item 12 in the store
  // and a gift of 2 make "goods 12" 5.
  for (const JsonValue& gift : RowsOf(gifts, "imessage"))
    goods[Format("goods {}", gift.AsObject().GetInt("itemId", 0))] += gift.AsObject().GetInt("count", 0);
  return goods;
}

// Both kinds of land go under one name, here and in LandAt(), so it is not compared which of the
// two lists a piece is in.
Belongings Land() {
  Belongings land;
  for (const int id : TheExpansions().UnlockedExpansions) land[Format("land {}", id)] = 1;
  for (const int id : TheExpansions().UnlockedExpansionsExtra) land[Format("land {}", id)] = 1;
  return land;
}
Belongings LandAt(const JsonObject& city) {
  Belongings land;
  for (const char* list : {"expansions", "expansionsExtra"}) {
    for (const JsonValue& id : RowsOf(city, list)) land[Format("land {}", id.ToInt())] = 1;
  }
  return land;
}

Belongings Stickers() {
  Belongings stickers{{"points for stickers", TheStickerbook().CollectionScore()}};
  for (const int id : TheDataBase().StickerbookData->StickerIds) {
    const StickerState state = TheStickerbook().GetStickerState(id);
    // A sticker that is achieved but not yet pasted gives two lines, "sticker 8" and "loose
    // sticker 8"; once it is past that state only the first remains.
    if (state != StickerState::UnAchieved) stickers[Format("sticker {}", id)] = 1;
    if (state == StickerState::Achieved) stickers[Format("loose sticker {}", id)] = 1;
  }
  return stickers;
}
Belongings StickersAt(const JsonObject& city) {
  const JsonObject book = PartOf(city, "stickerbook");
  Belongings stickers{{"points for stickers", book.GetInt("stage_score", 0)}};
  for (const JsonValue& id : RowsOf(book, "achieved_stickers"))
    stickers[Format("sticker {}", id.ToInt())] = 1;
  // To match the two lines of the game, the server must have a loose sticker in both of its lists.
  for (const JsonValue& id : RowsOf(book, "unpasted_stickers"))
    stickers[Format("loose sticker {}", id.ToInt())] = 1;
  return stickers;
}

Belongings WornSkins() {
  Belongings skins;
  for (const Ptr<Entity>& entity : OwnCity().Entities) {
    if (const auto& skin = entity->SkinData())
      skins[Format("skin {} on #{}", skin->Id(), entity->SceneId)] = 1;
  }
  return skins;
}
Belongings WornSkinsAt(const JsonObject& city) {
  Belongings skins;
  // The server lists the buildings under each skin, the game knows the skin of each building. Both
  // come out as one line for each couple, such as "skin 4 on #17".
  for (const JsonValue& value : RowsOf(city, "skins")) {
    const JsonObject skin = value.AsObject();
    for (const JsonValue& sceneId : RowsOf(skin, "used"))
      skins[Format("skin {} on #{}", skin.GetInt("id", 0), sceneId.ToInt())] = 1;
  }
  return skins;
}

// --- What stands on the map, and what it does

std::string NameOfThing(int entityId, int sceneId) { return Format("thing {} #{}", entityId, sceneId); }
std::string NameOfThing(const Entity& entity) { return NameOfThing(entity.Id(), entity.SceneId); }

// Roads and fences have no direction of their own: they join their neighbours.
bool JoinsNeighbours(int entityId) {
  // An id that the database doesn't know joins nothing, so its direction is compared like that of
  // a common building.
  const Ptr<EntityData> row = TheDataBase().GetEntityData(entityId);
  return row && row->MapData.SmartConnectionId;
}

// Puts all that is compared about a thing into its name, for instance "thing 12 #7 in main at 3,4
// facing none". What is stored becomes "thing 12 #7 in the storage": its cell and direction may
// then differ between game and server without a complaint.
std::string Whereabouts(int entityId, int sceneId, std::string_view location, Vestra::Vector2i cell,
                        std::string_view direction, bool isStored) {
  const std::string thing = NameOfThing(entityId, sceneId);
  if (isStored) return thing + " in the storage";
  const std::string place = Format("{} in {} at {},{}", thing, location, cell.x, cell.y);
  return JoinsNeighbours(entityId) ? place : Format("{} facing {}", place, direction);
}

// The game leaves out what it can't read, and the server keeps it.
std::vector<JsonObject> ReadableThings(const JsonObject& city) {
  // The parsed direction itself is dropped; it matters only whether it could be parsed.
  // ThingsAt(), WorkAt() and MinutesLeftAt() all go through this list, so a thing that the game
  // left out brings no work and no minutes either.
  std::vector<JsonObject> things;
  for (const JsonValue& thing : RowsOf(city, "entities")) {
    Direction direction{};
    if (FromName(thing.AsObject().GetText("dir", "none"), direction)) things.push_back(thing.AsObject());
  }
  return things;
}

// One that is being moved still has its old place.
Belongings Things() {
  Belongings things;
  for (const Ptr<Entity>& entity : OwnCity().Entities) {
    const EntityIsometricData& place = *entity->IsometricData;
    // Counted up rather than set to 1, so that a thing standing twice in the list gives 2 and is
    // noticed.
    ++things[Whereabouts(entity->Id(), entity->SceneId, entity->Location, place.OldPosition(),
                         NameOf(place.OldDirection()), entity->Stored())];
  }
  return things;
}
Belongings ThingsAt(const JsonObject& city) {
  Belongings things;
  for (const JsonObject& thing : ReadableThings(city)) {
    ++things[Whereabouts(thing.GetInt("entityId", 0), thing.GetInt("sceneId", 0), thing.GetText("location"),
                         {thing.GetInt("x", 0), thing.GetInt("y", 0)}, thing.GetText("dir", "none"),
                         thing.GetBool("stored", false))];
  }
  return things;
}

// One that burns goes on later with what it was doing.
const EntityState* WorkOf(const BuildingEntity& building) {
  // The pointer is borrowed from the building and holds only as long as the building keeps that
  // state.
  const auto* const fire = building.StateAs<DisasteringState>();
  return fire ? &fire->Interrupted() : building.State().Get();
}

// A house begins anew by itself, so its rent is no work.
Belongings Work() {
  Belongings all;
  for (const Ptr<Entity>& entity : OwnCity().Entities) {
    const auto* const building = entity->As<BuildingEntity>();
    if (!building) continue;
    const std::string name = NameOfThing(*entity);
    const EntityState* const work = WorkOf(*building);
    // The order of the cases matters. A site gives its step and nothing else, a building with a
    // queue gives its crafts, and only then does a waiting building that is not waiting count as
    // working.
    if (!building->IsBuildingFinished()) {
      all[Format("step {} of {}", building->CurrentBuildStepNumber(), name)] = 1;
    } else if (const auto* const crafts = dynamic_cast<const ProductionQueueState*>(work)) {
      // Two slots that make the same product share a name and give 2. The places of the slots in
      // the queue are not compared.
      for (int slot = 0; slot < crafts->SlotsCount(); ++slot)
        ++all[Format("craft {} of {}", crafts->GetSlotState(slot)->ProductionId, name)];
    } else if (building->As<WaitingBuildingEntity>() && work->StateType != EntityStateType::Waiting) {
      all["work of " + name] = 1;
    }
  }
  return all;
}

// What is listed neither as ready nor as a site waits for its first step.
std::optional<int> StepAt(const JsonObject& city, int entityId, const std::string& sceneId) {
  // Gives nothing for what has no steps to build or is listed as ready. An id unknown to the
  // database has no steps.
  const Ptr<EntityData> row = TheDataBase().GetEntityData(entityId);
  const int steps = row && row->BuildingData && row->BuildingData->BuildSteps
                        ? static_cast<int>(row->BuildingData->BuildSteps->size())
                        : 0;
  if (steps == 0 || PartOf(city, "readyBuildings").Contains(sceneId)) return {};
  const JsonObject site = PartOf(PartOf(city, "notReadyBuildings"), sceneId);
  // Steps count from 0, and the last one is the limit: with 3 steps, a kept value of 3 or more
  // reads as 2.
  return std::min(site.GetInt("currentBuildStep", 0), steps - 1);
}

Belongings WorkAt(const JsonObject& city) {
  Belongings all;
  std::map<int, std::string> names;
  for (const JsonObject& thing : ReadableThings(city)) {
    const int id = thing.GetInt("entityId", 0), sceneId = thing.GetInt("sceneId", 0);
    const std::string key = std::to_string(sceneId), name = NameOfThing(id, sceneId);
    // An event knows the id of its building but not its place on the map, so the names are kept by
    // entity id. emplace keeps the first when several share an id.
    names.emplace(id, name);
    if (const auto step = StepAt(city, id, key)) all[Format("step {} of {}", *step, name)] = 1;
    if (PartOf(city, "productions").Contains(key)) all["work of " + name] = 1;
    for (const JsonValue& craft : RowsOf(PartOf(city, "craft"), key))
      ++all[Format("craft {} of {}", craft.AsObject().GetInt("productionId", 0), name)];
  }
  // The server keeps a running event apart from "productions"; in the game it is the work of the
  // event's building, and so it gets that name here. The keys are event ids written as text.
  for (const auto& [id, party] : PartOf(city, "events")) {
    const Ptr<ClubEvent> row = TheDataBase().GetEventDataById(JsonValue(id).ToInt());
    all["work of " + names[row->EntityId]] = 1;
  }
  return all;
}

// In minutes: the clocks of both may lie some seconds apart.
int MinutesIn(double seconds) { return static_cast<int>(std::ceil(std::max(seconds, 0.0) / 60)); }

// Until the rent, the work, the first craft or the pause of a site is over.
Belongings MinutesLeft() {
  Belongings all;
  for (const Ptr<Entity>& entity : OwnCity().Entities) {
    const auto* const building = entity->As<BuildingEntity>();
    // A thing that is no building, or one whose state has no timer, ends as null here and gets no
    // line. WorkOf() makes a burning building show the time of the work that was interrupted.
    const auto* const work = building ? dynamic_cast<const TimerState*>(WorkOf(*building)) : nullptr;
    if (work) all["minutes left of " + NameOfThing(*entity)] = MinutesIn(work->TimeLeft().TotalSeconds());
  }
  return all;
}
Belongings MinutesLeftAt(const JsonObject& city) {
  Belongings all;
  std::map<int, std::string> names;
  // Taken once, so that all ends are measured from the same moment.
  const std::int64_t now = Vestra::ServerSeconds();
  // The first end that still lies ahead wins, as emplace leaves a line that is there already.
  // Crafts that end in -5, 90 and 200 seconds give 2 minutes: the first is over, the second is
  // rounded up from 1.5, the third finds the line taken. A missing end reads as 0, which is long
  // past, and gives no line.
  const auto note = [&](const std::string& name, const JsonObject& state, std::string_view end) {
    const std::int64_t left = state.GetLong(end, 0) - now;
    if (left > 0) all.emplace("minutes left of " + name, MinutesIn(static_cast<double>(left)));
  };
  for (const JsonObject& thing : ReadableThings(city)) {
    const int id = thing.GetInt("entityId", 0), sceneId = thing.GetInt("sceneId", 0);
    const std::string key = std::to_string(sceneId), name = NameOfThing(id, sceneId);
    names.emplace(id, name);
    // Each list has its own word for the end, and a thing is looked up in all of them, since most
    // lack it.
    note(name, PartOf(PartOf(city, "readyBuildings"), key), "timeleft");
    note(name, PartOf(PartOf(city, "productions"), key), "timeleft");
    note(name, PartOf(PartOf(city, "notReadyBuildings"), key), "cdTimeStep");
    for (const JsonValue& craft : RowsOf(PartOf(city, "craft"), key)) note(name, craft.AsObject(), "endTime");
  }
  for (const auto& [id, party] : PartOf(city, "events"))
    note(names[TheDataBase().GetEventDataById(JsonValue(id).ToInt())->EntityId], party.AsObject(),
         "timeleft");
  return all;
}

// --- Quests

// How far he is with a task that asks for goods is seen in his store.
void NoteTasks(Belongings& quests, const std::string& quest, const std::vector<Ptr<Exercise>>& tasks) {
  quests[quest] = 1;
  // Tasks are named by their place, counted from 1, so both sides must keep them in the same
  // order. A finished second task of quest 40 gives "done task 2 of quest 40".
  for (int i = 0; i < std::ssize(tasks); ++i) {
    const std::string name = Format("task {} of {}", i + 1, quest);
    if (tasks[i]->IsFinished()) {
      quests["done " + name] = 1;
    } else if (!tasks[i]->Description->Remove) {
      quests["steps in " + name] = tasks[i]->ActualCount();
    }
  }
}
// The server knows the states of its own quests' tasks by name.
void NoteTasksAt(Belongings& quests, const std::string& quest, const JsonObject& kept) {
  quests[quest] = 1;
  const JsonArray tasks = RowsOf(kept, "exercises");
  for (std::size_t i = 0; i < tasks.Size(); ++i) {
    const JsonObject task = tasks[i].AsObject();
    const std::string name = Format("task {} of {}", i + 1, quest);
    // The state comes in two forms, as a number or as an object with a name. Both are tried, so
    // that QuestsAt() and SmallQuestsAt() can share this method.
    if (task.GetInt("state") == static_cast<int>(ExerciseState::Finished) ||
        PartOf(task, "state").GetText("name") == "Finished") {
      quests["done " + name] = 1;
    } else {
      quests["steps in " + name] = task.GetInt("collected", 0);
    }
  }
}

Belongings Quests() {
  Belongings quests;
  for (const int id : TheQuests().FinishedQuests) quests[Format("done quest {}", id)] = 1;
  for (const auto& [id, failed] : TheQuests().FailedQuests) quests[Format("failed quest {}", id)] = 1;
  // At the server these are among the "active" ones; see QuestsAt().
  for (const int id : TheQuests().QuestHolders()) quests[Format("waiting quest {}", id)] = 1;
  for (const auto& [id, quest] : TheQuests().ActiveQuests)
    NoteTasks(quests, Format("quest {}", id), quest->Exercises);
  return quests;
}
Belongings QuestsAt(const JsonObject& city) {
  Belongings quests;
  const JsonObject kept = PartOf(city, "quests");
  for (const JsonValue& id : RowsOf(kept, "complete")) quests[Format("done quest {}", id.ToInt())] = 1;
  for (const JsonValue& failed : RowsOf(kept, "failed"))
    quests[Format("failed quest {}", failed.AsObject().GetInt("id", 0))] = 1;
  for (const JsonValue& value : RowsOf(kept, "active")) {
    const JsonObject quest = value.AsObject();
    const int id = quest.GetInt("id", 0);
    // The server keeps a quest that has not been started in its active list, while the game holds
    // it apart. It becomes a "waiting quest" here, and its tasks are not compared.
    if (quest.GetInt("state") == static_cast<int>(QuestState::NotStarted)) {
      quests[Format("waiting quest {}", id)] = 1;
    } else {
      NoteTasksAt(quests, Format("quest {}", id), quest);
    }
  }
  return quests;
}

// The small ones that the server makes up, for events and for the citizens. New ones come at each start.
// Those of an event that is over lie at the server until it comes again.
bool HasQuests(const Promotion& event) { return event.IsActive() && !event.IsTimeOut(); }

Belongings SmallQuests() {
  Belongings quests;
  const auto note = [&](const Promotion& event, const RandomQuestManager& slots) {
    // SmallQuestsAt() asks the same question of the same event, so that both sides leave out the
    // same ones.
    if (!HasQuests(event)) return;
    for (const auto& quest : slots.Quests())
      NoteTasks(quests, Format("event's quest {}", quest->Id), quest->Exercises);
  };
  const PromotionsController& events = ThePromotions();
  for (const auto& event : events.GetPromotions<RandomQuestPromotion>()) note(*event, *event->QuestManager);
  for (const auto& event : events.GetPromotions<CraftChainPromotion>()) note(*event, *event->OrdersManager);
  for (const auto& season : events.GetPromotions<QuestPassCardPromotion>())
    note(*season, *season->QuestManager);
  // The game keeps these under negative ids. Turned round, -17 becomes "citizen's quest 17", which
  // is the server's "unique_id".
  for (const auto& [id, quest] : TheRegularQuests().ActiveQuests)
    NoteTasks(quests, Format("citizen's quest {}", -id), quest->Exercises);
  return quests;
}
Belongings SmallQuestsAt(const JsonObject& city) {
  Belongings quests;
  const auto note = [&](const JsonArray& kept, std::string_view name, std::string_view key) {
    for (const JsonValue& value : kept) {
      const JsonObject quest = value.AsObject();
      // Quests in any other state stay at the server without being counted.
      if (PartOf(quest, "state").GetText("name") == "Created")
        NoteTasksAt(quests, Format("{} {}", name, quest.GetInt(key, 0)), quest);
    }
  };
  for (const auto& [id, kept] : PartOf(PartOf(city, "promotions"), "promotion_quests")) {
    // Whether an event is on is asked of the game, not of the server. An event that the game
    // doesn't know is passed over.
    const auto event = ThePromotions().GetPromotion(JsonValue(id).ToInt());
    if (event && HasQuests(*event)) note(RowsOf(kept.AsObject(), "quests"), "event's quest", "id");
  }
  note(RowsOf(PartOf(city, "regularQuests"), "quests"), "citizen's quest", "unique_id");
  return quests;
}

// Each row has the reader of the game and that of the server for the same things. CityInGame()
// goes through the first column, Disagreements() through both. A new row therefore also reaches
// TakeLastingState(), so nothing that moves with the clock belongs here.
constexpr struct {
  Belongings (*inGame)();
  Belongings (*atServer)(const JsonObject& city);
} mirrored[] = {{Purse, PurseAt},         {Goods, GoodsAt},   {Land, LandAt}, {Stickers, StickersAt},
                {WornSkins, WornSkinsAt}, {Things, ThingsAt}, {Work, WorkAt}, {Quests, QuestsAt}};

// --- The merge game

Belongings InSave(const UserData& save) {
  // Serves the save in memory and the one from the disk alike, so the two can't be counted by
  // different rules. Items are summed by type over all boards, their stacks and the inventory: one
  // that only changes its place makes no difference.
  Belongings owned;
  const auto add = [&](const Ptr<MergeItemLocal>& item) {
    // Empty cells are null.
    if (item) ++owned[ToText(item->ItemType)];
  };
  for (const auto& [_, board] : save.DictBoardLocals) {
    for (const auto& column : board->BoardItems) std::ranges::for_each(column, add);
    std::ranges::for_each(board->Stack, add);
  }
  std::ranges::for_each(save.Inventory, add);
  for (const int order : save.Quest->Completed) owned[Format("order {}", order)] = 1;
  for (const int order : save.Quest->Opened) owned[Format("open order {}", order)] = 1;
  return owned;
}

Ptr<UserData> SaveOnDisk() {
  const KeyValueFile file(SaveFile(Vestra::Defines::OBSCURED_SAVE_FILE).Path());
  // Reads the file anew at each call. The result may be null, which Disagreements() reports as a
  // missing save.
  return Vestra::UserProfileSaveController::Load(std::string_view(file.GetText("UserData")));
}

}  // namespace

// The energy belongs to what he can gain or pay, so it is here although CityInGame() leaves it
// out.
Belongings PurseInGame() {
  Belongings all = Purse();
  all.merge(Goods());
  all.merge(Energies());
  return all;
}

Belongings CityInGame() {
  Belongings all;
  // The names of the rows begin differently, so merging loses nothing and the order of the rows is
  // free.
  for (const auto& [inGame, _] : mirrored) all.merge(inGame());
  return all;
}

Belongings BoardsInGame() { return InSave(Vestra::TheSave()); }

// Compares game with server, then game with save, and joins the two reports; an empty text means
// that all agree. Both lists must get the same sections, or each line of a section read on one
// side alone would be reported.
std::string Disagreements(const Vestra::LocalServers& servers) {
  // What is still on its way to the server must arrive before the city is read, or it would look
  // like a difference.
  platform::internal::FinishNetworkDeeds();
  const LocalCity& keeper = servers.cityServer->cities->Current();
  // This has to come before Profile() is read, so that the JSON is compared as it stands after the
  // clock has been followed.
  keeper.FollowClock();
  const JsonObject& city = keeper.Profile();
  Belongings inGame = CityInGame(), atServer = EnergiesAt(city);
  inGame.merge(Energies());
  inGame.merge(MinutesLeft());
  atServer.merge(MinutesLeftAt(city));
  inGame.merge(SmallQuests());
  atServer.merge(SmallQuestsAt(city));
  for (const auto& [_, read] : mirrored) atServer.merge(read(city));
  std::string all = DifferencesBetween("game", inGame, "server", atServer);
  const Ptr<UserData> saved = SaveOnDisk();
  const std::string unsaved =
      saved ? DifferencesBetween("game", BoardsInGame(), "save", InSave(*saved)) : "there is no save";
  // The line break is needed only between two reports; a single one stands without it.
  if (!all.empty() && !unsaved.empty()) all += '\n';
  return all + unsaved;
}

}  // namespace Journeys
