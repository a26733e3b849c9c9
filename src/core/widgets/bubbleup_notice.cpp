#include "core/widgets/bubbleup_notice.h"

#include <algorithm>

#include "platform/device/services.h"
#include "platform/draw/text/reading.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/layout/layout.h"
#include "scene/fades.h"

namespace Vestra {

using namespace platform;

DESCRIBE(BubbleupNoticeItemView) {
  BASE(Component);
  FIELD(_images).Named("images");
  FIELD(_text).Named("text");
  OPERATIONS(Test_RegistImages);
}
DESCRIBE(BubbleupNoticeView) {
  BASE(Component);
  OPERATIONS(Test_Toast);
}

// --- A line

void BubbleupNoticeItemView::Set(std::string text) { _text->SetText(std::move(text)); }

bool BubbleupNoticeItemView::Says(std::string_view text) const { return _text->GetText() == text; }

Task<> BubbleupNoticeItemView::Fade(bool onOff, float duration) {
  IsAlive = onOff;
  if (!onOff) SetFadeTimer({});
  for (const Ref<Image>& image : _images) AppCommonUtils::FadeForce(image, onOff, duration).OwnedBy(this);
  co_await AppCommonUtils::Fade(_text, onOff, duration);
}

Task<> BubbleupNoticeItemView::Move(Vector3 pos, float duration) {
  co_await MoveLocalTo(Object(), pos, duration).Ended();
}

void BubbleupNoticeItemView::SetFadeTimer(Ptr<Tie> timer) {
  if (_timer) _timer->Cut();
  _timer = std::move(timer);
}

void BubbleupNoticeItemView::Kill() {
  const auto hide = [](Graphic& graphic) {
    StopTweens(graphic);
    graphic.Object().SetActive(false);
  };
  hide(*_text);
  for (const Ref<Image>& image : _images) hide(*image);
  StopTweens(Object());
  SetFadeTimer({});
  IsAlive = false;
}

void BubbleupNoticeItemView::Test_RegistImages() {
  _images = Object().FindAllBelow<Image>(Inactive::Include);
}

// --- The view

ToastData BubbleupNoticeView::Toast(std::string text, Vector3 addPos) {
  if (Instance) return {*Instance, std::move(text), addPos};
  ToastUtils::Show(text);
  return {};
}

void BubbleupNoticeView::OnWake() {
  _toastItems = Object().FindAllBelow<BubbleupNoticeItemView>(Inactive::Include);
  if (_toastItems.empty()) Raise("{} has no lines for notices", LogName());
  Instance = *this;
  for (const Ref<BubbleupNoticeItemView>& line : _toastItems) line->Kill();
}

void BubbleupNoticeView::OnDisable() {
  for (const Ref<BubbleupNoticeItemView>& line : _toastItems) line->Kill();
  _liveToasts.clear();
}

// The layout sets the lines once; from then on they move freely.
void BubbleupNoticeView::FindPlaces() {
  RebuildLayout();
  for (const Ref<BubbleupNoticeItemView>& line : _toastItems)
    posList.push_back(line->Object().LocalPosition());
  if (const Ref<VerticalGroup> layout = Object().FindBelow<VerticalGroup>(Inactive::Include)) {
    layout->SetEnabled(false);
  }
}

void BubbleupNoticeView::Test_Toast() {
  ++index;
  Toast(Format("{0}_{0}asdf", index));
}

void BubbleupNoticeView::Inc(std::string text, Vector3 addPos) {
  Object().SetLocalScale(Vector3::One);
  Object().SetActive(true);
  if (posList.empty()) FindPlaces();
  if (!_liveToasts.empty() && _liveToasts.back()->Says(text)) return DismissLater(*_liveToasts.back());
  BubbleupNoticeItemView& line = TakeFreeLine();

  line.Object().SetActive(true);
  StopTweens(line.Object());
  line.Object().SetLocalPosition(posList[0] + addPos);
  line.Set(std::move(text));
  line.Fade(true, FadeTime).OwnedBy(line);
  DismissLater(line);
  _liveToasts.push_back(line);
  MoveOthersOn(addPos);
}

void BubbleupNoticeView::DismissLater(BubbleupNoticeItemView& line) {
  const float seconds = SecondsToRead(line.Object().FindBelow<Text>(Inactive::Include)->GetText(), Duration);
  line.SetFadeTimer(InSeconds(seconds, this, [this, line = Ref(line)] { Dismiss(*line); }));
}

bool BubbleupNoticeView::IsLive(const BubbleupNoticeItemView& line) const {
  return std::ranges::any_of(_liveToasts, [&](const auto& live) { return live.Get() == &line; });
}

// One line is always on its way out or free, so the oldest notice goes when all the others stand.
BubbleupNoticeItemView& BubbleupNoticeView::TakeFreeLine() {
  if (!_liveToasts.empty() && _liveToasts.size() + 1 >= _toastItems.size()) Dismiss(*_liveToasts.front());
  return **std::ranges::find_if(_toastItems,
                                [this](const auto& line) { return !line->IsAlive && !IsLive(*line); });
}

// How far a long text makes a notice reach below its place.
static float OverhangOf(const BubbleupNoticeItemView& line) {
  return RectTransform::Of(line.Object().FindBelow<Image>(Inactive::Include)->Object()).Height() -
         RectTransform::Of(line.Object()).Height();
}

void BubbleupNoticeView::MoveOthersOn(const Vector3& addPos) {
  RebuildLayout();
  std::size_t place = 0;
  Vector3 lower = addPos;
  for (const Ref<BubbleupNoticeItemView>& line : _liveToasts | std::views::reverse) {
    if (place > 0) line->Move(posList[place] + lower, MoveTime).OwnedBy(line);
    ++place;
    lower.y -= OverhangOf(*line);
  }
}

void BubbleupNoticeView::Dismiss(BubbleupNoticeItemView& line) {
  std::erase_if(_liveToasts, [&](const auto& live) { return live.Get() == &line; });
  line.Fade(false, FadeTime).OwnedBy(line);
}

void ToastUtils::Show(std::string_view toastText) {
  if (const Ref<Services> services = Services::Instance()) services->device->ShowToast(toastText);
}

}  // namespace Vestra
