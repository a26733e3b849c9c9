/*
 * Holds the table that says, for a type of task, how it is counted, where its help leads and which
 * texts it shows. The factory asks Of for a type's row and calls the maker in it, having first
 * dropped the server's unit price unless the row keeps it. The table is constant and built at
 * compile time, so rows can be pointed to at any time and need no set-up. A new type needs a row
 * here; without one Of gives null and the factory makes no task.
 */
#include "city/quests/exercises/exercise_kinds.h"

#include <algorithm>

#include "city/quests/exercises/city_exercises.h"
#include "city/quests/exercises/economy_exercises.h"
#include "city/quests/exercises/signal_exercise.h"
#include "city/quests/exercises/switch_zoom.h"

namespace Ostrel {

using namespace platform;

namespace {

// Bakes a kind's further constructor arguments into a plain function, so that the makers share one
// signature and fit in the constant table. Make<CollectCurrency, AwardType::money, true>, for one,
// calls New<CollectCurrency>(origin, AwardType::money, true). The arguments must stand in the
// order of the constructor, after the origin, and be constants that a template can take.
template <class Kind, auto... arguments>
Ptr<Exercise> Make(const ExerciseOrigin& origin) {
  return New<Kind>(origin, arguments...);
}

using Signal = SignalExercise;
// Rows that use this also set keepsPrice: the factory would otherwise throw away the unit price
// from the server before the task got to see it.
constexpr Signal::Priced byUnit = Signal::Priced::ByUnit;
// Counts how often something happens, or waits for it once.
template <Signal::Track track, Signal::Priced priced = Signal::Priced::No>
constexpr auto counted = Make<Signal, track, Exercise::Tally::Kept, priced>;
// With Tally::None the base class resumes no saved count. HaveParty and LaunchParty show the
// difference: they name the same track with the same pricing, but only LaunchParty keeps a sum of
// the parties and goes on from the saved number.
template <Signal::Track track, Signal::Priced priced = Signal::Priced::No>
constexpr auto once = Make<Signal, track, Exercise::Tally::None, priced>;

// Set for kinds whose unit price may come from the server. MakeKind then passes it on, and Init
// leaves it as it is; otherwise MakeKind clears it, and Init asks CalculateItemPrice, which gives
// nothing unless the kind overrides it.
constexpr bool keepsPrice = true;
// Fits both the help and the text columns, as each can be null.
constexpr std::nullptr_t none = nullptr;  // on purpose: whatever is left out does not compile

}  // namespace

// The enumerators that using enum brings in hide classes of the same name, so a row has to write
// Make<class CollectItems>; plain CollectItems would be the enumerator and not name a class.
// CollectCurrency, HaveCurrency and CompleteMergeQuest share no name with a type and go without
// it.
std::span<const ExerciseKind> ExerciseKind::All() {
  using enum ExerciseType;
  namespace Help = ExerciseHelp;
  namespace Say = ExerciseTexts;
  // A row lists its types, how they are counted, the help, the text and the hint. Types that are
  // treated alike share a row, as FindItems does with CollectItems; CollectWending is counted the
  // same way but has other texts and no help. Empty braces in the second place, as for MakeOrder
  // and FinishContract, mean no maker: the texts are there, but the factory returns no task. The
  // name is for logs and may repeat, as in the CollectCurrency rows. A type belongs in one row
  // only, since a search stops at the first.
  static constexpr ExerciseKind kinds[] = {
      // --- What the player gathers and earns
      {{CollectItems, FindItems, OlympicCollectItems, CollectSpecialist, FindTickets, StudyStudent},
       {"CollectItems", Make<class CollectItems>, keepsPrice},
       Help::FindItem,
       Say::Items,
       Say::ItemsHint},
      {{CollectWending},
       {"CollectWending", Make<class CollectItems>, keepsPrice},
       none,
       "#EXERCISE_COLLECT_WENDING",
       "#EXERCISE_COLLECT_WENDING_HINT"},
      {{CollectGoods},
       {"CollectCurrency", Make<CollectCurrency, AwardType::material, false>},
       Help::EarnGoods,
       {"#EXERCISE_COLLECT_GOODS", Say::Count},
       "#EXERCISE_EARN_GOODS_HINT_MOBILE_SHORT"},
      {{EarnGoods},
       {"CollectCurrency", Make<CollectCurrency, AwardType::material, true>},
       Help::EarnGoods,
       {"#EXERCISE_EARN_GOODS", Say::Count},
       "#EXERCISE_EARN_GOODS_HINT_MOBILE_SHORT"},
      {{CollectMoney},
       {"CollectCurrency", Make<CollectCurrency, AwardType::money, false>},
       Help::EarnMoney,
       {"#EXERCISE_COLLECT_MONEY", Say::Count},
       "#EXERCISE_EARN_MONEY_HINT"},
      {{EarnMoney},
       {"CollectCurrency", Make<CollectCurrency, AwardType::money, true>},
       Help::EarnMoney,
       {"#EXERCISE_EARN_MONEY", Say::Count},
       "#EXERCISE_EARN_MONEY_HINT"},
      {{HaveMoney},
       {"HaveCurrency", Make<HaveCurrency, AwardType::money>},
       Help::MainBoard,
       {"#EXERCISE_COLLECT_MONEY", Say::Count},
       none},
      {{MergeQuest},
       {"CompleteMergeQuest", Make<CompleteMergeQuest>},
       Help::MainBoard,
       Say::MergeQuest,
       none},
      {{MakeProduction},
       {"MakeProduction", Make<class MakeProduction>, keepsPrice},
       Help::Production,
       Say::Production,
       Say::ProductionHint},
      {{StartProduction},
       {"StartProduction", counted<&Signal::StartProduction>},
       Help::Production,
       Say::Production,
       Say::ProductionHint},
      {{CraftStart}, {"CraftStart", counted<&Signal::CraftStart>}, Help::Craft, none, none},
      {{MakeOrder},
       {},
       none,
       {"#DAILY_ACTIVITIES_DO_ORDERS", Say::Count},
       "#DAILY_ACTIVITIES_DO_ORDERS_HINT"},
      {{FinishContract},
       {},
       none,
       {"#DAILY_ACTIVITIES_COMPLETE_CONTRACTS", Say::Count},
       "#DAILY_ACTIVITIES_COMPLETE_CONTRACTS_HINT"},

      // --- What stands in the city
      {{HaveBuilding, HaveColliseum, HavePyramid, HaveSpas},
       {"HaveBuilding", Make<class HaveBuilding>},
       Help::ShowBuilding,
       {"#EXERCISE_HAVE_BUILDING", Say::CountOfEntity},
       Say::BuildingHint},
      {{BuildBuilding, BuildBuildingProduction},
       {"BuildBuilding", counted<&Signal::BuildBuilding>, keepsPrice},
       Help::PlaceEntity,
       {"#EXERCISE_BUILD_BUILDING", Say::CountOfEntity},
       {"#EXERCISE_BUILD_BUILDING_HINT", Say::EntityAccusative}},
      {{BuildDecoration},
       {"BuildBuilding", counted<&Signal::BuildBuilding, byUnit>, keepsPrice},
       Help::PlaceEntity,
       {"#EXERCISE_BUILD_BUILDING", Say::CountOfEntity},
       {"#EXERCISE_BUILD_BUILDING_HINT", Say::EntityAccusative}},
      {{HaveEntity, HaveDecoration},
       {"HaveEntity", Make<class HaveEntity>},
       Help::PlaceEntity,
       {"#EXERCISE_HAVE_ENTITY", Say::CountOfEntity},
       {"#EXERCISE_BUILD_BUILDING_HINT_MOBILE", Say::EntityAccusative}},
      {{UpgradeBuilding},
       {"UpgradeBuilding", Make<class HaveEntity>},
       Help::Upgrade,
       {"#EXERCISE_UPGRADE_BUILDING", Say::OldBuilding},
       {"#EXERCISE_BUILDING_UPGRADE_COMMON_HINT", Say::ShowOldBuilding}},
      {{HaveBuildingStep},
       {"HaveBuildingStep", once<&Signal::HaveBuildingStep>},
       Help::PlaceEntity,
       none,
       {"#EXERCISE_BUILDING_COMMON_HINT", Say::ShowEntity}},
      {{FillShop},
       {"FillShop", counted<&Signal::FillShop, byUnit>, keepsPrice},
       Help::FillShop,
       Say::FillShop,
       Say::FillShopHint},
      {{CollectFromBuilding},
       {"CollectFromBuilding", counted<&Signal::CollectFromBuilding, byUnit>, keepsPrice},
       Help::CollectFromBuilding,
       Say::CollectFromBuilding,
       Say::CollectFromBuildingHint},
      {{CollectFromHouse},
       {"CollectFromHouse", counted<&Signal::CollectFromHouse, byUnit>, keepsPrice},
       Help::CollectFromHouse,
       {"#EXERCISE_COLLECT_FROM_HOUSE", Say::Count},
       "#EXERCISE_COLLECT_FROM_HOUSE_HINT"},
      {{MakePopulation},
       {"MakePopulation", Make<class MakePopulation>},
       Help::Population,
       {"#EXERCISE_MAKE_POPULATION", Say::Count},
       "#EXERCISE_MAKE_POPULATION_HINT"},
      {{HaveParty},
       {"HaveParty", once<&Signal::HaveParty, byUnit>, keepsPrice},
       Help::Party,
       Say::Party,
       Say::PartyHint},
      {{LaunchParty},
       {"HaveParty", counted<&Signal::HaveParty, byUnit>, keepsPrice},
       Help::Party,
       Say::Party,
       Say::PartyHint},
      {{FireExtinguish},
       {"FireExtinguish", counted<&Signal::FireExtinguish, byUnit>, keepsPrice},
       none,
       "#EXERCISE_FIRE_EXTINGUISH",
       "#EXERCISE_FIRE_EXTINGUISH_HINT_MOBILE"},

      // --- The land and the controls
      {{HaveExpansion},
       {"HaveExpansion", Make<class HaveExpansion>},
       Help::Expansion,
       "#EXERCISE_HAVE_EXPANSION",
       "#EXERCISE_HAVE_EXPANSION_HINT"},
      {{ClearJunk},
       {"ClearJunk", Make<class ClearJunk>, keepsPrice},
       Help::Junk,
       Say::ClearJunk,
       "#EXERCISE_CLEAR_JUNK_HINT_MOBILE"},
      {{MoveEntity},
       {"MoveEntity", once<&Signal::MoveEntity>},
       Help::MoveEntity,
       "#EXERCISE_MOVE_ENTITY",
       "#EXERCISE_MOVE_ENTITY_HINT"},
      {{RotateEntity},
       {"RotateEntity", once<&Signal::RotateEntity>},
       Help::RotateEntity,
       "#EXERCISE_ROTATE_ENTITY",
       "#EXERCISE_ROTATE_ENTITY_HINT"},
      {{SwitchZoom},
       {"SwitchZoom", Make<class SwitchZoom>},
       Help::Zoom,
       "#EXERCISE_SWITCH_ZOOM",
       "#EXERCISE_SWITCH_ZOOM_HINT"},
      {{SwitchMusic},
       {"SwitchMusic", once<&Signal::SwitchMusic>},
       Help::Music,
       "#EXERCISE_SWITCH_MUSIC",
       "#EXERCISE_SWITCH_MUSIC_HINT"},
      {{FullScreen},
       {"Fullscreen", once<&Signal::Fullscreen>},
       none,
       "#EXERCISE_FULL_SCREEN",
       "#EXERCISE_FULL_SCREEN_HINT"},

      // --- Other locations
      {{RemoveSpecificObstacle},
       {"RemoveSpecificObstacle", Make<class RemoveSpecificObstacle>},
       Help::Obstacle,
       "#EXERCISE_DESTROY_EXPEDITION_OBSTACKLE_MOBILE",
       "#HINT_DESTROY_EXPEDITION_OBSTACKLE_MOBILE"},
      {{OpenExpeditionZone},
       {"OpenExpeditionZone", counted<&Signal::OpenExpeditionZone>},
       Help::Zone,
       "#EXERCISE_UNLOCK_EXPEDITION_ZONE_MOBILE",
       "#HINT_UNLOCK_EXPEDITION_ZONE_MOBILE"},
      {{ExpeditionLocationOpened},
       {"ExpeditionLocationOpened", counted<&Signal::ExpeditionLocationOpened>},
       Help::Location,
       "#MOBILE_LEE_EXPEDITION_GO_TO_NEXT_ISLAND",
       none},
      {{OpenLocation}, {"OpenLocation", once<&Signal::OpenLocation>}, none, none, none},

      // --- Friends and quests
      {{HelpFriends},
       {"HelpFriends", counted<&Signal::HelpFriends, byUnit>, keepsPrice},
       Help::HelpFriends,
       Say::HelpFriends,
       Say::HelpFriendsHint},
      {{VisitFriends},
       {"VisitFriends", counted<&Signal::VisitFriends, byUnit>, keepsPrice},
       Help::VisitFriends,
       {"#EXERCISE_VISIT_FRIENDS", Say::Count},
       "#EXERCISE_VISIT_FRIENDS_HINT"},
      {{AddFriend},
       {"AddRandomFriend", counted<&Signal::AddRandomFriend, byUnit>, keepsPrice},
       Help::AddFriend,
       {"#EXERCISE_ADD_FRIEND", Say::OnlyCount},
       none},
      {{CompleteQuest},
       {"CompleteQuest", once<&Signal::CompleteQuest>},
       none,
       {"#EXERCISE_COMPLETE_QUEST", Say::QuestName},
       none},
      {{CompleteQuestInLocation},
       {"CompleteQuest", once<&Signal::CompleteQuest>},
       Help::QuestInLocation,
       {"#EXERCISE_COMPLETE_QUEST", Say::QuestName},
       none},
      {{CompleteOrder},
       {"CompleteOrder", once<&Signal::CompleteOrder>},
       Help::Order,
       "#EXERCISE_COMPLETE_ANY_ORDER",
       none},

      // --- What begins a cut scene
      {{QuestReady}, {"QuestReady", counted<&Signal::QuestReady>}, none, none, none},
      {{QuestShowed}, {"QuestShowed", counted<&Signal::QuestShowed>}, none, none, none},
      {{LevelReached}, {"LevelReached", counted<&Signal::LevelReached>}, none, none, none},
      {{EnergyMaxReached}, {"EnergyMaxReached", counted<&Signal::EnergyMaxReached>}, none, none, none},
      {{ItemLimitReached}, {"ItemLimitReached", counted<&Signal::ItemLimitReached>}, none, none, none},
      {{CharacterAnimation}, {"CharacterAnimation", counted<&Signal::CharacterAnimation>}, none, none, none},
      {{ObstaclePathAwailable},
       {"ObstaclePathAwailable", counted<&Signal::ObstaclePathAwailable>},
       none,
       none,
       none},
  };
  // The array is static, so the span and pointers into it stay good after the return.
  return kinds;
}

// Null means that the type has no row; a row that is found may still have no maker, which MakeKind
// checks separately.
const ExerciseKind* ExerciseKind::Of(ExerciseType type) {
  const auto covers = [type](const ExerciseKind& kind) { return std::ranges::count(kind.types, type) > 0; };
  // All gives a new span each time, but over the same array, so this result can be compared with
  // the end of a later one. A span does not own its elements, so the iterator outlives the
  // temporary too.
  const auto kind = std::ranges::find_if(All(), covers);
  // Unknown gets null whatever the rows hold, and the row is only dereferenced once the end has
  // been ruled out.
  return type == ExerciseType::Unknown || kind == All().end() ? nullptr : &*kind;
}

}  // namespace Ostrel
