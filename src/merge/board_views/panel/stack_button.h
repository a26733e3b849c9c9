#pragma once

#include "merge/board_views/board/board_layout.h"
#include "platform/ui/graphics/text.h"

namespace Vestra {

class InOutEffect;
class ItemStackController;

// Shows the item that waits for room on the board, and lets it out.
class StackButton final : public platform::Component {
 public:
  static void Describe(platform::Description<StackButton>);

 private:
  void OnWake() override;
  void OnDisable() override;

  platform::Ref<platform::Image> _imageItem;
  platform::Ref<InOutEffect> _effectInOut;
  std::map<MergeBoardIdent, BoardPositionScaleDict> mapPos;  // of its parent

  platform::Need<ItemStackController> stack_;
  platform::Need<MergeBoardController> boards_;
};

class StackCountText final : public platform::Component {
 public:
  static void Describe(platform::Description<StackCountText>);

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _textStackCount;
  platform::Need<ItemStackController> stack_;
};

}  // namespace Vestra
