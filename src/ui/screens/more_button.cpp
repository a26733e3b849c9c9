#include "ui/screens/more_button.h"

#include "city/hud/widgets/calling_mark.h"
#include "merge/guide/guide_hand.h"
#include "platform/object/described.h"
#include "platform/text/format.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/scroll_view.h"
#include "social/common/guide_bubbles.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MoreButton) {
  BASE(Component);
  FIELDS(columns, most, disc, mark, label, cross, count);
  OPERATIONS(Toggle);
}

namespace {

SceneObject& ListIn(const RectTransform& column) {
  const auto scroll = column.Object().Find<ScrollView>();
  return scroll ? scroll->Content()->Object() : column.Object();
}

std::vector<Ref<RectTransform>> ButtonsIn(const RectTransform& column) {
  std::vector<Ref<RectTransform>> buttons;
  for (const Ptr<SceneObject>& child : ListIn(column).Children()) {
    if (child->IsSwitchedOn()) buttons.push_back(RectTransform::Of(*child));
  }
  return buttons;
}

// From the top of the list down to the label that hangs at the button's foot.
float HeightDownTo(const RectTransform& button) {
  constexpr float label = 30;
  const RectTransform& list = *button.ParentRect();
  return list.LocalRect().Top() - button.RectIn(list.Object()).y + label;
}

}  // namespace

void MoreButton::OnWake() {
  for (const auto& column : columns) heights_.push_back(column->Height());
}

void MoreButton::Toggle() { open_ = open_ == this ? Ref<MoreButton>() : Ref(*this); }

bool MoreButton::Hides(const SceneObject& button) const {
  return open_ != this && disc->IsActive() &&
         std::ranges::any_of(columns, [&](const auto& column) { return button.IsBelow(column->Object()); });
}

bool MoreButton::IsPointedAt() const {
  return std::ranges::any_of(columns, [](const Ref<RectTransform>& column) {
    return GuideHandClick::PointsInto(column->Object()) || column->Object().FindBelow<GuideFriends>();
  });
}

void MoreButton::OnLateUpdate() {
  if (const auto lobby = LobbyUIController::Instance; open_ == this && lobby && lobby->IsAway()) open_ = {};
  const bool isPointedAt = IsPointedAt(), isOpen = open_ == this || isPointedAt;
  int hidden = 0;
  bool callsForPlayer = false;
  for (std::size_t i = 0; i < columns.size(); ++i) {
    const auto buttons = ButtonsIn(*columns[i]);
    const std::size_t shown = std::min<std::size_t>(buttons.size(), most);
    // This button would take the place of the only one that it hides.
    const bool isShort = buttons.size() <= shown + (most > 0 ? 1 : 0);
    float height = heights_[i];
    if (!isShort) {
      hidden += static_cast<int>(buttons.size() - shown);
      if (!isOpen) height = shown > 0 ? HeightDownTo(*buttons[shown - 1]) : 0;
      for (std::size_t j = shown; j < buttons.size(); ++j)
        callsForPlayer |= static_cast<bool>(buttons[j]->Object().FindBelow<Ostrel::CallingMark>());
    }
    if (most > 0 && !buttons.empty()) height = std::min(height, HeightDownTo(*buttons.back()));
    if (columns[i]->Height() != height) columns[i]->SetLength(Axis::Vertical, height);
  }
  Tell(isPointedAt ? 0 : hidden, isOpen, callsForPlayer);
  if (most == 0) return;
  // It follows the last one that shows.
  const RectTransform& column = *columns.front();
  RectTransform& place = RectTransform::Of(Object());
  const Vector2 below{place.AnchoredPosition().x, column.AnchoredPosition().y - column.Height()};
  if (place.AnchoredPosition() != below) place.SetAnchoredPosition(below);
}

void MoreButton::Tell(int hidden, bool isOpen, bool callsForPlayer) {
  disc->SetActive(hidden > 0);
  mark->SetActive(callsForPlayer && !isOpen);
  label->SetActive(!isOpen);
  cross->SetActive(isOpen);
  count->Object().SetActive(!isOpen);
  const std::string text = Format("+{}", hidden);
  if (count->GetText() != text) count->SetText(text);
}

}  // namespace Vestra
