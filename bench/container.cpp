/*
 * Measures building a container whose bindings depend on one another and on two outer containers.
 * The scene holds the save and sixty managers, the board lies between, and each pass makes a new
 * item container, binds the features and asks for the Content, which pulls in the rest.
 */
#include <benchmark/benchmark.h>

#include "platform/container/container.h"

using namespace platform;

namespace {

struct IStarted {
  virtual void Started() = 0;
};
struct IStepped {
  virtual void Stepped() = 0;
};
template <int number>
struct IFeature {
  virtual int Number() const = 0;
};

struct Save final : Implements<> {};
// Also stands for feature 100 + number, so that Manager<0> can serve as the neighbour of
// Feature<0>.
template <int number>
struct Manager final : Implements<IFeature<100 + number>, IInitialize> {
  int Number() const override { return number; }
  void Initialize() override {}
};

// Like the features of a board item: each finds one of its neighbours, a manager and the save.
template <int number>
struct Feature final : Implements<IFeature<number>, IStarted, IStepped> {
  explicit Feature(int count = 0) : count(count) {}
  int Number() const override { return number; }
  void Started() override {}
  void Stepped() override {}

  int count;
  // Feature<5> needs feature 4, and so on down to Feature<0>, which takes number 100 from the
  // scene, so the chain has no circle.
  Need<IFeature<(number > 0 ? number - 1 : 100)>> neighbour;
  Need<Manager<number>> manager;
  Need<Save> save;
};

struct Content final : Implements<> {
  NeedAll<IStarted> started;
  NeedAll<IStepped> stepped;
  // Needs feature 3, and through it 2, 1 and 0, so an item must have at least five bindings, the
  // Content included.
  Need<IFeature<3>> third;
};

template <int... numbers>
void BindManagers(Container& scene, std::integer_sequence<int, numbers...>) {
  (scene.Bind<Manager<numbers>>(), ...);
}
template <int... numbers>
void BindFeatures(Container& item, std::integer_sequence<int, numbers...>) {
  ((numbers % 4 == 0 ? item.Bind<Feature<numbers>>(numbers) : item.Bind<Feature<numbers>>()), ...);
}

// An item of a board with so many bindings, of which the content needs all.
template <int bindings>
void ItemContainer(benchmark::State& state) {
  const auto scene = New<Container>();
  scene->Bind<Save>();
  // Feature N needs Manager N, so sixty managers serve items of up to sixty features.
  BindManagers(*scene, std::make_integer_sequence<int, 60>());
  scene->Start();
  const auto board = New<Container>(&*scene);
  for (auto _ : state) {
    {
      const auto item = New<Container>(&*board);
      BindFeatures(*item, std::make_integer_sequence<int, bindings - 1>());
      item->Bind<Content>();
      benchmark::DoNotOptimize(item->Product<Content>());
    }
    // The handle to the item is gone with the block above, so the sweep can clear the item within
    // the same pass.
    Sweep();
  }
}
BENCHMARK(ItemContainer<6>);
BENCHMARK(ItemContainer<20>);

}  // namespace
