/*
 * Reads all entries of a damaged archive and of the raw input, each up to 1 MiB.
 */
#include "platform/files/zip.h"

#include "fuzz.h"

static void ReadAll(std::string bytes) {
  constexpr std::size_t most = 1 << 20;
  const platform::ZipArchive archive{std::move(bytes)};
  for (const std::string& name : archive.Names()) {
    // A refused entry does not end the loop.
    MayRefuse([&] {
      if (archive.Read(name, most).size() > most) std::abort();
    });
  }
}

FUZZ(bytes) {
  static const std::string good =
      platform::Zip({{"a.txt", "short"}, {"folder/b.xml", std::string(300, 'b')}});
  // Guarded, so that the raw input still gets its turn.
  MayRefuse([&] { ReadAll(Damaged(good, bytes)); });
  ReadAll(std::string(bytes));
}
