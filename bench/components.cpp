/*
 * Measures what components cost the frame loop: updating them, switching their object off and on,
 * and making and destroying them. Each benchmark ends with DestroyAll and Sweep, since the library
 * may call a function several times and leftover components would be updated in the next run.
 */
#include <benchmark/benchmark.h>

#include "platform/scenes/scene.h"
#include "platform/scenes/turns.h"

using namespace platform;

namespace {

struct Ticking : Component {
  void OnUpdate() override { benchmark::DoNotOptimize(++count); }
  int count = 0;
};
// Has no OnUpdate of its own, so beside Ticking it shows what a component costs that does nothing
// in a frame.
struct Still : Component {
  int count = 0;
};

template <class T>
void Updates(benchmark::State& state) {
  constexpr int objects = 1000, each = 100;
  for (int i = 0; i < objects; ++i) {
    SceneObject& object = SceneObject::Make();
    for (int j = 0; j < each; ++j) object.Add<T>();
  }
  CallComponents(Turn::Start);
  CallComponents(Turn::Update);
  for (auto _ : state) CallComponents(Turn::Update);
  using benchmark::Counter;
  // Gives the time for one component: with 100,000 of them, a pass of 1 ms shows as 10 ns.
  state.counters["component"] =
      Counter(objects * each, Counter::kIsIterationInvariantRate | Counter::kInvert);
  Scenes::DestroyAll();
  Sweep();
}
BENCHMARK(Updates<Ticking>);
BENCHMARK(Updates<Still>);

void SwitchingOffAndOn(benchmark::State& state) {
  SceneObject& object = SceneObject::Make();
  // The ticking components sit on the children, so switching the parent has to reach them through
  // the hierarchy.
  for (int i = 0; i < 3; ++i) SceneObject::Make("child", &object).Add<Ticking>();
  CallComponents(Turn::Start);
  for (auto _ : state) {
    object.SetActive(false);
    object.SetActive(true);
    CallComponents(Turn::Update);
  }
  Scenes::DestroyAll();
  Sweep();
}
BENCHMARK(SwitchingOffAndOn);

void MakingAndDestroying(benchmark::State& state) {
  for (auto _ : state) {
    SceneObject& object = SceneObject::Make("object");
    object.Add<Ticking>();
    object.DestroyNow();
    Sweep();
  }
  Scenes::DestroyAll();
  Sweep();
}
BENCHMARK(MakingAndDestroying);

}  // namespace
