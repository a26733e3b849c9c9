/*
 * Checks how a configuration file finds its way from a list of roots into the cache, and when a
 * root is given up for the next one. AnyFile tries the retries alone, without hashes or cache. The
 * later tests go through HaulProcessor and count how often each root was asked, which shows
 * whether memory, cache or network served a request. HandDrivenRoot adds answers that break off or
 * stall halfway.
 */
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "city/config/bundles/bundle_files.h"
#include "city/config/database/data_base_setup.h"
#include "city/config/download/haul_processor.h"
#include "city/config/download/request_helper.h"
#include "city/config/download/testing.h"
#include "platform/files/files.h"
#include "platform/files/zip.h"

using namespace platform;
using namespace Ostrel;

namespace {

// Takes whatever comes, as long as it is not empty; an empty or missing answer counts as a failure
// of that root.
class AnyFile final : public RequestHelper {
 public:
  explicit AnyFile(std::vector<std::string> roots, int startIdx = 0)
      : RequestHelper("file", 0, std::move(roots), startIdx) {}
  std::string data;

 protected:
  bool ProcessDoneRequest(const HttpRequest& request) override {
    if (const std::string* got = GetData(request)) data = *got;
    return !data.empty();
  }
};

// A root behind a real socket, whose answer the test writes piece by piece.
class HandDrivenRoot {
 public:
  HandDrivenRoot() {
    // The port stays zero, so the system picks a free one. getsockname reads it back, which works
    // only after bind.
    sockaddr_in here{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof here;
    REQUIRE(bind(listener_, reinterpret_cast<sockaddr*>(&here), size) == 0);
    REQUIRE(listen(listener_, 1) == 0);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&here), &size);
    address = Format("http://127.0.0.1:{}/", ntohs(here.sin_port));
  }
  ~HandDrivenRoot() {
    HangUp();
    close(listener_);
  }

  std::string address;

