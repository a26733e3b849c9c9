#pragma once

#include "platform/container/composition.h"
#include "platform/scenes/scene.h"

namespace Vestra {

// Composes the merge game when its scene activates: the save, the managers and the board.
class GameInstaller final : public platform::Installer {
 public:
  static void Describe(platform::Description<GameInstaller>);
  void InstallBindings(platform::Container& container) override;

 private:
  void FollowActivation();
  static void CheckSceneGame();
};

// The developers' board editor needs no managers, only the tables.
class BoardEditorInstaller final : public platform::Installer {
 public:
  static void Describe(platform::Description<BoardEditorInstaller>);
  void InstallBindings(platform::Container& container) override;
};

}  // namespace Vestra
