/*
 * Works out where a strip may rest along one axis, as one list of places for each hold, and moves
 * it between them. Init stores the paging and RecalcPage builds the places, then runs a move that
 * was asked for too early. Steps and released drags go through MoveToPage, which limits the page,
 * chooses the hold, and either jumps or starts a settling task. An inertial drag first coasts in
 * late update and then settles the same way. The sliding pages at the end work apart from this,
 * with two pages moving at a constant speed.
 */
#include "city/windows/paging/page_turner.h"

#include "platform/loop/frame.h"
#include "platform/motion/smoothing.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/layout_math.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PageTurner) {
  BASE(Component);
  FIELDS(DragEndPowerCoef, DragEndMaxTime, PixesDeltaToStep, verisonOfDrag, active, cantSetLastHolder,
         friction, fadeContainer);
}

// In a language that is read from there.
bool PageTurner::BeginsAtRight() const {
  return !IsVertical() && RectTransform::Of(Object()).Pivot().x > 0.5f;
}

// --- Its places of rest

void PageTurner::Init(float widthInElement, int elementsCount, Ostrel::AxisToMove moveAxis, float offset) {
  const std::size_t count = std::max(0, elementsCount);
  // RecalcPage adds the offset to the first place of a step, so the pitch is taken off here: 80 -
  // 110 = -30 puts the second place 30 units short of the first.
  SetPaging(
      {false, moveAxis, std::vector(count, widthInElement), std::vector(count, offset - widthInElement), 0},
      elementsCount);
}

void PageTurner::Init(std::vector<float> widthInElements, Ostrel::AxisToMove moveAxis,
                      std::vector<float> offsets, float spacing, int steps) {
  SetPaging({true, moveAxis, std::move(widthInElements), std::move(offsets), spacing}, steps);
}

void PageTurner::SetPaging(PagingBaseInfo info, int steps) {
  // A later Init keeps the first start position. The strip may have been turned by then, and its
  // present position would shift each place.
  info.StartTransform = paging_ ? paging_->StartTransform : Object().LocalPosition().XY();
  paging_ = std::move(info);
  stepsCount = steps;
  RecalcPage();
}

// Needs an earlier Init. Where the elements are even, the arguments are ignored and the places are
// merely rebuilt; otherwise an index out of range throws.
void PageTurner::RemoveAndAddPage(int index, float width, float offset) {
  if (paging_->IsDiffElements) {
    paging_->WidthInElements.at(index) = width;
    paging_->Offsets.at(index) = offset;
  }
  RecalcPage();
}

void PageTurner::RecalcPage() {
  const PagingBaseInfo& info = paging_.value();
  // Offsets of differing elements in a column include the spacing, which is taken out again here.
  const float beyond = !info.IsDiffElements ? 0 : IsVertical() ? 1 - info.Spacing : 1;
  // Empties both lists and binds them in the order in which Places indexes them by hold.
  auto& [first, last] = pages = {};
  float place = Along(info.StartTransform);
  for (std::size_t step = 0; stepsCount > 0 && step < info.WidthInElements.size(); ++step) {
    first.push_back(place);
    last.push_back(place + Forward() * (info.Offsets[step] + beyond));
    // In a row from 0 with a pitch of 125 and three steps, the first places are 0, -125 and -250.
    place += Forward() * info.WidthInElements[step];
  }
  // Without steps the start remains as the only place, so that Places() is never empty after an
  // Init.
  if (first.empty()) first = last = {place};
  if (fadeContainer) fadeContainer->SetHoldPos(curHoldPosition, true);
  OnRecalculated();
  // Emptied before it is called, so that the next recalculation doesn't repeat the move. It comes
  // last because it needs the finished places.
  std::exchange(awaitedMove_, {})();
}

void PageTurner::SetPlace(float place) {
  const Vector2 start = paging_->StartTransform;
  // The other axis is put back to its start and z to 0 with each move.
  Object().SetLocalPosition(IsVertical() ? Vector3{start.x, place, 0} : Vector3{place, start.y, 0});
}

int PageTurner::NearestPage(float place) const { return NearestOf(Places(), place); }

// --- Moves

void PageTurner::MoveToPage(int page, Vestra::Callback<> onMoveEnd, bool immediately, bool resetHold) {
  if (resetHold) curHoldPosition = page + 1 == stepsCount ? HoldPosition::last : HoldPosition::fisrt;
  if (!IsInitialized()) {
    // Only the latest of several early moves is kept.
    awaitedMove_ = {this, [=, this] { MoveToPage(page, onMoveEnd, immediately); }};
    return;
  }
  // Page 5 of a menu with 0 steps gives min(5, -1, 0) = -1, raised to 0, which is a valid index
  // even then.
  curStep = std::max(0, std::min({page, stepsCount - 1, static_cast<int>(Places().size()) - 1}));
  // Has to come before Places() is read, since the hold decides which list that is.
  ChooseHold(immediately);
  StopSettling();
  // Settling runs only while the turner is active, so an inactive one jumps.
  if (immediately || !IsActive()) {
    Arrive(Places()[curStep], onMoveEnd);
  } else {
    settling_ = Settle(Places()[curStep], onMoveEnd).WhileActive(this);
  }
  OnGoToPage(curStep, immediately);
}

