#include "savedata/document/user_data.h"

#include "backend/saves/purchase_history.h"
#include "core/constants/environment.h"
#include "platform/data/json.h"
#include "platform/files/files.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/shop/time_skip_reward_ad_local.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;

constexpr std::string_view day = "2024-02-03T04:05:06";

// Sets every member of everything to something that is no default.
class Filler {
 public:
  void Fill(const Type& type, void* value) {
    switch (type.kind) {
      case Kind::Bool:
      case Kind::Fraction:
      case Kind::Single:
        StoreFraction(type, value, 1.5);
        if (type.kind == Kind::Bool) *static_cast<bool*>(value) = true;
        return;
      case Kind::Whole:
      case Kind::Positive:
        StoreWhole(type, value, ++number_);
        return;
      case Kind::Enum:
        StoreWhole(type, value, type.names().Entries()[1].value);
        return;
      case Kind::Text:
        FromText(type, value, "text " + std::to_string(++number_));
        return;
      case Kind::Spelled:
        type.unspell(value, day);
        return;
      case Kind::Record:
        for (const Field& field : type.described().Fields()) {
          if (!field.compute) Fill(*field.type, field.In(value));
        }
        return;
      case Kind::Holder: {
        void* content = type.content(value);
        return Fill(*type.item, content ? content : type.renew(value));
      }
      case Kind::List:
        return FillList(type, value);
      case Kind::Map:
        return Fill(*type.item, type.slotOfText(value, KeyOf(*type.key)));
      default:
        FAIL("a save holds no such field");
    }
  }

 private:
  void FillList(const Type& type, void* list) {
    if (type.append) return Fill(*type.item, type.append(list, 0));
    struct Insertion {
      Filler& filler;
      const Type& type;
      void* set;
    } insertion{*this, type, list};
    type.item->with(&insertion, [](void* context, void* item) {
      auto& [filler, type, set] = *static_cast<Insertion*>(context);
      filler.Fill(*type.item, item);
      type.insert(set, item);
    });
  }
  static std::string KeyOf(const Type& key) {
    if (key.kind == Kind::Enum) return std::string(key.names().Entries()[1].name);
    return key.kind == Kind::Text ? "key" : "7";
  }

  int number_ = 0;
};

Ptr<UserData> Read(std::string_view json) { return FromJson<Ptr<UserData>>(json); }

TEST_CASE_FIXTURE(SaveWorld, "an empty save has all that a game needs") {
  const auto save = Read("{}");
  CHECK(save->DictBoardLocals.Contains(MergeBoardIdent::Main));
  CHECK(save->InventoryAmount.Get() == 5);
  CHECK(save->LastStep.Get() == -1);
  CHECK(save->GameVersion == GlobalVars::VersionNumber());
  CHECK(save->FirstAccessDate == DateTime::Now());
  const std::string text = ToJson(*save);
  CHECK_FALSE(text.contains("UDID"));
  CHECK_FALSE(text.contains("MainBoardForceExpand"));
  CHECK(ToJson(*Read(text)) == text);
}

TEST_CASE_FIXTURE(SaveWorld, "a save with every member keeps them all, in the form that all programs know") {
  DateTime now;
  now.Unspell(day);
  clock.Set(now);
  const auto save = New<UserData>();
  Filler().Fill(typeOf<UserData>, save.Get());
  save->TimeSkipRewardAdLocal->DayOfYear.Set(now.DayOfYear());
  save->TimeSkipRewardAdLocal->BubbleDayOfYear.Set(now.DayOfYear());
  const std::string text = ToJson(*save, JsonStyle::Indented);
  CHECK(ToJson(*Read(text), JsonStyle::Indented) == text);

  std::string known = ReadFile("src/savedata/document/every_member.json");
  const auto place = known.find("{now}");
  if (place != std::string::npos) {
    std::string time;
    DateTime::Now().Spell(time);
    known.replace(place, 5, time);
  }
  CHECK(known == text + "\n");
}

