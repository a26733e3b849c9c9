#pragma once

#include <string_view>

#include "platform/content/content.h"
#include "platform/object/described.h"

// Described classes from XML: elements, attributes and texts by the names that their descriptions give.
namespace platform {

struct XmlRules {
  std::string_view root = {};    // the name that the first element must have; empty for any
  std::string_view row = {};     // of a text that is one list: its items; empty for all elements
  bool allNamesKnown = false;    // an unknown element or attribute is a fault
  Problems* problems = nullptr;  // notes faults of content there and goes on; without it the first one raises
  std::string_view file = {};    // named in errors
};

void ReadXml(std::string_view text, const Type& type, void* value, const XmlRules& rules = {});

// Fills an existing value: what the text leaves out stays as it is.
template <class T>
void FromXml(std::string_view text, T& value, const XmlRules& rules = {}) {
  ReadXml(text, typeOf<T>, &value, rules);
}

template <class T>
T FromXml(std::string_view text, const XmlRules& rules = {}) {
  T value{};
  FromXml(text, value, rules);
  return value;
}

}  // namespace platform
