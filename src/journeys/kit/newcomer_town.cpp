/*
 * Runs the newcomer's visits to the city. TendsCity is the round: it finishes sites, collects,
 * follows the story, buys, and sets buildings to work, then returns to the board. The free
 * functions at the top read the story's first task, his means and the shop's offers, and the
 * methods turn their answers into touches. What he buys has to be put down, and where there is no
 * place he lengthens a street or buys land. Places that failed are kept in wetGround_ and
 * hardToGet_, so later visits try others.
 */
#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/quests/quest_description.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/level.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/feature_windows/shop/shop_rules.h"
#include "city/map/expansions/expansions.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mirror.h"
#include "journeys/kit/newcomer.h"
#include "journeys/kit/plots.h"
#include "journeys/kit/reach.h"
#include "platform/text/texts.h"
#include "social/common/guide_bubbles.h"

namespace Journeys {

using namespace platform;
using namespace Ostrel;
using Vestra::Vector2i;

namespace {

constexpr int grownUp = 8;  // from this level on he looks beyond the story
constexpr int plentyOfGoods = 1000, plentyOfCoins = 20000;
constexpr int firstOldRuin = 3000;  // from there on stands what only quests of its own rebuild

int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }

// The first active quest of the main group. An empty reference means that the story has ended or
// offers nothing now, and callers must test for it.
Ref<Quest> Story() {
  for (const auto& [id, quest] : TheQuests().ActiveQuests) {
    if (quest->Description->QuestGroupType == "main") return quest;
  }
  return {};
}
// The first task of the story; none at its end.
Ref<ExerciseDescription> StoryTask() {
  const auto quest = Story();
  // Relies on a quest having at least one exercise; the others are not looked at.
  return quest ? Ref<ExerciseDescription>(quest->Exercises.front()->Description) : nullptr;
}
ExerciseType StoryAsksFor() {
  const auto task = StoryTask();
  return task ? task->Type : ExerciseType::Unknown;
}

bool StoryAsksForCoins() {
  using enum ExerciseType;
  const ExerciseType asked = StoryAsksFor();
  // Population and land are in the list because he gets them by buying houses and expansions,
  // which he pays for in coins.
  return asked == EarnMoney || asked == CollectMoney || asked == HaveMoney || asked == MakePopulation ||
         asked == HaveExpansion;
}

// "Bake two cakes", "Collect from the kiosk".
bool IsAskedToWork(const Entity& building) {
  const auto task = StoryTask();
  if (!task) return false;
  if (task->Type == ExerciseType::MakeProduction)
    return building.Id() == Production::GetBuildingIdFromProductionId(task->ItemId);
  return task->Type == ExerciseType::CollectFromBuilding && building.Id() == task->ItemId;
}

// Stricter than IsAskedToWork: the product has to match too, so that StartsFactory can pick the
// right one among a factory's productions.
bool IsAskedFor(int building, int production) {
  const auto task = StoryTask();
  return task && task->Type == ExerciseType::MakeProduction &&
         Production::GetBuildingIdFromProductionId(task->ItemId) == building &&
         Production::GetItemIdFromProductionId(task->ItemId) == production;
}

// Goods cost coins, which only shops bring back.
bool LacksShops() {
  // Both must hold. With 1200 goods and 5000 coins he lacks shops; with 1200 goods and 25000 coins
  // he doesn't, nor with 800 goods and 5000 coins.
  return Has(AwardType::material) > plentyOfGoods && Has(AwardType::money) < plentyOfCoins;
}

int CountOf(const Resources& resources, AwardType type) {
  const auto found = std::ranges::find(resources, type, [](const auto& one) { return one->Type; });
  // A kind that isn't in the list counts as nothing, so a price without diamonds costs 0 diamonds.
  return found == resources.end() ? 0 : (*found)->Count();
}

int PriceOf(const EntityData& offer, AwardType type) {
  return offer.ShopData && offer.ShopData->Price ? CountOf(*offer.ShopData->Price, type) : 0;
}

// What it brings in ten hours to somebody who comes by each hour. Coins count while he has few.
int YieldOf(const Production& product) {
  constexpr int coinsForExperience = 100;
  int sum = 0;
  for (const Loot& loot : product.Outcoming) {
    if (loot.Resource->Type == AwardType::experience) sum += loot.Resource->Count();
    // A hundred coins weigh as much as one point of experience, in whole numbers: 250 coins add 2,
    // and fewer than 100 add none.
    if (loot.Resource->Type == AwardType::money && Has(AwardType::money) < plentyOfCoins)
      sum += loot.Resource->Count() / coinsForExperience;
  }
  // Anything shorter than an hour counts as an hour, since he comes by no more often. 30 points in
  // five minutes make 300, the same in four hours only 75.
  return static_cast<int>(sum * 10 / std::max(1.0, product.Time.TotalHours()));
}
int YieldOf(const EntityData& building) {
  int most = 0;
  // Products above his level don't count yet, so the same building may be worth more to him later.
  for (const auto& [id, product] : building.BuildingData->Productions)
    if (product->Level <= TheProfile().Level->Value.Get()) most = std::max(most, YieldOf(*product));
  return most;
}

// Of what he can buy for coins and goods.
Ref<EntityData> BestOffer(std::initializer_list<ShopPage> pages, int (*worthOf)(const EntityData&)) {
  constexpr int savings = 2;  // only for a shop he spends all that he has
  Ref<EntityData> best;
  for (const ShopPage page : pages) {
    for (const auto& offer : ShopRules::GetEntities(page)) {
      const auto& price = offer->ShopData->Price;
      // Whatever costs diamonds is out. Apart from shops the price is doubled for the comparison:
      // with 1000 coins he takes a house for 500 but not for 600, while a shop may cost the full
      // 1000.
      if (!price || !offer->BuildingData || ShopRules::HindranceOf(*offer) != ShopRules::Hindrance::None ||
          CountOf(*price, AwardType::cash) > 0 || !TheCurrencies().HaveResources(*price) ||
          CountOf(*price, AwardType::money) * (page == ShopPage::business ? 1 : savings) >
              Has(AwardType::money))
        continue;
      if (worthOf(*offer) > (best ? worthOf(*best) : 0)) best = offer;
    }
  }
  return best;
}

}  // namespace

