/*
 * Sends texts and records through the codecs and back, and pins down how each kind of failure
 * shows itself: as an empty result with a line in the log, as a raised error, or as a default
 * value. TakeErrors hands over the logged errors and empties the list, so every count covers only
 * what happened since the last call. Moving a check across such a call changes the count.
 */
#include "core/codecs/crypto_util.h"
#include "core/codecs/gzip_util.h"
#include "core/codecs/json_util.h"
#include "core/codecs/save_load_tool.h"
#include "platform/data/encoding.h"
#include "platform/files/files.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "texts are enciphered with keys of 16 letters") {
  const std::string key = "0123456789abcdef";
  CHECK(CryptoUtil::Key().size() == 16);
  CHECK(CryptoUtil::NetworkKey().size() == 16);
  // Padding fills an empty text up to one block of 16 bytes, which makes 24 letters of Base64.
  CHECK(CryptoUtil::EncryptAes128ToBase64("")->size() == 24);
  // Padding adds at least one byte: 15 letters become 16 bytes, but 16 letters need a second block
  // and become 32.
  CHECK(FromBase64(*CryptoUtil::EncryptAes128ToBase64("fifteen letters", key)).size() == 16);
  CHECK(FromBase64(*CryptoUtil::EncryptAes128ToBase64("sixteen letters!", key)).size() == 32);
  // The letter with the umlaut takes two bytes in UTF-8 and has to survive as both.
  CHECK(CryptoUtil::DecryptAes128FromBase64(*CryptoUtil::EncryptAes128ToBase64("näh")) == "näh");
  CHECK(CryptoUtil::DecryptAes128FromHex(*CryptoUtil::EncryptAes128ToHex("x", key), key) == "x");
  CHECK(CryptoUtil::DecryptAes128FromBase64(*CryptoUtil::EncryptAes128ToBase64("x", key), key, key) == "x");
  CHECK(CryptoUtil::DecryptAES_Bingo(CryptoUtil::EncryptAES_Bingo("bingo")) == "bingo");
  CHECK(TakeErrors().empty());

  const std::string secret = *CryptoUtil::EncryptAes128ToBase64("text", key);
  CHECK_FALSE(CryptoUtil::EncryptAes128ToBase64("text", "a short key"));
  CHECK_FALSE(CryptoUtil::DecryptAes128FromBase64ToBytes(secret));
  CHECK_THROWS_AS(CryptoUtil::DecryptAes128FromBase64(secret), Error);
  // One line each for the short key and the two attempts with the wrong key; the last of them logs
  // and raises.
  CHECK(TakeErrors().size() == 3);
  // These three raise without a line in the log, which the check for no errors further down relies
  // on.
  CHECK_THROWS_AS(CryptoUtil::DecryptAes128FromBase64ToBytes("no base64"), Error);
  // The 0 is a digit but the x is not, so a pair that is only half readable must raise too.
  CHECK_THROWS_AS(CryptoUtil::DecryptAes128FromHex("0x", key), Error);
  CHECK_THROWS_AS(CryptoUtil::DecryptAES_Bingo(secret), Error);

  CHECK(CryptoUtil::ByteToHex("\x0A\xFF") == "0AFF");
  CHECK(CryptoUtil::IsBase64("AAA="));
  // Refused by length or white space before any decoding, hence nothing is logged.
  for (const char* text : {"", "abc", "ab c", "abc\n"}) CHECK_FALSE(CryptoUtil::IsBase64(text));
  CHECK(TakeErrors().empty());
  // Four letters without a space pass the first checks; only the decoding refuses them, and that
  // is logged.
  CHECK_FALSE(CryptoUtil::IsBase64("a=bc"));
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(World, "packed texts come back, others stay as they are") {
  const std::string packed = *GzipUtil::Compress("straße");
  CHECK(GzipUtil::Decompress(packed) == "straße");
  // The last one is valid Base64, but its bytes don't begin like gzip, so the text itself comes
  // back.
  for (const char* text : {"", R"({"a":1})", "abcd"}) CHECK(GzipUtil::Decompress(text) == text);
  CHECK(GzipUtil::IsGZipped(CompressTool::CompressGZip("x")));
  CHECK_FALSE(GzipUtil::IsGZipped("\x1F"));
  CHECK_FALSE(GzipUtil::IsGZipped("abcd"));
  CHECK(CompressTool::DecompressGZip(CompressTool::CompressGZip("x")) == "x");
  CHECK_THROWS_AS(CompressTool::DecompressGZip("x"), Error);
  // 20 letters are still whole Base64 and hold the gzip header, but the packed data breaks off:
  // none, instead of the text unchanged.
  CHECK_FALSE(GzipUtil::Decompress(packed.substr(0, 20)));
}

