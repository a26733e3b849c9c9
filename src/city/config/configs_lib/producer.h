#pragma once

#include <string>
#include <vector>

#include "city/config/configs_lib/client_config.h"
#include "platform/data/binary/binary_table.h"
#include "platform/files/files.h"
#include "platform/object/errors.h"

namespace ConfigsLib {

// A table that reads its own text.
template <class T>
concept ICustomDbLoader = requires(T& table, std::string_view content) { table.LoadDb(content); };

// A class of tables as the loaders see it.
struct ConfigDescription {
  std::string_view Name;
  const platform::Type& Type;
  ClientConfig Config;
  void (*LoadDb)(void* table, std::string_view content) = nullptr;
};

template <class T>
constexpr ConfigDescription MakeDescription() {
  ConfigDescription description{platform::internal::NameOfType<T>(), platform::typeOf<T>, T::Config};
  if constexpr (ICustomDbLoader<T>) {
    description.LoadDb = [](void* table, std::string_view content) {
      static_cast<T*>(table)->LoadDb(content);
    };
  }
  return description;
}
template <class T>
inline constexpr ConfigDescription descriptionOf = MakeDescription<T>();

// All tables of the configuration.
const std::vector<ConfigDescription>& ConfigDescriptions();

// Makes tables of the bytes of their files.
class Producer {
 public:
  // ".db" is the binary form, every other extension a text: of XML for ".xml", else of JSON. The table must
  // be a fresh one.
  static void DbByContent(const ConfigDescription& description, void* table, std::string_view byteContent,
                          std::string_view extension);
  template <class T>
  static T DbByContent(std::string_view byteContent, std::string_view extension) {
    T table;
    DbByContent(descriptionOf<T>, &table, byteContent, extension);
    return table;
  }
  template <class T>
  static T DbByPath(const std::string& path) {
    return DbByContent<T>(platform::ReadFile(path), platform::ExtensionOf(path));
  }
  // The binary form.
  template <class T>
  static std::string ToMemoryStream(const T& table) {
    return platform::ToBinary(table, "ConfigsLib");
  }

  // The member of that XML name, in any case.
  template <platform::NamedEnum T>
  static T GetEnumValue(std::string_view value) {
    return static_cast<T>(EnumValue(platform::NamesOf<T>(), platform::internal::NameOfType<T>(), value));
  }
  template <platform::NamedEnum T>
  static std::string_view GetXmlAttrNameFromEnumValue(T value) {
    const auto* entry = platform::NamesOf<T>().Find(static_cast<std::int64_t>(value));
    if (!entry) platform::Raise("{} has no name in XML", platform::ToText(value));
    return entry->InXml();
  }

 private:
  static void FromMemoryStream(const ConfigDescription& description, void* table, std::string_view bytes);
  static void DbByXmlContent(const ConfigDescription& description, void* table, std::string_view content);
  static void DbByJsonContent(const ConfigDescription& description, void* table, std::string_view content);
  static std::int64_t EnumValue(const platform::EnumNames& names, std::string_view type,
                                std::string_view value);
};

}  // namespace ConfigsLib
