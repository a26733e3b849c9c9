/*
 * Checks the shipped tables against each other and against the texts, pictures and shop prices
 * they rely on, and checks how authored days become dates. CheckFile walks the JSON only for keys
 * and places, fetches the loaded row for each key and hands it to CheckRow, which collects
 * problems as text instead of stopping at the first. The tables must therefore be loaded before
 * CheckFile runs. Which member names what is told by the lists meanings and partners, not by the
 * row classes. The last test sends damaged tables down the same path to prove that the checks
 * speak up.
 */
#include <algorithm>
#include <set>

#include "platform/data/json_reader.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/files/files.h"
#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/object/enum.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/tables/authored_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/testing.h"
#include "scene/localized_text.h"

// Reads all tables that ship with the game, and finds whatever leads nowhere.
namespace Vestra {

using namespace platform;

namespace {

// Each instance has the plain signature that Meaning::exists asks for, so a row type can be put
// into the list below without a function of its own.
template <class Row>
bool IsIn(std::string_view key) {
  return static_cast<bool>(GDEDataManager::Get<Row>(key));
}

bool IsItem(std::string_view name) { return DataItem::GetItemType(name) != ItemType::None; }
bool IsNeed(std::string_view name) {
  // Only whether the name is found matters; the value is thrown away.
  Currencies currency;
  return IsItem(name) || FromName(name, currency);
}
// Wider than IsNeed: a reward may also be a lobby object or one of two names that are accepted
// without a lookup.
bool IsReward(std::string_view name) {
  return IsNeed(name) || name == "huoli_wuqiong" || name == "RandomItem" || IsIn<GDELobbyObjectData>(name);
}
bool IsShopEntry(std::string_view key) { return IsIn<GDEShopData>(key) || IsIn<GDEShop_InAppData>(key); }
// The two literal ids pass without a row in either quest table.
bool IsQuest(std::string_view id) {
  return id == "0" || id == "999999" || IsIn<GDEQuestData>(id) || IsIn<GDESeasonPassQuestData>(id);
}
// A group exists if its first line does: group 12 is looked up as "Talk_12_1". Later lines of the
// group are not checked here.
bool IsDialogue(std::string_view group) {
  return group == "0" || IsIn<GDEDialogueData>(Format("Talk_{}_1", group));
}

// What the members of all tables name, by the names of the members.
struct Meaning {
  // Goes into the message, as in: there is no item "Gold_07".
  std::string_view what;
  bool (*exists)(std::string_view value);
  std::set<std::string_view> members;
};
// Matched by the exact member name in whatever row class has such a member. A new member that
// names something goes unchecked until it is added here, and a name used with two meanings in
// different tables would be held to both if listed twice.
const Meaning meanings[] = {
    {"item",
     IsItem,
     {"Merge", "TimerChangeTarget", "Items", "Consumed", "RewardItems", "HeldItemList", "UnheldItemList",
      "NeedItemTypes", "NeedItems", "LastItemType", "FlowerItemKey", "SpecificProductList"}},
    {"item or currency", IsNeed, {"NeedItem"}},
    {"reward",
     IsReward,
     {"Reward", "RewardVip", "RewardItem", "AddRewardItem", "ItemKey", "CompleteRewardKey",
      "MultipleRewardItemKey"}},
    {"text",
     [](std::string_view key) { return AppUtils::CheckI2Key(key); },
     {"Title", "Desc", "NameKey", "DescKey", "DescriptionKey", "CompleteDescKey", "TitleKey", "ActorNameKey",
      "RewardDescriptionKey"}},
    {"picture",
     [](std::string_view name) { return HasPicture(name); },
     {"ItemIcon", "IconKey", "RewardIconKey", "Illust", "ProfileIcon"}},
    {"quest",
     IsQuest,
     {"NeedCompleteQuestToOpen", "CompleteOpenQuest", "CompleteSelectableQuest", "EventEndOpenQuest",
      "EventEndMaxLevelOpenQuest", "AfterClearQuest", "OnlyQuestOpened", "ConditionQuest", "ConditionQuestId",
      "NeedCompleteQuest", "NeedCompleteQuests", "OpenQuest", "StartQuest"}},
    {"dialogue",
     IsDialogue,
     {"OpenDialogue", "CompleteDialogue2", "StartDialogue", "GroupOpenDialogue", "GroupCompleteDialogue"}},
    {"shop entry", IsShopEntry, {"ShopKeyList", "ShopKey", "ChangeToTargetKey", "PurchaseKeyList"}},
    {"row of LobbyEventShop", IsIn<GDELobbyEventShopData>, {"NeedPurchaseItems"}},
    {"map area",
     IsIn<GDEMapAreaData>,
     {"OpenAreaKey", "CompleteAreaKey", "AreaGroupKey", "NeedCompleteArea"}},
    {"character", IsIn<GDECharacterData>, {"Actor"}},
    {"row of Item", IsIn<GDEItemData>, {"MergeSpawn1", "MergeSpawn2", "SpawnItem"}},
    {"row of Chest", IsIn<GDEChestData>, {"Chest"}},
    {"row of ReachingProduct", IsIn<GDEReachingProductData>, {"ReachingProduct", "SelfReachingProduct"}},
    {"row of DisposableProduct", IsIn<GDEDisposableProductData>, {"DisposableProduct"}},
    {"row of ItemTap", IsIn<GDEItemTapData>, {"ItemTap"}},
    {"row of ItemMixer", IsIn<GDEItemMixerData>, {"ItemMixer"}},
    {"row of Shop_InApp", IsIn<GDEShop_InAppData>, {"Inapp"}},
    {"row of Shop_Guild", IsIn<GDEShop_GuildData>, {"GuildReward"}},
    {"row of LocalEvent", IsIn<GDELocalEventData>, {"LocalEvent"}},
    {"row of LobbyObject", IsIn<GDELobbyObjectData>, {"LobbyObject"}},
};

// Lists whose entries belong together.
const std::pair<std::string_view, std::string_view> partners[] = {
    {"Items", "Probability"},       {"Consumed", "ConsumedProbability"},
    {"NeedItem", "NeedItemCount"},  {"NeedItem", "NeedCount"},
    {"ItemKey", "ItemCount"},       {"CompleteRewardKey", "CompleteRewardCount"},
    {"RewardItems", "RewardCount"}, {"ChargeTime", "ChargeAmount"},
    {"ChargeTime", "SpeedUpJewel"}, {"StartDate", "EndDate"},
};

// Gives the field's content as texts, so that names, numbers and references can be checked alike:
// one text for each entry of a list, and one or none for a single value.
std::vector<std::string> ValuesOf(const Field& field, const void* row) {
  std::vector<std::string> values;
  // Captures nothing, so it can be passed as a plain function; the result list and the type to
  // print come in through the context pointer.
  const auto add = [](void* context, const void*, void* value) {
    auto& [values, type] = *static_cast<std::pair<std::vector<std::string>&, const Type*>*>(context);
    AppendText(*type, value, values.emplace_back());
  };
  std::pair<std::vector<std::string>&, const Type*> context(values, field.type);
  if (field.type->kind == Kind::List) {
    // What gets printed now is an entry, so the context must carry the entry's type and not the
    // list's.
    context.second = field.type->item;
    field.type->walk(field.In(row), &context, add);
  } else {
    add(&context, nullptr, const_cast<void*>(field.In(row)));
    // An empty single value names nothing and needs no lookup. Empty entries of a list are kept:
    // they count when partners are compared, and are looked up like any other name.
    if (values.back().empty()) values.clear();
  }
  return values;
}

// Checks one row by its description alone, without knowing its class. It keeps references to the
// problems, the description and the row, so all three must outlive it.
class RowCheck {
 public:
  RowCheck(Problems& problems, std::string place, const Class& described, const void* row)
      : problems_(problems), place_(std::move(place)), described_(described), row_(row) {}

