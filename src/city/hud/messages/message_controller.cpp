/*
 * Makes messages from prefabs, places them over the map or on a canvas, and hands each to Stack.
 * That tells the earlier ones to close, sets a message that follows within 70 milliseconds below
 * the last, and moves those it overlaps upwards. currentMessages keeps the order of arrival; a
 * closing message stays in it until it is destroyed and the next CloseAll drops it. Without a
 * prefab the result is empty and the others stay open.
 */
#include "city/hud/messages/message_controller.h"

#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/profile/event_manager.h"
#include "city/profile/profile_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

using namespace platform;

namespace {

template <class T>
Ref<T> MakeMessage(MessagesType type, SceneObject& parent) {
  // The prefab is found by the text of its type, so the two must change together.
  const Ref<SceneObject> made = ResourcesManagerExt::TryInstantiatePrefab(
      *ResourcesManager::Instance, "Prefabs/Messages/" + ToText(type), &parent, true);
  return made ? made->Find<T>() : Ref<T>();
}

Vector2 InScreenBounds(Vector2 pixel, Vector2 size) {
  // Takes the pixel as the centre: on a screen 1000 wide, a message of 200 keeps between 100 and
  // 900.
  return Max(size / 2, Min(pixel, Canvas::Screen() - size / 2));
}

}  // namespace

DESCRIBE(AwardColor) { FIELDS(awardType, colorText, colorOutLine, colorShadow); }

DESCRIBE(MessageColorsContainer) {
  BASE(Component);
  FIELD(AwardColors);
}

DESCRIBE(MessageController) { BASE(Component); }

void MessageController::OnWake() {
  SingletonBehaviour::OnWake();
  AwardColors = Object().Find<MessageColorsContainer>()->AwardColors;
}

void MessageController::Init() {
  // Init may run again without CloseAll being added twice.
  if (!std::exchange(isInited, true)) TheEvents().OnFillShop.Add(this, &MessageController::CloseAll);
}

AwardColor MessageController::GetColorByType(AwardType type) const {
  const auto found = std::ranges::find(AwardColors, type, &AwardColor::awardType);
  // A type without an entry gets a default colour instead of an error.
  return found == AwardColors.end() ? AwardColor() : *found;
}

Ref<MessageBase> MessageController::DoMapMessage(MessagesType type, const Vector3& position) {
  const auto message = MakeMessage<MessageBase>(type, *TheMap().Awards);
  if (!message) return {};
  // Set before Stack, which measures the message where it stands and may move it.
  message->Object().SetPosition(position);
  Stack(*message);
  return message;
}

Ref<SimpleCanvasMessage> MessageController::DoCanvasOneLineMessage(const Vector3& worldPosition) {
  const auto message =
      MakeMessage<SimpleCanvasMessage>(MessagesType::simpleCanvas, UIController::Instance->Canvas->Object());
  if (!message) return {};
  message->Init(worldPosition);
  Stack(*message);
  return message;
}

Ref<SimpleCanvasMessage> MessageController::DoCanvasMessage(const Vector3& canvasPosition) {
  const auto message = DoCanvasOneLineMessage(MapUtils::MakeWorldFromCanvas(canvasPosition));
  if (!message) return {};
  message->label->SetWrap(true);
  message->label->Object().FindOrAdd<SizeFitter>().SetFit(Fit::Off, Fit::Preferred);
  return message;
}

Ref<PictureCanvasMessage> MessageController::DoCanvasPictureMessageWorldPosition(const Vector3& position) {
  const auto message =
      MakeMessage<PictureCanvasMessage>(MessagesType::withCanvasPicture, UIController::FrontUI());
  if (!message) return {};
  const Ref<Canvas> canvas = Canvas::Around(message->Object());
  // Size is in units of the canvas, while the bounds are in pixels.
  const Vector2 size = message->GetRectTransform().Size() * canvas->ScaleFactor();
  message->Object().SetPosition(canvas->FromScreen(InScreenBounds(canvas->ToScreen(position), size)));
  Stack(*message);
  return message;
}

Ref<PictureCanvasMessage> MessageController::DoCanvasPictureMessageMousePosition(Vector2 position) {
  const auto message =
      MakeMessage<PictureCanvasMessage>(MessagesType::withCanvasPicture, UIController::FrontUI());
  if (!message) return {};
  const Ref<Canvas> canvas = Canvas::Around(message->Object());
  RectTransform& content = message->GetRectTransform();
  // The position is a pixel already, so it is converted just once, on the way back.
  content.Object().SetPosition(
      canvas->FromScreen(InScreenBounds(position, content.Size() * canvas->ScaleFactor())));
  Stack(*message);
  return message;
}

void MessageController::Stack(MessageBase& message) {
  constexpr TimeSpan oneMoment = TimeSpan::Milliseconds(70);
  // This also drops destroyed messages, so that back() below is a living one.
  CloseAll();
  if (!currentMessages.empty() && DateTime::Now() - currentMessages.back()->AppearanceTime < oneMoment) {
    const RectTransform& above = currentMessages.back()->GetRectTransform();
    // With heights of 40, three in quick succession stand at 0, -40 and -80.
    message.GetRectTransform().SetAnchoredPosition(above.AnchoredPosition() + Vector2::Down * above.Height());
  }
  // Before the message joins the list, or it would overlap itself and be moved.
  MakeRoomFor(message);
  currentMessages.push_back(message);
}

// Pictures stay when others come: they move up, so that each can be read.
void MessageController::MakeRoomFor(const MessageBase& message) {
  const SceneObject& space = *message.Object().Parent();
  Rect taken = message.GetRectTransform().RectIn(space);
  // Newest first, so that each push passes on: a message at 0 to 50 lifts one at 30 to 80 by 20,
  // and that one, now at 50 to 100, lifts one at 60 to 110 by 40.
  for (const Ref<MessageBase>& older : currentMessages | std::views::reverse) {
    // Under another parent, positions are not comparable.
    if (older->Object().Parent() != &space) continue;
    const Rect place = older->GetRectTransform().RectIn(space);
    if (!place.Overlaps(taken)) continue;
    const Vector2 up(0, taken.Top() - place.y);
    older->Object().SetLocalPosition(older->Object().LocalPosition().XY() + up);
    taken = place.Moved(up);
  }
}

void MessageController::CloseAll() {
  std::erase_if(currentMessages, [](const Ref<MessageBase>& message) { return !message; });
  // One that is still closing is told again, so PlayClose has to bear repeated calls.
  for (const Ref<MessageBase>& message : currentMessages) message->PlayClose();
}

}  // namespace Ostrel
