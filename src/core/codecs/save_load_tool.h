#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Vestra::SaveLoadTool {

// The save file of the merge game, by keys. False when the device takes nothing; the player is told.
bool SaveES3(std::string_view key, std::string_view value);
std::string LoadES3String(std::string_view key, std::string_view defaultValue = {});

// Packed texts in files of their own. The log tells what went wrong.
bool SaveLocalString(const std::string& path, std::string_view data);
std::optional<std::string> LoadLocalString(const std::string& path);  // none when there is no file
bool ExistLocalString(const std::string& path);

}  // namespace Vestra::SaveLoadTool
