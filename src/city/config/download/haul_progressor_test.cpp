/*
 * Checks the sums and the end signal of HaulProgressor against two files of a test server, and
 * then how long the strip stays visible. The first case walks one batch through success, failure
 * and a second attempt, and then a batch that ends by dropping an expected name.
 */
#include "city/config/download/testing.h"
#include "platform/scenes/template.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(ContentWorld, "the progress counts what is expected, what runs and what is done") {
  first->files["/small"] = std::string(1000, 's');
  first->files["/large"] = std::string(3000, 'l');
  std::vector<std::string> told;
  progressor.StateObservable().Subscribe(Process(), [&](const std::optional<HaulProgressor::State>& state) {
    const std::string text = state ? state->ToString() : "complete";
    // Each frame may send the same state again, so only changes are kept.
    if (told.empty() || told.back() != text) told.push_back(text);
  });
  Frame();
  CHECK(told.empty());

  progressor.PreorderRequest("small", 1024);
  progressor.PreorderRequest("large", 3072);
  CHECK_THROWS(progressor.PreorderRequest("large", 1));
  const auto trace = [&](const std::string& name) {
    const auto request = New<HttpRequest>(first->address + name);
    request->Send();
    return HaulProgressor::TraceRequest(request, name, 0);
  };
  const auto small = trace("small"), large = trace("large");
  Frame();
  Frame();
  REQUIRE(small->Request->HasSucceeded());
  small->Dispose();
  small->Dispose();  // harmless
  // Small counts with its expected 1024 bytes and large with the 3000 received: 4024 of 4096.
  CHECK(told.back() == "3.93 Kb / 4.00 Kb [large, small]");

  // A failure leaves the rest to come.
  large->ErrorMessage = "wrong hash";
  // The message alone makes this a failure, though the request itself met no error; its bytes are
  // dropped and the expected 3072 stay.
  large->Dispose();
  CHECK(progressor.IsPreordered("large"));
  const auto again = trace("large");
  Frame();
  Frame();
  again->Dispose();
  CHECK(told.back() == "complete");

  // The last one expected turns out not to be needed.
  progressor.PreorderRequest("cached", 1024);
  const auto last = trace("small");
  Frame();
  Frame();
  last->Dispose();
  // The 1000 bytes of small are completed, but the 1024 of "cached" are still to come.
  CHECK(told.back() != "complete");
  progressor.StopPreorderRequest("cached");
  CHECK(told.back() == "complete");
}

TEST_CASE_FIXTURE(ContentWorld, "the strip shows for a second after the last news") {
  const auto strip = Template::Load("Prefabs/UI/Loaders/HaulProgressUi");
  REQUIRE(strip);
  SceneObject& object = Instantiate(*strip);
  CHECK_FALSE(object.IsActive());
  progressor.PreorderRequest("file", 1024);
  Frame();
  CHECK(object.IsActive());
  // Nothing was completed, so no end is sent; the strip just hears no more news.
  progressor.StopPreorderRequest("file");
  Run(0.9f);
  CHECK(object.IsActive());
  Run(0.2f);
  CHECK_FALSE(object.IsActive());
}
