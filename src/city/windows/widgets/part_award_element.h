#pragma once

#include "city/config/resource.h"
#include "city/windows/widgets/appearance.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Image;
class Template;
class Text;
}  // namespace platform

namespace Vestra {
enum class ItemType;
}

namespace Ostrel {

ENUM(RewardTemplateType, Promotion, Horizontal, Simple);

// One award in a window of awards.
class PartAwardElement final : public platform::Component {
 public:
  static void Describe(platform::Description<PartAwardElement>);
  static platform::Ptr<platform::Template> GetPrefab(RewardTemplateType type);

  void Init(const Resource& award, bool needBg);
  void Init(const ResourceRate& resourceRate);
  void Init(char bingoLetter);
  void Init(Vestra::ItemType itemType, bool needBg, int num);  // of the merge game
  void ResetAlpha();

  void PlayUE(Vestra::Callback<> complete) { appearance_.Play(Object(), std::move(complete)); }
  void OnAppeared() { appearance_.End(); }

 private:
  void ShowIcon(const ResourceType& type);

  platform::Ref<platform::Text> count;
  platform::Ref<platform::Image> img;
  platform::Ref<platform::SceneObject> bg;
  Appearance appearance_;
};

}  // namespace Ostrel
