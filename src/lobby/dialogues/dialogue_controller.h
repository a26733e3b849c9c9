#pragma once

#include <deque>
#include <string_view>

#include "lobby/dialogues/dialogue_types.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"
#include "platform/stream/property.h"
#include "savedata/tables/rows/lobby.h"

namespace Vestra {

// Plays the conversations of the story, one at a time. A conversation is a group of numbered lines. It is
// SceneGame's dialogueManager.
class DialogueController final : public platform::Component {
 public:
  static void Describe(platform::Description<DialogueController>);

  static constexpr int SelectableMax = 10, FirstIndex = 1;
  static constexpr std::string_view ViewName = "FullDialogue", HudKey = "DialogueView";
  static constexpr int WelcomeGroup = 100;  // at the gate of the garden
  // Lines that no tap ends: the object or button that they speak of does.
  static constexpr int LevelUpTutorialGroup = 300, LevelUpTutorialIndex = 2;
  static constexpr int ChangeableTutorialGroup = 3760002, ChangeableTutorialIndex = 1;
  static constexpr std::string_view ChangeableTutorialMapArea = "FlowerGardenCustom";
  static constexpr int ChangeableTutorialObjIndex = 31;
  static constexpr int MysteryIslandTutorialGroup = 2352000, MysteryIslandTutorialIndex = 5;
  static constexpr int MazeGardenTutorialGroup = 4794000, MazeGardenTutorialIndex = 2;
  static constexpr int ReservoirTutorialGroup = 6260000, ReservoirTutorialIndex = 2;

  // --- The table
  static DialogueLine GetDiaglogueData(int group, int index);
  // All rows that can be reached from its first line, through every answer.
  static std::vector<platform::Ref<GDEDialogueData>> GetTotalDiaglues(int group);
  static std::vector<int> GetOpenQuests(int group);
  static bool IsTutorial(int group, int index);

  // --- Playing
  // Returns when the group has begun, waits its turn, or has played too recently. With force it begins in any
  // case. On a board it is put off until the lobby returns.
  platform::Task<> StartDiaglogue(int group, bool force = false);
  static void Play(int group);  // the same, for those who do not wait
  void StartNextDialogue(int group, int index);
  void SetDialogueData(GDEDialogueData& row) { currentDialogueDatas = {row}; }
  const DialogueLine& GetDatas() const { return currentDialogueDatas; }
  void FinishDialogue();  // gives the HUDs back
  void FinishDialogue(int group);
  static void BreakOff();  // for those who take the screen away

  static bool IsProgress();
  platform::Property<bool> isProgress;
  static platform::Task<> WaitUntilFinished();
  static platform::Task<> WaitUntilStoryRests();  // neither a quest nor a conversation is being shown

  float TextSpeed = 20;  // letters a second, for all who type

  bool GetPassing() const { return false; }
  void Test_TryTempPass();

 private:
  void ShowLine(int group);
  void EndGroup(int group);
  platform::Task<> OpenView();
  platform::Task<> PassForAWhile();

  DialogueLine currentDialogueDatas;
  std::deque<int> waitingDialogue;
  std::vector<int> openQuests;  // of the lines that were shown; they open at the end
  bool passing = false;
};

DialogueController& TheDialogues();

}  // namespace Vestra
