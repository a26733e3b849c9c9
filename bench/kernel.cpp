/*
 * Measures the basic pieces of the platform: counted objects and the pointers to them, properties,
 * events, messages and tasks. Item is the object under test, with a field to add to and tasks of
 * different shapes. Waiting tasks go on in RunFrame and what has ended is cleared by Sweep, so the
 * benchmarks call these themselves where they need them.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "platform/loop/frame.h"
#include "platform/loop/task.h"
#include "platform/stream/broker.h"
#include "platform/stream/property.h"

using namespace platform;

namespace {

struct Item : Counted {
  long heard = 0;
  void Hear(int value) { heard += value; }
  // Never finishes by itself; it goes on until its owner is ended.
  Task<> EachFrame() {
    for (;;) co_await NextFrame();
  }
  Task<> Once() { co_await NextFrame(); }
  // Returns without waiting, so Nested can await it a thousand times with no frame in between.
  Task<int> Ready() { co_return 1; }
  Task<> Nested(int count) {
    for (int i = 0; i < count; ++i) heard += co_await Ready();
  }
};

struct Move {
  int from, to;
};

void MakeAndEnd(benchmark::State& state) {
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) New<Item>();
    Sweep();
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(MakeAndEnd);

// As the allocator counts it, so with what that needs for itself.
void BytesBesideFields(benchmark::State& state) {
  constexpr std::size_t count = 1'000'000;
  // The vector gets its memory before the first reading, so that isn't counted with the objects.
  std::vector<Ptr<Item>> items(count);
  for (auto _ : state) {
    const std::size_t before = mallinfo2().uordblks;
    for (Ptr<Item>& item : items) item = New<Item>();
    // If the memory in use grows by 32,000,000 bytes, that's 32 for each object, less the 8 of a
    // 64-bit long: 24.
    state.counters["bytes"] =
        static_cast<double>(mallinfo2().uordblks - before) / count - sizeof(Item::heard);
  }
  items.clear();
  Sweep();
}
BENCHMARK(BytesBesideFields)->Iterations(1);

template <class Pointer>
void Use(benchmark::State& state) {
  const Ptr<Item> item = New<Item>();
  Pointer pointer = item.Get();
  // Hides the pointer's value from the optimizer, so that the reads in the loop really go through
  // it.
  benchmark::DoNotOptimize(pointer);
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) benchmark::DoNotOptimize(pointer->heard);
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(Use<Item*>);
BENCHMARK(Use<Ptr<Item>>);
BENCHMARK(Use<Ref<Item>>);

// One pass counts as one item, though ten receivers hear it; the same holds for the next two
// benchmarks.
void TellTenReceivers(benchmark::State& state) {
  std::vector<Ptr<Item>> items;
  Property<int> property;
  for (int i = 0; i < 10; ++i) property.Subscribe(items.emplace_back(New<Item>()), &Item::Hear);
  int value = 0;
  for (auto _ : state) property.Set(++value);
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(TellTenReceivers);

void RaiseToTenReceivers(benchmark::State& state) {
  std::vector<Ptr<Item>> items;
  Event<int> event;
  for (int i = 0; i < 10; ++i) event.Add(items.emplace_back(New<Item>()), &Item::Hear);
  for (auto _ : state) event.Raise(1);
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(RaiseToTenReceivers);

void PublishToTenReceivers(benchmark::State& state) {
  const Ptr<Item> item = New<Item>();
  for (int i = 0; i < 10; ++i) {
    // The lambda holds a plain pointer, not a counted one, so it doesn't keep its own receiver
    // alive.
    Receive<Move>().Subscribe(item, [item = item.Get()](const Move& move) { item->heard += move.to; });
  }
  for (auto _ : state) Publish(Move{1, 2});
  state.SetItemsProcessed(state.iterations());
  // The receivers of Move aren't kept in a local variable as an Event is, so they're closed by
  // ending the item that owns them.
  End(*item);
}
BENCHMARK(PublishToTenReceivers);

void SubscribeAndEnd(benchmark::State& state) {
  const Ptr<Item> item = New<Item>();
  Event<int> event;
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) event.Add(item, &Item::Hear)->Cut();
    Sweep();
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(SubscribeAndEnd);

void SubscribeToMessageAndEnd(benchmark::State& state) {
  const Ptr<Item> item = New<Item>();
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) Receive<Move>().Subscribe(item, [] {})->Cut();
    Sweep();
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(SubscribeToMessageAndEnd);

void StepOfTask(benchmark::State& state) {
  const Ptr<Item> item = New<Item>();
  // Started once and never finished, so each frame in the loop resumes the same thousand tasks.
  for (int i = 0; i < 1000; ++i) item->EachFrame().OwnedBy(item);
  for (auto _ : state) RunFrame(0.01f);
  state.SetItemsProcessed(state.iterations() * 1000);
  End(*item);
}
BENCHMARK(StepOfTask);

void StartWaitAndEndTask(benchmark::State& state) {
  const Ptr<Item> item = New<Item>();
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) item->Once().OwnedBy(item);
    // One frame is enough to finish the tasks started above, as each waits for just one.
    RunFrame(0.01f);
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(StartWaitAndEndTask);

void NestedTaskWithoutWait(benchmark::State& state) {
  const Ptr<Item> item = New<Item>();
  for (auto _ : state) {
    item->Nested(1000).OwnedBy(item);
    Sweep();
  }
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(NestedTaskWithoutWait);

}  // namespace
