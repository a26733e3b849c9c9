/*
 * Dispatches from a second thread and steps the world by hand to see in which frame each action
 * runs.
 */
#include "core/helpers/main_thread_dispatcher.h"

#include <thread>

#include "platform/loop/world.h"

using namespace Vestra;

TEST_CASE_FIXTURE(platform::World, "actions of other threads run in the next frame, in their order") {
  std::string done;
  std::thread([&done] {
    MainThreadDispatcher::Dispatch([&done] {
      done += "a";
      MainThreadDispatcher::Dispatch([&done] { done += "c"; });
      // Raised after "a" and the nested dispatch, so both must survive the error, and "b" must
      // still run.
      platform::Raise("no connection");
    });
    MainThreadDispatcher::Dispatch([&done] { done += "b"; });
    MainThreadDispatcher::DispatchAfter(2, [&done] { done += "z"; });
  }).join();
  // The thread has been joined, so the actions are waiting, but no frame has run them yet.
  CHECK(done == "");
  Frame();
  CHECK(done == "ab");
  CHECK(TakeErrors() == std::vector<std::string>{"Exception occurred on InvokeAction: no connection"});
  Frame();
  CHECK(done == "abc");
  Run(1.9f);
  CHECK(done == "abc");
  Run(0.2f);
  CHECK(done == "abcz");
}