std::vector<Ref<BuildingEntity>> Newcomer::Buildings() {
  std::vector<Ref<BuildingEntity>> buildings;
  for (const auto& entity : OwnCity().EntitiesOnCurLoc()) {
    auto* building = entity->As<BuildingEntity>();
    // Stored buildings and those without a behaviour have nothing on the map that he could touch.
    if (building && !building->Stored() && building->EntityBehaviour) buildings.push_back(*building);
  }
  return buildings;
}

void Newcomer::TouchesBuilding(const Entity& building) {
  // He looks there first and lets the view settle, because the footprint is asked for only
  // afterwards.
  LookAt(building.IsometricData->Position());
  Hurries(0.3f);
  if (IsWithinReach(Named("SpeedUp(Clone)/Buttons/Finish"))) PressesBack();  // it may cover the building
  Touches(Footprint(building));
  // Waits up to ten seconds while the building prepares, so that callers who read its state next
  // don't find it half way.
  for (int second = 0; second < 20 && building.IsIn(EntityStateType::Preparing); ++second) Hurries(0.5f);
}

// --- Building

// As far as the screen is wide.
void Newcomer::PullsTowards(Vector2i place, const Entity& held, int tries) {
  constexpr float farthest = 200;
  constexpr float lower[] = {-18, 0, -9, -27};  // where it lies under his finger
  // The offset changes with each try and comes round after four, so the twelve pulls of a caller
  // use each of them three times. One that misses the cell is thus not repeated at once.
  const Vector2 whereItIsHeld{0, lower[tries % std::size(lower)]};
  LookAt(held.IsometricData->Position());
  Hurries(0.3f);
  const Vector2 way = Cell(place) - Cell(held.IsometricData->Position());
  const float length = Distance(way, {});
  // A longer way is cut to 200 and keeps its direction: a way of 500 is scaled by 0.4, and the
  // caller pulls again for the rest.
  Pulls(Footprint(held),
        Footprint(held) + (length > farthest ? way * (farthest / length) : way) + whereItIsHeld);
}

