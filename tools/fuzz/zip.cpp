#include "platform/files/zip.h"

#include "fuzz.h"

FUZZ(bytes) {
  constexpr std::size_t most = 1 << 20;
  const platform::ZipArchive archive{std::string(bytes)};
  for (const std::string& name : archive.Names()) {
    try {
      if (archive.Read(name, most).size() > most) std::abort();
    } catch (const platform::Error&) {
    }
  }
}
