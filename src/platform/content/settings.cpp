/*
 * Reads a described record from its JSON file and shares it by path for as long as it lives.
 */
#include "platform/content/settings.h"

#include <map>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/object/errors.h"

namespace platform {

Ptr<Counted> LoadSettings(std::string_view path, const Class& described) {
  static auto& loaded = *new std::map<std::string, Ref<Counted>, std::less<>>;
  // The key is the path alone: ask for one path with one class only, as the caller casts the
  // result unchecked. An entry whose record is gone is read again and replaced below.
  if (const auto known = loaded.find(path); known != loaded.end() && known->second) return known->second;

  const std::string file = Format("settings/{}.json", path);
  const std::optional<std::string> text = ReadContent(file);
  if (!text) return {};
  const Ptr<Counted> settings = described.Make();
  Problems problems;
  JsonReader reader(*text, file);
  ReadJson(reader, described, settings.Get(),
           {.anyCase = false, .allNamesKnown = true, .problems = &problems});
  reader.End();
  for (const std::string& problem : problems) LogWarning("{}", problem);
  loaded[std::string(path)] = settings;
  return settings;
}

}  // namespace platform