void PageTurner::ChooseHold(bool immediately) {
  // A last element that is shorter than the view would leave a gap below it.
  if (IsVertical() && curHoldPosition == HoldPosition::fisrt && !cantSetLastHolder && curStep > 0 &&
      curStep == stepsCount - 1 && Places(HoldPosition::last).back() < Places()[curStep]) {
    curHoldPosition = HoldPosition::last;
    if (!immediately) OnGoToPage(curStep, false);
  }
  // Tested before the last step, so that a menu with a single step rests at its start. Steps in
  // between keep the hold they have.
  if (curStep == 0) {
    curHoldPosition = HoldPosition::fisrt;
  } else if (curStep + 1 == std::ssize(Places()) && !cantSetLastHolder) {
    curHoldPosition = HoldPosition::last;
  }
  if (fadeContainer) fadeContainer->SetHoldPos(curHoldPosition, immediately);
}

// Approaches the place in unscaled time and leaves the loop within one unit of it; Arrive then
// sets the exact value.
Task<> PageTurner::Settle(float place, Vestra::Callback<> onMoveEnd) {
  for (float velocity = 0; std::abs(Place() - place) > 1; co_await NextFrame())
    SetPlace(SmoothDamp(Place(), place, velocity, 0.1f, UnscaledFrameStep()));
  // Cleared before Arrive, because the callback may start another move, whose handle must not be
  // lost and which must not stop this task.
  settling_ = nullptr;
  Arrive(place, onMoveEnd);
}

void PageTurner::Arrive(float place, const Vestra::Callback<>& onMoveEnd) {
  SetPlace(place);
  // Unlocked before the callback, so that this may turn a page at once.
  side = Side2Move::no;
  onMoveEnd();
}

void PageTurner::StopSettling() {
  if (settling_) std::exchange(settling_, nullptr)->Stop();
}

bool PageTurner::Turn(int steps) {
  const int page = curStep + steps;
  if (side != Side2Move::no || page < 0 || page >= std::ssize(Places())) return false;
  MoveToPage(page);
  return true;
}

int PageTurner::PageUnderDrag() const {
  // Judges the drag from the resting place of the current page. A rebuild may have left fewer
  // places than curStep assumes, hence the limit.
  return NearestPage(Places()[std::min<std::size_t>(curStep, Places().size() - 1)] + imaginaryDelta);
}

// Settles on the nearest page in any case, also when the strip is within its borders.
void PageTurner::CheckIfOutOfBorder() { MoveToPage(PageUnderDrag()); }

void PageTurner::Clear() {
  curHoldPosition = HoldPosition::fisrt;
  if (IsInitialized()) Object().SetLocalPosition({Object().LocalPosition().x, 0, 0});
  StopSettling();
}

// --- Drags

void PageTurner::OnBeginDrag(const PointerEvent&) {
  if (!IsInitialized()) return;
  // Setting curPower to zero also halts a strip that is still coasting.
  realDelta = curPower = deltaMove = imaginaryDelta = 0;
  startPoint = Place();
  side = Side2Move::no;
  startDragTime = GameTime();
  StopSettling();
}

// Within the borders the place stays as it is. Beyond them the excess is damped and stays below
// the view's length: 200 units too far in a view of 200 become 200 * (1 - 1 / 1.55), about 71.
float PageTurner::WithRubberBand(float place) const {
  const auto [low, high] = std::minmax(Places().front(), Places().back());
  const float end = std::clamp(place, low, high), view = Along(RectTransform::Of(*Object().Parent()).Size());
  return end + std::copysign(view * (1 - 1 / (std::abs(place - end) * 0.55f / view + 1)), place - end);
}

void PageTurner::OnDrag(const PointerEvent& event) {
  if (!active || !IsInitialized()) return;
  const float pixels = Along(event.delta), unitsPerPixel = 1 / Object().FindAbove<Canvas>()->ScaleFactor();
  // After a change of direction only the way since then counts, so the release follows the last
  // movement.
  if ((pixels < 0) != (deltaMove < 0)) deltaMove = 0;
  realDelta += pixels;
  // Computed from the start of the drag, so the damping isn't applied again to places already
  // damped.
  const float place = WithRubberBand(startPoint + realDelta * unitsPerPixel);
  deltaMove += (place - Place()) / unitsPerPixel;
  imaginaryDelta = place - startPoint;
  SetPlace(place);
  OnGoImaginary(PageUnderDrag());
}

