#include "local/city_answers/quests/quest_maker.h"

#include <algorithm>

#include "city/config/configs_lib/entity_tables.h"
#include "city/config/configs_lib/item_tables.h"
#include "local/city/city_tables.h"
#include "local/shipped_table.h"
#include "platform/object/random.h"

namespace Vestra {

using namespace platform;
using ConfigsLib::DbResource;

namespace {

constexpr int mostUnitsOfTask = 6;

// Money that he is to have together. Who holds much is not asked for more: he may spend it all on a house,
// and has to be able to earn what was asked in a day.
struct Savings {
  std::string_view task, currency;
  int step;  // for each level

  int Most(int level) const {
    constexpr int steps = 5;
    return steps * step * level;
  }
};
constexpr Savings allSavings[] = {{"HaveMoney", "money", 100}, {"CollectGoods", "material", 10}};

const Savings* SavingsIn(std::string_view task) {
  const auto* found = std::ranges::find(allSavings, task, &Savings::task);
  return found == std::end(allSavings) ? nullptr : found;
}

// Something that a task can ask for.
struct Wish {
  std::string_view type;
  JsonObject parameters;
  int secondsPerUnit = 0;
  bool isAtHand = true;  // the building that makes it stands already
};
using Wishes = std::vector<Wish>;

Wish ItemWish(int item, int secondsPerUnit, bool isAtHand) {
  return {"CollectItems", {{"item_id", item}}, secondsPerUnit, isAtHand};
}

template <class Range>
const auto& AnyOf(const Range& range) {
  return *(range.begin() + RandomInt(0, static_cast<int>(range.end() - range.begin())));
}

class QuestMaker {
 public:
  QuestMaker(const LocalCity& city, const JsonObject& recipe)
      : city_(city), recipe_(recipe), level_(city.Player().GetInt("level", 1)) {}

  JsonArray Tasks(const JsonArray& others) const {
    Wishes wishes = Allowed();
    if (wishes.empty()) Raise("A player of level {} can make nothing that this quest may ask for", level_);
    Prefer(wishes, [&](const Wish& wish) {
      const Savings* savings = SavingsIn(wish.type);
      return !savings || GoalOf(*savings) <= savings->Most(level_);
    });
    Prefer(wishes, [](const Wish& wish) { return wish.isAtHand; });
    Prefer(wishes, [&](const Wish& wish) { return !IsAskedIn(others, wish); });
    const JsonArray tasks;
    for (int left = RandomInt(0, recipe_.GetInt("mostTasks", 1)) + 1; left > 0 && !wishes.empty(); --left) {
      const Wish wish = AnyOf(wishes);
      tasks.Add(JsonObject{{"type", wish.type},
                           {"need", NeedOf(wish)},
                           {"collected", 0},
                           {"parameters", wish.parameters},
                           {"state", JsonObject{{"name", "Started"}}}});
      std::erase_if(wishes, [&](const Wish& other) { return other.parameters == wish.parameters; });
    }
    return tasks;
  }

  JsonArray Awards(int taskCount) const {
    const JsonArray awards;
    for (const JsonValue& award : recipe_["awards"].AsArray()) awards.Add(Grown(award.AsObject(), taskCount));
    if (const auto extra = recipe_.GetArray("extraAwards")) awards.Add(Grown(AnyOf(*extra).AsObject(), 1));
    return awards;
  }

 private:
  // Keeps those that pass, unless none does.
  static void Prefer(Wishes& wishes, auto passes) {
    if (std::ranges::any_of(wishes, passes))
      std::erase_if(wishes, [&](const Wish& wish) { return !passes(wish); });
  }

  static bool IsAskedIn(const JsonArray& quests, const Wish& wish) {
    return std::ranges::any_of(quests, [&](const JsonValue& quest) {
      return std::ranges::any_of(ListOf(quest.AsObject(), "exercises"), [&](const JsonValue& task) {
        return task.AsObject()["type"] == wish.type && task.AsObject()["parameters"] == wish.parameters;
      });
    });
  }

  Wishes Allowed() const {
    Wishes wishes{{"HaveMoney", {}}, {"CollectGoods", {}}};
    if (const auto items = recipe_.GetArray("items")) {
      constexpr int usualSeconds = 180;
      for (const JsonValue& item : *items) wishes.push_back(ItemWish(item.ToInt(), usualSeconds, true));
    } else {
      AddProducts(wishes);
      AddCrafts(wishes);
    }
    const JsonArray types = recipe_.GetArray("tasks").value_or(JsonArray::Of("CollectItems"));
    const int mostSeconds = recipe_.GetInt("seconds", INT_MAX);
    std::erase_if(wishes, [&](const Wish& wish) {
      return wish.secondsPerUnit > mostSeconds || std::ranges::count(types, JsonValue(wish.type)) == 0;
    });
    return wishes;
  }

  bool Owns(int entity) const { return FindIn(city_.List("entities"), "entityId", entity).has_value(); }
  // Those that the shop hides come with promotions, and go with them.
  bool CanBuild(int entity) const {
    const ConfigsLib::DbEntity& row = CityTables::EntityRow(entity);
    return row.Level.value_or(1) <= level_ && row.ShopViewMobile != Ostrel::ShopView::hidden;
  }

