#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/loop/task.h"

// Fills the static tables while the merge game loads: from the copy on the device when it is of the wanted
// version, else from the content server, else from the files that ship with the program.
namespace Vestra::DataLoad {

inline constexpr std::string_view PrefixTable = "vestra_table_";

// Without a version the last one that was fetched will do.
platform::Task<> InitFromWeb(std::optional<std::string> file);
void InitFromResources();
// False when there is no text, or none that holds tables: they stay as they are, and the log tells why.
bool InitFromJson(std::string_view json);

// --- The copy on the device: one file, named after its version. What fails gives nothing.

std::string TableVersion();  // where the preferences keep the file's name, for this version of the program
std::string CacheFile();
std::optional<std::string> ConvertCacheFilename(std::string_view file);
bool SaveTable(std::string_view filename, std::string_view json);
std::optional<std::string> LoadTable(std::string_view filename);
void DeleteAllTable();

// --- Tables travel and rest packed and enciphered, or as plain JSON; both ways leave the other form alone

bool IsEncrypted(std::string_view data);
std::string EncryptData(std::string_view data);
std::string DecryptData(std::string_view data);

std::string GetUrl(std::string_view file);
platform::Task<std::string> GetUrlDataAsync(std::string url);  // empty when it fails

}  // namespace Vestra::DataLoad
