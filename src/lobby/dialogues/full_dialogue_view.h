/*
 * A popup for conversations: SetData hands it the rows of one line, and ResetView takes the group
 * that follows it. Taps come in through the click methods, while the text itself is typed by a
 * TextWriter that the view owns. The row data, the type of dialogue and the flags for skipping and
 * tutorials are state shared by all these steps.
 */
#pragma once

#include <array>
#include <optional>

#include "lobby/dialogues/dialogue_types.h"
#include "lobby/dialogues/text_writer.h"
#include "platform/stream/property.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace Vestra {

// Names are enough here because the members hold these types through Ref; code that calls into
// them needs their own headers.
class DialogueCharacterView;
class DialogueItemView;

// Shows the present line of the conversation, and turns taps into its next step.
class FullDialogueView final : public BasePopup {
 public:
  static void Describe(platform::Description<FullDialogueView>);
  static inline platform::Ref<FullDialogueView> Instance;

  void ResetView(int selectingGroup);  // the group that follows this line; 0: its own next line
  // Only replaces the stored rows; the objects of the view are not touched by this call.
  void SetData(DialogueLine rows) { datas = std::move(rows); }
  void ResetImages();
  bool CheckCurrentDialogue(int group, int index) const;
  void TryOffContent();

  void ClickDialogue();  // also ends a line of a tutorial
  void PassLine();       // typed or not
  void OnClickDialogue();
  void OnClickSelectable(int index);
  void OnSkipButtonClicked();

  platform::Property<bool> Active;  // the skip button counts

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;

  std::array<platform::Ref<DialogueCharacterView>, 3> Talkers() const;
  void PlaceListeners(const GDEDialogueData& first);
  void SetView(DialogueLine rows);
  void ShowBackground();
  void ShowAnswers();
  void Speak(const GDEDialogueData& row);
  void PlaceSpeaker(const GDEDialogueData& row);
  void HoldForTutorial(const GDEDialogueData& row);
  void ShowNextMark(bool show);

  platform::Ref<DialogueCharacterView> Img_LeftTalker, Img_CenterTalker, Img_RightTalker;
  platform::Ref<platform::Text> Text_Dialogue, Text_QuestDialogue, _debugInfoLabel;
  platform::Ref<platform::SceneObject> Obj_DefaultView, Obj_SelectableView, Parent_SelectableView;
  platform::Ref<platform::SceneObject> Go_TouchBG, Go_Dialogue, Go_BtnNext, _debugPanel;
  platform::Ref<platform::Button> Btn_Skip;
  platform::Ref<platform::Image> _imgBG;
  platform::Ref<platform::RectTransform> _rectTransformLevelClick;

  // The pointer is const, so one writer serves the view for its whole life and can compare a text
  // with the one before.
  const platform::Ptr<TextWriter> _textWriter = platform::New<TextWriter>();
  DialogueLine datas;
  DialogueType _dialogueType = DialogueType::Normal;
  std::vector<platform::Ref<DialogueItemView>> dialogoueItems;
  int NextGroup = 0;
  bool CanSkip = false, _forceTutorial = false, _setDefaults = false;
  // Empty means that no time is recorded, which a plain 0 could not tell from a real time.
  std::optional<double> _startTime;
};

}  // namespace Vestra
