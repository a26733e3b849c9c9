/*
 * Declares the HUD buttons of a craft chain in three layers. The base shows the sign and the
 * bubble, the middle class makes and removes the actual button as chains start and end, and two
 * final classes say which prefab to use, which window to open and which events to follow. Init of
 * the middle class must be called for it to find a chain and listen for status changes.
 */
#pragma once

#include "city/promotions/promotion_type.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
}  // namespace platform

namespace Ostrel {

class CraftChainPromotion;
class CraftData;
class CraftEntity;
class RandomQuestManager;
class TooltipMessageController;

// A button of the HUD that leads to a board of quests, and tells by a sign and a bubble that something can be
// done there.
class AbstractProgressView : public platform::Component {
 public:
  static void Describe(platform::Description<AbstractProgressView>);
  static constexpr std::string_view PROGRESS_MESSAGE = "#PROGRESS_TOOLTIP", NEW_QUEST_MESSAGE = "#NEW_QUEST";

  void ClearMessageTooltips();

 protected:
  virtual bool HaveProgress() const = 0;
  virtual bool IsWindowInQueueOrOpen() const = 0;
  void SetupButton(platform::Button& clicked);
  void SetProgressActive(bool value);
  void MakeMessage(std::string_view locTag);
  void FollowOrders(RandomQuestManager& orders, platform::Counted& until);

  // Null until SetupButton, and emptied again when the chain ends.
  platform::Ref<platform::Button> button;

 private:
  platform::Ref<platform::SceneObject> progressIndicator;
  platform::Ref<TooltipMessageController> messageController;
};

// It is there while a craft chain runs.
class AdditionalPromotionButton : public AbstractProgressView {
 public:
  static void Describe(platform::Description<AdditionalPromotionButton>);

  void Init();

 protected:
  virtual std::string GetButtonPrefabPath(const CraftChainPromotion& promo) const = 0;
  // Called by Hold with the new button. Subscriptions must be tied to until, so that they end with
  // it and do not double when the next chain is held.
  virtual void Subscribe(platform::Counted& until) = 0;
  virtual void OpenWindow() = 0;

  // Null while no chain is held. HaveProgress must test it, because UpdateState calls that before
  // it has looked for a chain.
  platform::Ptr<CraftChainPromotion> promotion;

 private:
  void UpdateState();
  void Hold(CraftChainPromotion& running);

  platform::Ref<platform::SceneObject> buttonLayout;
};

class CraftButton final : public AdditionalPromotionButton {
 public:
  static void Describe(platform::Description<CraftButton>);
  static std::string GetPrefabPath(std::string_view promotionPrefabPrefix);

 private:
  bool HaveProgress() const override { return promotion && haveProgress; }
  bool IsWindowInQueueOrOpen() const override;
  std::string GetButtonPrefabPath(const CraftChainPromotion& promo) const override;
  void Subscribe(platform::Counted& until) override;
  void OpenWindow() override;
  void CheckAllRecipes();
  void CheckRecipe(const CraftData& recipe, bool haveAll);

  // Raised when a wanted recipe gets all its ingredients, cleared when the workshop's window
  // opens.
  bool haveProgress = false;
  // The last recorded answer by recipe id. An id not seen yet counts as false, since operator[]
  // adds it so.
  std::map<int, bool> craftsHaveAllById;
};

class OrderboardButton final : public AdditionalPromotionButton {
 public:
  static void Describe(platform::Description<OrderboardButton>);
  static std::string GetPrefabPath(std::string_view promotionPrefabPrefix);

 private:
  bool HaveProgress() const override;
  bool IsWindowInQueueOrOpen() const override;
  std::string GetButtonPrefabPath(const CraftChainPromotion& promo) const override;
  void Subscribe(platform::Counted& until) override;
  void OpenWindow() override;
};

}  // namespace Ostrel
