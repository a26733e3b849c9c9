#pragma once

#include <string>
#include <string_view>

// An asset has three names: that of its file, that within the project ("Assets/Resources/Sprite/gift.png"),
// and that by which the game loads it ("Sprite/gift").
namespace Ostrel::NamesHelper {

std::string GetAssetPathFromFullPath(std::string_view fullPath);
std::string GetAssetPathFromResourcePath(std::string_view resourcePath);
std::string GetResourcePathFromFullPath(std::string_view fullPath);
std::string getResourcePathFromAssetPath(std::string_view fullPath);  // with its extension
std::string GetFullPathFromAssetPath(std::string_view assetPath);
std::string GetFullPathFromResourcePath(std::string_view resourcePath);
std::string RemoveExtension(std::string_view name);

}  // namespace Ostrel::NamesHelper
