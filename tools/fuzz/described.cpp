/*
 * Reads random input into described types as JSON, XML or a binary table. Row and Save mix plain
 * fields, an enum, an optional, containers and nesting, so that one input can reach many readers.
 * JSON and binary are also written and read back; XML is only read.
 */
#include <map>
#include <optional>
#include <set>

#include "fuzz.h"
#include "platform/data/binary/binary_table.h"
#include "platform/data/json.h"
#include "platform/data/xml.h"
#include "platform/loop/time.h"

using namespace platform;

namespace {

// The gap before Blue leaves numbers that name no colour.
ENUM(Colour, Red, Green XML("gruen"), Blue = 7);

struct Row {
  static void Describe(Description<Row>);
  void Made() {}

  int id = 0;
  bool on = false;
  float share = 0;
  std::string name;
  Colour colour = Colour::Red;
  std::optional<std::uint64_t> seed;
  DateTime since;
  // A row holds rows, so input can nest.
  std::vector<Row> rows;
  std::vector<short> steps;
  std::set<int> once;
};
struct Save {
  static void Describe(Description<Save>);
  Row row;
  std::map<Colour, Row> byColour;
};

DESCRIBE(Row) {
  FIELD(id).AsAttribute().ReadFirst();
  FIELD(name).AsText();
  FIELDS(on, share, colour, seed, since, once);
  FIELD(rows).Elements("row");
  FIELD(steps).Items("steps", "step");
  AFTER_FIRST(Made);
}
DESCRIBE(Save) { FIELDS(row, byColour); }

}  // namespace

// The first letter says in which format the rest is. What can be read must come back as it was written.
FUZZ(bytes) {
  if (bytes.empty()) return;
  const auto text = bytes.substr(1);
  Problems problems;
  if (bytes[0] == 'j') {
    FromJson<Save>(text, {.allNamesKnown = true, .problems = &problems});
    const auto written = ToJson(FromJson<Save>(text));
    // Compares two written texts, since the input itself may be spelled differently, with other
    // spaces for instance.
    if (ToJson(FromJson<Save>(written)) != written) std::abort();
  } else if (bytes[0] == 'x') {
    FromXml<Row>(text, {.allNamesKnown = true, .problems = &problems});
  } else {
    const auto written = ToBinary(FromBinary<Row>(text), "Tables");
    if (ToBinary(FromBinary<Row>(written), "Tables") != written) std::abort();
  }
}
