/*
 * Runs the life of a floating message from waking to destruction. A text message waits for a
 * reading time worked out from its text and then triggers the closing animation, while a picture
 * message rises, fades and destroys itself by its own clock. The static creators ask
 * MessageController for the object, fill it in when they have content for it, and hand back an
 * empty reference when the controller gives none.
 */
#include "city/hud/messages/messages.h"

#include "city/config/languages/localization.h"
#include "city/config/resource.h"
#include "city/hud/effects/tween_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/map_places.h"
#include "city/hud/messages/message_controller.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/text/reading.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

namespace {

// Experience has a text of its own without a sign, so add has no effect on it. Other types build
// the key from their name: one that NameOf calls money would look up #money_VALUE.
std::string ResourceMessageText(const Resource& res, bool add) {
  if (res.Type == AwardType::experience) return Localization::LocEx("#BONUS_EXPERIENCE", res.Count());
  const std::string_view sign = add ? "+ " : "- ";
  if (res.Type == AwardType::item)
    return WithSign(sign, Localization::LocItem(res.ResourceType().Id.value_or(0), res.Count()));
  return WithSign(sign, Localization::LocEx(Format("#{}_VALUE", NameOf(res.Type)), res.Count()));
}

}  // namespace

DESCRIBE(MessageBase) {
  BASE(BaseScaleElement);
  FIELDS(img, label);
  OPERATIONS(OnAnimationEnd);
}

void MessageBase::OnWake() {
  canvasGroup = Object().FindBelow<CanvasGroup>(Inactive::Include);
  animator = Object().Find<Animator>();
  canvasGroup->SetAlpha(0);  // until its animation shows it
  // This call is virtual: PictureCanvasMessage overrides it with an empty body.
  Init(1);
  AppearanceTime = DateTime::Now();
}

// The event goes out first, so its listeners run before the base class does its own part of the
// destruction.
void MessageBase::OnDestroy() {
  OnBeforeDestroy();
  BaseScaleElement::OnDestroy();
}

// Holds only after OnWake, which finds the canvas group.
RectTransform& MessageBase::GetRectTransform() const { return RectTransform::Of(canvasGroup->Object()); }

void MessageBase::PlayClose() {
  // An animator already in the closing state gets no second trigger. Without an animator nothing
  // happens.
  if (animator && !animator->IsIn(KEY_CLOSE)) animator->SetTrigger(KEY_CLOSE);
}

void MessageBase::OnAnimationEnd() { Object().Destroy(); }

DESCRIBE(SimpleMessage) { BASE(MessageBase); }

Ref<SimpleMessage> SimpleMessage::Create(const SceneObject& tr, std::string txt, const Color& color) {
  const Ref<SimpleMessage> message = MessageController::Instance->DoMessage<SimpleMessage>(tr);
  if (message) message->SetText(std::move(txt), color);
  return message;
}

void SimpleMessage::SetText(std::string text, const Color& color) {
  constexpr float leastSeconds = 2.2f;
  // The reading time must be taken before the text is moved into the label below.
  InSeconds(SecondsToRead(text, leastSeconds), this, [this] { PlayClose(); });
  label->SetColor(color);
  label->SetText(std::move(text));
}

DESCRIBE(SimpleCanvasMessage) { BASE(SimpleMessage); }

void SimpleCanvasMessage::Init(const Vector3& target) {
  targetPosition = target;
  // Places the message at once instead of leaving it elsewhere until the next late update.
  OnLateUpdate();
}

void SimpleCanvasMessage::OnLateUpdate() { StandOverMapPoint(Object(), targetPosition); }

DESCRIBE(PictureMessage) {
  BASE(MessageBase);
  FIELDS(Duration, UpSpeed);
}

void PictureMessage::OnWake() {
  MessageBase::OnWake();
  // Undoes the zero set by the base class, since the fade below starts from full visibility.
  canvasGroup->SetAlpha(1);
  // The cubic ease keeps the picture clear at first: halfway through, only 0.5 cubed, or 0.125, of
  // the fade is done.
  TweenController::Instance->AddTween(FadeTo(*canvasGroup, 0, Duration).Eased(Ease::InCubic), Object());
}

void PictureMessage::OnUpdate() {
  currentLifeTime += FrameStep();
  if (currentLifeTime > Duration) Object().Destroy();
  // Scaling by the frame step makes the speed independent of the frame rate: at 50 a second, a
  // step of 0.02 seconds lifts it by 1.
  Object().SetLocalPosition(Object().LocalPosition().XY() + Vector2::Up * (UpSpeed * FrameStep()));
}

void PictureMessage::SetInfo(std::string text, const Resource& res) {
  const AwardColor colors = MessageController::Instance->GetColorByType(res.Type);
  label->SetText(std::move(text));
  label->SetColor(colors.colorText);
  for (const Ref<ShadowEffect>& effect : label->Object().FindAll<ShadowEffect>()) {
    // The search returns outlines as ShadowEffect too, so the cast decides which of the two
    // colours each one gets.
    effect->SetColor(dynamic_cast<OutlineEffect*>(&*effect) ? colors.colorOutLine : colors.colorShadow);
  }
  IconsManager::Instance->SetResourceToIcon(*img, res);
  if (res.Type != AwardType::item) Duration = 5;
}

DESCRIBE(PictureCanvasMessage) { BASE(PictureMessage); }

Ref<PictureCanvasMessage> PictureCanvasMessage::CreateResourseMsg(const Resource& res, bool add,
                                                                  std::optional<Vector3> position) {
  const Ref<PictureCanvasMessage> message = CreateResourseMsg(position);
  if (message) message->SetInfo(ResourceMessageText(res, add), res);
  return message;
}

Ref<PictureCanvasMessage> PictureCanvasMessage::CreateResourseMsg(std::optional<Vector3> position) {
  MessageController& messages = *MessageController::Instance;
  // The two branches take different coordinates: a point in the world, or the pointer's place at
  // the moment of the call.
  return position ? messages.DoCanvasPictureMessageWorldPosition(*position)
                  : messages.DoCanvasPictureMessageMousePosition(Input::PointerPosition());
}

}  // namespace Ostrel
