#pragma once

#include "platform/scenes/component.h"

namespace platform {

// In a language that is read from the right, all below its object changes sides: places, rows and the edges
// to which texts lean. Pictures are not turned round, but arrows are. What is added later, as the cells of a
// list are, needs one of its own.
class ReadingOrder final : public Component {
 public:
  static void Describe(Description<ReadingOrder>);

 private:
  void OnEnable() override;

  bool follows = true;  // false: what is below stays as it is, like the strokes of a tick
  bool mirrored_ = false;
};

}  // namespace platform
