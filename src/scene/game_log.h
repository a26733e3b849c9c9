#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "platform/object/places.h"

// The helpers that every part of the merge game calls.
namespace Vestra::AppUtils {

inline bool IsLog = true;      // without it only LogException writes
inline bool OpenGuide = true;  // the guide and its dialogues run only with it

void Log(std::string_view text);
void Error(std::string_view text);
// In a catch clause: AppUtils::Error(std::current_exception()).
void Error(const std::exception_ptr& exception);
void LogException(const std::exception_ptr& exception);

void WriteWarning(std::string text);
template <class T>
void Warning(const T& value) {
  std::string text;
  platform::AppendValue(text, platform::PlaceValues(value)[0]);
  WriteWarning(std::move(text));
}

}  // namespace Vestra::AppUtils
