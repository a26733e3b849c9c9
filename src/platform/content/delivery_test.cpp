/*
 * Pins the published name and the digest to known results.
 */
#include "platform/content/delivery.h"

#include <doctest/doctest.h>

#include "platform/data/encoding.h"
#include "platform/files/cipher.h"

using namespace platform;

TEST_CASE("published names hide all but the last extension") {
  CHECK(HashedName("lang_english.json.zip", "salt") ==
        "hashed_files/hashed_" + ToHex(Sha1("saltlang_english.json.zip")) + ".zip");
  // A dot in a folder's name adds no more than one at the very end.
  CHECK(HashedName("a.b/name", "").size() == HashedName("name.", "").size());
  CHECK(ContentHash("abc") == "qZk+NkcGgWq6PiVxeFDCbJzQ2J0");
}
