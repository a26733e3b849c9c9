#pragma once

// What dialogues and scenes of the lobby tell all others.
namespace Vestra {

struct DialogueFinish {
  int Group = 0;
};
struct DialoguePassed {  // a line is shown, or the player has gone on from it
  int Group = 0;
  int Index = 0;
  bool IsStart = false;
};
struct FortressCutSceneCompleted {};

}  // namespace Vestra
