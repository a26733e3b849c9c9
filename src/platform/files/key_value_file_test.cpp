/*
 * Checks that values survive the way to the disk and back, that clearing works without room, and
 * that the copy steps in for a damaged file. A second KeyValueFile on the same path shows what is
 * really on the disk, as it shares no memory with the first.
 */
#include "platform/files/key_value_file.h"

#include <doctest/doctest.h>

#include "platform/files/folders.h"
#include "platform/files/free_name.h"
#include "platform/files/safe_file.h"
#include "platform/net/wire/network_thread.h"
#include "platform/object/errors.h"

using namespace platform;

TEST_CASE("values are seen at once and last once they are written") {
  StartWithEmptyFolders();
  Preferences().Set("sound", 1);
  Preferences().Set("volume", 0.1f);
  Preferences().Set("round", 2.0f);
  // Quotes, a letter of two bytes and a line break all have to survive the escaping.
  Preferences().Set("name", "Ann \"A\" \xC3\xA9\n");
  CHECK(Preferences().GetInt("sound") == 1);

  const std::string path = Preferences().Path();
  CHECK(!KeyValueFile(path).Has("sound"));
  Preferences().Flush();
  KeyValueFile again(path);
  CHECK(again.GetInt("sound", 7) == 1);
  CHECK(again.GetFloat("volume") == 0.1f);
  // Must come back as a fraction, though its value is whole; as an int it would count as missing
  // here.
  CHECK(again.GetFloat("round") == 2.0f);
  CHECK(again.GetText("name") == "Ann \"A\" \xC3\xA9\n");
  CHECK(again.GetText("sound", "no text") == "no text");
  CHECK(again.GetInt("missing", 7) == 7);

  CHECK(again.Delete("sound"));
  CHECK(!again.Delete("sound"));
  again.Flush();
  CHECK(!KeyValueFile(path).Has("sound"));
  again.Clear();
  again.Flush();
  CHECK(!KeyValueFile(path).Has("name"));
}

TEST_CASE("what is cleared is gone, also from a full disk") {
  StartWithEmptyFolders();
  KeyValueFile file(InFolder(Folders().data, "save"));
  file.Set("a", 1);
  file.Flush();
  SetRoomForFiles(0);
  file.Clear();
  // With no values left, Flush deletes the file and its copy, so it succeeds with room for 0
  // bytes.
  CHECK(file.Flush());
  CHECK(!KeyValueFile(file.Path()).Has("a"));
  SetRoomForFiles({});
}

TEST_CASE("the copy stands in for a damaged file, and without it each is kept aside") {
  StartWithEmptyFolders();
  const std::string path = InFolder(Folders().data, "save");
  std::string kept = path + ".broken";
  // In turn: nothing at all, a text cut short, no object, a list as a value, something after the
  // end, and a number too large for an int.
  for (const char* damaged :
       {"", "{\"UserData\": \"{", "[1]", "{\"a\": [1]}", "{\"a\": 1} more", "{\"a\": 99999999999}"}) {
    CAPTURE(damaged);
    KeyValueFile save(path);
    save.Set("a", 2);
    save.Flush();
    internal::FinishNetworkDeeds();  // the copy is written there
    WriteFile(path, damaged);
    CHECK(KeyValueFile(path).GetInt("a") == 2);
    CHECK(ReadFile(kept) == damaged);
    CHECK(TakeErrors().empty());

    // With the copy damaged too, no value is left, and this time an error is logged.
    for (const std::string& file : {path, CopyOf(path)}) WriteFile(file, damaged);
    CHECK(!KeyValueFile(path).Has("a"));
    CHECK(TakeErrors().size() == 1);
    // Files put aside in earlier rounds stay, so the next damaged one is expected under the first
    // name still free.
    kept = FreeFileName(path + ".broken");
  }
}
