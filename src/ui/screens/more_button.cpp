#include "ui/screens/more_button.h"

#include "city/hud/widgets/calling_mark.h"
#include "merge/guide/guide_hand.h"
#include "platform/object/described.h"
#include "platform/text/format.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"
#include "social/common/guide_bubbles.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MoreButton) {
  BASE(Component);
  FIELDS(columns, below, first, most, disc, mark, label, cross, count);
}

namespace {

SceneObject& ListIn(const RectTransform& column) {
  const auto scroll = column.Object().Find<ScrollView>();
  return scroll ? scroll->Content()->Object() : column.Object();
}

using Buttons = std::vector<Ref<RectTransform>>;

Buttons ButtonsIn(const RectTransform& column, const SceneObject& disc) {
  Buttons buttons;
  for (const Ptr<SceneObject>& child : ListIn(column).Children()) {
    if (child->IsSwitchedOn() && child != &disc) buttons.push_back(RectTransform::Of(*child));
  }
  return buttons;
}

struct Share {
  Buttons first, others;  // the others stand behind the disc
};

std::vector<Share> ShareOut(const std::vector<Ref<RectTransform>>& columns, std::size_t most,
                            const SceneObject& disc) {
  std::vector<Share> shares;
  std::size_t all = 0;
  for (const auto& column : columns) all += shares.emplace_back(ButtonsIn(*column, disc)).first.size();
  if (all == most + 1) return shares;  // the only one that the disc would hide stands in its place
  for (auto& [first, others] : shares) {
    if (first.size() <= most) continue;
    others.assign(first.begin() + most, first.end());
    first.resize(most);
  }
  return shares;
}

constexpr float markHeight = 12, labelHeight = 30;  // what stands out of a button above and below
constexpr float labelHeightOfDisc = 16;             // below that, the next button's ornaments would peek out

float HeightOf(const Buttons& buttons, float above, float below) {
  if (buttons.empty()) return 0;
  const SceneObject& list = *buttons.front()->Object().Parent();
  return above + buttons.front()->RectIn(list).Top() - buttons.back()->RectIn(list).y + below;
}

bool HasRoomBesideTown(const SceneObject& object) {
  constexpr float town = 1080, columns = 250;
  return Canvas::Around(object)->Size().x >= town + 2 * columns;
}

void SetPlace(RectTransform& column, Vector2 place) {
  if (column.AnchoredPosition() != place) column.SetAnchoredPosition(place);
}

// As many as the first ones.
Buttons LastOf(const Share& share) {
  Buttons all = share.first;
  all.insert(all.end(), share.others.begin(), share.others.end());
  return {all.end() - share.first.size(), all.end()};
}

}  // namespace

void MoreButton::OnWake() {
  for (const auto& column : columns) {
    const Vector2 place = column->AnchoredPosition();
    places_.push_back({place.x, place.y, column->Width(), column->Height()});
  }
  disc->Find<Button>()->OnClick.Add(this, &MoreButton::Toggle);
  if (IsDiscInColumn()) disc->SetParent(&ListIn(*columns.front()), Keep::Local);
}

void MoreButton::Toggle() { open_ = open_ == this ? Ref<MoreButton>() : Ref(*this); }

bool MoreButton::CloseOpen() {
  const Ref<MoreButton> open = std::exchange(open_, {});
  return open && open->disc->IsActive();
}

bool MoreButton::Hides(const SceneObject& button) const {
  return open_ != this && disc->IsActive() && !button.IsBelow(*disc) &&
         std::ranges::any_of(columns, [&](const auto& column) {
           return button.IsBelow(column->Object()) && !IsPointedAt(*column);
         });
}

// The bubble about friends gives way to whatever else the player opens; the hand does not.
bool MoreButton::IsPointedAt(const RectTransform& column) const {
  return GuideHandClick::PointsInto(column.Object()) || (!open_ && column.Object().FindBelow<GuideFriends>());
}

