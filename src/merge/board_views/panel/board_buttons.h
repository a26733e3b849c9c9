#pragma once

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/scenes/component.h"
#include "platform/ui/graphics/text.h"

// The ways to a board and back.
namespace Vestra {

class LocalEventController;

void GoToBoard(MergeBoardIdent board);

// That of a story event is there until the player has read how it ended.
class ButtonMoveToMissionGame final : public platform::Component {
 public:
  static void Describe(platform::Description<ButtonMoveToMissionGame>);

  // The one entry to all boards. When a story event is over, it tells how that went.
  static void OnClicked(MergeBoardIdent board);
  static bool IsLocalEvent(MergeBoardIdent board);
  static bool IsOpened(MergeBoardIdent board);
  MergeBoardIdent GetBoardIdent() const { return _boardIdent; }

 private:
  void OnWake() override;
  void Refresh();
  void SetRemainTime();

  MergeBoardIdent _boardIdent = MergeBoardIdent::Main;
  platform::Ref<platform::Text> _textRemainTime;
  platform::Ref<platform::SceneObject> _goRemainTime, _rewardMark;

  platform::NeedLater<LocalEventController> _localEventManager;
};

class MoveToLobbyHUDButton final : public platform::Component {
 public:
  static void Describe(platform::Description<MoveToLobbyHUDButton>);

 private:
  void OnWake() override;
};

class InMoveToGameFlowerGardenButton final : public platform::Component {
 public:
  static void Describe(platform::Description<InMoveToGameFlowerGardenButton>);

 private:
  void OnWake() override;
};

}  // namespace Vestra