namespace {
struct Purse {
  static void Describe(Description<Purse>);
  int Coins = 5;
  std::optional<int> Gems;
  bool operator==(const Purse&) const = default;
};
DESCRIBE(Purse) { FIELDS(Coins, Gems); }
}  // namespace

TEST_CASE_FIXTURE(World, "records are read from texts of several forms") {
  CHECK(JsonUtil::SerializeObject(Purse()) == R"({"Coins":5})");
  CHECK(JsonUtil::DeserializeObject<Purse>("") == Purse());
  CHECK(JsonUtil::ParseValue<int>(R"({"a":3,"b":"x"})", "a") == 3);
  // One member has the wrong type and the other doesn't exist; both give the default.
  for (const char* name : {"b", "c"}) CHECK(JsonUtil::ParseValue<int>(R"({"a":3,"b":"x"})", name) == 0);
  CHECK(JsonUtil::ParseValue<int>("no json", "a") == 0);

  std::vector<Purse> purses;
  CHECK(ObscuredUtils::TryDeserializeObjectToArray(R"([{"Coins":1}])", purses) ==
        eNewtonDeserializeResult::TRY_COMPELTE);
  CHECK(purses == std::vector<Purse>{{1}});
  // The object with "items" is no list, so the second way reads it. CATCH_EXCEPTION therefore
  // comes with a filled list.
  CHECK(ObscuredUtils::TryDeserializeObjectToArray(JsonConvertor::ToJson(std::vector<Purse>{{2}}), purses) ==
        eNewtonDeserializeResult::CATCH_EXCEPTION);
  CHECK(purses == std::vector<Purse>{{2}});
  CHECK_THROWS_AS(ObscuredUtils::TryDeserializeObjectToArray("nothing", purses), Error);

  // Case counts here: "coins" is not Coins, which keeps its default of 5.
  CHECK(Ostrel::SimpleJsonHelper::DeserializeObject<Purse>(JsonObject{{"coins", 1}, {"Gems", 2}}) ==
        Purse{5, 2});
  CHECK(Ostrel::SimpleJsonHelper::DeserializeArray<int>(JsonArray::Of(1, 2)) == std::vector{1, 2});
}

TEST_CASE_FIXTURE(World, "numbers of old saves become plain, however many and wherever they stand") {
  std::string save = R"({"Coins":{"hidden":12,"fakeValue":7},"Items":[{"Name":"fakeValue"})";
  for (int i = 0; i < 1500; ++i) save += Format(R"(,{{"fakeValue":{},"on":true}})", i);
  save += "]}";
  ObscuredUtils::ParseFakeValueToValue(save);
  const JsonObject read = JsonObject::Parse(save);
  CHECK(read["Coins"] == JsonValue(7));
  // Here the word is a value and not the name of a member, so the object stays whole.
  CHECK(read["Items"].AsArray()[0] == JsonValue(JsonObject{{"Name", "fakeValue"}}));
  // The named item stands at index 0, so number i is at i + 1 and 1499 at 1500.
  CHECK(read["Items"].AsArray()[1500] == JsonValue(1499));

  std::string plain = "not read at all";
  // Without the word the text isn't parsed, so even this, which is no JSON, passes.
  ObscuredUtils::ParseFakeValueToValue(plain);
  CHECK(plain == "not read at all");
  std::string damaged = R"({"fakeValue":,})";
  CHECK_THROWS_AS(ObscuredUtils::ParseFakeValueToValue(damaged), Error);
}

TEST_CASE_FIXTURE(World, "texts are saved by keys and in files") {
  CHECK(SaveLoadTool::LoadES3String("UserData", "none") == "none");
  CHECK(SaveLoadTool::SaveES3("UserData", "all"));
  CHECK(SaveLoadTool::LoadES3String("UserData") == "all");

  const std::string path = Folders().data + "/board.bin";
  CHECK_FALSE(SaveLoadTool::LoadLocalString(path));
  // A file that doesn't exist is an ordinary case and leaves no error.
  CHECK(TakeErrors().empty());
  CHECK(SaveLoadTool::SaveLocalString(path, "board"));
  CHECK(SaveLoadTool::ExistLocalString(path));
  CHECK(SaveLoadTool::LoadLocalString(path) == "board");
  WriteFile(path, "no gzip");
  CHECK_FALSE(SaveLoadTool::LoadLocalString(path));
  // The path goes through a file as if it were a folder, so it can't be written.
  CHECK_FALSE(SaveLoadTool::SaveLocalString(path + "/below", "x"));
  CHECK(TakeErrors().size() == 2);
}
