#include "platform/files/gzip.h"

#include "fuzz.h"

// A third of the inputs is packed first, so that the content is reached too.
FUZZ(bytes) {
  constexpr std::size_t most = 1 << 20;
  if (bytes.size() % 3 == 0 && platform::Gunzip(platform::Gzip(bytes)) != bytes) std::abort();
  if (platform::Gunzip(bytes, most).size() > most) std::abort();
}
