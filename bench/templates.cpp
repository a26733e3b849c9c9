/*
 * Times three ways to get a tree of objects: reading it from JSON text, copying a stored tree, and
 * bringing a copy to life in a scene and destroying it again. All three use the same generated
 * text, so their times can be compared.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/template.h"

using namespace platform;

namespace {

class Panel : public Component {
 public:
  static void Describe(Description<Panel>);

  int price = 1;
  std::string title;
  Vector2 offset;
  Ref<Panel> next;
};
DESCRIBE(Panel) {
  BASE(Component);
  // The generated text sets all of these but offset.
  FIELDS(price, title, offset, next);
}

// 100 objects with 300 components.
std::string Text() {
  std::string text = "{";
  for (int i = 0; i < 100; ++i) {
    text += Format("{}\"/Row{}\": {{\"position\": [{}, 0]", i ? "," : "", i, i);
    for (int j = 0; j < 3; ++j) {
      // The links cross: Row0 names Row99 and Row99 names Row0, so the first half points at rows
      // that come later in the text.
      text += Format(", \"Panel\": {{\"price\": {}, \"title\": \"Shop\", \"next\": \"Row{}\"}}", j, 99 - i);
    }
    text += "}";
  }
  return text + "}";
}

// Times the making alone: what was made ends outside of the clock.
void TimeMaking(benchmark::State& state, auto make) {
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    make();
    // Counts only for benchmarks registered with UseManualTime(); without it the library would use
    // its own clock, Sweep() included.
    state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    Sweep();
  }
}

// In both the first column is the making, and the second one includes the end of the tree.
void ReadingTemplate(benchmark::State& state) {
  const std::string text = Text();
  TimeMaking(state, [&] {
    Problems problems;
    Template::Read(text, "Bench", problems);
  });
}
BENCHMARK(ReadingTemplate)->UseManualTime()->Unit(benchmark::kMicrosecond);

void CopyingTemplate(benchmark::State& state) {
  Problems problems;
  // Read once and held during all rounds, as each copy starts from its root.
  const Ptr<Template> stored = Template::Read(Text(), "Bench", problems);
  TimeMaking(state, [&] { CopyTree(stored->Root()); });
}
BENCHMARK(CopyingTemplate)->UseManualTime()->Unit(benchmark::kMicrosecond);

void LivingCopy(benchmark::State& state) {
  Problems problems;
  const Ptr<Template> stored = Template::Read(Text(), "Bench", problems);
  for (auto _ : state) {
    // No manual time here: making, destroying and sweeping all count.
    Instantiate(*stored).DestroyNow();
    Sweep();
  }
  Scenes::DestroyAll();
  Sweep();
}
BENCHMARK(LivingCopy)->Unit(benchmark::kMicrosecond);

}  // namespace
