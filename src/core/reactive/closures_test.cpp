/*
 * Scans source text for closures that capture this while the call keeping them names another
 * owner, as such a closure could run after this has gone. CheckFolder walks the folders and hands
 * file texts to LinesThatGiveThisAway, which finds the capture lists. From there BelongsToAnother
 * reads the call backwards, one argument at a time, with TakeArgument. All of it matches
 * characters and doesn't parse C++, so comments and strings count as code.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <cctype>

#include "platform/files/files.h"
#include "platform/text/format.h"

using namespace platform;

namespace {

// They keep a closure until the owner that stands before it ends.
constexpr std::string_view keepers[] = {"Subscribe", "Add", "InNextFrame", "AtEndOfFrame", "InSeconds"};
// They end no later than the object that names them.
constexpr std::string_view ownEnds[] = {
    "this",        "*this",          "TiesWhileActive()", "this->TiesWhileActive()",
    "_disposable", "_facade->Use()", "listening_"};

// std::isalnum is undefined for negative values, which a plain char may hold, hence the cast.
bool IsInName(char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_'; }

// Takes the last argument off the text of a call, and leaves the comma or bracket before it.
std::string_view TakeArgument(std::string_view& call) {
  // Reads backwards, so a closing bracket enters a level and an opening one leaves it. From `f(a,
  // g(b, c)` it passes the comma at depth 1, stops at the one after a, returns `g(b, c)` and
  // leaves `f(a,`.
  std::size_t begin = call.size();
  for (int depth = 0; begin > 0; --begin) {
    const char letter = call[begin - 1];
    if (letter == ')' || letter == '}' || letter == ']') ++depth;
    if ((letter == '(' || letter == '{' || letter == '[') && depth-- == 0) break;
    if ((letter == ',' || letter == ';') && depth == 0) break;
  }
  const std::string_view argument = call.substr(begin);
  call = call.substr(0, begin);
  // For blank text find_first_not_of gives npos; std::min makes that an empty result where substr
  // would throw.
  return argument.substr(std::min(argument.find_first_not_of(" \n"), argument.size()));
}

// before: all that stands before a closure.
bool BelongsToAnother(std::string_view before) {
  // Text right before the closure, as in `auto f = [this]`, means it isn't an argument by itself.
  if (!TakeArgument(before).empty()) return false;
  bool hasOwner = false;
  while (before.ends_with(',')) {
    before.remove_suffix(1);
    if (std::ranges::count(ownEnds, TakeArgument(before))) return false;
    hasOwner = true;
  }
  // Without an earlier argument there is no owner to compare, so `a.Filter([this] {})` is not
  // reported.
  if (!hasOwner || !before.ends_with('(')) return false;
  before.remove_suffix(1);
  std::size_t name = before.size();
  while (name > 0 && IsInName(before[name - 1])) --name;
  return std::ranges::count(keepers, before.substr(name));
}

std::vector<long> LinesThatGiveThisAway(std::string_view source) {
  std::vector<long> lines;
  for (auto at = source.find("this"); at != source.npos; at = source.find("this", at + 1)) {
    // The nearest of these characters must be an opening bracket; after `]` or `;` the word stands
    // outside a capture list.
    const std::size_t captures = source.find_last_of("[];", at);
    if (captures == source.npos || source[captures] != '[') continue;
    if (source.substr(0, at).ends_with("Ref(*") || source.substr(0, at).ends_with("Ptr(*")) continue;
    const std::string_view before = source.substr(0, captures);
    if (BelongsToAnother(before)) lines.push_back(std::ranges::count(before, '\n') + 1);
  }
  return lines;
}

void CheckFolder(const std::string& folder) {
  for (const std::string& name : FilesIn(folder)) {
    if (name.ends_with("_test.cpp") || name == "testing.h") continue;  // a fixture outlives what it makes
    const std::string path = InFolder(folder, name);
    for (const long line : LinesThatGiveThisAway(ReadFile(path))) {
      FAIL_CHECK(
          Format("{}:{}: the closure may outlive this; make this its owner, or take a Ref", path, line));
    }
  }
  for (const std::string& name : FoldersIn(folder)) CheckFolder(InFolder(folder, name));
}

}  // namespace

TEST_CASE("a closure that holds this ends with it") {
  REQUIRE(LinesThatGiveThisAway(R"(a.Subscribe(this, [this] {}, [this] {});
                                   InSeconds(Wait(1, 2), other,
                                             [id, this] {});
                                   std::erase_if(all, [this](int) {});
                                   a.Filter([this] {}).Subscribe(Process(), [this] {});)") ==
          std::vector<long>{3, 5});
  REQUIRE(FolderExists("src"));
  CheckFolder("src");
}