// Expects something in hand. It ends with the thing confirmed, cancelled or already gone; Buys
// tells by the coins which it was.
void Newcomer::PutsDown() {
  const Ref<Entity> held = InHand();
  LookAt(held->IsometricData->Position());
  Hurries(0.3f);
  if (held->Id() == pavement) {  // the street is long enough
    TouchesOn(Named("Buttons/Cancel"));
    return;
  }
  if (!StandsWell(*held)) {
    const auto place = PlaceFor(*held);
    if (!place) {
      // He lets go before he makes room, since the street he builds next has to be in his hand
      // instead. The house is bought on a later try.
      TouchesOn(Named("Buttons/Cancel"));
      return MakesRoomForHouses();
    }
    for (int pulls = 0; pulls < 12 && held && held->IsometricData->Position() != *place; ++pulls)
      PullsTowards(*place, *held, pulls);
    Waits(0.5f);
    // It can leave his hand during the pulls or the wait, so it must be tested before StandsWell
    // looks at it.
    if (!held) return;
  }
  // Judged anew after the pulls, which may have ended short of the place. Then he cancels rather
  // than confirm a bad spot.
  TouchesOn(Named(StandsWell(*held) ? "Buttons/Ok" : "Buttons/Cancel"));
}

// By a longer street, and where that finds no ground, by land at the end of one.
void Newcomer::MakesRoomForHouses() {
  constexpr int enough = 24;
  // Each round asks for a strip that avoids wetGround_. A start that can't be built on is added
  // there, so the next round gets another. When no strip offers room of 24 or more, the loop ends
  // and he turns to land.
  for (Strip strip; (strip = StripForStreet(wetGround_)).room >= enough;) {
    TheMap().EntityPlaceManager->PlaceEntityFromShop(*TheDataBase().GetEntityData(pavement));
    Waits(1.2f);
    for (int pulls = 0; pulls < 12 && InHand().IsometricData->Position() != strip.begin; ++pulls)
      PullsTowards(strip.begin, InHand(), pulls);
    LookAt(strip.begin);
    Waits(0.6f);
    if (!InHand().IsometricData->CanBePlaced() || !IsWithinReach(Named("Buttons/Ok"))) {
      wetGround_.push_back(strip.begin);
      TouchesOn(Named("Buttons/Cancel"));
      Waits(0.5f);
      continue;
    }
    TouchesOn(Named("Buttons/Ok"));
    LookAt(strip.begin);
    Waits(0.3f);
    // The first confirmation sets the beginning of the street; the drag draws it on to the end,
    // and the second confirms the whole length.
    Drags(Cell(strip.begin), Cell(strip.end));
    LookAt(strip.end);
    Waits(0.6f);
    TouchesOn(Named("Buttons/Ok"));
    return Waits(1);
  }
  BuysLand();
}

// The piece for sale that lies nearest to the town hall.
void Newcomer::BuysLand() {
  // Keeps the nearest piece that can be unlocked, touches unlocked land and isn't in hardToGet_.
  // Distance is measured from the middle of its cells to the town hall, which must exist.
  constexpr int townHall = 1;
  const auto& lands = TheExpansions();
  const Vector2i middle = OwnCity().GetEntityByEntityId(townHall)->IsometricData->Position();
  std::optional<Vector2i> best;
  int id = 0;
  for (const auto& land : lands.GetExpansions(LocationData::def)) {
    const Vestra::IntRect cells = Expansions::GetExpansionCells(land.Id);
    const Vector2i place{(cells.xmin + cells.xmax) / 2, (cells.ymin + cells.ymax) / 2};
    if (!lands.CanUnlock(land.Id) || hardToGet_.contains(land.Id) ||
        !TheMap().Expansions->HaveUnlockedExpansionNear(land.Id))
      continue;
    if (!best || Vector2i::Distance(middle, place) < Vector2i::Distance(middle, *best))
      best = place, id = land.Id;
  }
  // Only the nearest piece is weighed against his coins. If it is too dear he buys nothing and
  // saves, even if a farther one would be cheaper.
  if (!best || lands.GetExpansionCostData(id)->Money > Has(AwardType::money)) return;
  LookAt(*best);
  Hurries(0.3f);
  Touches(Cell(*best));
  Waits(1);
  if (IsWithinReach(Named("Prices/Coins")))
    TouchesOn(Named("Prices/Coins"));
  else
    hardToGet_.insert(id);
  Waits(1);
}

