#include "merge/guide/guide_hand.h"

#include "merge/board/board_messages.h"
#include "merge/city_link.h"
#include "platform/draw/world/camera.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "platform/ui/canvas.h"
#include "scene/localized_text.h"
#include "scene/text_binding.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuideHandClick) {
  BASE(Component);
  FIELDS(_imageHand, _hand);
}
DESCRIBE(GuideHandClickAnim) {
  BASE(Component);
  FIELDS(_hand);
}
DESCRIBE(GuideHandMerge) {
  BASE(Component);
  FIELDS(_hand);
}
DESCRIBE(GuideHandAnimation) {
  BASE(Component);
  FIELDS(animRectTransform, animationType, animations);
}
DESCRIBE(GuideDialog) {
  BASE(Component);
  FIELDS(_text, _buttonOK, _bgButton, ContentBG, leftList, rightList, _uiView);
}
DESCRIBE(GuideDialogInventoryEmpty) {
  BASE(Component);
  FIELDS(_uiView);
}

namespace {

SignalStream ScreenChanges() {
  const auto screens = ScreenController::Instance;
  return Merge(Receive<UIViewPush>().Signal(), Receive<UIViewPop>().Signal(), CityLink::WindowOpens(),
               CityLink::LastWindowCloses(), screens ? screens->ScreenState().Changes().Signal() : Silent());
}

SignalStream Distractions() {
  return Merge(ScreenChanges(), Receive<ItemBeginMove>().Signal(), Receive<ItemOnTheMove>().Signal());
}

Vector2 PixelOf(const SceneObject& object) {
  if (const auto canvas = Canvas::Around(object)) return canvas->ToScreen(object.Position());
  return Camera::Main()->WorldToScreen(object.Position()).XY();
}

Rect AreaOfWords(const Text& text) {
  const Canvas& canvas = *Canvas::Around(text.Object());
  const RectTransform& rect = *RectTransform::In(text.Object());
  const RectTransform::Corners corners = rect.WorldCorners();
  const Vector2 low = canvas.ToScreen(corners.bottomLeft), high = canvas.ToScreen(corners.topRight);
  float left = rect.Width(), right = 0;
  for (const TextLayout::Line& line : text.Layout().Lines()) {
    left = std::min(left, line.x);
    right = std::max(right, line.x + line.width);
  }
  if (right <= left) return {};
  const Rect room = Rect::Between(low, high);
  const float unit = room.width / rect.Width(), height = text.Layout().Needed().y * unit;
  return {room.x + left * unit, room.Center().y - height / 2, (right - left) * unit, height};
}

void Pulse(SceneObject& hand) {
  Sequence()
      .Append(ScaleTo(hand, 0.8f, 0.25f).Repeated(2, Loop::ThereAndBack))
      .AppendPause(0.75f)
      .Repeated(kEndless);
}

}  // namespace

void GuideHandClick::Spawn(SceneObject& trans, HandOptions options) {
  if (const auto original = GetHandTemplate(); original && !_instance)
    _instance = Instantiate(*original).Find<GuideHandClick>();
  if (!_instance) return;
  GuideHandClick& self = *_instance;
  self._target = trans;
  self.options_ = std::move(options);
  self.moved_ = 0;
  StopTweens(self._hand);
  self._hand->SetLocalScale(Vector3::One);
  self._hand->SetLocalRotation(
      Quaternion::Euler({0, self.options_.isFlip ? 180.0f : 0, self.options_.angle}));
  if (self.options_.moveTo) {
    Animate(self._hand, 0.0f, 1.0f, 1, [hand = &self](float share) { hand->moved_ = share; })
        .Eased(Curve::Soft())
        .Repeated(kEndless);
  } else {
    Pulse(*self._hand);
  }
  self.OnLateUpdate();
}

void GuideHandClick::Despawn() {
  if (const auto hand = std::exchange(_instance, nullptr)) {
    hand->Object().SetActive(false);
    hand->Object().Destroy();
  }
}

Vector2 GuideHandClick::GetCityScreenPercent(const SceneObject& object) {
  return PixelOf(object) / Canvas::Screen();
}

void GuideHandClick::OnEnable() {
  Distractions().Subscribe(TiesWhileActive(), [] { Despawn(); });
  _imageHand->SetAlpha(0);
  FadeTo(*_imageHand, 1, 0.25f);
}

void GuideHandClick::OnLateUpdate() {
  if (!_target) return;
  if (!_target->IsActive()) return Despawn();
  const Vector2 target = PixelOf(*_target);
  const float unit = Object().Find<Canvas>()->ScaleFactor();
  const Vector2 start = BesideWords(target + options_.offset * unit);
  _hand->SetPosition(options_.moveTo ? Lerp(start, BesideWords(target + *options_.moveTo * unit), moved_)
                                     : start);
}

// As far aside that the hand covers none of the button's words, unless they are so long that it would no
// longer point at them.
Vector2 GuideHandClick::BesideWords(Vector2 pixel) const {
  if (!Canvas::Around(*_target)) return pixel;  // on the map
  const float unit = Object().Find<Canvas>()->ScaleFactor(), gap = 12 * unit, reach = 120 * unit;
  constexpr float drawn = 0.8f;  // of the picture
  const SceneObject& picture = _imageHand->Object();
  const Vector2 palm = (_hand->LocalRotation() * picture.LocalPosition()).XY() * unit;
  const Rect hand = Rect::Around(pixel + palm, RectTransform::In(picture)->Size() * drawn * unit);
  float aside = 0;
  const auto button = _target->FindAbove<Button>();
  for (const Ref<Text>& text : (button ? button->Object() : *_target).FindAllBelow<Text>()) {
    const Rect words = AreaOfWords(*text);
    const float way = palm.x > 0 ? words.Right() - hand.x : hand.Right() - words.x;
    if (hand.Overlaps(words) && way < reach) aside = std::max(aside, way + gap);
  }
  return pixel + Vector2{palm.x > 0 ? aside : -aside, 0};
}

