#pragma once

#include <map>

#include "platform/draw/pictures/recipe.h"
#include "platform/files/zip.h"

namespace platform {

// What is made of the recipe. A start shows hundreds of pictures, and drawing them would take seconds: so
// the build has done it for nearly all. Its picture may be packed.
std::optional<Dish> ReadyDish(const Recipe& recipe);

// A file of pictures that are drawn already. What it lacks, or holds damaged, is drawn anew.
class Larder {
 public:
  explicit Larder(const std::string& path);

  std::optional<Dish> Find(const Recipe& recipe) const;  // its picture may be packed
  // The file as it holds exactly these, by their texts; none when it does already.
  std::optional<std::string> Restocked(const std::map<std::string, Recipe>& recipes) const;

 private:
  ZipArchive dishes_;
};

}  // namespace platform
