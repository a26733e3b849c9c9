#pragma once

#include "city/config/language.h"
#include "platform/data/json_object.h"
#include "platform/files/files.h"
#include "platform/object/format.h"

namespace Ostrel {

// The texts of a language as they were written, before the build fills their gaps with English.
inline platform::JsonObject AuthoredTexts(Language language) {
  const std::string zip = GetAssetName(language);
  const std::string path = "content/texts/" + zip.substr(0, zip.rfind(".zip"));
  if (!platform::FileExists(path)) return {};
  return platform::JsonObject::Parse(platform::ReadFile(path))[platform::ToText(language)].AsObject();
}

inline bool HasText(std::string_view key) {
  static const platform::JsonObject texts = AuthoredTexts(Language::English);
  constexpr std::string_view mobile = "_MOBILE";
  if (key.ends_with(mobile)) key.remove_suffix(mobile.size());
  return texts.Contains(key) || texts.Contains(std::string(key).append(mobile));
}

}  // namespace Ostrel
