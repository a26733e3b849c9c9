#pragma once

#include "city/config/resource.h"
#include "core/results/callback.h"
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

  void PlayUE(Vestra::Callback<> complete);  // never complete without an animator
  void OnAppeared() { std::exchange(_completeUEAction, {})(); }

 private:
  void ShowIcon(const ResourceType& type);

  platform::Ref<platform::Text> count;
  platform::Ref<platform::Image> img;
  platform::Ref<platform::SceneObject> bg;
  Vestra::Callback<> _completeUEAction;
};

}  // namespace Ostrel