  // Waits for the question, and promises so many bytes.
  void BeginAnswer(World& world, std::size_t length) {
    // The listener does not block, so frames go on running until the caller has connected. On
    // Linux the accepted socket does not inherit that, and the read below waits for the request.
    FramesUntil(world, [&] { return caller_ >= 0 || (caller_ = accept(listener_, nullptr, nullptr)) >= 0; });
    char question[1024];
    REQUIRE(read(caller_, question, sizeof question) > 0);
    Send(Format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n", length));
  }
  // Without MSG_NOSIGNAL, a caller that has already hung up would end the whole test with a
  // signal.
  void Send(std::string_view bytes) const { send(caller_, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  void HangUp() {
    // The exchange keeps the destructor from closing the same descriptor twice after a test has
    // hung up.
    if (caller_ >= 0) close(std::exchange(caller_, -1));
  }

 private:
  const int listener_ = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
  int caller_ = -1;
};

// The cache uses plain names, while the roots serve files under their published ones.
std::string CachedFile(const std::string& name) { return BundleFiles::ExtraCacheDirPath() + "/" + name; }

}  // namespace

TEST_CASE("roots come round from the one that served last") {
  EnumerableCycler<std::string> cycler({"a", "b", "c", "d"}, 2);
  std::string order;
  for (int i = 0; i < 3; ++i) order += *cycler.Next();
  CHECK(order == "cda");
  CHECK(cycler.CurrentIndex() == 0);
  // The fourth element ends the round. The fifth call gives null and puts the index back to 2, so
  // the sixth gives "c" again.
  CHECK(*cycler.Next() == "b");
  CHECK(cycler.Next() == nullptr);
  CHECK(cycler.CurrentIndex() == 2);
  CHECK(*cycler.Next() == "c");
  // Index 3 lies outside a list of one, so the round starts at 0.
  CHECK(*EnumerableCycler<std::string>({"a"}, 3).Next() == "a");
  CHECK(EnumerableCycler<std::string>({}, 0).Next() == nullptr);
}

TEST_CASE_FIXTURE(ContentWorld,
                  "silent roots are left after five seconds, dead ones at once, three times over") {
  const auto seconds = [&](std::vector<std::string> roots) {
    const auto file = New<AnyFile>(roots);
    const Task<bool> task = file->WaitRequest();
    const double start = UnscaledGameTime();
    while (!task.IsDone()) Frame(0.25f);
    // Takes the result without a coroutine, which is possible only because the loop above has run
    // the task to its end.
    CHECK_FALSE(task.operator co_await().await_resume());
    CHECK(file->CurrentIndex() == 0);
    const auto errors = TakeErrors();
    REQUIRE(errors.size() == 1);
    CHECK(errors[0].find("#FailedRequest: WaitRequest-2(file)[3 retries - timeouts 5/5 sec]") !=
          std::string::npos);
    CHECK(std::ranges::count(errors[0], '\n') >= 6);
    return UnscaledGameTime() - start;
  };
  first->isSilent = second->isSilent = true;
  // Two roots of five seconds each, three times over, make 30.
  CHECK(seconds({first->address, second->address}) == doctest::Approx(30).epsilon(0.05));
  // Once in each of the three rounds.
  CHECK(first->asked == 3);
  first->isSilent = second->isSilent = false;
  CHECK(seconds({first->address, second->address}) == doctest::Approx(15).epsilon(0.1));
}

TEST_CASE_FIXTURE(ContentWorld, "the next root serves what the first one does not") {
  second->files["file"] = "content";
  for (const bool isSilent : {true, false}) {
    first->isSilent = isSilent;
    const auto file = New<AnyFile>(std::vector{first->address, second->address});
    const Task<bool> task = file->WaitRequest();
    // Five seconds for the silent root, and half a second for the second one to answer.
    Run(5.5f);
    CHECK(file->data == "content");
    CHECK(file->CurrentIndex() == 1);
  }
}

TEST_CASE_FIXTURE(
    ContentWorld,
    "a file of the configuration comes from the first root that has the right one, and then from the cache") {
  const std::string served = AddConfig("configs.db", "tables");
  // The content does not fit the hash in the item, so the request must move on to the second root.
  first->files[Published("configs.db")] = "lies";
  second->files[Published("configs.db")] = served;
  CHECK(ResultOf(HaulProcessor::Request("configs.db")) == "tables");
  // The cache holds the bytes as served, not the plain text that the request returns.
  CHECK(ReadFile(CachedFile("configs.db")) == served);
  CHECK(first->asked == 1);

  // The root that served is asked first the next time.
  WriteFile(CachedFile("configs.db"), "stale");
  CHECK(ResultOf(HaulProcessor::Request("configs.db")) == "tables");
  CHECK(first->asked == 1);
  CHECK(second->asked == 2);

  // The download has replaced the stale file, so this one comes from the cache and the counts stay
  // as they are.
  CHECK(ResultOf(HaulProcessor::Request("configs.db")) == "tables");
  // Finds the right file in the cache and keeps its bytes in the item, so there is nothing to
  // preorder.
  HaulProcessor::PreorderPrepareConfig("configs.db");
  CHECK_FALSE(progressor.IsPreordered(Published("configs.db")));
  DeleteFile(CachedFile("configs.db"));  // it was read already
  CHECK(ResultOf(HaulProcessor::Request("configs.db")) == "tables");
  CHECK(second->asked == 2);

  // The bytes in memory were used up by the last request and the file is deleted, so now it has to
  // be preordered.
  HaulProcessor::PreorderPrepareConfig("configs.db");
  CHECK(progressor.IsPreordered(Published("configs.db")));
  DataBaseSetup::UseUpdateByTables = true;
  // In this mode no cached file is good enough. Both requests go to the root, though the first one
  // fills the cache, and the count rises from 2 to 4.
  CHECK(ResultOf(HaulProcessor::Request("configs.db")) == "tables");
  CHECK(ResultOf(HaulProcessor::Request("configs.db")) == "tables");
  DataBaseSetup::UseUpdateByTables = false;
  CHECK(second->asked == 4);
  CHECK_FALSE(progressor.IsPreordered(Published("configs.db")));
}

TEST_CASE_FIXTURE(ContentWorld, "half a file is never taken, though the server names no hash") {
  HandDrivenRoot root;
  const std::string served = AddConfig("map.zip", "a whole map");
  ConfigItem item = OuterSite::Instance().ConfigsData.ItemByName("map.zip");
  // Without a hash any content is accepted, so only the promised length can tell that the file is
  // incomplete.
  item.Hash.clear();
  second->files[Published("map.zip")] = served;
  std::uint64_t received = 0;
  progressor.StateObservable().Subscribe(Process(), [&](const std::optional<HaulProgressor::State>& state) {
    if (state) received = state->TotalDownloadedBytes;
  });

  // The first root serves this one, so it is asked first for the next.
  first->files[Published("other")] = AddConfig("other", "");
  // The shipped copy is root 0, so this success leaves the index at 1. In the list of the next
  // request, that is the hand driven root.
  REQUIRE(ResultOf(
      HaulProcessor::Request({first->address}, OuterSite::Instance().ConfigsData.ItemByName("other"))));

  HaulProcessor::PreorderPrepareConfig("map.zip");
  auto task = HaulProcessor::Request({root.address, second->address}, item);
  root.BeginAnswer(*this, served.size());
  // The count of received bytes is also the offset of the next byte to send. This holds only while
  // no other download adds to the total.
  const auto sendByte = [&] {
    const std::uint64_t before = received;
    root.Send(served.substr(before, 1));
    FramesUntil(*this, [&] { return received > before; });
  };
  sendByte();
  int askedNext = 1;
  SUBCASE("it breaks off") { root.HangUp(); }
  // More than ten seconds without a byte lose the root its turn, while the pauses of four seconds
  // in the slow case do not.
  SUBCASE("it stalls") { Run(10.5f); }
  SUBCASE("it is slow, but goes on") {
    // Stops one byte short. The last byte is sent without waiting for the count to rise, as it
    // completes the file.
    for (; received + 1 < served.size(); sendByte()) Run(4);
    root.Send(served.substr(received));
    askedNext = 0;
  }
  CHECK(ResultOf(std::move(task)) == "a whole map");
  CHECK(second->asked == askedNext);
  CHECK(ReadFile(CachedFile("map.zip")) == served);
}

TEST_CASE_FIXTURE(ContentWorld, "roots that are dead or lie leave nothing in the cache") {
  AddConfig("map.zip", "a whole map");
  // The temporary root is gone at the end of this statement. Its address remains, but nobody
  // listens there any more.
  OuterSite::Instance().ConfigsData.RootUrls = {HandDrivenRoot().address, first->address};
  OuterSite::Instance().BundlesData = {.RetryCount = 1, .ProgressTimeout = 1e6f};
  first->files[Published("map.zip")] = "lies";
  HaulProcessor::PreorderPrepareConfig("map.zip");
  auto task = HaulProcessor::Request("map.zip");
  FramesUntil(*this, [&] {
    Frame();
    return task.IsDone();
  });
  CHECK_FALSE(ResultOf(std::move(task)));
  // Only an accepted answer is written to the cache, so neither the refused connection nor the
  // wrong content leaves a file.
  CHECK(FilesIn(BundleFiles::ExtraCacheDirPath()).empty());
  CHECK_FALSE(progressor.IsPreordered(Published("map.zip")));
  const auto errors = TakeErrors();
  REQUIRE_FALSE(errors.empty());
  // One message carries the reasons of both roots.
  CHECK(errors[0].contains("error(network)"));
  CHECK(errors[0].contains("error(content): wrong hash"));
}

TEST_CASE_FIXTURE(ContentWorld, "a file that cannot be had ends the waiting") {
  CHECK_FALSE(ResultOf(HaulProcessor::Request("stranger.db")));
  HaulProcessor::PreorderPrepareConfig("stranger.db");
  // The request logs one error when it looks up the item. The preorder logs the same one and then
  // reports its own, which makes three.
  CHECK(TakeErrors().size() == 3);

  // The hash is right, so the download succeeds and only the unpacking fails.
  second->files[Published("lang.json.zip")] = AddConfig("lang.json.zip", "no archive");
  CHECK_FALSE(ResultOf(HaulProcessor::RequestZip("lang.json.zip")));
  // The text starts with a byte order mark, which must not show up in the result.
  second->files[Published("a.txt.zip")] = AddConfig("a.txt.zip", Zip({{"a.txt", "\xEF\xBB\xBFtext"}}));
  CHECK(ResultOf(HaulProcessor::RequestZip("a.txt.zip")) == "text");
  CHECK(TakeErrors().size() == 1);

  // A name from the server leads nowhere else.
  AddConfig("../../a", "");
  // The lookup refuses the name because its path would leave the cache, so no root is asked.
  CHECK_FALSE(ResultOf(HaulProcessor::Request("../../a")));
  CHECK(TakeErrors().size() == 1);
}
