/*
 * Runs the whole loading path against a content server inside the test world and checks which
 * source the tables came from. The fixture counts requests and reads one item's name, so a case
 * can tell a download from the cached copy and from the built-in tables.
 */
#include "savedata/tables/data_load.h"

#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"
#include "platform/net/http_service.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::string_view fetched = R"({"Item": {"31": {"Type": "Gold", "Level": 1, "Name": "Fetched"}}})";

// Notes each request's target and answers with the body, or with 404 while the body is empty.
struct ContentServer final : HttpService {
  void Serve(Ptr<HttpExchange> exchange) override {
    asked.push_back(exchange->question.target);
    exchange->Answer({.status = body.empty() ? 404 : 200, .body = body});
  }
  std::string body;
  std::vector<std::string> asked;
};

struct WithServer : World {
  WithServer() { ServeHost("merge.localhost", *server); }
  // The tables are shared by the whole program, so the built-in ones are put back for whatever
  // runs next.
  ~WithServer() { DataLoad::InitFromResources(); }

  // The name of the first item tells where the tables came from.
  std::string Start(std::optional<std::string> version) {
    // Emptied first, so that a name left from an earlier start can't pass for a new one. The
    // frames give the request time to finish.
    GDEDataManager::Load("{}");
    DataLoad::InitFromWeb(std::move(version)).OwnedBy(Process());
    for (int i = 0; i < 5; ++i) Frame();
    return DataItem::GetName(ItemType::Gold_01);
  }

  Ptr<Services> services = New<Services>();
  Ptr<ContentServer> server = New<ContentServer>();
};

const std::string cache = "vestra_table_33298767.bin";  // of version 25

}  // namespace

TEST_CASE_FIXTURE(WithServer, "tables are fetched once a version and kept, else the built-in ones serve") {
  CHECK(Start({}) == "Gold_01");
  CHECK(Start("25") == "Gold_01");  // there is no such file on the server
  CHECK(server->asked == std::vector<std::string>{"/android/config/25.txt"});
  CHECK(DataLoad::CacheFile().empty());

  server->body = DataLoad::EncryptData(fetched);
  CHECK(server->body != fetched);
  CHECK(Start("25") == "Fetched");
  CHECK(DataLoad::CacheFile() == cache);
  CHECK(Start("25") == "Fetched");
  CHECK(Start({}) == "Fetched");
  // One request met the 404 and one brought the tables; the later starts used the copy.
  CHECK(server->asked.size() == 2);

  server->body.clear();  // a new version can't be had: the old copy stays for later
  CHECK(Start("26") == "Gold_01");
  CHECK(Start({}) == "Fetched");

  // The preferences still name the deleted file, so loading finds nothing and fetches again. This
  // time the server sends plain JSON, which is enciphered on saving and comes back unchanged.
  DeleteFile(InFolder(Folders().data, cache));
  server->body = fetched;
  CHECK(Start("25") == "Fetched");
  CHECK(DataLoad::LoadTable(cache) == fetched);
}

TEST_CASE_FIXTURE(WithServer, "tables that can't be read are never kept") {
  const std::string_view unreadable[] = {R"({"Item": {"31": )",         " {}", "no Base64!", "AAAA", "{}",
                                         R"({"Item": {}, "Level": {}})"};
  for (const std::string_view damaged : unreadable) {
    server->body = damaged;
    CHECK(Start("25") == "Gold_01");
    CHECK(DataLoad::CacheFile().empty());
    CHECK_FALSE(TakeErrors().empty());
  }
  server->body = fetched;
  Start("25");
  WriteFile(InFolder(Folders().data, cache), "damaged");
  CHECK(Start("25") == "Fetched");
  // Six damaged answers, one good one, and one more after the file was damaged.
  CHECK(server->asked.size() == 8);

  // SaveTable doesn't look for items, so the cached text has to pass the same check as a download.
  DataLoad::SaveTable(cache, "{}");  // as an earlier version may have
  CHECK(Start("25") == "Fetched");
  TakeErrors();
}

}  // namespace Vestra
