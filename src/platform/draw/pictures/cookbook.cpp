/*
 * Reads the lists and image files under pictures/ into one shared book that says what a picture is
 * made of. Get hands the book out and rebuilds it when the packs change. SourceOf and Note look
 * for a file first, then for a line with the exact name, then for the starred line that fits most
 * closely. AllNamed runs the names found in the lists and in the content through Note, which
 * gathers the recipes they lead to.
 */
#include "platform/draw/pictures/cookbook.h"

#include <algorithm>
#include <set>
#include <sstream>

#include "platform/content/content.h"
#include "platform/content/content_pack.h"
#include "platform/draw/text/font.h"

namespace platform {

// Without a slash, npos + 1 wraps to 0 and the whole name stays; a name that ends in a slash gives
// an empty view.
std::string_view LastPart(std::string_view name) { return name.substr(name.find_last_of('/') + 1); }

// The cast matters where char is signed: without it no byte would reach 0x80 and every name would
// be refused.
bool IsGlyph(std::string_view name) {
  if (name.empty() || std::uint8_t(name[0]) < 0x80) return false;
  return ColorGlyph(name).has_value();
}

const Cookbook& Cookbook::Get() {
  static Cookbook book;
  // The book is replaced in place, so references to it stay good, but what File and SourceOf gave
  // out points into the old contents.
  if (book.packChanges_ != ContentPack::Changes()) book = Cookbook();
  return book;
}

Cookbook::Cookbook() : packChanges_(ContentPack::Changes()) {
  constexpr std::string_view kFolder = "pictures/";
  for (const std::string& path : ContentNames(kFolder)) {
    const std::size_t dot = path.find_last_of('.');
    if (path.ends_with(".txt")) {
      ReadLines(ReadContent(path).value_or(""));
    } else if (path.ends_with(".png") || path.ends_with(".jpg")) {
      // "pictures/town/house.png" is filed as "town/house" and as "house". As emplace keeps what
      // is there, a short name found in two folders stays with the path listed first.
      const std::string name = path.substr(kFolder.size(), dot - kFolder.size());
      files_.emplace(name, path);
      files_.emplace(LastPart(name), path);
    }
  }
}

void Cookbook::ReadLines(const std::string& text) {
  std::istringstream file(text);
  for (std::string line; std::getline(file, line);) {
    const std::size_t start = line.find_first_not_of(" \t\r");
    if (start == line.npos || line[start] == '#') continue;
    const std::size_t end = std::min(line.find_first_of(" \t", start), line.size());
    // The recipe keeps the blank before it, and SourceOf needs that blank to recognise " same".
    const std::string name = line.substr(start, end - start), recipe = line.substr(end);
    const std::size_t star = name.find('*');
    if (star == name.npos) {
      exact_[name] = recipe;
    } else {
      starred_.push_back({name.substr(0, star), name.substr(star + 1), recipe});
    }
  }
}

const std::string* Cookbook::File(std::string_view name) const {
  const auto found = files_.find(name);
  return found == files_.end() ? nullptr : &found->second;
}

std::optional<Recipe> Cookbook::Find(std::string_view name) const {
  if (const auto exact = exact_.find(name); exact != exact_.end()) return Recipe::Read(exact->second);
  const Line* const best = ClosestStarred(name);
  if (!best) return {};
  Recipe recipe = Recipe::Read(best->recipe);
  recipe.star = best->StarIn(name);
  return recipe;
}

std::string_view Cookbook::SourceOf(std::string_view name) const {
  for (const std::string_view tried : {name, LastPart(name)}) {
    if (tried.empty()) continue;
    if (const std::string* file = File(tried)) return *file;
    if (const auto exact = exact_.find(tried); exact != exact_.end()) return exact->second;
    const Line* const line = ClosestStarred(tried);
    if (!line) continue;
    // A "same" line passes the question on to whatever its star covers.
    return line->recipe.ends_with(" same") ? SourceOf(line->StarIn(tried)) : line->recipe;
  }
  return {};
}

std::string_view Cookbook::Line::StarIn(std::string_view name) const {
  return name.substr(before.size(), name.size() - before.size() - after.size());
}

const Cookbook::Line* Cookbook::ClosestStarred(std::string_view name) const {
  const Line* best = nullptr;
  for (const Line& line : starred_) {
    const std::size_t fixed = line.before.size() + line.after.size();
    // The length test keeps both ends from sharing letters: "ab*ba" must not fit "aba". It also
    // keeps the subtraction in StarIn from wrapping.
    if (name.size() < fixed || !name.starts_with(line.before) || !name.ends_with(line.after)) continue;
    if (!best || fixed > best->before.size() + best->after.size()) best = &line;
  }
  return best;
}

void Cookbook::Note(std::string_view name, std::map<std::string, Recipe>& recipes) const {
  for (const std::string_view tried : {name, LastPart(name)}) {
    if (File(tried)) return;
    const std::optional<Recipe> recipe = Find(tried);
    if (!recipe) continue;
    if (recipe->kind == "same") return Note(recipe->star, recipes);
    // Keyed by text, so names that lead to equal recipes leave one entry.
    recipes.emplace(recipe->Text(), *recipe);
    return;
  }
  if (!IsGlyph(name)) return;
  const Recipe sticker = Recipe::Read(name);
  recipes.emplace(sticker.Text(), sticker);
}

// What the city puts for the star: the sides to which a road goes on, and how far a house is built.
static std::vector<std::string_view> EndingsOf(std::string_view kind) {
  if (kind == "site") return {"0", "1", "2", "3"};
  if (kind != "road") return {};
  // In order these count in binary, with ne 1, nw 2, se 4 and sw 8: entry 11 = 8 + 2 + 1 is
  // "_sw_nw_ne".
  return {"_close", "_t_ne",  "_nw_t",  "_nw_ne",    "_t_se",  "_ne_se",    "_nw_se",    "_nw_ne_se",
          "_sw_t",  "_sw_ne", "_sw_nw", "_sw_nw_ne", "_sw_se", "_sw_ne_se", "_sw_nw_se", "_x"};
}

// Names stand between quotes, in every kind of file. "unit_car_1_turn_" is what a row of numbered ones has in
// common.
std::map<std::string, Recipe> Cookbook::AllNamed() const {
  constexpr int kHeadings = 16, kSteps = 8;
  std::map<std::string, Recipe> recipes;
  for (const auto& [name, recipe] : exact_) Note(name, recipes);
  for (const Line& line : starred_) {
    for (const std::string_view ending : EndingsOf(Recipe::Read(line.recipe).kind))
      Note(line.before + std::string(ending) + line.after, recipes);
  }
  std::set<std::string, std::less<>> words;
  for (const std::string& path : ContentNames()) {
    const std::string text = ReadContent(path).value_or("");
    // Cuts at each quote, so the text between two names lands in the set too; Note drops what fits
    // nothing.
    for (std::size_t start = 0, end; (end = text.find('"', start)) != text.npos; start = end + 1)
      words.emplace(text, start, end - start);
  }
  for (const std::string& word : words) {
    if (!word.ends_with('_')) {
      Note(word, recipes);
      continue;
    }
    for (int i = 0; i < (word.ends_with("turn_") ? kHeadings : kSteps); ++i)
      Note(word + std::to_string(i), recipes);
  }
  return recipes;
}

}  // namespace platform
