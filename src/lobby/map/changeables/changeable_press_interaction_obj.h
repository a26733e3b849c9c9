#pragma once

#include "core/results/callback.h"
#include "lobby/map/changeables/changeable_child.h"
#include "lobby/map/interactions/interaction_obj.h"

namespace Vestra {

class ChangeableObjData;

// A flower bed, a gate, a bench: the player holds it to choose its look. Look i is image i of each of its
// parts, and -1 what its template shows. A look may wear off after some hours.
class ChangeablePressInteractionObj final : public PressInteractionObj {
 public:
  static void Describe(platform::Description<ChangeablePressInteractionObj>);
  static constexpr float ChangeablePressDuration = 0.7f;

  std::string mapArea;
  int index = 0;  // in its area
  ChangeableType dataType{};
  std::vector<ChangeableChildData> changeableChildDatas;

  // --- Looks
  int CurrentIndex() const { return currentIndex; }
  bool HasImageIdx(int _index) const;
  void TryChange(int _index, bool fromInit, ChangeableType forceChangeableType = ChangeableType::Flowers_0,
                 bool showEffect = false, std::string forceKey = {});
  void TryChange(const ChangeableObjData& data, bool showEffect);   // a saved choice, with its countdown
  void TryPreview(const ChangeableObjData& data, bool showEffect);  // as if the player owned its key
  void TryChangeAfter(int _index, std::string_view spriteKey);      // worn off
  void Rollback(bool fromInit);
  void SetAppear(bool onOff);
  // The look that goes with this decoration, and the kind that it belongs to; -1 when there is none.
  int GetChangeableIndex(std::string_view lobbyObject, ChangeableType& changeableType) const;

  // --- How long a look lasts
  using PressInteractionObj::StartTimer;
  void StartTimer(const platform::Ref<GDEChangeableObjectData>& _currentData,
                  const ChangeableObjData& _changeableObj);
  void StopTimer();
  static bool IsExpired(const platform::Ref<ChangeableObjData>& _changeableObj);

  // --- While the player chooses
  void TryStartChange() { SetCanChangeables(false); }
  void FinishChanged();
  void SetCanChangeables(bool onOff);
  void SetChangeableItemOff();
  void TryChangeFX(int _index, bool isDefault);
  void TryFlash(int _index);
  void TryFlashLoop(int _index, bool onOff);
  bool HaveAppearEffect(int _index) const;
  platform::Task<> ShowAppearEffect(int _index, bool on);
  void StartFade(ChangeableChildFacade& child, float from, float to, float duration,
                 Callback<> onComplete = {});
  static void DisappearComplete(const ChangeableChildFacade& child);

  // --- The finger
  bool CheckTutorial() const;  // the line on the screen asks the player to hold this very object
  bool InteractableForceFunc() const override { return CheckTutorial(); }
  bool InteractableFunc() const override;
  void OnClicked() override { StartTimerSoon(); }
  bool IsDialogueProgress() const override;
  bool IsCanChange() const override;
  void ChangeFailed() override;
  void OnPressed() override;

  void Init_Template(std::string _mapArea, int _index);

 private:
  void OnWake() override;
  void SwitchAllOff(bool fromInit);
  void ShowChoice(const ChangeableObjData& data, bool showEffect, bool isPreview);
  ChangeableChildImageData* ImageOf(std::size_t child, int look);  // none, and the log says why
  void WearOff(const GDEChangeableObjectData& row, int look);
  platform::Task<> Celebrate(int look);
  platform::Task<> ChangeAfterTutorialLine();

  SceneObjects Go_CanChangeables;  // say that it waits for a choice
  std::vector<ChangeableChildFacade> _changeableChildFacades;
  platform::Ptr<platform::Tie> countdown_;
  int currentIndex = -1;
};

// A further place where such an object can be held.
class ChangeablePressCollider final : public PressInteractionObj {
 public:
  static void Describe(platform::Description<ChangeablePressCollider>);

  bool InteractableForceFunc() const override { return _changeablePressInteractionObj->CheckTutorial(); }
  bool InteractableFunc() const override { return _changeablePressInteractionObj->InteractableFunc(); }
  void OnClicked() override;
  bool IsDialogueProgress() const override { return _changeablePressInteractionObj->IsDialogueProgress(); }
  void OnPressed() override { _changeablePressInteractionObj->OnPressed(); }

 private:
  platform::Ref<ChangeablePressInteractionObj> _changeablePressInteractionObj;
};

}  // namespace Vestra
