/*
 * Declares how a promotion's type and prefix become the path of a template. The functions only put
 * text together and do not look whether anything lies at the path.
 */
#pragma once

#include <string>

#include "city/promotions/promotion_type.h"

// Where the templates of a kind of promotion lie. The prefix tells the variants of a kind apart.
namespace Ostrel::PromotionUiPathsResolver {

// Both roots must keep their closing slash, since folders and names are appended to them directly.
inline constexpr std::string_view PREFABS_DIRECTORY_PATH = "Prefabs/UI/Windows/Promotions/";
inline constexpr std::string_view BUTTONS_PREFABS_DIRECTORY_PATH = "Prefabs/UI/HUD/PromotionsSideButtons/";

std::string GetRootDirPath(PromotionType type);
// Ends in a slash, and equals the root folder for types without prefix folders.
std::string GetWindowsDirPath(PromotionType type, std::string_view prefix);
std::string GetMainWindowPrefabPath(PromotionType type, std::string_view prefix);
std::string GetCutScenePath(PromotionType type, std::string_view prefix);
std::string GetAwardWindowPath(PromotionType type, std::string_view prefix);
// Takes no prefix, as the content belongs to the type as a whole.
std::string GetContentResourcePath(PromotionType type, std::string_view resource);
std::string GetOrderboardCharacterResourcePath(PromotionType type, std::string_view prefix,
                                               std::string_view resource);

std::string GetButtonRootDirPath(PromotionType type);
std::string GetSideButtonPath(PromotionType type, std::string_view prefix);

}  // namespace Ostrel::PromotionUiPathsResolver