void PageTurner::OnEndDrag(const PointerEvent&) {
  if (!IsInitialized()) return;
  if (verisonOfDrag == DragVersion::OneByOne) {
    // Forward() turns the sign towards later steps: 80 pixels to the left in a row that begins at
    // the left give -80 * -1 > 0, the next page.
    if (std::abs(deltaMove) > PixesDeltaToStep) Turn(deltaMove * Forward() > 0 ? 1 : -1);
    // If the turn was refused at either end, this brings the strip back.
    if (side == Side2Move::no && std::abs(deltaMove) >= 1) MoveToPage(curStep);
    return;
  }
  const float seconds = std::max(static_cast<float>(GameTime() - startDragTime), 0.001f);
  // For Long this is a number of pages: 400 pixels in 0.25 seconds are 1600 a second, and 1600 /
  // 800 = 2. The fraction is cut off below. For Inertial it is the distance of a frame.
  const float fling = deltaMove / seconds / (verisonOfDrag == DragVersion::Long ? DragEndPowerCoef : 30);
  if (verisonOfDrag == DragVersion::Nearest || seconds >= DragEndMaxTime || std::abs(fling) <= 0.25f)
    return CheckIfOutOfBorder();
  if (verisonOfDrag == DragVersion::Long) return MoveToPage(curStep + static_cast<int>(fling * Forward()));
  curPower = fling;
}

void PageTurner::OnLateUpdate() {
  if (std::abs(curPower) <= 0.5f) return;
  curPower *= friction;
  const std::size_t end = std::clamp<std::size_t>(std::max(stepsCount, 1) - 1, 0, Places().size() - 1);
  const auto &first = Places(HoldPosition::fisrt), &last = Places(HoldPosition::last);
  const float firstBound = BeginsAtRight() ? std::min(first[0], last[0]) : std::max(first[0], last[0]);
  // Of the two resting places of the last step, the one that forward movement meets first.
  const float lastBound = Forward() > 0 ? std::min(first[end], last[end]) : std::max(first[end], last[end]);
  const float wanted = Place() + curPower;
  // Multiplying by Forward() lets one comparison serve both directions.
  const bool isBefore = (wanted - firstBound) * Forward() < 0,
             isBeyond = (wanted - lastBound) * Forward() > 0;
  if (isBefore || isBeyond) curHoldPosition = isBefore ? HoldPosition::fisrt : HoldPosition::last;
  SetPlace(isBefore ? firstBound : isBeyond ? lastBound : wanted);
  // Read after the hold is set, because the nearest page is sought among that hold's places.
  curStep = NearestPage(Place());
  OnGoToPage(curStep, false);
  // Coasts on until it meets a bound or slows below 1.6 units a frame, then settles on the nearest
  // page.
  if (!isBefore && !isBeyond && std::abs(curPower) >= 1.6f) return;
  curPower = 0;
  MoveToPage(curStep);
}

// --- Sliding pages

DESCRIBE(PageSide) { BASE(Component); }

void PageSide::Slide(float way, float unitsPerSecond, Vestra::Callback<> onMoveEnd) {
  if (endPoint) return;
  // Measured from the present position, so a page has to be put in place before it slides.
  endPoint = Object().LocalPosition().x + way;
  speed = unitsPerSecond;
  OnMoveEnd = std::move(onMoveEnd);
}

void PageSide::OnUpdate() {
  if (!endPoint) return;
  const Vector3 at = Object().LocalPosition();
  const float left = *endPoint - at.x, step = speed * FrameStep();
  // The clamp prevents overshooting. It needs a step that isn't negative, and therefore such a
  // speed.
  Object().SetLocalPosition({at.x + std::clamp(left, -step, step), at.y, 0});
  if (std::abs(left) > step) return;
  // Cleared before the callback, so that this can start another slide.
  endPoint.reset();
  OnMoveEnd();
}

DESCRIBE(PageContainer) {
  BASE(Component);
  FIELDS(speed, width);
  OPERATIONS(OnLeftClick, OnRightClick);
}

void PageContainer::OnWake() {
  pages = Object().FindAllBelow<PageSide>(Inactive::Include);
  for (const Ref<PageSide>& page : pages) page->Object().SetActive(page == pages.front());
}

void PageContainer::Turn(int direction) {
  const int next = currentPage + direction;
  // Both ends stop the turn rather than wrap round. Refusing while pages move also keeps Slide
  // from being refused halfway through an exchange.
  if (isAnimating || next < 0 || next >= std::ssize(pages)) return;
  isAnimating = true;
  const Ref<PageSide> leaving = pages[std::exchange(currentPage, next)], coming = pages[next];
  leaving->Slide(direction * width, speed, {leaving, [leaving] { leaving->Object().SetActive(false); }});
  // With a width of 50, a right click starts the coming page at -50 and slides it by 50 to 0,
  // while the other leaves by the same distance.
  coming->Object().SetLocalPosition({-direction * width, 0, 0});
  coming->Object().SetActive(true);
  coming->Slide(direction * width, speed, {this, [this] { isAnimating = false; }});
}

}  // namespace Ostrel
