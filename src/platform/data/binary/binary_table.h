#pragma once

#include <string>
#include <string_view>

#include "platform/object/described.h"

// Described classes in the binary remoting format (MS-NRBF) of the configuration tables. Fields go by their
// own names.
namespace platform {

void ReadBinary(std::string_view bytes, const Type& type, void* value, std::string_view file = {});
std::string WriteBinary(const Type& type, const void* value, std::string_view library);

// Fills an existing value; the file is only named in errors. The table must be one of this class.
template <class T>
void FromBinary(std::string_view bytes, T& value, std::string_view file = {}) {
  ReadBinary(bytes, typeOf<T>, &value, file);
}

template <class T>
T FromBinary(std::string_view bytes, std::string_view file = {}) {
  T value{};
  FromBinary(bytes, value, file);
  return value;
}

// The classes are named after the library: "ConfigsLib::DbItem" and "Game::ConfigsLib::DbItem" are
// "ConfigsLib.DbItem".
template <class T>
std::string ToBinary(const T& value, std::string_view library) {
  return WriteBinary(typeOf<T>, &value, library);
}

}  // namespace platform