void Newcomer::FinishesSites() {
  for (const auto& building : Buildings()) {
    // Old ruins would take his touches without getting on, as their own quests have to rebuild
    // them.
    if (building->Id() >= firstOldRuin) continue;
    // Two touches more than there are steps are allowed, so a touch that achieves nothing doesn't
    // leave the site short. The bound also keeps a stuck site from holding him for good.
    for (int step = 0; step < building->BuildStepsCount() + 2 && !building->IsBuildingFinished(); ++step) {
      const auto* site = building->StateAs<BuildingState>();
      if (site && site->BuildingStateType == BuildingStateType::Cooldown) break;  // the workers are busy
      TouchesBuilding(*building);
      GoesToCity();
    }
  }
}

bool Newcomer::Buys(const EntityData& wanted) {
  const int coins = Has(AwardType::money);
  TakesFromShop(*this, wanted);
  Waits(1.5f);
  GoesToCity();
  // Fewer coins than before are the proof that it was placed and paid for. Callers that buy in a
  // loop stop at the first false, since the next try would meet the same lack of room.
  return Has(AwardType::money) < coins;
}

void Newcomer::BuysHouse() {
  constexpr int atOneVisit = 4;
  for (int bought = 0; bought < atOneVisit; ++bought) {
    // The offer that adds the most people wins. When no house is to be had, he buys what raises
    // the limit of the population, so that houses can follow.
    const auto house = BestOffer({ShopPage::houses}, [](const EntityData& one) {
      return one.BuildingData->PopulationIncrease.value_or(0);
    });
    // A town has no more people than it offers something to.
    const auto best =
        house ? house
              : BestOffer({ShopPage::entertainment, ShopPage::administrative}, [](const EntityData& one) {
                  return one.BuildingData->MaxPopulationIncrease.value_or(0);
                });
    if (!best || !Buys(*best)) return;
  }
}

void Newcomer::BuysWhatYields() {
  constexpr std::ptrdiff_t asManyAsHeCanVisit = 80;
  constexpr int atOneVisit = 5;
  // He would rather save for something better than build what soon isn't worth his way.
  const auto worthOf = [](const EntityData& one) {
    const int yield = YieldOf(one);
    // The bar rises with his level: 30 at level 10, 60 at level 20. Below it the worth is 0, which
    // BestOffer never picks and the count of visits leaves out.
    return yield >= TheProfile().Level->Value.Get() * 3 ? yield : 0;
  };
  // What the story wants to buy comes first, unless shops would soon pay for it.
  const bool needsShops = LacksShops();
  const auto wanted = WantedBuilding();
  const bool saves = StoryAsksForCoins() || (wanted && PriceOf(*wanted, AwardType::money) > 0);
  // He saves while the story needs coins, except when goods lie idle and coins are short. Then
  // shops are the quickest way to the money, so he goes on but looks at shops alone.
  if (saves && !(needsShops && IsShortOf(AwardType::money))) return;
  for (int bought = 0; bought < atOneVisit; ++bought) {
    // Only buildings still above the bar fill the eighty places. Older ones drop out as he rises,
    // which makes room for better ones.
    if (std::ranges::count_if(Buildings(), [&](const auto& one) { return worthOf(*one->Data) > 0; }) >=
        asManyAsHeCanVisit)
      return;
    const auto best = needsShops ? BestOffer({ShopPage::business}, worthOf)
                                 : BestOffer({ShopPage::houses, ShopPage::entertainment, ShopPage::business,
                                              ShopPage::productions, ShopPage::administrative},
                                             worthOf);
    if (!best || !Buys(*best)) return;
  }
}

