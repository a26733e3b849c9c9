#pragma once

#include <string>
#include <string_view>

#include "platform/content/content.h"
#include "platform/data/json_reader.h"
#include "platform/object/described.h"

// Described classes, and all that their fields may be, as JSON text.
namespace platform {

enum class JsonStyle { Compact, Indented };

struct JsonRules {
  bool anyCase = true;           // "level" also means the field Level
  bool allNamesKnown = false;    // an unknown name is a fault
  Problems* problems = nullptr;  // notes faults of content there and goes on; without it the first one raises
  Paths* paths = nullptr;        // for Ref fields and the calls of events; without it they stay as they are
  std::string_view file = {};    // named in errors
};

void WriteJson(const Type& type, const void* value, std::string& text, JsonStyle style = JsonStyle::Compact);
// Reads the value ahead. Faults of the text itself always raise.
void ReadJson(JsonReader& reader, const Type& type, void* value, const JsonRules& rules = {});
void ReadJson(JsonReader& reader, const Class& described, void* object, const JsonRules& rules = {});

template <class T>
std::string ToJson(const T& value, JsonStyle style = JsonStyle::Compact) {
  std::string text;
  WriteJson(typeOf<T>, &value, text, style);
  return text;
}

// Fills an existing value: what the text leaves out stays as it is.
template <class T>
void FromJson(std::string_view text, T& value, const JsonRules& rules = {}) {
  JsonReader reader(text, rules.file);
  ReadJson(reader, typeOf<T>, &value, rules);
  reader.End();
}

template <class T>
T FromJson(std::string_view text, const JsonRules& rules = {}) {
  T value{};
  FromJson(text, value, rules);
  return value;
}

}  // namespace platform