  void Run() {
    for (const Field& field : described_.Fields()) {
      for (const Meaning& meaning : meanings) {
        // A field may match several meanings, or none, in which case its names are not looked at.
        if (meaning.members.contains(field.name)) CheckNames(field, meaning);
      }
    }
    for (const auto& [first, second] : partners) CheckPartners(first, second);
  }

  // Public because the checks for particular row classes report through it too, and so get the
  // same place in front.
  void Note(std::string_view what) { problems_.push_back(Format("{}: {}", place_, what)); }

 private:
  void CheckNames(const Field& field, const Meaning& meaning) {
    for (const std::string& value : ValuesOf(field, row_)) {
      if (!meaning.exists(value)) Note(Format("{}: there is no {} \"{}\"", field.name, meaning.what, value));
    }
  }

  // A pair applies only where the class has both members and both are lists; otherwise it is
  // passed over. NeedItem with 2 entries beside NeedItemCount with 1 is a problem, since entries
  // are matched by position.
  void CheckPartners(std::string_view first, std::string_view second) {
    std::size_t next = 0;
    const Field* const a = described_.FindField(first, next);
    const Field* const b = described_.FindField(second, next);
    if (!a || !b || a->type->kind != Kind::List || b->type->kind != Kind::List) return;
    const std::size_t many = ValuesOf(*a, row_).size(), other = ValuesOf(*b, row_).size();
    // An amount without an item is allowed for this pair only: no ItemKey beside one ItemCount
    // passes, but one ItemKey without an ItemCount does not.
    const bool isBareAmount = first == "ItemKey" && many == 0;  // minutes, for one
    if (many != other && !isBareAmount)
      Note(Format("{} has {} entries, {} has {}", first, many, second, other));
  }

