#pragma once

#include "city/offer_windows/widgets/promotion_window.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace platform {
class Image;
class Slider;
}  // namespace platform

namespace Ostrel {

class DropTooltip;
class ResourceCounter;
class ScratchCardPromotion;
class WaitingButton;
struct ScratchCardSlot;

// A prize, with a tick once the player has had it.
class AwardItem : public platform::Component {
 public:
  static void Describe(platform::Description<AwardItem>);

  void Init(const Resource& resource, bool received);

 private:
  platform::Ref<platform::Image> icon;
  platform::Ref<platform::Text> count;
  platform::Ref<platform::SceneObject> receivedIcon;
};

// One field of a card, under its cover.
class AwardSlot final : public platform::Component {
 public:
  static void Describe(platform::Description<AwardSlot>);

  void Init(ScratchCardPromotion& lottery, const ScratchCardSlot& slot);
  void Scratch();

 private:
  platform::Ref<platform::Animator> animator;
  platform::Ref<platform::Image> defaultImage, jackpotImage;
  platform::Ref<platform::SceneObject> defaultBg, jackpotBg, emptyImage, sticker;
  platform::Ref<platform::Text> count;
  platform::Ref<ScratchCardPromotion> promotion;
  std::optional<int> coveredSlot;
};

// The back of the card: all that can be won.
class BuyCardSide final : public platform::Component {
 public:
  static void Describe(platform::Description<BuyCardSide>);

  void Init(const ScratchCardPromotion& promotion);
  void ShowEntityHint();

 private:
  platform::Ref<AwardItem> awardItemPrefab;
  platform::Ptr<platform::Template> entityDropTooltipPrefab;
  platform::Ref<platform::SceneObject> layout, entityReceivedIcon, entityHintButton, entityHintLayout;
  platform::Ref<platform::Image> entityIcon;
  platform::Ref<platform::Text> entityName;
  platform::Ptr<EntityData> entityData;  // of the main prize, if it has one
};

// The front of a card that has been bought. It scratches itself.
class ScratchCardSide final : public platform::Component {
 public:
  static void Describe(platform::Description<ScratchCardSide>);

  void Init(ScratchCardPromotion& promotion);

 private:
  std::vector<platform::Ref<AwardSlot>> slots;
};

// Stands beside the animator of the card, whose clip calls Flip when the card is seen from its edge.
class FlipAnimationEventHandler final : public platform::Component {
 public:
  static void Describe(platform::Description<FlipAnimationEventHandler>);

  void Flip() { OnFlip(); }
  platform::Event<> OnFlip;
};

class ScratchCardPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<ScratchCardPanel>);

  void Init(ScratchCardPromotion& lottery);
  void Flip();

 private:
  void InitSide();

  platform::Ref<BuyCardSide> buyCardSide;
  platform::Ref<ScratchCardSide> scratchCardSide;
  platform::Ref<platform::Animator> animator;
  platform::Ref<FlipAnimationEventHandler> flipAnimationEventHandler;
  platform::Ref<platform::Text> descriptionLabel;  // may be missing
  platform::Ref<ScratchCardPromotion> promotion;
};

// Where the tokens for the cards come from.
class ScratchCardHint final : public TooltipPanel {
 public:
  static void Describe(platform::Description<ScratchCardHint>);

  using TooltipPanel::Init;
  void Init(const ScratchCardPromotion& promotion, platform::SceneObject& openButton);

 private:
  void LeadTo(int promotionId, platform::Button& button);

  platform::Ref<platform::Text> fromEntity;
  platform::Ref<platform::Text> fromSale, header;  // each may be missing
  platform::Ref<platform::Button> fromEntityTutorButton, fromSaleTutorButton, fromQuestChainTutorButton;
};

class ScratchCardPromotionWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<ScratchCardPromotionWindow>);
  static std::string GetWindowPrefabPath(std::string_view prefabsPrefix);

  // Opens the hint, and is over.
  class TutorialStep final : public WindowedTutorialStep {
   public:
    TutorialStep(std::string_view path, Vestra::Callback<> onStart)
        : WindowedTutorialStep(path, {.callbackStart = std::move(onStart)}) {}

   private:
    void OnStartWindowStep() override;
  };

  void BuyCard();
  void ReceiveAwards();
  void ShowHint();

 private:
  ScratchCardPromotion& Cards() const;
  void Fill() override;
  void InitCard();
  void UpdateProgress();
  void UpdateButtons();
  void OnCardBought();

  platform::Ptr<platform::Template> hintTooltipPrefab, cardPrefab;
  platform::Ref<platform::Slider> cardProgressBar;
  platform::Ref<platform::Text> cardProgress, priceText, currencyName;
  platform::Ref<platform::Image> priceIcon;
  platform::Ref<ResourceCounter> resourceCounter;
  platform::Ref<WaitingButton> buyButton;
  platform::Ref<platform::SceneObject> hintButton, receiveButton, closeButton, pricePanel, cardLayout;
  platform::Ref<ScratchCardPanel> card;
};

}  // namespace Ostrel
