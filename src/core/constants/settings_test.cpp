/*
 * Reads a short JSON over fresh settings and checks that named fields change, an unnamed one keeps
 * its default, and the shared settings stay as they were.
 */
#include "core/constants/settings.h"

#include <doctest/doctest.h>

#include "platform/data/json.h"

using namespace Vestra;

TEST_CASE("a deployment replaces the settings that it names") {
  Settings settings;
  platform::FromJson(
      R"({"ProductionEnv": {"ServerHost": "game.example", "ServerPort": 80, "UseSsl": false}})", settings);
  CHECK(settings.ProductionEnv.ToString() == "http://game.example:80");
  CHECK(settings.OBSCURED_KEY_1 == Settings().OBSCURED_KEY_1);
  CHECK(Settings::Get().ProductionEnv.ServerPort == 443);
}
