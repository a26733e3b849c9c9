/*
 * Times the player's save on its way out and back in: to JSON text in memory, through the save
 * controller to disk, and from text to objects again. The fixture builds a new save of the same
 * size before each benchmark and lets it go afterwards.
 */
#include <benchmark/benchmark.h>

#include "platform/data/json.h"
#include "platform/device/services.h"
#include "platform/files/folders.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/quest_pass_rate_data_local.h"
#include "savedata/shop/purchase_data_local.h"

namespace Vestra {
namespace {

using namespace platform;

// All boards full, 300 purchases, 500 quests.
Ptr<UserData> MakeFullSave() {
  const auto save = FromJson<Ptr<UserData>>("{}");
  for (const MergeBoardIdent ident : ValuesOf<MergeBoardIdent>()) {
    // The second test relies on the order of the enum: idents behind Fortress get no board.
    if (ident == MergeBoardIdent::None || ident > MergeBoardIdent::Fortress) continue;
    const Record board(New<MergeBoardLocal>(ident, Define::BoardCol, Define::BoardRowMax));
    for (auto& column : board->BoardItems) {
      for (auto& cell : column) {
        cell = MergeItemLocalFactory::CreateDefault(ItemType::Gold_01);
        // A default item alone would leave this nested object out of the text.
        cell->ReachingItemProduct = New<ReachingItemProductLocal>();
      }
    }
    save->DictBoardLocals.Set(ident, board);
  }
  for (int i = 0; i < 300; ++i) save->PurchaseData->Add("product_" + std::to_string(i), DateTime::Now());
  for (int i = 0; i < 500; ++i) {
    save->Quest->Completed.Add(1000 + i);
    // The same ids, 1000 to 1499, go into both lists.
    save->QuestPassRateDataLocal->SetStatus(MergeBoardIdent::Main, 1000 + i,
                                            QuestPassRateDataLocal::QuestStatus::Clear);
  }
  return save;
}

struct Saves : benchmark::Fixture {
  void SetUp(benchmark::State&) override {
    StartWithEmptyFolders();
    services = New<Services>();
    // Built after the services and let go before them; Sweep() then runs when the fixture holds
    // neither.
    save = MakeFullSave();
  }
  void TearDown(benchmark::State&) override {
    save = nullptr;
    services = nullptr;
    Sweep();
  }
  Ptr<Services> services;
  Ptr<UserData> save;
};

BENCHMARK_F(Saves, Write)(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(ToJson(*save));
  // Made once more outside of the timed loop. A KB is 1000 bytes here, not 1024.
  state.counters["KB"] = static_cast<double>(ToJson(*save).size()) / 1000;
}

BENCHMARK_F(Saves, WriteToDisk)(benchmark::State& state) {
  for (auto _ : state) UserProfileSaveController::Save(*save, true);
}

BENCHMARK_F(Saves, Read)(benchmark::State& state) {
  // Written once before the loop, so only the reading is timed.
  const std::string text = ToJson(*save);
  for (auto _ : state) {
    benchmark::DoNotOptimize(UserProfileSaveController::Load(std::string_view(text)));
    // Inside the clock, so the sweep after each load counts as well.
    Sweep();
  }
}

}  // namespace
}  // namespace Vestra