void GuideHandClickAnim::OnWake() { Pulse(*_hand); }

void GuideHandMerge::Spawn(const SceneObject& from, const SceneObject& to) {
  Despawn();
  GuideHandClick::Despawn();  // one hand at a time
  const auto original = Template::Load("Tutorial/GuideHandMerge");
  if (!original) return;
  _instance = Instantiate(*original).Find<GuideHandMerge>();
  GuideHandMerge& self = *_instance;
  self.from_ = from;
  self.to_ = to;
  Distractions().Subscribe(self, [] { Despawn(); });
  Image& picture = *self._hand;
  SceneObject& hand = *picture.Object().Parent();
  picture.SetAlpha(0);
  hand.SetLocalScale(Vector3::One * 1.1f);
  Sequence()
      .Append(FadeTo(picture, 1, 0.2f))
      .Append(ScaleTo(hand, 1, 0.25f))
      .Append(Animate(self, 0.0f, 1.0f, 1, [shown = &self](float share) { shown->moved_ = share; }))
      .Append(ScaleTo(hand, 1.1f, 0.25f))
      .AppendPause(0.15f)
      .Append(FadeTo(picture, 0, 0.3f))
      .AppendPause(1)
      .Repeated(kEndless)
      .Unscaled()
      .OwnedBy(self);
  self.OnLateUpdate();
}

// The board moves when the window changes its size.
void GuideHandMerge::OnLateUpdate() {
  if (from_ && to_) _hand->Object().Parent()->SetPosition(Lerp(PixelOf(*from_), PixelOf(*to_), moved_));
}

void GuideHandMerge::Despawn() {
  if (const auto hand = std::exchange(_instance, nullptr)) hand->Object().Destroy();
}

void GuideHandAnimation::OnEnable() {
  originalPos = animRectTransform->LocalPosition();
  if (animationType == "循环上下移动") LoopUpAndDown();
  if (animationType == "3秒上下移动") After3sUpAndDown().WhileActive(this);
}

void GuideHandAnimation::LoopUpAndDown() {
  MoveLocalYTo(*animRectTransform, originalPos.y + 20, 1).Eased(Curve::Soft()).Repeated(kEndless);
}

Task<> GuideHandAnimation::After3sUpAndDown() {
  LoopUpAndDown();
  co_await Seconds(3);
  Object().SetActive(false);
}

void GuideHandAnimation::OnDisable() {
  StopTweens(animRectTransform);
  animRectTransform->SetLocalPosition(originalPos);
}

void GuideDialog::Say(std::string_view i2Term, DialogOptions options) {
  const auto dialog = UIViewController::GetView<GuideDialog>("GuideDialog");
  if (!dialog || i2Term.empty()) return;
  dialog->_i2Terms.clear();
  dialog->Show(i2Term, options);
}

void GuideDialog::Say(std::vector<std::string> i2Terms) {
  const auto dialog = UIViewController::GetView<GuideDialog>("GuideDialog");
  if (!dialog) return;
  dialog->_i2Terms = std::move(i2Terms);
  dialog->Next();
}

void GuideDialog::Hide() {
  if (const auto dialog = UIViewController::CheckView<GuideDialog>("GuideDialog")) dialog->_uiView->Hide();
}

void GuideDialog::OnWake() {
  for (const auto& button : {_buttonOK, _bgButton, ContentBG->Find<Button>()}) {
    button->OnClick.Add(this, [this] {
      Next();
      _subjectOk.Send({});
    });
  }
}

void GuideDialog::OnEnable() {
  ScreenChanges().Subscribe(TiesWhileActive(), [this] { _uiView->Hide(); });
}

void GuideDialog::Next() {
  if (_i2Terms.empty()) return _uiView->Hide();
  Show(_i2Terms.front(), {});
  _i2Terms.erase(_i2Terms.begin());
}

void GuideDialog::Show(std::string_view i2Term, DialogOptions options) {
  Object().MoveLast();  // before the window that it speaks of
  _uiView->Show();
  if (AppUtils::I2Format(i2Term) != _text->GetText()) AppUtils::I2FormatAnimation(_text, i2Term);
  ContentBG->SetLocalPosition({0, i2Term == "TUTORIAL_GoToLobby" ? 190 : options.posY});
  _bgButton->Object().SetActive(options.clickBG);
  // On the board it lies over items that he may want.
  ContentBG->Find<Image>()->SetTouchTarget(ScreenController::Instance->ScreenState().Get() !=
                                           ScreenState::MissionGame);
  for (const auto& left : leftList) left->SetActive(!options.isRight);
  for (const auto& right : rightList) right->SetActive(options.isRight);
}

void GuideDialogInventoryEmpty::OnEnable() {
  Merge(ScreenChanges(), After(2.5f)).Subscribe(TiesWhileActive(), [this] { _uiView->Hide(); });
}

}  // namespace Vestra