  void AddProducts(Wishes& wishes) const {
    for (const auto& building : ShippedTable<ConfigsLib::DbProductions>()) {
      if (!building.Productions || !CanBuild(building.Id)) continue;
      const bool isFactory = CityTables::EntityRow(building.Id).BuildingType == Ostrel::BuildingType::Factory;
      for (const ConfigsLib::DbProduction& production : *building.Productions) {
        if (!isFactory || production.Level > level_) continue;
        const JsonObject parameters{{"entity_id", building.Id}, {"production_id", production.Id}};
        wishes.push_back({"MakeProduction", parameters, production.Time, Owns(building.Id)});
        for (const DbResource& made : production.OutcomingResources.value_or(std::vector<DbResource>())) {
          if (made.Type == Ostrel::AwardType::item)
            wishes.push_back(ItemWish(made.ItemId, SecondsFor(made, production.Time), Owns(building.Id)));
        }
      }
    }
  }

  bool CanPay(const DbResource& ingredient, int times) const {
    return ingredient.Type != Ostrel::AwardType::item ||
           city_.Holds(ingredient.ItemId) >= ingredient.Count * times;
  }

  // Only those whose ingredients he has, or factories that make them: nails, for one, come from afar.
  void AddCrafts(Wishes& wishes) const {
    const Wishes products = wishes;
    for (const ConfigsLib::Db::DbCraftData& craft : ShippedTable<ConfigsLib::Db::DbCraft>()) {
      if (!craft.Production || craft.Level > level_ || !CanBuild(craft.EntityId)) continue;
      // Blueprints are too dear to be given away.
      const auto& items = ShippedTable<ConfigsLib::DbItems>();
      const auto item = std::ranges::find(items, craft.Production->ItemId, &ConfigsLib::DbItem::Id);
      if (item == items.end() || item->Type != Ostrel::ItemType::SimpleItem) continue;
      constexpr int withIngredients = 4;
      const int seconds = craft.Time * withIngredients;
      const auto canGet = [&](const DbResource& ingredient) {
        return CanPay(ingredient, MostUnits(seconds)) || std::ranges::any_of(products, [&](const Wish& wish) {
                 return wish.isAtHand && wish.parameters.GetInt("item_id") == ingredient.ItemId;
               });
      };
      if (std::ranges::all_of(craft.Items.value_or(std::vector<DbResource>()), canGet))
        wishes.push_back(ItemWish(item->Id, seconds, Owns(craft.EntityId)));
    }
  }

  static int SecondsFor(const DbResource& made, int productionSeconds) {
    const int chance = made.Probability > 0 ? made.Probability : 100;
    return productionSeconds * 100 / (chance * std::max(made.Count, 1));
  }

  int NeedOf(const Wish& wish) const {
    if (const Savings* savings = SavingsIn(wish.type))
      return std::min(GoalOf(*savings), savings->Most(level_));
    const int most = MostUnits(wish.secondsPerUnit);
    return RandomInt((most + 1) / 2, most + 1);
  }

  int MostUnits(int secondsPerUnit) const {
    return std::clamp(recipe_.GetInt("minutes", 10) * 60 / std::max(secondsPerUnit, 1), 1, mostUnitsOfTask);
  }

  // A round sum, at least a step above what he has.
  int GoalOf(const Savings& savings) const {
    const int step = savings.step * level_;
    return static_cast<int>(
        std::min<std::int64_t>((city_.Player().GetLong(savings.currency, 0) / step + 2) * step, INT_MAX));
  }

  JsonObject Grown(const JsonObject& award, int times) const {
    const JsonObject grown = JsonObject::Parse(award.ToJson());
    grown.Set("count", (award.GetNonNullInt("count") + award.GetInt("perLevel", 0) * level_) * times);
    grown.Remove("perLevel");
    return grown;
  }

  const LocalCity& city_;
  const JsonObject recipe_;
  const int level_;
};

}  // namespace

void KeepSavingsInReach(const LocalCity& city, const JsonObject& quest) {
  for (const JsonValue& entry : ListOf(quest, "exercises")) {
    const JsonObject task = entry.AsObject();
    const Savings* savings = SavingsIn(task.GetText("type"));
    if (!savings) continue;
    const int most = savings->Most(city.Player().GetInt("level", 1));
    task.Set("need", std::min(task.GetNonNullInt("need"), most));
  }
}

JsonObject MakeQuest(const LocalCity& city, const JsonObject& recipe, const JsonArray& others) {
  const QuestMaker maker(city, recipe);
  const JsonArray tasks = maker.Tasks(others);
  const JsonObject quest{{"state", JsonObject{{"name", "Created"}, {"time", ServerSeconds()}}},
                         {"exercises", tasks},
                         {"awards", maker.Awards(static_cast<int>(tasks.Size()))}};
  for (const char* name : {"timeouts", "canRemove"})
    if (const JsonValue* value = recipe.Find(name)) quest.Add(name, ParseJson(value->ToJson()));
  return quest;
}

}  // namespace Vestra
