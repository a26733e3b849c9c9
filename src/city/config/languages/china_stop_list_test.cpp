#include "city/config/languages/china_stop_list.h"

#include "platform/loop/world.h"

using namespace platform;
using Ostrel::ChinaStopList;

TEST_CASE_FIXTURE(World, "listed words and phrases go, and what is hidden in words") {
  const auto list = New<ChinaStopList>();
  list->MakeStopList("bad\r\nbad dog\n\nugly cat\rxy\nx\n");
  CHECK(list->WithoutListed("a bad dog b") == "a  dog b");  // the word goes first, so the phrase is gone
  CHECK(list->WithoutListed("an ugly cat") == "an ");
  CHECK(list->WithoutListed("an ugly  cat") == "an ugly  cat");
  CHECK(list->WithoutListed("axyb xbadx") == "ab ");
  CHECK(list->WithoutListed("") == "");
  CHECK(list->GetClearString("bad") == "bad");  // this build is for all the world
  const Task<bool> start = list->Init();
  CHECK(start.operator co_await().await_resume());
}
