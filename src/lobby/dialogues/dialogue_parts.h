#pragma once

#include <string>

#include "core/results/callback.h"
#include "lobby/dialogues/dialogue_types.h"
#include "platform/scenes/component.h"

namespace platform {
class Image;
class Sprite;
class Text;
}  // namespace platform

namespace Vestra {

// One of the three places where somebody stands. Who is silent is darker and a little smaller.
class DialogueCharacterView final : public platform::Component {
 public:
  static void Describe(platform::Description<DialogueCharacterView>);
  static constexpr float scaleValue = 0.93f;

  void Reset();
  void SetView(const std::string& actor, DialogueExpressionType expression);
  void SetColor(bool isMain);
  void SetScale(float value);
  void SetPivot(const platform::Ref<platform::Image>& image);
  void ChangeExpression();  // the old face fades into the one that is set next
  void SetNameTag(bool on);
  const std::string& GetCurrentTarget() const { return _currentTarget; }
  void Test_SetPivot();

 private:
  void SlideIn();

  platform::Ref<platform::Image> Img_Portrait, Img_PortraitSub, Img_Talk;
  platform::Ref<platform::Text> Text_Name;
  platform::Ref<platform::SceneObject> Go_NameTag;
  DialoguePosType dialoguePos = DialoguePosType::Left;
  float ExpressionTransitionSec = 0.3f;

  std::string _currentTarget;
  DialogueExpressionType _currentExpression = DialogueExpressionType::IDLE;
  float _currentColor = 1, _currentScale = 1;
  bool _isMain = false, _showAnimation = false;
};

// An answer of a choice.
class DialogueItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<DialogueItemView>);

  void SetView(GDEDialogueData& row, Callback<> onClick);
  void OnClickDialogueButton();

 private:
  platform::Ref<platform::Text> Text_Dialogue;
  Callback<> onClickEvnet;
  platform::Ref<GDEDialogueData> _data;
};

class DialoguePortraitView final : public platform::Component {
 public:
  static void Describe(platform::Description<DialoguePortraitView>);

  void SetSprite(platform::Ptr<platform::Sprite> sprite);
  void SetNativeSize();

 private:
  platform::Ref<platform::Image> Img_Portrait, Img_CompanyCard, Img_CookSticker, Img_BirthdayHat;
};

}  // namespace Vestra
