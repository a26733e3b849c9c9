/*
 * Turns the names of an asset into one another by adding and cutting the project's folders. It
 * works on the text alone and does not ask whether the asset exists. The way from a full path to a
 * resource name goes through the asset path, and the extension is cut last.
 */
#include "core/resources/names_helper.h"

#include <algorithm>

#include "platform/files/folders.h"

namespace Ostrel {

namespace {

constexpr std::string_view assets = "Assets", resources = "Assets/Resources/";

std::string Without(std::string text, std::string_view part) {
  // An empty part would be found again and again at the same place, and the loop would not end.
  if (part.empty()) return text;
  for (auto at = text.find(part); at != text.npos; at = text.find(part, at)) text.erase(at, part.size());
  return text;
}

std::string WithSlashes(std::string path) {
  std::ranges::replace(path, '\\', '/');
  return path;
}

std::string DataFolder() { return platform::ShippedFolder() + "/" + std::string(assets); }
// Keeps the slash at its end: "/game/Assets" gives "/game/", so an asset path can be appended or
// left over directly.
std::string ProjectFolder() { return Without(DataFolder(), assets); }

}  // namespace

std::string NamesHelper::GetAssetPathFromFullPath(std::string_view fullPath) {
  // Slashes are turned first, or a path with backslashes would not match the project folder.
  return Without(WithSlashes(std::string(fullPath)), ProjectFolder());
}

std::string NamesHelper::GetAssetPathFromResourcePath(std::string_view resourcePath) {
  return std::string(resources).append(resourcePath);
}

std::string NamesHelper::GetResourcePathFromFullPath(std::string_view fullPath) {
  return RemoveExtension(getResourcePathFromAssetPath(GetAssetPathFromFullPath(fullPath)));
}

std::string NamesHelper::getResourcePathFromAssetPath(std::string_view fullPath) {
  // The folder is cut before the slashes are turned, so it must come with forward ones; those
  // after it may be either.
  return WithSlashes(Without(std::string(fullPath), resources));
}

std::string NamesHelper::GetFullPathFromAssetPath(std::string_view assetPath) {
  return ProjectFolder().append(assetPath);
}

std::string NamesHelper::GetFullPathFromResourcePath(std::string_view resourcePath) {
  return DataFolder().append("/Resources/").append(resourcePath);
}

std::string NamesHelper::RemoveExtension(std::string_view name) {
  // Without a slash npos + 1 wraps to 0, the start of the name. In "v1.2/gift" the file starts at
  // 5 and the dot is at 2, so it belongs to a folder and stays.
  const std::size_t file = name.find_last_of("/\\") + 1, dot = name.rfind('.');
  return dot == name.npos || dot < file ? std::string(name) : Without(std::string(name), name.substr(dot));
}

}  // namespace Ostrel
