/*
 * Reads the text of all static tables into rows and finds them again by the class of the row and
 * by key. A load builds a complete new set beside the standing one and only then refills the
 * standing tables in place, because callers keep references to them. Each finished load raises a
 * count, by which FromTables knows that its results are out of date.
 */
#include "savedata/tables/static_tables.h"

#include <charconv>

#include "platform/data/json.h"
#include "platform/object/errors.h"
#include "platform/text/text_map.h"

namespace Vestra {

using namespace platform;

// The list owns the rows and keeps their order; the map only points at them, so both must be
// filled and replaced together.
struct internal::StaticTable {
  std::vector<Ptr<Counted>> rows;
  TextMap<Counted*> byKey;
};

namespace {

using Tables = TextMap<internal::StaticTable>;

// By the names of the classes of their rows.
Tables& AllTables() {
  static auto& tables = *new Tables;
  return tables;
}

// Starts at 0, while FromTables starts at -1, so its first use makes a value even before a load.
int loadCount = 0;

// Reads one text once. A list for problems makes it strict and takes the notes; without one they
// gather in toLog_ and are logged at the end.
class TableReader {
 public:
  TableReader(std::string_view json, std::string_view file, Problems* problems)
      : json_(json, file), isStrict_(problems), problems_(problems ? *problems : toLog_) {}

  Tables Read() {
    std::string_view name;
    json_.EnterObject();
    while (json_.NextMember(name)) ReadTable(std::string(name));
    json_.End();
    for (const std::string& problem : toLog_) LogError("{}", problem);
    return std::move(tables_);
  }

 private:
  void ReadTable(const std::string& name) {
    const Class* const row = FindClass(Format("GDE{}Data", name));
    if (!row) {
      if (isStrict_) Note(Format("there is no table \"{}\"", name));
      // The value has to be skipped, or the reader would not stand at the next member.
      return json_.Skip();
    }
    internal::StaticTable& table = tables_[std::string(row->FullName())];
    std::string_view key;
    json_.EnterObject();
    while (json_.NextMember(key)) ReadRow(*row, table, std::string(key));
  }

  void ReadRow(const Class& described, internal::StaticTable& table, const std::string& key) {
    // The first row with a key stays, and a later one is noted and passed over.
    if (table.byKey.contains(key)) {
      Note(Format("{} has the row \"{}\" twice", described.Name(), key));
      return json_.Skip();
    }
    const Ptr<Counted> row = described.Make();
    ReadJson(json_, described, row.Get(),
             {.anyCase = false, .allNamesKnown = isStrict_, .problems = &problems_, .file = json_.File()});
    table.rows.push_back(row);
    table.byKey.emplace(key, row.Get());
  }

  void Note(std::string_view what) {
    problems_.push_back(Format("{} {}", json_.Place(json_.Position()), what));
  }

  JsonReader json_;
  const bool isStrict_;
  Problems toLog_;
  Problems& problems_;
  Tables tables_;
};

}  // namespace

internal::StaticTable& internal::TableOf(std::string_view rowClass) {
  // A class without a table gets an empty one here, which a later load fills in place.
  return AllTables()[std::string(rowClass)];
}

Counted* internal::FindRow(const StaticTable& table, std::string_view key) {
  const auto found = table.byKey.find(key);
  return found == table.byKey.end() ? nullptr : found->second;
}

Counted* internal::FindRow(const StaticTable& table, int key) {
  // The longest int, -2147483648, takes 11 characters, and no closing zero is needed.
  char digits[12];
  const auto end = std::to_chars(digits, std::end(digits), key).ptr;
  return FindRow(table, std::string_view(digits, end));
}

const std::vector<Ptr<Counted>>& internal::RowsOf(const StaticTable& table) { return table.rows; }

void GDEDataManager::Load(std::string_view json, std::string_view file, Problems* problems) {
  // Reading can raise, so it comes before anything is touched.
  Tables loaded = MakeForGood([&] { return TableReader(json, file, problems).Read(); });
  // Tables that the new text does not name must end up empty too, not keep old rows.
  for (auto& [rowClass, table] : AllTables()) table = {};
  for (auto& [rowClass, table] : loaded) AllTables()[rowClass] = std::move(table);
  ++loadCount;
}

int GDEDataManager::LoadCount() { return loadCount; }

}  // namespace Vestra
