#pragma once

#include "city/hud/panels/hud_state.h"
#include "core/results/callback.h"
#include "platform/scenes/component.h"

namespace Ostrel {

class HUDAnimElement;
class TooltipMessageController;

// What all HUDs share: two panels that make way for windows.
class HudBase : public platform::Component {
 public:
  static void Describe(platform::Description<HudBase>);

  virtual void Init();
  virtual void OnClose();  // when it is replaced, and again when it goes

  Ostrel::HudState HudState() const { return state_; }
  void SetState(Ostrel::HudState hudState);
  void CheckEditorModeChange();
  void MakeWay(bool isInHand);             // only the purse stays beside what the player moves or places
  virtual bool GoBack() { return false; }  // by the back key; false where there is nothing to go back to

  void OpenWarehouse() { OpenWarehouseCheat(); }
  static void OpenWarehouseCheat();

  platform::Ref<platform::SceneObject> TopPanel, BottomPanel;

 protected:
  using Elements = std::vector<platform::Ref<HUDAnimElement>>;

  void OnDestroy() override { OnClose(); }
  virtual void OnStateChange(Ostrel::HudState newHudState);
  // The callback comes when the slowest of them has arrived.
  void Appear(const Elements& elements, bool isAppear, Vestra::Callback<bool> endCallback);
  void UntilClose(platform::Ptr<platform::Tie> subscription) {
    whileOpen_.push_back(std::move(subscription));
  }
  bool MayShowBubbleAbout(std::string_view window) const;
  void ShowMailTooltip();

  platform::Ref<TooltipMessageController> mailTooltipMessageController;
  Elements AnimationElements;       // these leave for the building mode,
  Elements AnimationElementsClose;  // and these come
  bool isAimationInProgress = false, isEditorMode = false;

 private:
  std::vector<platform::Ref<platform::SceneObject>> hideInEditor, hideWhileInHand;
  bool isInHand_ = false;
  std::vector<platform::Ptr<platform::Tie>> whileOpen_;
  Ostrel::HudState state_ = Ostrel::HudState::Show;
};

}  // namespace Ostrel
