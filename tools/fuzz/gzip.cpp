/*
 * Expects packed input back unchanged, and lets neither damaged nor random archives unpack beyond
 * the limit.
 */
#include "platform/files/gzip.h"

#include "fuzz.h"

FUZZ(bytes) {
  constexpr std::size_t most = 1 << 20;
  if (platform::Gunzip(platform::Gzip(bytes)) != bytes) std::abort();
  static const std::string good = platform::Gzip(std::string(300, 'a') + "and what repeats less");
  for (const std::string& packed : {Damaged(good, bytes), std::string(bytes)}) {
    // Guarded singly, so a refused first archive does not spare the second.
    MayRefuse([&] {
      if (platform::Gunzip(packed, most).size() > most) std::abort();
    });
  }
}
