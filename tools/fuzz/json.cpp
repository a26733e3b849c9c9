#include "fuzz.h"
#include "platform/data/json_object.h"

// What could be read is written so that it reads back the same.
FUZZ(bytes) {
  const std::string text = platform::ParseJson(bytes).ToJson();
  if (platform::ParseJson(text).ToJson() != text) std::abort();
}
