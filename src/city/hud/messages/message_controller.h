#pragma once

#include "city/config/configs_lib/enums.h"
#include "city/hud/messages/messages.h"
#include "core/results/singletons.h"

namespace Ostrel {

ENUM(MessagesType, simple, withPicture, withCanvasPicture, simpleCanvas, simpleCanvasDown);

struct AwardColor {
  static void Describe(platform::Description<AwardColor>);

  AwardType awardType = AwardType::money;
  platform::Color colorText = platform::Color::Clear, colorOutLine = platform::Color::Clear,
                  colorShadow = platform::Color::Clear;
};

class MessageColorsContainer final : public platform::Component {
 public:
  static void Describe(platform::Description<MessageColorsContainer>);
  std::vector<AwardColor> AwardColors;
};

// Makes the floating messages. A new one sends the older ones away, and those of one moment form a column.
// Each operation gives none when the template is missing.
class MessageController final : public Vestra::SingletonBehaviour<MessageController> {
 public:
  static void Describe(platform::Description<MessageController>);
  void Init();

  // On the map: a SimpleMessage or a PictureMessage.
  template <class T>
  platform::Ref<T> DoMessage(const platform::Vector3& position) {
    const auto message = DoMapMessage(
        std::is_same_v<T, PictureMessage> ? MessagesType::withPicture : MessagesType::simple, position);
    return message ? message->Object().template Find<T>() : platform::Ref<T>();
  }
  template <class T>
  platform::Ref<T> DoMessage(const platform::SceneObject& parent) {
    return DoMessage<T>(parent.Position());
  }

  platform::Ref<SimpleCanvasMessage> DoCanvasOneLineMessage(const platform::Vector3& worldPosition);
  platform::Ref<SimpleCanvasMessage> DoCanvasMessage(
      const platform::Vector3& canvasPosition);  // of several lines
  platform::Ref<PictureCanvasMessage> DoCanvasPictureMessageWorldPosition(const platform::Vector3& position);
  platform::Ref<PictureCanvasMessage> DoCanvasPictureMessageMousePosition(platform::Vector2 position);

  AwardColor GetColorByType(AwardType type) const;

 private:
  void OnWake() override;
  platform::Ref<MessageBase> DoMapMessage(MessagesType type, const platform::Vector3& position);
  void Stack(MessageBase& message);
  void MakeRoomFor(const MessageBase& message);
  void CloseAll();

  std::vector<AwardColor> AwardColors;
  std::vector<platform::Ref<MessageBase>> currentMessages;  // the oldest first
  bool isInited = false;
};

}  // namespace Ostrel