TEST_CASE_FIXTURE(SaveWorld, "what a save lacks or has wrong is mended when it is read") {
  const auto save = Read(R"({"FirstInstallVersion": 1030, "GameVersion": 1036, "HSC": 3, "DLR": ["a"],
      "DateTimeSave": "0001-01-01T00:00:00", "Shop": null, "Inventory": [null, {"ItemType": 31}],
      "DictBoardLocals": {"Season": {"BoardItems": [[null]]}, "1001": {}, "Main": null}})");
  CHECK(save->IsFirstPlay == 1);
  CHECK(save->HelpshiftCount == 3);
  CHECK(save->DeepLinkReward.Contains("a"));
  CHECK(save->DateTimeSave == DateTime::Now());
  CHECK(save->Shop->PayCount == 0);
  CHECK(save->Inventory.Size() == 1);
  CHECK(save->DictBoardLocals.Contains(MergeBoardIdent::Season));
  CHECK_FALSE(save->DictBoardLocals.Contains(MergeBoardIdent::Editor1));
  CHECK((*save->DictBoardLocals.Find(MergeBoardIdent::Main))->BoardItems.size() == Define::BoardCol);
}

TEST_CASE_FIXTURE(SaveWorld, "saves of older programs are brought up to date") {
  SUBCASE("a board that a quest enlarged") {
    const auto save = Read(R"({"Quest": {"Completed": [1000]}})");
    save->OnDeserializedAdditional();
    save->OnDeserializedAdditional();
    CHECK(save->MainBoardForceExpand.Get() == 1);
    CHECK(save->Shop->GetPurchaseCount("BoardExpand_0") == 1);
  }
  SUBCASE("a bag of surprises stays what it is") {
    const auto save = Read(R"({"Inventory": [{"ItemType": 514}], "DictBoardLocals": {"Main":
        {"BoardItems": [[null, {"ItemType": 514}]], "Stack": [{"ItemType": 514}]}}})");
    save->OnDeserializedAdditional();
    const auto& board = *save->DictBoardLocals.Find(MergeBoardIdent::Main);
    for (const auto& item : {save->Inventory[0], board->BoardItems[0][1], board->Stack[0]}) {
      CHECK(item->ItemType == ItemType::Emptyzhongzi_xiaodai_04);
    }
    CHECK(save->MainBoardForceExpand.Get() == 0);
  }
  SUBCASE("runs of the lemon event, and the slots of the starter pack") {
    const auto save = Read(R"({"InventoryAmount": 25, "EventDataLocal": {"PastCompleteCount": 2}})");
    save->Shop->SetPurchaseCount("StarterPack_0", 1);
    save->OnDeserializedAdditional();
    save->OnDeserializedAdditional();
    CHECK(save->EventDataLocal->GetPastCompleteCount("Lemon") == 2);
    CHECK(save->InventoryAmount.Get() == 20);
    CHECK(save->InventoryAmountStarterPack.Get() == 5);
  }
}

struct Server final : Implements<IPurchaseHistory> {
  Server() { IPurchaseHistory::Instance = *this; }
  Task<std::optional<std::vector<Purchase>>> GetPurchases() override {
    co_return std::vector<Purchase>{{"board", {}}, {"nothing", {}}, {"board", {}}, {"island", {}}};
  }
};

TEST_CASE_FIXTURE(SaveWorld, "the server's purchases are noted once each, and a bought island is opened") {
  const GivenTables tables(R"({"Shop": {"EnergyBooster_0": {"Key": "EnergyBooster_0", "TabID": "Energy"}},
      "Shop_InApp": {"BoardExpand_0": {"Key": "BoardExpand_0", "TabID": "Boxes", "InAppKey": "sh_board"},
                     "AreaMysteryIsland_0": {"Key": "AreaMysteryIsland_0", "TabID": "Boxes", "InAppKey": "sh_island"}}})");
  const auto server = New<Server>();
  const auto save = Read("{}");
  for (const char* key : {"BoardExpand_0", "AreaMysteryIsland_0"}) save->Shop->SetPurchaseCount(key, 1);
  save->Init();
  save->StartRestorePurchase();
  Run(0.1f);
  CHECK(save->Quest->Opened.Contains(22000));
  CHECK(save->PurchaseData->TotalPayCount() == 3);

  // Used up since, it is not given again.
  save->Quest->Opened.Clear();
  save->StartRestorePurchase();
  Run(0.1f);
  CHECK(save->Quest->Opened.IsEmpty());
}

}  // namespace
}  // namespace Vestra