// --- What the story wants

Ref<EntityData> Newcomer::WantedBuilding() const {
  const auto task = StoryTask();
  if (!task) return {};
  switch (task->Type) {
    using enum ExerciseType;
    case HaveBuilding:
    case HaveEntity:
      // For "have" tasks one that already stands is enough, so nothing is wanted. "Build" tasks
      // ask for a new one even if the same kind stands already.
      if (OwnCity().GetEntityByEntityId(task->ItemId)) return {};
      [[fallthrough]];
    case BuildBuilding:
    case BuildDecoration:
      return TheDataBase().GetEntityData(task->ItemId);
    default:
      return {};
  }
}

bool Newcomer::IsShortOf(AwardType type) const {
  const ExerciseType asked = StoryAsksFor();
  const bool isAsked = type == AwardType::money
                           ? StoryAsksForCoins()
                           : asked == ExerciseType::EarnGoods || asked == ExerciseType::CollectGoods;
  const auto wanted = WantedBuilding();
  const int reserve = type == AwardType::money ? 200 : 40;
  // The reserve is kept on top of the wanted price: for a building of 500 coins he feels short
  // below 700, and with nothing wanted below 200. For goods the reserve is 40.
  return isAsked || Has(type) < (wanted ? PriceOf(*wanted, type) : 0) + reserve;
}

void Newcomer::IsLedByQuestList() {
  TouchesOn(Named("QuestButton"));
  Waits(1);
  // Handing in comes first; only when that isn't offered does he ask the list to show him the way.
  if (!TouchesOn(Named("Main/Use"))) TouchesOn(Named("Main/Help"));
  Waits(1);
  GoesToCity();
}

void Newcomer::FollowsStory() {
  // One round deals with one quest. He goes on only while the story moves, and eight rounds bound
  // a visit in which many quests end at once.
  for (int rounds = 0; rounds < 8; ++rounds) {
    const auto quest = Story();
    if (!quest) return;
    const int id = quest->Id();
    const auto wanted = WantedBuilding();
    // Too dear for now, so he leaves the story alone and keeps his coins. BuysWhatYields holds
    // back for the same building.
    if (wanted && wanted->ShopData && wanted->ShopData->Price &&
        !TheCurrencies().HaveResources(*wanted->ShopData->Price))
      return;
    if (wanted && TheGlobalQuests().GetCurrentMainQuest()->Id != id)
      Buys(*wanted);  // another chapter stands on top
    else
      IsLedByQuestList();
    // wanted dates from the start of the round, while StoryAsksFor below is asked again and may
    // already name the next task.
    const bool isTooSmall = wanted && wanted->UnlockData.NeedPopulation &&
                            ShopRules::HindranceOf(*wanted) == ShopRules::Hindrance::NotUnlocked;
    if (isTooSmall || StoryAsksFor() == ExerciseType::MakePopulation) BuysHouse();
    if (StoryAsksFor() == ExerciseType::HaveExpansion) BuysLand();
    FinishesSites();
    Waits(2);
    GoesToCity();
    // The same quest still stands, so another round would change nothing now. Had the story ended,
    // the check at the top of the loop would return.
    if (const auto next = Story(); next && next->Id() == id) return;
  }
}

// --- Its daily work

void Newcomer::Collects() {
  for (const auto& building : Buildings()) {
    if (!building->IsIn(EntityStateType::Loot)) continue;
    TouchesBuilding(*building);
    GoesToCity();
  }
}

