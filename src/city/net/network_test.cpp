#include "city/net/network.h"

#include "city/net/testing.h"

namespace Ostrel {

using namespace platform;

TEST_CASE_FIXTURE(PlayedCity, "a session opens and requests go through") {
  const JsonObject answer = Begin();
  CHECK(answer["player"].AsObject().GetInt("money") == 2000);
  CHECK(network->SessionId() == answer.GetText("sid"));
  CHECK(network->PlayerId == 1);

  int answered = 0;
  network->Request->DoMerge(CheatType::money, -50);
  network->Request->Ping(
      {network, [&](const JsonObject& pong) { answered += pong.GetBool("success", false); }});
  Run(1);
  CHECK(answered == 0);
  Run(1);
  CHECK(answered == 1);
  CHECK(city->Player().GetInt("money") == 1950);
  CHECK(told.empty());
}

}  // namespace Ostrel
