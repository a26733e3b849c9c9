/*
 * Keeps finished dishes in a zip archive, each under the text of its recipe, as a label followed
 * by the pixels. ReadyDish looks there first and cooks what is not found; Restocked makes the
 * bytes of a new archive, reusing what Find can still read.
 */
#include "platform/draw/pictures/larder.h"

#include <algorithm>
#include <cstring>

#include "platform/draw/packed.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

// Stands before the pixels.
struct Label {
  // Written just as it lies in memory. After a change here the archive must be made from nothing,
  // since Restocked compares only names.
  std::int32_t width, height;
  Vector2 origin;
  float pixelsPerUnit;
};

std::string BytesOf(const Dish& dish) {
  const Label label{dish.image.width, dish.image.height, dish.origin, dish.pixelsPerUnit};
  std::string bytes(reinterpret_cast<const char*>(&label), sizeof label);
  const auto pixels = Packed(dish.image).pixels;
  return bytes.append(reinterpret_cast<const char*>(pixels.data()), pixels.size() * sizeof(Pixel));
}

std::optional<Dish> DishOf(std::string_view bytes) {
  Label label;
  // Also catches the empty entry that Restocked writes when nothing could be cooked.
  if (bytes.size() <= sizeof label) return {};
  std::memcpy(&label, bytes.data(), sizeof label);
  bytes.remove_prefix(sizeof label);
  Dish dish{{}, label.origin, label.pixelsPerUnit};
  dish.image.width = label.width, dish.image.height = label.height;
  // Counted from the bytes, not from width and height, as a packed picture may hold another number
  // of pixels.
  dish.image.pixels.resize(bytes.size() / sizeof(Pixel));
  std::memcpy(static_cast<void*>(dish.image.pixels.data()), bytes.data(),
              dish.image.pixels.size() * sizeof(Pixel));
  return dish;
}

ZipArchive Opened(const std::string& path) try {
  return ZipArchive::FromFile(path);
} catch (const Error& error) {
  // A missing file is no cause for a warning.
  if (FileExists(path)) LogWarning("All pictures are drawn anew: {}", error.what());
  return ZipArchive(Zip({}));
}

}  // namespace

std::optional<Dish> ReadyDish(const Recipe& recipe) {
  static const Larder shipped(InFolder(ShippedFolder(), "pictures.zip"));
  if (auto dish = shipped.Find(recipe)) return dish;
  return Cook(recipe);
}

Larder::Larder(const std::string& path) : dishes_(Opened(path)) {}

std::optional<Dish> Larder::Find(const Recipe& recipe) const try {
  const std::string name = recipe.Text();
  return dishes_.Has(name) ? DishOf(dishes_.Read(name)) : std::nullopt;
} catch (const Error&) {
  return {};
}

std::optional<std::string> Larder::Restocked(const std::map<std::string, Recipe>& recipes) const {
  const auto isHere = [this](const auto& wanted) { return dishes_.Has(wanted.first); };
  if (dishes_.Names().size() == recipes.size() && std::ranges::all_of(recipes, isHere)) return {};
  std::vector<ZipEntry> entries;
  for (const auto& [name, recipe] : recipes) {
    auto dish = Find(recipe);
    if (!dish) dish = Cook(recipe);
    // An empty entry keeps the name, so the next comparison finds the archive complete.
    entries.push_back({name, dish ? BytesOf(*dish) : ""});
  }
  return Zip(entries);
}

}  // namespace platform
