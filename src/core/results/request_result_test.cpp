/*
 * Checks when handlers and flows learn of an answer, alone, together or counted. Handlers run
 * inside OnResult, while a waiting flow goes on in a later frame, so the cases call Frame()
 * between an answer and the flow's reaction.
 */
#include "core/results/request_result.h"

#include "platform/loop/world.h"

using namespace Vestra;
using namespace platform;

namespace {

// Handlers and flows write into one string, so a single comparison shows who was reached and in
// what order.
struct Flow final : Counted {
  void Hear(bool value) { heard += value ? "yes " : "no "; }
  Task<> Wait(Ptr<RequestResult<bool>> result) { heard += co_await *result ? "went on " : "gave up "; }
  Task<> WaitForAll(Ptr<CustomWait> all) {
    co_await *all;
    heard += "all ";
  }
  std::string heard;
};

}  // namespace

TEST_CASE_FIXTURE(World, "an answer reaches handlers at once and flows in the next frame") {
  const auto flow = New<Flow>();
  const auto result = New<RequestResult<bool>>();
  result->AddCompleted(flow, &Flow::Hear);
  result->AddCompleted(flow, [&] { flow->heard += "bell "; });
  flow->Wait(result).OwnedBy(flow);
  Frame();
  CHECK(flow->heard == "");
  result->OnResult(true);
  CHECK(flow->heard == "yes bell ");
  Frame();
  CHECK(flow->heard == "yes bell went on ");

  flow->heard.clear();
  result->AddCompleted(flow, &Flow::Hear);  // too late: told at once, and never again
  // The result is done already, so the flow does not pause and has written before the next line,
  // without a frame.
  flow->Wait(result).OwnedBy(flow);
  CHECK(flow->heard == "yes went on ");
  result->RemoveCompleted(flow, &Flow::Hear);
  // Only the bell is left: the first Hear was just removed, and the late one was never stored.
  result->OnResult(false);
  CHECK(flow->heard == "yes went on bell ");
  CHECK(New<RequestResult<int>>(5)->Result == 5);
}

TEST_CASE_FIXTURE(World, "several answers are awaited together") {
  const auto flow = New<Flow>();
  const auto first = New<RequestResult<>>();
  const auto second = New<RequestResult<bool>>();
  flow->WaitForAll(New<WaitAll>(std::vector<Ptr<CustomWait>>{first, second})).OwnedBy(flow);
  // A negative answer ends the wait for this result too, since WaitAll looks at whether it is
  // there, not at its value.
  second->OnResult(false);
  Frame();
  CHECK(flow->heard == "");
  first->OnResult();
  Frame();
  CHECK(flow->heard == "all ");
  // With nothing to wait for, KeepWaiting is false from the start and the flow runs through at
  // once.
  flow->WaitForAll(New<WaitAll>(std::vector<Ptr<CustomWait>>{})).OwnedBy(flow);
  CHECK(flow->heard == "all all ");
}

TEST_CASE_FIXTURE(World, "answers are counted until there are enough or one says yes") {
  const auto two = New<CountRequestResult>(2);
  two->OnResult();
  CHECK(two->KeepWaiting());
  two->OnResult();
  CHECK(!two->KeepWaiting());

  const auto yes = New<CountFirstRequestResult>(3), no = New<CountFirstRequestResult>(3);
  // The second answer settles it with Done and Result true; the third only raises Count to 3.
  for (const bool answer : {false, true, false}) yes->OnResult(answer);
  for (int i = 0; i < 3; ++i) {
    CHECK(no->KeepWaiting());
    no->OnResult(false);
  }
  CHECK((yes->Done && yes->Result && yes->Count == 3));
  CHECK((no->Done && !no->Result));
}
