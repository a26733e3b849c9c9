#pragma once

#include "city/promotions/promotion.h"
#include "platform/scenes/component.h"

namespace Ostrel {

class PromotionButton;

// The mark on a promotion's button: there is something new to look at.
class PromotionStatusHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<PromotionStatusHelper>);
  static constexpr std::string_view PATH = "Prefabs/UI/HUD/PromotionsSideButtons/PromotionStatusHelper";
  INNER_ENUM(Align, Left, Right);

  // The one that the button has, or a new one on it.
  static PromotionStatusHelper& Create(PromotionButton& promotionButton, Align align);

  bool mark() const { return _mark; }
  void SetMark(bool value);
  void ShowMark();  // until it is set the next time
  void Clicked();

  platform::Event<> OnUpdatePromotionButton, OnPromotionUIclick;

  // For the rules of the kinds: a click takes the mark away and counts as today's look, unless they say
  // otherwise.
  enum class OnClick { ClearMark, KeepMark, Ignore };
  OnClick Click = OnClick::ClearMark;

 private:
  void Init(Promotion& shown);

  platform::Ref<platform::SceneObject> ExclamationObj, RightAlignLocation;
  platform::Ptr<Promotion> promotion;
  bool _mark = false;
};

// Makes the mark follow what is news for the promotion's kind. In promotion_marks.cpp.
void AdaptMarkToKind(PromotionStatusHelper& helper, Promotion& promotion);

}  // namespace Ostrel