void Newcomer::StartsFactory(BuildingEntity& factory) {
  const Production* best = nullptr;
  // Below level 5 he waits five minutes for a product at most, later an hour. What the story asks
  // for may take longer.
  const TimeSpan patience = TimeSpan::Minutes(TheProfile().Level->Value.Get() < 5 ? 5 : 60);
  for (const auto& [id, product] : factory.Data->BuildingData->Productions) {
    const bool isAsked = IsAskedFor(factory.Id(), id);
    if (product->Level > TheProfile().Level->Value.Get() || (product->Time > patience && !isAsked)) continue;
    if (!TheCurrencies().HaveResources(product->Incoming.value_or(Resources()))) continue;
    // The longest product within his patience wins: of 5, 30 and 90 minutes he takes 30 at level
    // 6. An asked one replaces any other and ends the search, but he must have the level and the
    // ingredients for it too.
    if (!best || isAsked || product->Time > best->Time) best = product.Get();  // also what brings in most
    if (isAsked) break;
  }
  if (!best) return;
  // He finds the product in the window by its translated name, so the text has to be the one the
  // game shows.
  const std::string name = Localization::Loc(best->LocKey);
  TouchesBuilding(factory);
  Waits(1);
  TouchesOn(name);
  Waits(1);
}

void Newcomer::SetsToWork() {
  // Taken once for the whole round, whereas needsGoods is asked again at each shop, because
  // starting work changes what he has.
  const bool hasPlenty = LacksShops();
  const auto needsGoods = [] {
    return Has(AwardType::material) < plentyOfGoods && Has(AwardType::money) > plentyOfCoins;
  };
  for (const auto& building : Buildings()) {
    if (!building->IsBuildingFinished() || !building->Enabled() || !building->IsIn(EntityStateType::Waiting))
      continue;
    const BuildingType type = building->Data->BuildingData->Type;
    const bool isAsked = IsAskedToWork(*building);
    // Factories rest only when goods pile up while coins are few. Being asked by the story or
    // short of goods overrides that.
    if (type == BuildingType::Factory && (isAsked || IsShortOf(AwardType::material) || !hasPlenty)) {
      StartsFactory(*building);
    } else if (type == BuildingType::Business && (isAsked || IsShortOf(AwardType::money) || !needsGoods())) {
      const auto& sale = building->Data->BuildingData->Productions.begin()->second;
      if (!TheCurrencies().HaveResources(sale->Incoming.value())) continue;
      TouchesBuilding(*building);
      Hurries(0.3f);
      // Still waiting means that the first touch didn't start the sale, so he touches it once
      // more.
      if (building->IsIn(EntityStateType::Waiting)) TouchesBuilding(*building);
    }
    GoesToCity();
  }
}

void Newcomer::TendsCity() {
  GoesToCity();
  if (!Scenes::FindAll<Vestra::GuideFriends>().empty()) {
    TouchesOn(Named("Social/Friends"));
    Waits(1);
    GoesToCity();
  }
  // The order matters: collecting brings in the means for the story and empties buildings that
  // SetsToWork would pass over while they hold loot. The story chooses before BuysWhatYields
  // spends the rest.
  FinishesSites();
  Collects();
  FollowsStory();
  BuysWhatYields();
  SetsToWork();
  if (TheProfile().Level->Value.Get() >= grownUp) {
    DoesFavours();
    // Favours come with each visit from level 8 on, trips only when more than twelve hours have
    // passed since the last one set out.
    if (DateTime::Now() - lastTrip_ > TimeSpan::Hours(12)) Travels();
  }
  GoesToBoard();
  Waits(1);
  lastTended_ = DateTime::Now();
}

std::string Newcomer::DescribeCity() const {
  const auto quest = Story();
  std::string resting;
  for (const auto& building : Buildings()) {
    // Names just the buildings that the present task depends on, with their state, which shows why
    // the story may be waiting.
    if (IsAskedToWork(*building))
      resting += Format("; {} is {}{}", building->Id(), building->Enabled() ? "" : "cut off and ",
                        NameOf(building->State()->StateType));
  }
  return Format(
      "\n  the story is at {}; he has {} coins, {} goods, {} diamonds, {} energy, level {} and {} "
      "experience{}\n  {}",
      quest ? std::to_string(quest->Id()) : "its end", Has(AwardType::money), Has(AwardType::material),
      Has(AwardType::cash), Has(AwardType::energy), TheProfile().Level->Value.Get(),
      TheProfile().Level->Exp.Get(), resting, ChangesBetween({}, CityInGame()));
}

}  // namespace Journeys
