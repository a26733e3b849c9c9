#pragma once

#include "platform/loop/task.h"

// What events wait for before they open something by themselves. Each returns at once when nothing is in the
// way.
namespace Vestra {

platform::Task<> WaitForLobby();
platform::Task<> WaitForQuestOnMap();  // a completed order changes the garden
platform::Task<> WaitForDialogue();    // and a frame more, in which it gives the screen back
platform::Task<> WaitForPopups();
platform::Task<> WaitForQuietLobby();  // all of these at one moment

platform::Task<> StartDialogue(int group);  // returns when it has begun; 0 is none

}  // namespace Vestra
