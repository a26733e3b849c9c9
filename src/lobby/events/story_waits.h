#pragma once

#include "platform/loop/task.h"

// What the steps of a story wait for. Each returns at once when nothing is in the way. Who begins something
// by himself waits for his turn instead: ui/screens/attention.h.
namespace Vestra {

platform::Task<> WaitForAlice();  // who tells most stories, and first of all who she is
platform::Task<> WaitForLobby();
platform::Task<> WaitForQuestOnMap();  // a completed order changes the garden
platform::Task<> WaitForDialogue();    // and a frame more, in which it gives the screen back
platform::Task<> WaitForPopups();      // and for the windows of the town

platform::Task<> StartDialogue(int group);  // returns when it has begun; 0 is none

}  // namespace Vestra
