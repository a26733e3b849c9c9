/*
 * Measures the tables that describe the fields of a type, and the reading and writing built on
 * them in JSON, XML and binary form. DESCRIBE lists the fields once, and the formats work from
 * that list. MakeGame supplies the data, equal in each run because its seed is fixed; ToXml writes
 * the XML by hand, as only the reading of it is measured.
 */
#include <benchmark/benchmark.h>

#include <map>
#include <random>

#include "platform/data/binary/binary_table.h"
#include "platform/data/json.h"
#include "platform/data/json_object.h"
#include "platform/data/xml.h"

namespace ConfigsLib {
namespace {

using namespace platform;

ENUM(ItemKind, None, Flower, Chest);

struct SavedItem {
  static void Describe(Description<SavedItem>);
  int level = 0;
  ItemKind kind = ItemKind::None;
  bool locked = false;
  std::string name;
  float time = 0;
  std::vector<int> path;
};
struct SavedGame {
  static void Describe(Description<SavedGame>);
  std::vector<SavedItem> items;
  std::map<std::string, int> counts;
};

DESCRIBE(SavedItem) {
  // In XML the level is an attribute of the element, as ToXml writes it, and not a child like the
  // other fields.
  FIELD(level).AsAttribute();
  FIELDS(kind, locked, name, time);
  FIELD(path).Items("path", "step");
}
DESCRIBE(SavedGame) {
  // The items stand directly under the root, each as an item element, with no element around the
  // list.
  FIELD(items).Elements("item");
  FIELDS(counts);
}

SavedGame MakeGame(int items) {
  std::mt19937 random(1);
  SavedGame game;
  for (int i = 0; i < items; ++i) {
    auto& item = game.items.emplace_back();
    // Braces evaluate from left to right, so the level takes the first random number and the time
    // the second. The time is a multiple of 1/8, which a float holds exactly.
    item = {static_cast<int>(random() % 1000),
            ItemKind::Flower,
            i % 3 == 0,
            "item number " + std::to_string(i),
            static_cast<float>(random() % 1000) / 8,
            {1, 2, i}};
    if (i % 50 == 0) game.counts["item_" + std::to_string(i)] = i;
  }
  return game;
}

// Only level and name come from the game; kind, locked, time and path are the same for each item,
// and the counts are left out.
std::string ToXml(const SavedGame& game) {
  std::string xml = "<game>";
  for (const auto& item : game.items)
    xml += "<item level=\"" + std::to_string(item.level) +
           "\"><kind>Flower</kind><locked>true</locked><name>" + item.name +
           "</name><time>1.5</time><path><step>1</step><step>2</step></path></item>\n";
  return xml + "</game>";
}

// Each number makes a type of its own, and with it a table of its own; MakeTables uses a hundred
// of them with ten fields each.
template <int>
struct Wide {
  static void Describe(Description<Wide> described) {
    FIELDS(level, price, count, width, height, name, title, time, kind, path);
  }
  int level, price, count, width, height;
  std::string name, title;
  float time;
  ItemKind kind;
  std::vector<int> path;
};

// A table is made once in a process, so only the first run tells anything.
void MakeTables(benchmark::State& state) {
  static bool made = false;
  // exchange returns the old value, so the first call passes and each later one is skipped with a
  // message.
  if (std::exchange(made, true)) return state.SkipWithError("the tables stand already");
  std::size_t fields = 0;
  for (auto _ : state) {
    fields = []<int... number>(std::integer_sequence<int, number...>) {
      return (Description<Wide<number>>::Table().Fields().size() + ...);
    }(std::make_integer_sequence<int, 100>());
  }
  // Turns the time of the run into the time per field: 1 ms for the 1000 fields shows as 1 µs.
  state.counters["a field"] = {static_cast<double>(fields),
                               benchmark::Counter::kIsRate | benchmark::Counter::kInvert};
}
BENCHMARK(MakeTables)->Iterations(1)->Unit(benchmark::kMicrosecond);

void WriteSaveIntoNewText(benchmark::State& state) {
  const auto game = MakeGame(11'000);  // 1 MB
  std::size_t size = 0;
  for (auto _ : state) size += ToJson(game).size();
  state.SetBytesProcessed(static_cast<std::int64_t>(size));
}
BENCHMARK(WriteSaveIntoNewText);

// As the game does it, which keeps the text from one save to the next.
void WriteSave(benchmark::State& state) {
  const auto game = MakeGame(11'000);
  std::string text = ToJson(game);
  for (auto _ : state) {
    // clear keeps the memory of the text, so after the writing above it need not grow again.
    text.clear();
    WriteJson(typeOf<SavedGame>, &game, text);
  }
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}
BENCHMARK(WriteSave);

// What was read is freed outside of the clock.
void TimeReading(benchmark::State& state, std::string_view text, auto read) {
  for (auto _ : state) {
    {
      auto value = read(text);
      benchmark::DoNotOptimize(value);
      state.PauseTiming();
    }
    state.ResumeTiming();
  }
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}

void ReadSave(benchmark::State& state) {
  // TimeReading gets just a view of this temporary text, which lives until the call is over.
  TimeReading(state, ToJson(MakeGame(11'000)), [](auto text) { return FromJson<SavedGame>(text); });
}
BENCHMARK(ReadSave);

void ParseTreeOf10Megabytes(benchmark::State& state) {
  const auto text = ToJson(MakeGame(110'000));
  // The tree is destroyed at the end of the statement, so unlike in TimeReading its freeing is
  // measured too.
  for (auto _ : state) benchmark::DoNotOptimize(ParseJson(text));
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}
BENCHMARK(ParseTreeOf10Megabytes)->Unit(benchmark::kMillisecond);

void ReadXmlTable(benchmark::State& state) {
  TimeReading(state, ToXml(MakeGame(11'000)), [](auto text) { return FromXml<SavedGame>(text); });
}
BENCHMARK(ReadXmlTable);

void ReadBinaryTable(benchmark::State& state) {
  const auto bytes = ToBinary(MakeGame(11'000).items, "ConfigsLib");
  for (auto _ : state) benchmark::DoNotOptimize(FromBinary<std::vector<SavedItem>>(bytes));
  state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * bytes.size()));
}
BENCHMARK(ReadBinaryTable);

}  // namespace
}  // namespace ConfigsLib
