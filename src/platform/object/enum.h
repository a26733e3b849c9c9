#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Enumerations that know the names of their values.
//
//   ENUM(BuildingType, None XML("none"), Craft XML("craftable"), Club = 7);
//
// stands at namespace level; inside a class it is INNER_ENUM. XML gives the name in XML files where that
// differs.
#define ENUM(Name, ...)                                           \
  enum class Name { __VA_ARGS__ };                                \
  constexpr const char* ListOfEnum(Name) { return #__VA_ARGS__; } \
  static_assert(true)
#define INNER_ENUM(Name, ...)                                            \
  enum class Name { __VA_ARGS__ };                                       \
  friend constexpr const char* ListOfEnum(Name) { return #__VA_ARGS__; } \
  static_assert(true)
// The same for a list that other macros make.
#define ENUM_OF_LIST(Name, ...) ENUM(Name, __VA_ARGS__)
#define XML(...)

namespace platform {

// What a class says about itself: see described.h.
template <class T>
class Description;

// The values of one enumeration, in the order in which they are declared.
class EnumNames {
 public:
  struct Entry {
    std::string_view name;
    std::string_view xml;  // its data is null when no XML name is given
    std::int64_t value;

    std::string_view InXml() const { return xml.data() ? xml : name; }
  };

  // The text between the braces, as ENUM keeps it.
  explicit EnumNames(std::string_view list);

  // None when nothing matches; the first of several.
  const Entry* Find(std::int64_t value) const;
  const Entry* Find(std::string_view name) const;
  const Entry* FindInXml(std::string_view name) const;
  const std::vector<Entry>& Entries() const { return entries_; }

 private:
  std::vector<Entry> entries_;
  bool gapless_ = true;  // the first value is 0, and each is one more than that before it
  std::vector<std::uint32_t> byValue_;  // else: the places of the entries
};

template <class E>
concept NamedEnum = requires { ListOfEnum(E{}); };

template <NamedEnum E>
const EnumNames& NamesOf() {
  static const EnumNames names(ListOfEnum(E{}));
  return names;
}

// Empty when no value has that number.
template <NamedEnum E>
std::string_view NameOf(E value) {
  const auto* entry = NamesOf<E>().Find(static_cast<std::int64_t>(value));
  return entry ? entry->name : std::string_view();
}

// Its name, or its decimal number when it has none.
template <NamedEnum E>
std::string ToText(E value) {
  const auto name = NameOf(value);
  return name.empty() ? std::to_string(static_cast<std::int64_t>(value)) : std::string(name);
}

// False, with the value as it was, when there is no such name.
template <NamedEnum E>
bool FromName(std::string_view name, E& value) {
  const auto* entry = NamesOf<E>().Find(name);
  if (entry) value = static_cast<E>(entry->value);
  return entry;
}

template <NamedEnum E>
std::vector<E> ValuesOf() {
  std::vector<E> values;
  for (const auto& entry : NamesOf<E>().Entries()) values.push_back(static_cast<E>(entry.value));
  return values;
}

}  // namespace platform
