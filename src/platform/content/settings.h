#pragma once

#include "platform/object/described.h"

namespace platform {

Ptr<Counted> LoadSettings(std::string_view path, const Class& described);

// A record that designers fill and that all share: content/settings/PATH.json. While somebody keeps it, the
// same path gives the same record. Empty when there is no such file; what is wrong in it is logged. A class
// whose fields other content may name offers it as its own Load:
//   Ptr<AtlasConfig> AtlasConfig::Load(std::string_view name) { return LoadSettings<AtlasConfig>(name); }
template <class T>
Ptr<T> LoadSettings(std::string_view path) {
  const Ptr<Counted> settings = LoadSettings(path, Description<T>::Table());
  return static_cast<T*>(settings.Get());
}

}  // namespace platform
