/*
 * Declares the award side of the sticker book: a window that presents and fetches an award, the
 * widgets that picture its contents, and the two buttons for a collection award and the stage
 * award. StickerbookAwardData carries the kind of award into the window, together with the
 * callback for its closing. Both buttons hold a template for a tooltip and a reference to the
 * tooltip itself, and each offers its own OnGetAward event, with an int for a collection and with
 * nothing for the stage.
 */
#pragma once

#include "city/config/resource.h"
#include "city/windows/base_window.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "platform/loop/task.h"

namespace platform {
class Image;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class CollectionLayout;
class LocalizationComponent;
class ScreenSwipeListener;
class StickerData;
class StickerbookWindow;
class UISwipeListener;
class WaitingSpinner;

ENUM(StickerbookAwardType, Stage, Collection);

// CollectionId is empty by default, which suits a Stage award. GetCollectionAward takes a plain
// int, so a Collection award needs the id filled in by whoever makes the data.
struct StickerbookAwardData : DefaultWindowInitializer {
  StickerbookAwardData(StickerbookAwardType awardType, Vestra::Callback<> onStartClose,
                       std::optional<int> collectionId = {});

  StickerbookAwardType AwardType;
  Vestra::Callback<> OnStartClose;  // only when the award has been taken
  std::optional<int> CollectionId;
};

// Shows what a stage or a full collection brings, and fetches it.
class StickerbookAwardWindow final : public BaseWindow, public IWindowFromData<StickerbookAwardData> {
 public:
  static void Describe(platform::Description<StickerbookAwardWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/StickerbookWindow/AwardWindow/StickerbookAwardWindow";
  using Data = StickerbookAwardData;

  using BaseWindow::Init;
  // Declaring this overload would hide the inherited Init() if the using line above did not bring
  // it back.
  void Init(const Data& given) override;

 private:
  void InitAwards(const Resources& awards);
  void OnGetAwardClick();
  // The award is given also when the windows have gone by then.
  static platform::Task<> GetCollectionAward(platform::Ref<StickerbookAwardWindow> window, int collectionId);
  // Static, with the window passed by value: the coroutine keeps its own reference and does not
  // lean on a `this` that may be gone after a wait. The reference has to be tested again after a
  // wait before it is used.
  static platform::Task<> GetStageAward(platform::Ref<StickerbookAwardWindow> window);
  void StartClose();

  platform::Ref<platform::SceneObject> awardsLayout;
  platform::Ref<platform::Button> getAwardButton;
  platform::Ref<WaitingSpinner> waitingSpinner;
  platform::Ptr<platform::Template> resourceElementPrefab, collectionAwardPrefab;
  // Optional because Data has no default constructor, while the window exists before Init hands it
  // any data.
  std::optional<Data> data;
};

// The sticker that a full collection earns, with the diamonds that come with it.
class CollectionStickerAward final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectionStickerAward>);

  void Init(const Resources& collectionAwards, const StickerData& sticker);

 private:
  platform::Ref<platform::Image> cashImage, stickerImage;
  platform::Ref<platform::Text> cashCountTextField;
  platform::Ref<LocalizationComponent> stickerNameTextField;
};

class StickerbookAwardTooltipItem final : public platform::Component {
 public:
  static void Describe(platform::Description<StickerbookAwardTooltipItem>);

  void Init(const StickerData& sticker);
  void Init(const Resource& resource);

 private:
  platform::Ref<platform::Image> iconImage;
  platform::Ref<LocalizationComponent> textField;
};

// What an award will be. It stays until its button removes it.
class StickerbookAwardTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<StickerbookAwardTooltip>);

  using TooltipPanel::Init;
  void Init(int collectionId);
  void Init(const Resources& awards);

 private:
  // Returns a reference, so the caller gets an item to fill, by whichever Init of
  // StickerbookAwardTooltipItem fits: a sticker or a resource.
  StickerbookAwardTooltipItem& CreateAwardItem();

  platform::Ref<platform::SceneObject> awardsLayout;
  platform::Ptr<platform::Template> awardItemPrefab;
};

class CollectionAwardButton final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectionAwardButton>);

  void Init(StickerbookWindow& window);
  void UpdateView(int collection);
  void PlayCanGetAward();
  void DestrucTooltip();
  void OnAnimGetAwardComplete();
  platform::Event<int> OnGetAward;

 private:
  void OnButtonClick();
  // Disabling the object ends the award animation by the same method as its normal completion.
  // OnAnimGetAwardComplete therefore has to bear a call when no animation was running, and a
  // second call after a finished one.
  void OnDisable() override { OnAnimGetAwardComplete(); }

  platform::Ref<platform::Button> button;
  platform::Ref<UISwipeListener> swipeListener;
  platform::Ref<platform::SceneObject> tooltipLayout, lightImage, canGetAwardTip;
  platform::Ptr<platform::Template> tooltipPrefab;

  int collectionId = 0;
  bool canBeAwarded = false, isGettingAward = false;
  platform::Ref<platform::SceneObject> tooltip;
};

class StageAwardButton final : public platform::Component {
 public:
  static void Describe(platform::Description<StageAwardButton>);
  static constexpr float JERK_DELAY = 1.5f;

  void Init();
  void UpdateView();
  platform::Event<> OnGetAward;

 private:
  platform::Task<> PlayJerk();
  void OnButtonClick();

  platform::Ref<platform::Button> button;
  platform::Ref<platform::SceneObject> tooltipLayout;
  platform::Ptr<platform::Template> tooltipPrefab;

  bool canGetAwardPlayed = false;
  // One handle for one job: a new PlayJerk stored here replaces the handle of the former one.
  platform::Ptr<platform::Job> jerking_;
  platform::Ref<platform::SceneObject> tooltip_;
};

}  // namespace Ostrel
