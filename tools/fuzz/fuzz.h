#pragma once

#include <cstdint>
#include <cstdlib>
#include <string_view>

#include "platform/object/errors.h"

// Readers may refuse any input, but only by raising an Error. After `tools/build fuzz` run for example
//   build/fuzz/fuzz_zip -max_total_time=60 -rss_limit_mb=512
#define FUZZ(bytes)                                                                   \
  static void TryInput(std::string_view bytes);                                       \
  extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) { \
    try {                                                                             \
      TryInput({reinterpret_cast<const char*>(data), size});                          \
    } catch (const platform::Error&) {                                                \
    }                                                                                 \
    return 0;                                                                         \
  }                                                                                   \
  static void TryInput(std::string_view bytes)
