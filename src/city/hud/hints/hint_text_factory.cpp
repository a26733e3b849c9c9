/*
 * Builds the sentence that tells where a resource or an item comes from. GetCollectResourceHint
 * answers for money and material itself and passes items on to GetCollectItemsHint, which chooses
 * the text by the item's source. Drops and tickets add a list of the buildings that yield the
 * item, taken from the tables of the database. The pieces are joined by InReadingOrder, and names
 * are asked for in the grammatical case that the sentence needs.
 */
#include "city/hud/hints/hint_text_factory.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/goods/production.h"
#include "city/config/languages/inflections.h"
#include "city/config/languages/localization.h"
#include "core/collections/sequences.h"
#include "platform/draw/text/arabic.h"

namespace Ostrel {

using namespace platform;

namespace {

// Entity ids of the two buildings whose names go into the study hint.
constexpr int college = 80, university = 258;

JsonValue Accusative(const std::string& tag) { return Localization::InflectionClass{tag, "acc"}; }

// Each name once, also when it is a part of one that is there already.
std::string BuildingsThatYield(AwardType type) {
  const auto& byType = TheDataBase().BuildingsIdsByAwardType;
  const auto found = byType.find(static_cast<int>(type));
  if (found == byType.end()) return "";
  std::string names;
  for (const int building : found->second) {
    const std::string name = Localization::GetEntityName(building);
    // The order matters: "Mill" after "Paper Mill" is left out, but "Paper Mill" after "Mill" is
    // added.
    if (names.contains(name)) continue;
    names = InReadingOrder({names, names.empty() ? "" : ", ", name});
  }
  return names;
}

const std::vector<BuildingProduction>& BuildingsThatYieldItem(int itemId) {
  // Static, because the function returns a reference and an item without buildings needs an empty
  // list that outlives the call.
  static const std::vector<BuildingProduction> none;
  const auto& byItem = TheDataBase().BuildingsByItemId;
  const auto found = byItem.find(itemId);
  return found == byItem.end() ? none : found->second;
}

std::string DropHint(int itemId) {
  const JsonValue item = Accusative(Localization::GetItem(itemId));
  const std::vector<BuildingProduction>& buildings = BuildingsThatYieldItem(itemId);
  if (buildings.empty()) return Localization::LocEx("#MOBILE_ITEM_NOT_AVAILABLE_YET", item);

  // One building with a named production is enough to change the sentence for the whole list.
  const bool hasNamedProduction = std::ranges::any_of(buildings, [](const BuildingProduction& building) {
    return building.Production && !building.Production->LocKey.empty();
  });
  const std::string hint = Localization::LocEx(
      hasNamedProduction ? "#EXERCISE_COLLECT_ITEMS_X_CLEAR_HINT" : "#EXERCISE_COLLECT_ITEMS_X_HINT", item);
  const std::string list = HintTextFactory::GenerateBuildingsList(buildings);
  const Language language = Inflections::Grammar();
  // The hint ends with the preposition "с", which becomes "со" before some words. A list that
  // begins with "Школы" gives "со Школы", one that begins with "Завода" keeps "с Завода".
  const bool needsSo = language == Language::Russian && hint.ends_with("с");
  return InReadingOrder({hint, needsSo ? HintTextFactory::GetRussianSo(list) : "", " ", list,
                         language == Language::French ? "" : Localization::GetDot()});
}

}  // namespace

std::string HintTextFactory::GetCollectResourceHint(const Resource& res) {
  switch (res.Type) {
    case AwardType::money:
      return Localization::Loc("#EXERCISE_EARN_MONEY_HINT");
    case AwardType::material:
      return Localization::LocEx("#EXERCISE_EARN_GOODS_HINT",
                                 JsonObject{{"building", BuildingsThatYield(AwardType::material)}});
    case AwardType::item:
      // A resource of type item must carry an id, as it is read without a check. A source without
      // a hint becomes an empty string here.
      return GetCollectItemsHint(*res.ResourceType().Id).value_or("");
    default:
      return "";
  }
}

std::optional<std::string> HintTextFactory::GetCollectItemsHint(int itemId) {
  const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
  if (!item) Raise("HintTextFactory: there is no item {}", itemId);
  const std::string name = Localization::GetItem(itemId);
  switch (item->Source) {
    case ItemSource::Craft:
    case ItemSource::PromotionCraft:
      // The item id is part of the key, so item 12 needs a text of its own under
      // "#LOCATION_STONE_HELP_FOR_ITEM_HINT_12".
      return Localization::Loc(Format("#LOCATION_STONE_HELP_FOR_ITEM_HINT_{}", itemId));
    case ItemSource::Drop:
      return DropHint(itemId);
    case ItemSource::Earn:
      return Localization::Loc(Format("#EXERCISE_COLLECT_ITEM_{}_HINT", itemId));
    case ItemSource::Colledge:
      return GenerateStudyStudentHint(itemId, college);
    case ItemSource::University:
      return GenerateStudyStudentHint(itemId, university);
    case ItemSource::Ticket:
      return InReadingOrder({Localization::LocEx("#EXERCISE_FIND_TICKETS_X_HINT", JsonObject{{"item", name}}),
                             " ", GenerateBuildingsList(BuildingsThatYieldItem(itemId))});
    case ItemSource::BingoShopOffer:
      return Localization::LocEx("#MOBILE_GET_FROM_BINGOSHOP_GENERIC", JsonObject{{"name", name}});
    case ItemSource::Orderboard:
      return Localization::LocEx("#MOBILE_GET_FROM_ORDERS_TOOLTIP", Localization::Loc(name, "acc"));
    case ItemSource::SeaOrderBoard:
      return Localization::LocEx("#SEA_TRAVELS_ITEM_FROM_HINT", Localization::Loc(name));
    case ItemSource::FriendDrop:
      return Localization::LocEx("#EXERCISE_COLLECT_ITEMS_FRIEND", Accusative(name));
    case ItemSource::ExpeditionDrop:
      return Localization::Loc("#VR_DESERT_EXPEDITION_HINT_ITEM_DROP");
    default:
      return {};
  }
}

std::string HintTextFactory::GenerateStudyStudentHint(int itemId, int entityId) {
  return Localization::LocEx("#EXERCISE_STUDY_STUDENT_HINT",
                             JsonObject{{"building", Accusative(Localization::GetEntityNameTag(entityId))},
                                        {"item", Accusative(Localization::GetItem(itemId))}});
}

// Lists the names in the genitive, ready to follow "from". A building can stand in the list
// several times, once per production.
std::string HintTextFactory::GenerateBuildingsList(const std::vector<BuildingProduction>& list) {
  std::string names;
  std::optional<int> last;
  for (const BuildingProduction& building : list) {
    // Drops only repeats that follow each other, so the entries of one building must be adjacent:
    // ids 4, 4, 7, 4 give three names. The first entry passes because an empty optional equals no
    // id.
    if (building.EntityId == last) continue;
    last = building.EntityId;
    const std::string name = Localization::Loc(Localization::GetEntityNameTag(building.EntityId), "gen");
    // A comma needs a name on both sides, so an empty translation leaves no stray one.
    names = InReadingOrder({names, names.empty() || name.empty() ? "" : Localization::GetComma(), name});
  }
  return names;
}

// Works on UTF-8 bytes, two for a Cyrillic letter, and expects a capital followed by a small
// letter. An empty list gives an empty answer.
std::string_view HintTextFactory::GetRussianSo(std::string_view str) {
  constexpr std::size_t letter = 2;  // bytes of a Cyrillic one
  const std::string_view first = str.substr(0, letter);
  // The start is held within the string, because substr throws when it lies beyond the end.
  const std::string_view second = str.substr(std::min(letter, str.size()), letter);
  const auto isOneOf = [](std::string_view wanted, std::initializer_list<std::string_view> letters) {
    return Vestra::Contains(letters, wanted);
  };
  if (first == "Щ") return "о";
  const bool isHard = isOneOf(first, {"С", "З", "Ж", "Ш"}) && !second.empty();
  // "Шк" gives "о", as "к" is not among the listed letters; "За" gives nothing. A word of one
  // letter was ruled out above.
  return isHard && !isOneOf(second, {"а", "о", "у", "и", "я", "э"}) ? "о" : "";
}

}  // namespace Ostrel
