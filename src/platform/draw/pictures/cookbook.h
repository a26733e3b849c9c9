#pragma once

#include <map>
#include <optional>

#include "platform/draw/pictures/recipe.h"

namespace platform {

// What content/pictures holds, and the packs that are open: which picture is made of what.
class Cookbook {
 public:
  static const Cookbook& Get();

  const std::string* File(std::string_view name) const;
  // The line that names it most closely.
  std::optional<Recipe> Find(std::string_view name) const;
  // The file or the line that the picture is made of; empty when there is neither.
  std::string_view SourceOf(std::string_view name) const;

  // By their texts, the recipes of all pictures that the content names.
  std::map<std::string, Recipe> AllNamed() const;

 private:
  // One whose name has a star, which stands for any letters.
  struct Line {
    std::string before, after;  // the name, around its star
    std::string recipe;

    std::string_view StarIn(std::string_view name) const;
  };

  Cookbook();
  void ReadLines(const std::string& text);
  const Line* ClosestStarred(std::string_view name) const;
  void Note(std::string_view name, std::map<std::string, Recipe>& recipes) const;

  std::map<std::string, std::string, std::less<>> files_, exact_;
  std::vector<Line> starred_;
  int packChanges_;
};

// A name is that of a file or a line with or without its folder.
std::string_view LastPart(std::string_view name);
bool IsGlyph(std::string_view name);

}  // namespace platform
