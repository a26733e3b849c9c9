#pragma once

#include <cstdint>
#include <cstdlib>
#include <string_view>

#include "platform/object/errors.h"

// Random bytes never get past a header. So they are also read as damage to a good file: three bytes each, for
// where and what.
inline std::string Damaged(std::string good, std::string_view damage) {
  for (; damage.size() >= 3; damage.remove_prefix(3)) {
    const auto place = static_cast<std::size_t>(std::uint8_t(damage[0]) << 8 | std::uint8_t(damage[1]));
    good[place % good.size()] = damage[2];
  }
  return good;
}

template <class Deed>
void MayRefuse(Deed deed) {
  try {
    deed();
  } catch (const platform::Error&) {
  }
}

// Readers may refuse any input, but only by raising an Error. After `tools/build fuzz` run for example
//   build/fuzz/fuzz_zip -max_total_time=60 -rss_limit_mb=512
#define FUZZ(bytes)                                                                   \
  static void TryInput(std::string_view bytes);                                       \
  extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) { \
    MayRefuse([&] { TryInput({reinterpret_cast<const char*>(data), size}); });        \
    return 0;                                                                         \
  }                                                                                   \
  static void TryInput(std::string_view bytes)
