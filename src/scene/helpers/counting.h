#pragma once

#include <string>
#include <string_view>

#include "core/reactive/obscured_property.h"
#include "platform/loop/task.h"

// Amounts that run up and down, and short texts for them.
namespace Vestra::AppCommonUtils {

// Counts in steps of a tenth of a second or more, so that all who show the value count along. It stops where
// it stands when the owner ends.
void Anim(const ObscuredIntReactiveProperty& target, int end, float duration, platform::Counted& owner);

// co_await WaitUntil(shown, true): at once when it is so already.
platform::Task<> WaitUntil(const platform::Property<bool>& target, bool to);

std::string ToCostString(int n);  // "1.5k"; what is less than a tenth is cut off

inline bool IsAvailableKey(std::string_view key) { return !key.empty() && key != "0"; }

}  // namespace Vestra::AppCommonUtils
