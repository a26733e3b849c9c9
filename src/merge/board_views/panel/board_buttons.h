#pragma once

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/scenes/component.h"

// The ways to a board and back.
namespace Vestra {

class ButtonMoveToMissionGame final : public platform::Component {
 public:
  static void Describe(platform::Description<ButtonMoveToMissionGame>);

  static void OnClicked(MergeBoardIdent board);  // the one entry to all boards
  static bool IsLocalEvent(MergeBoardIdent board);
  static bool IsOpened(MergeBoardIdent board);
  MergeBoardIdent GetBoardIdent() const { return _boardIdent; }

 private:
  void OnWake() override;

  MergeBoardIdent _boardIdent = MergeBoardIdent::Main;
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
