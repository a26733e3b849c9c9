/*
 * Queues two yes-or-no questions with one shared callback, and checks that the second waits until
 * the first is answered and that the back key counts as a no.
 */
#include "city/feature_windows/message_window.h"

#include "city/windows/window_manager.h"
#include "journeys/player.h"

using namespace platform;
using namespace Journeys;
using Ostrel::MessageWindow;
using Ostrel::WindowManager;

TEST_CASE_FIXTURE(Player, "city windows: one waits for the other, and the back key says no") {
  Begins();
  std::vector<bool> answers;
  const Vestra::Callback<bool> hear(WindowManager::Instance, [&](bool yes) { answers.push_back(yes); });
  for (const char* question : {"Shall it rain?", "Shall it snow?"})
    WindowManager::Instance->AddWindowToQueue(
        MessageWindow::Data(question, MessageWindow::Buttons::YES_NO, hear));
  Sees("Shall it rain?");
  CHECK(!CanSee("Shall it snow?"));
  Taps("Yes");
  Sees("Shall it snow?");
  Waits(1);
  Looks("question");
  PressesBack();
  // The answer may come a little after the key, so the count is awaited before the order is
  // compared.
  WaitsUntil("both are answered", [&] { return answers.size() == 2; });
  CHECK(answers == std::vector{true, false});
}
