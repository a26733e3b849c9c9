#pragma once

#include <string>
#include <vector>

#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/localize.h"
#include "platform/ui/graphics/text.h"

// What the title shows while the merge game loads.
namespace Vestra {

// Covers the change of scenes: it stays until the lobby's map stands.
class StartGameCanvas final : public platform::Component {
 public:
  static void Describe(platform::Description<StartGameCanvas>);
  static inline platform::Ref<StartGameCanvas> Instance;

  void TryDestroy() { Object().Destroy(); }

 private:
  void OnWake() override;
};

// One text after the other; the last one stays.
class TextLoad final : public platform::Component {
 public:
  static void Describe(platform::Description<TextLoad>);

 private:
  void OnStart() override;
  platform::Task<> ShowNext();

  float _interval = 2;  // seconds
  std::vector<std::string> _terms;
  platform::Ref<platform::Text> _text;
  int _index = 0;
};

// The logo is another picture in each language.
class GameTitleLogoLocalize final : public platform::Component {
 public:
  static void Describe(platform::Description<GameTitleLogoLocalize>);

 private:
  void OnEnable() override;
  void OnDisable() override;
  void Apply();
  void Release();

  platform::Ref<platform::Localize> _localize;  // names it: "logo_english[...]"
  platform::Ref<platform::Image> _image;
  platform::Ptr<platform::Sprite> _origin;
};

}  // namespace Vestra
