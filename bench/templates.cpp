#include <benchmark/benchmark.h>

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
  FIELDS(price, title, offset, next);
}

// 100 objects with 300 components.
std::string Text() {
  std::string text = "{";
  for (int i = 0; i < 100; ++i) {
    text += Format("{}\"/Row{}\": {{\"position\": [{}, 0]", i ? "," : "", i, i);
    for (int j = 0; j < 3; ++j) {
      text += Format(", \"Panel\": {{\"price\": {}, \"title\": \"Shop\", \"next\": \"Row{}\"}}", j, 99 - i);
    }
    text += "}";
  }
  return text + "}";
}

void ReadingTemplate(benchmark::State& state) {
  const std::string text = Text();
  for (auto _ : state) {
    Problems problems;
    Template::Read(text, "Bench", problems);
    Sweep();
  }
}
BENCHMARK(ReadingTemplate)->Unit(benchmark::kMicrosecond);

void CopyingTemplate(benchmark::State& state) {
  Problems problems;
  const Ptr<Template> stored = Template::Read(Text(), "Bench", problems);
  for (auto _ : state) {
    CopyTree(stored->Root());
    Sweep();
  }
}
BENCHMARK(CopyingTemplate)->Unit(benchmark::kMicrosecond);

void LivingCopy(benchmark::State& state) {
  Problems problems;
  const Ptr<Template> stored = Template::Read(Text(), "Bench", problems);
  for (auto _ : state) {
    Instantiate(*stored).DestroyNow();
    Sweep();
  }
  Scenes::DestroyAll();
  Sweep();
}
BENCHMARK(LivingCopy)->Unit(benchmark::kMicrosecond);

}  // namespace