  Problems& problems_;
  const std::string place_;
  const Class& described_;
  const void* const row_;
};

// Holds an item to the numbering of its kinds: the row's key is the number of its kind, its name
// is the enum's name for that number, and each item merges into the next number.
void CheckItem(RowCheck& check, std::string_view key, const GDEItemData& item) {
  const auto* const type = NamesOf<ItemType>().Find(item.Name);
  if (std::to_string(static_cast<int>(item.ItemType())) != key)
    check.Note("its chain and level make another key");
  if (!type || type->value != static_cast<int>(item.ItemType()))
    check.Note("its name is not that of its kind");
  const ItemType merged = DataItem::GetItemType(item.Merge);
  // The last of a chain is exempt from the rule of the next number.
  const bool isLast = item.ItemType() == DataItem::GetItemTypes(item.Type).back();  // may begin another
  // A Merge that is no known item gives None and is passed over here, since a name that does not
  // exist has been reported by the row's check already.
  if (merged != ItemType::None && !isLast &&
      static_cast<int>(merged) != static_cast<int>(item.ItemType()) + 1) {
    check.Note("it does not become the next one of its chain");
  }
  std::vector<std::string> texts{"ItemName_", "ItemDesc_"};
  // An item that makes the player wait needs a third text. That is one with a generator, a chest
  // that takes time to open, a self-reaching product with a price for speeding up, or a bag with a
  // charge time.
  const bool makesWait = item.ReachingProduct || (item.Chest && item.Chest->OpenTime > 0) ||
                         (item.SelfReachingProduct && !item.SelfReachingProduct->SpeedUpJewel.empty()) ||
                         (item.DisposableProduct && item.DisposableProduct->ChargeTime > 0);
  if (makesWait) texts.push_back("ItemDescCooldown_");
  for (const std::string& start : texts) {
    if (!AppUtils::CheckI2Key(start + item.Name))
      check.Note(Format("there is no text \"{}{}\"", start, item.Name));
  }
  if (!HasPicture(item.Name)) check.Note(Format("there is no picture \"{}\"", item.Name));
}

// Whatever gives items needs some to give, and a generator must fill again.
void CheckProducts(RowCheck& check, const Counted& row) {
  const auto checkAmount = [&](int amount) {
    if (amount < 1) check.Note("it gives nothing");
  };
  // The casts are not alternatives: a chest is a source of products and has an amount as well, so
  // it passes through both checks.
  if (const auto* products = dynamic_cast<const IGDEProductsByProbability*>(&row)) {
    const auto goods = products->GetProducts();
    // Single weights of 0 are allowed, as long as one item can be drawn.
    if (std::ranges::none_of(goods, [](const auto& good) { return good.second > 0; }))
      check.Note("none of its items has a weight");
  }
  if (const auto* chest = dynamic_cast<const GDEChestData*>(&row)) checkAmount(chest->Amount);
  if (const auto* bag = dynamic_cast<const GDEDisposableProductData*>(&row)) checkAmount(bag->Amount);
  if (const auto* generator = dynamic_cast<const GDEReachingProductData*>(&row)) {
    checkAmount(generator->MaxAmount);
    const auto isPositive = [](int value) { return value > 0; };
    // An empty ChargeAmount would pass all_of, but it cannot get here beside a filled ChargeTime:
    // the two are partners, and CheckRow skips this check when their lengths differ.
    if (generator->ChargeTime.empty() || !std::ranges::all_of(generator->ChargeTime, isPositive) ||
        !std::ranges::all_of(generator->ChargeAmount, isPositive))
      check.Note("it would never fill");
  }
}

void CheckRow(Problems& problems, std::string place, const Class& described, std::string_view key,
              Counted& row) {
  RowCheck check(problems, Format("{} {} \"{}\"", place, described.Name(), key), described, &row);
  // Compared with the count after Run, so that problems of earlier rows do not hold back the
  // product check of this one.
  const std::size_t before = problems.size();
  check.Run();
  if (problems.size() == before) CheckProducts(check, row);  // it needs lists that belong together
  // Runs even if the row has problems already, as it needs no matching lists.
  if (const auto* item = dynamic_cast<GDEItemData*>(&row)) CheckItem(check, key, *item);
}

// The rows of a file, with the tables that are loaded.
void CheckFile(const std::string& file, std::string_view json, Problems& problems) {
  // The file name given here begins each place, as in "file:2:11".
  JsonReader reader(json, file);
  std::string_view name, key;
  reader.EnterObject();
  while (reader.NextMember(name)) {
    // Table "Item" becomes class GDEItemData. A table without such a class is stepped over whole,
    // or the reader would be left standing before its rows.
    const Class* const described = FindClass(Format("GDE{}Data", name));
    if (!described) {
      reader.Skip();
      continue;
    }
    const internal::StaticTable& table = internal::TableOf(described->FullName());
    reader.EnterObject();
    while (reader.NextMember(key)) {
      // The place is taken before the row is skipped, so it points to the row's opening brace. The
      // row comes from the loaded tables and is dereferenced at once, so each key in the file must
      // have been loaded.
      CheckRow(problems, reader.Place(reader.Position()), *described, key, *internal::FindRow(table, key));
      // The row's content is not read here, but the reader has to get past it to reach the next
      // key.
      reader.Skip();
    }
  }
}

// Each problem begins with a line break, so the list starts on a line of its own below the test's
// message.
std::string Lines(const Problems& problems) {
  std::string lines;
  for (const std::string& problem : problems) lines += "\n" + problem;
  return lines;
}

}  // namespace

TEST_CASE_FIXTURE(World, "all that the tables name is there") {
  // Two passes: first each file has to load without problems, then the names are followed from
  // table to table.
  Problems problems;
  std::vector<std::string> files = ContentNames("tables/");
  // Everything else in the folder is taken for a table.
  std::erase(files, "tables/README.md");
  for (const std::string& file : files)
    GDEDataManager::Load(WithDates(*ReadContent(file), DateTime::Now()), file, &problems);
  // Stops the test here, as the second pass looks up rows that a failed load might not have left.
  REQUIRE_MESSAGE(problems.empty(), Lines(problems));

  // All tables have to be in before any name is followed, since a row may name one from another
  // file.
  DataLoad::InitFromResources();
  // The raw text will do, authored days and all: only keys and places are read from it, while the
  // values come from the loaded rows. It also keeps the columns as they are in the file.
  for (const std::string& file : files) CheckFile(file, *ReadContent(file), problems);
  CHECK_MESSAGE(problems.empty(), Lines(problems));
}

// Fair runs from day 13 to 17 and Feast has day -1 alone, so each moves on at its own time. The
// plain "day 17" never moves, and "day 1 of 2" is no day at all.
TEST_CASE("all days of a season move on together, two days before its first one") {
  const auto datesOn = [](int today) {
    return WithDates(R"(["day 17 of Fair", "day 13 of Fair", "day 17", "day -1 of Feast", "day 1 of 2"])",
                     DateTime(2027, 1, 1), today);
  };
  // Day 0 is January 1, so day 17 is the 18th and day -1 the last of December.
  CHECK(datesOn(0) == R"([20270118, 20270114, 20270118, 20261231, "day 1 of 2"])");
  // Feast has moved on: 101 + 2 + 1 = 104 holds one round of 91, and day -1 becomes day 90, April
  // 1. Fair has 101 + 2 - 13 = 90 and stays.
  CHECK(datesOn(101) == R"([20270118, 20270114, 20270118, 20270401, "day 1 of 2"])");
  // One day later Fair reaches 91, and both its days move by 91 together, the 17th included,
  // though the 13th alone decides when.
  CHECK(datesOn(102) == R"([20270419, 20270415, 20270118, 20270401, "day 1 of 2"])");
  // Days before the first one count as none passed, so a season never moves backwards.
  CHECK(datesOn(-400) == datesOn(0));
  // Today is 377, and 377 + 2 - 13 = 366 holds four rounds, so day 17 becomes 17 + 364 = 381, in
  // January of 2028.
  CHECK(datesOn(13 + 4 * DaysOfYear).starts_with("[20280117, 20280113, "));

  const auto longSeasonOn = [](int today) {
    return WithDates(R"(["day 0 of Fair", "day 100 of Fair"])", DateTime(2027, 1, 1), today);
  };
  // Day 100 lies beyond one year of 91, so the round is 182 days. 179 + 2 = 181 is one short of
  // it; the next day completes it and moves both dates by 182.
  CHECK(longSeasonOn(2 * DaysOfYear - 3) == "[20270101, 20270411]");
  CHECK(longSeasonOn(2 * DaysOfYear - 2) == "[20270702, 20271010]");
}

TEST_CASE_FIXTURE(World, "the city sells every product of the merge game's shop, at the same price") {
  DataLoad::InitFromResources();
  const std::string market = ReadFile("content/configs/configs.db/iaps.xml");
  for (const GDEShop_InAppData& row : GDEDataManager::GetAllItems<GDEShop_InAppData>()) {
    // Compared as text, so the order of the tags, the single spaces and the way the price is
    // written all count.
    const std::string line = Format("<id>{0}</id> <ad>{0}</ad> <USD>{1}</USD>", row.InAppKey, row.InAppUSD);
    CHECK_MESSAGE(market.contains(line), "iaps.xml lacks ", line);
  }
}

TEST_CASE_FIXTURE(World, "boards begin with known items that can be untied, and the book has no gaps") {
  DataLoad::InitFromResources();
  // Qualified to reach the values of an enum and not the ValuesOf above, which reads a field of a
  // row.
  for (const MergeBoardIdent ident : platform::ValuesOf<MergeBoardIdent>()) {
    const auto board = ident == MergeBoardIdent::Main ? MergeBoardLocal::DefaultBoard()
                                                      : MergeBoardLocal::CreateBoard(ident);
    // An ident may have no board to begin with.
    if (!board) continue;
    for (const auto& column : board->BoardItems) {
      for (const auto& item : column) {
        if (!item) continue;
        // Names the item and its board if one of the checks below fails.
        CAPTURE(Format("{} on {}", NameOf(item->ItemType), NameOf(ident)));
        CHECK(DataItem::GetData(item->ItemType));
        const bool isTied = item->Lock || item->Visibility != ItemVisibility::Visible;
        // A tied item is freed by merging, so it must have something to merge into. The extra
        // parentheses are for doctest, which takes no bare || in a check.
        CHECK((!isTied || DataItem::GetDataMergeItem(item->ItemType)));
      }
    }
  }
  for (int page = 1; page <= 3; ++page)
    CHECK_FALSE(DataItem::GetBookTagMap(static_cast<BookTagType>(page)).empty());
}

// Coins, experience, diamonds and energy are credited as rewards, and are only found when they lie on a
// board.
TEST_CASE_FIXTURE(World, "all that the book of finds asks for comes from somewhere") {
  using enum ItemCategory;
  DataLoad::InitFromResources();
  // Collects the names of whatever the tables can give; the book is held against it at the end.
  std::set<std::string> had{"XP_01"};  // what a burst bubble leaves
  const auto give = [&had](const IGDEProductsByProbability& source) {
    for (const auto& [name, weight] : source.GetProducts()) had.insert(name);
  };
  for (const GDEItemData& item : GDEDataManager::GetAllItems<GDEItemData>()) {
    // Merging is a source too: the higher levels of a chain need no other one. Texts that name no
    // item do no harm, as the set is only asked for names from the book.
    had.insert(item.Merge);
    for (const auto& bonus : item.GetAllMergeSpawnData()) had.insert(bonus->Name);
  }
  for (const GDEChestData& chest : GDEDataManager::GetAllItems<GDEChestData>()) give(chest);
  for (const GDEReachingProductData& row : GDEDataManager::GetAllItems<GDEReachingProductData>()) give(row);
  for (const GDEDisposableProductData& bag : GDEDataManager::GetAllItems<GDEDisposableProductData>()) {
    give(bag);
    // What a bag lists as consumed counts as given, besides its products.
    had.insert(bag.Consumed.begin(), bag.Consumed.end());
  }
  for (const GDEQuestData& order : GDEDataManager::GetAllItems<GDEQuestData>()) {
    for (const std::string& reward : order.Reward) {
      const ItemCategory chain = DataItem::GetCategory(DataItem::GetItemType(reward));
      if (chain != Gold && chain != XP && chain != Jewel && chain != huoli) had.insert(reward);
    }
  }
  for (const BookTagType page : platform::ValuesOf<BookTagType>()) {
    for (const ItemType first : DataItem::GetBookTagMap(page)) {
      // From an entry of the page to its category, and from there to all kinds of that category,
      // so that each level has to come from somewhere and not just the one on the page.
      for (const ItemType type : DataItem::GetItemTypes(DataItem::GetCategory(first)))
        CHECK_MESSAGE(had.contains(std::string(NameOf(type))), "nothing gives ", NameOf(type));
    }
  }
}

TEST_CASE_FIXTURE(World, "the check tells what leads nowhere, with its place") {
  constexpr std::string_view damaged = R"({"Item": {
    "31": {"Type": "Gold", "Level": 2, "Name": "Gold_01", "Merge": "Gold_07", "Chest": "None", "Price": 1}},
    "Quest": {"1000": {"Title": "QuestTitle_No", "NeedItem": ["Gold_01", "Milk"], "NeedItemCount": [1]}},
    "ReachingProduct": {"Gold_01": {"MaxAmount": 5, "ChargeTime": [0], "ChargeAmount": [5], "SpeedUpJewel": [1],
      "Items": ["Gold_01"], "Probability": [0]}},
    "DisposableProduct": {"Gold_02": {"Amount": 1, "Items": ["Gold_01"]}},
    "Quests": {}
  })";
  Problems problems;
  GDEDataManager::Load(damaged, "file", &problems);
  // These come from loading; names that lead nowhere are not among them, but are found by
  // CheckFile below.
  CHECK(problems.size() == 2);
  CHECK(problems.front().starts_with("file:2:"));
  // Cleared, so that the text compared below holds only what CheckFile finds.
  problems.clear();
  // Puts the damaged rows where CheckFile looks them up, so it has to be made before that call.
  const GivenTables given(damaged);
  CheckFile("file", damaged, problems);
  // The generator's lists match in length, so its products are checked too, and the weight and the
  // charge time of 0 are both reported. The bag's lists do not match, so the check of its products
  // is left out and one line remains. "Quests" has no class and adds nothing.
  CHECK(Lines(problems) == R"(
file:2:11 GDEItemData "31": Merge: there is no item "Gold_07"
file:2:11 GDEItemData "31": Chest: there is no row of Chest "None"
file:2:11 GDEItemData "31": its chain and level make another key
file:2:11 GDEItemData "31": its name is not that of its kind
file:3:23 GDEQuestData "1000": Title: there is no text "QuestTitle_No"
file:3:23 GDEQuestData "1000": NeedItem: there is no item or currency "Milk"
file:3:23 GDEQuestData "1000": NeedItem has 2 entries, NeedItemCount has 1
file:4:36 GDEReachingProductData "Gold_01": none of its items has a weight
file:4:36 GDEReachingProductData "Gold_01": it would never fill
file:6:38 GDEDisposableProductData "Gold_02": Items has 1 entries, Probability has 0)");
}

}  // namespace Vestra
