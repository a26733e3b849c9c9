#pragma once

#include "city/tutorials/getter.h"
#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

ENUM(HoleType, NoVisual, Hand, Arrow, HandLongClick);
ENUM(AssistDataType, Default, Stickerbook, HoleOnly);
ENUM(AssistDataPosition, TopRight, Top, Bottom, TopLeft, BingoRight, BingoLeft, CenterRight, BottomRight,
     CenterLeft);

struct AssistLook {
  AssistDataPosition PositionType = AssistDataPosition::TopRight;
  Ostrel::HoleType HoleType = Ostrel::HoleType::Arrow;
  platform::Vector2 Diviation = {};  // moves the bubble
  std::string Portrait = {};         // empty: the mayor
  bool SkipTutorialEnabled = false, SkipStepEnabled = false;
  bool ShowShutters = false;  // as in a film, and without the HUD
  bool ShowPopup = true;
  Ostrel::AssistDataType AssistDataType = Ostrel::AssistDataType::Default;
};

// How a step is explained. Steps that share one keep the same bubble on the screen.
class TutorialAssistData : public platform::Counted, public AssistLook {
 public:
  TutorialAssistData(Getter<std::string> descFunc, AssistLook look)
      : AssistLook(std::move(look)), DescFunc(std::move(descFunc)) {}

  static platform::Ptr<TutorialAssistData> FILM();
  static platform::Ptr<TutorialAssistData> PointerOnly(Ostrel::HoleType holeType);

  const Getter<std::string> DescFunc;
};

// Bubble("#TASK_GUIDANCE", {AssistDataPosition::Bottom, HoleType::NoVisual, {0, 457}})
platform::Ptr<TutorialAssistData> Bubble(std::string key, AssistLook look = {});

}  // namespace Ostrel