// Beside the town it reaches down to the next button, on a phone as far as its template says.
float MoreButton::RoomFor(std::size_t index) const {
  const float height = places_[index].height;
  if (!HasRoomBesideTown(Object())) return height;
  const SceneObject& around = *Object().Parent();
  std::vector<float> tops;
  for (const auto& group : below) {
    if (!group->Object().IsSwitchedOn()) continue;
    for (const auto& button : ButtonsIn(*group, *disc)) tops.push_back(button->RectIn(around).Top());
  }
  if (tops.empty()) return height;
  return columns[index]->RectIn(around).Top() - std::ranges::max(tops) - markHeight;
}

int MoreButton::MostBesideTown() const {
  const float button = RectTransform::Of(*disc).Height();
  const float gap = ListIn(*columns.front()).Find<VerticalGroup>()->Spacing();
  const int places = static_cast<int>((RoomFor(0) - markHeight - labelHeight + gap) / (button + gap));
  return std::max(most, IsDiscInColumn() ? places - 1 : places);
}

void MoreButton::LayOut(std::size_t index, Buttons shown, bool isCut, bool isAlone) {
  RectTransform& column = *columns[index];
  const Rect& place = places_[index];
  if (!IsDiscInColumn()) {
    const RectTransform& own = RectTransform::Of(Object());
    const bool takesPlaceOfDisc = !shown.empty();
    const float overDisc = own.AnchoredPosition().x + (column.Width() - own.Width()) / 2;
    SetPlace(column, {isAlone ? overDisc : place.x, takesPlaceOfDisc ? own.AnchoredPosition().y : place.y});
  } else if (!shown.empty()) {
    StandBehind(shown.back()->Object());
    shown.push_back(RectTransform::Of(*disc));
  }
  const float height = isCut       ? HeightOf(shown, markHeight, labelHeightOfDisc)
                       : isTurned_ ? HeightOf(shown, 0, labelHeight)  // above stands a hidden clock
                                   : RoomFor(index);
  const bool isNew = column.Height() != height || isTurned_ != wasTurned_;
  if (column.Height() != height) column.SetLength(Axis::Vertical, height);
  const auto scroll = column.Object().Find<ScrollView>();
  if (!scroll) return;
  scroll->SetAxes(false, !isCut);
  if (isNew && height > 0) scroll->SetNormalizedPosition(isTurned_ ? 0 : 1, Axis::Vertical);
}

void MoreButton::OnLateUpdate() {
  if (const auto lobby = LobbyUIController::Instance; open_ == this && lobby && lobby->IsAway()) open_ = {};
  KeepFirst();
  const bool isOpen = open_ == this;
  const bool isBesideTown = HasRoomBesideTown(Object());
  const std::vector<Share> shares = ShareOut(columns, isBesideTown ? MostBesideTown() : most, *disc);
  Buttons others;
  std::vector<bool> isCut;
  for (std::size_t i = 0; i < columns.size(); ++i) {
    const bool isPointedAt = IsPointedAt(*columns[i]);
    isCut.push_back(!isOpen && !isPointedAt && !shares[i].others.empty());
    if (!isPointedAt) others.insert(others.end(), shares[i].others.begin(), shares[i].others.end());
  }
  wasTurned_ = std::exchange(isTurned_, isOpen && isBesideTown && IsDiscInColumn() && !others.empty());
  const bool isOneAlone = std::ranges::count(isCut, false) == 1;
  for (std::size_t i = 0; i < columns.size(); ++i)
    LayOut(i, isTurned_ ? LastOf(shares[i]) : shares[i].first, isCut[i], isOneAlone && !isCut[i]);
  const auto calls = [](const Ref<RectTransform>& button) {
    return static_cast<bool>(button->Object().FindBelow<Ostrel::CallingMark>());
  };
  const auto lobby = Object().FindAbove<LobbyUIController>();
  const bool isCovered = lobby && lobby->IsAway();  // it goes at once, not after the buttons that slide away
  Tell(isCovered ? 0 : static_cast<int>(others.size()), isOpen, std::ranges::any_of(others, calls));
}

void MoreButton::StandBehind(const SceneObject& last) {
  const int place = last.SiblingIndex(), now = disc->SiblingIndex();
  if (now == place + 1) return;
  disc->SetSiblingIndex(now < place ? place : place + 1);
  RebuildLayout();
}

void MoreButton::KeepFirst() {
  if (!first || first->SiblingIndex() == 0) return;
  first->MoveFirst();
  RebuildLayout();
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
