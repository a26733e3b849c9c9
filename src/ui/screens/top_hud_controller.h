#pragma once

#include <map>
#include <string>

#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/object/ordered_map.h"
#include "ui/screens/screen_controller.h"
#include "ui/screens/top_hud_view.h"
#include "ui/screens/top_ui_type.h"

namespace platform {
class RectTransform;
}

namespace Vestra {

// The bar at the top of a board: level, energy, coins, jewels and the shop. Whoever covers the board says
// under a key which of them stay, and the newest key counts. In the lobby there is no bar.
class TopHudController final : public platform::Component {
 public:
  static void Describe(platform::Description<TopHudController>);
  static inline platform::Ref<TopHudController> Instance;
  using TopUIType = Vestra::TopUIType;

  static constexpr float ShowDuration = 0.3f, HideDuration = 0.3f, ShowDelay = 0.15f;  // seconds

  void Push(const std::string& key, TopUIType type);  // a known key keeps its place
  void Pop(const std::string& key);
  int GetCount() const { return static_cast<int>(uiStack.size()); }
  bool ContainsKey(const std::string& key) const { return uiStack.contains(key); }
  void SetView(TopUIType type, bool hasDelay);
  void Hide(float duration);
  void Show(float duration);

 private:
  using TopHudDict = std::map<TopUIType, platform::Ref<TopHudView>>;

  void OnInjected() override;
  void Apply(TopUIType type, bool hasDelay);
  platform::Task<> FadeGhost(TopUIType part);

  TopHudDict _topUIView;      // the parts,
  TopHudDict _topUIView_Sub;  // copies of them that fade away where they stood,
  TopHudDict _topUIPos;       // and their places in the row
  platform::Ref<platform::RectTransform> _topRectTransform;
  platform::Need<ScreenController> _screenController;
  platform::OrderedMap<std::string, TopUIType> uiStack;
  platform::Ptr<platform::Tie> frameObserve;
  TopUIType currentUIType = TopUIType::Empty;
};

}  // namespace Vestra
