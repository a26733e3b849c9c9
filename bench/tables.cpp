/*
 * Times the loading of the data tables, and single look-ups in them by number, by name and through
 * an item's feature. Each look-up loads the tables itself before its loop, so it can run alone or
 * in any order.
 */
#include <benchmark/benchmark.h>

#include "savedata/tables/data_load.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/shop/data_shop.h"

using namespace Vestra;

namespace {

void LoadAllTables(benchmark::State& state) {
  for (auto _ : state) {
    DataLoad::InitFromResources();
    // Runs within the clock, as part of what a reload costs.
    platform::Sweep();
  }
}
BENCHMARK(LoadAllTables);

void ItemByNumber(benchmark::State& state) {
  DataLoad::InitFromResources();
  for (auto _ : state) benchmark::DoNotOptimize(DataItem::GetData(ItemType::huayuan_gongju_07));
}
BENCHMARK(ItemByNumber);

void ItemByName(benchmark::State& state) {
  DataLoad::InitFromResources();
  for (auto _ : state) benchmark::DoNotOptimize(DataItem::GetItemType("huayuan_gongju_07"));
}
BENCHMARK(ItemByName);

void ItemFeature(benchmark::State& state) {
  DataLoad::InitFromResources();
  // Looked up once beforehand: the loop times only the way from the item to its feature's value.
  const auto item = DataItem::GetData(ItemType::huayuan_gongjuxiang_04);
  for (auto _ : state) benchmark::DoNotOptimize(item->ReachingProduct->MaxAmount);
}
BENCHMARK(ItemFeature);

void ShopEntry(benchmark::State& state) {
  DataLoad::InitFromResources();
  for (auto _ : state) benchmark::DoNotOptimize(DataShop::GetData("Energy_0"));
}
BENCHMARK(ShopEntry);

}  // namespace
