/*
 * Runs the window in which a player buys a lottery card, watches it turn over and collects what it
 * holds. The window reads its state from the promotion through Cards(), and the card panel shows
 * its front or its back depending on whether the promotion holds a Card. A purchase arrives as
 * CardBought, which refreshes the buttons and starts the flip; the event from the flip then makes
 * the panel swap sides, and the front scratches its own slots. Each scratch is passed to the
 * promotion, whose OnScratch brings buttons and progress up to date.
 */
#include "city/offer_windows/lotteries/scratch_card_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/skins_db.h"
#include "city/config/languages/localization.h"
#include "city/feature_windows/widgets/resource_counter.h"
#include "city/hud/hints/hint_text_factory.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/info_panels.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- Prizes

DESCRIBE(AwardItem) {
  BASE(Component);
  FIELDS(icon, count, receivedIcon);
}

void AwardItem::Init(const Resource& resource, bool received) {
  Object().SetActive(true);
  IconsManager::Instance->SetResourceToIcon(*icon, resource);
  count->SetText(AwardCountText(resource));
  // A single prize is just its icon; the number shows from two up.
  count->SetEnabled(resource.Count() > 1);
  receivedIcon->SetActive(received);
}

DESCRIBE(AwardSlot) {
  BASE(Component);
  FIELDS(animator, defaultImage, jackpotImage, defaultBg, jackpotBg, emptyImage, sticker, count);
  OPERATIONS(Scratch);
}

void AwardSlot::Init(ScratchCardPromotion& lottery, const ScratchCardSlot& slot) {
  promotion = lottery;
  // The id is kept only while the field is covered, so an empty coveredSlot tells Scratch that
  // there is nothing left to do.
  coveredSlot = slot.Scratched ? std::nullopt : std::optional(slot.Id);
  defaultBg->SetActive(!slot.Jackpot);
  jackpotBg->SetActive(slot.Jackpot);
  defaultImage->Object().SetActive(static_cast<bool>(slot.Award));
  emptyImage->SetActive(!slot.Award);
  count->Object().SetActive(slot.Award && slot.Award->Count() > 1);
  sticker->SetActive(!slot.Scratched);
  // From here on the award is dereferenced. A field without one has had its image and count
  // switched off above.
  if (!slot.Award) return;
  IconsManager::Instance->SetResourceToIcon(slot.Jackpot ? *jackpotImage : *defaultImage, *slot.Award);
  count->SetText(WithSign("+", AwardCountText(*slot.Award)));
}

void AwardSlot::Scratch() {
  if (!coveredSlot) return;
  animator->SetTrigger("Scratch");
  // The exchange empties coveredSlot before the promotion hears of the scratch. For field 3 the
  // first call passes on 3, and a second call, even one made from within the first, stops at the
  // check above.
  promotion->Scratch(*std::exchange(coveredSlot, std::nullopt));
}

// --- The card

DESCRIBE(BuyCardSide) {
  BASE(Component);
  FIELDS(awardItemPrefab, entityDropTooltipPrefab, layout, entityReceivedIcon, entityHintButton,
         entityHintLayout, entityIcon, entityName);
  OPERATIONS(ShowEntityHint);
}

void BuyCardSide::Init(const ScratchCardPromotion& promotion) {
  const auto& pool = promotion.Lottery.AwardsPool;
  // Entry 0 is the main prize and gets its own widgets below, so a pool of six puts five items
  // into the list. They are appended without emptying the layout, which suits a side that is
  // filled once.
  for (std::size_t i = 1; i < pool.size(); ++i)
    Instantiate(*awardItemPrefab, layout.Get()).Init(*pool[i].Award, pool[i].Received);

  const Ptr<Resource>& prize = pool.at(0).Award;
  IconsManager::Instance->SetResourceToIcon(*entityIcon, *prize);
  entityName->SetText(Localization::GetResourceLoc(prize->ResourceType(), prize->Count()));
  entityReceivedIcon->SetActive(pool[0].Received);
  const DataBaseController& tables = TheDataBase();
  for (const EntityResource& entity : Resource::GetEntitiesFrom({prize})) entityData = entity.EntityData;
  // A skin is shown by the entity it belongs to: its id leads to the skin's data, that to an
  // entity id, and that to the entity. This replaces whatever the loop above found.
  if (const auto* skin = dynamic_cast<const SkinResource*>(prize.Get()))
    entityData = tables.GetEntityData(tables.GetSkinDataBySkinId(skin->Id)->EntityId());
  // ShowEntityHint dereferences entityData without a check, so its button must stay hidden while
  // there is none.
  entityHintButton->SetActive(static_cast<bool>(entityData));
}

void BuyCardSide::ShowEntityHint() {
  Instantiate(*entityDropTooltipPrefab, entityHintLayout.Get())
      .Find<DropTooltip>()
      ->Init(*entityData, {entityHintButton});
}

DESCRIBE(ScratchCardSide) {
  BASE(Component);
  FIELDS(slots);
}

// Needs a held card. Fields find their slot by Id, not by their order, and an Id beyond the slots
// makes at() throw. Scratching waits for a second pass, so that every field is laid out before the
// promotion hears of the first scratch. Slots that are already scratched, or got no field, ignore
// the call.
void ScratchCardSide::Init(ScratchCardPromotion& promotion) {
  const auto fields = promotion.Card->Slots;
  for (const ScratchCardSlot& field : fields) slots.at(field.Id)->Init(promotion, field);
  for (const Ref<AwardSlot>& slot : slots) slot->Scratch();
}

DESCRIBE(FlipAnimationEventHandler) {
  BASE(Component);
  OPERATIONS(Flip);
}

DESCRIBE(ScratchCardPanel) {
  BASE(Component);
  FIELDS(buyCardSide, scratchCardSide, animator, flipAnimationEventHandler, descriptionLabel);
}

void ScratchCardPanel::Init(ScratchCardPromotion& lottery) {
  promotion = lottery;
  if (descriptionLabel && !lottery.DescriptionKey.empty())
    descriptionLabel->SetText(Localization::Loc(lottery.DescriptionKey));
  InitSide();
  // The side for the present state is already up; the handler picks again when the flip reports
  // back.
  flipAnimationEventHandler->OnFlip.Add(this, &ScratchCardPanel::InitSide);
}

// Only starts the animation. The old side stays in view until the handler's OnFlip calls InitSide,
// although the promotion may already hold the new card.
void ScratchCardPanel::Flip() { animator->SetTrigger("Flip"); }

// Chooses by the promotion's Card and keeps no flag of its own, so one call serves both a window
// opened with a card in hand and a flip under way. The side is switched on before it is filled,
// because filling the front sets off the slots' animations.
void ScratchCardPanel::InitSide() {
  buyCardSide->Object().SetActive(!promotion->Card);
  scratchCardSide->Object().SetActive(promotion->Card.has_value());
  if (promotion->Card) return scratchCardSide->Init(*promotion);
  buyCardSide->Init(*promotion);
}

// --- The hint

DESCRIBE(ScratchCardHint) {
  BASE(TooltipPanel);
  FIELDS(fromEntity, fromSale, header, fromEntityTutorButton, fromSaleTutorButton, fromQuestChainTutorButton);
}

// Each way stands in a row with its button, and shows only while it leads somewhere.
void ScratchCardHint::Init(const ScratchCardPromotion& promotion, SceneObject& openButton) {
  // This is the Init of TooltipPanel. It can be called here only because the class names it in a
  // using-declaration; otherwise the overload with two parameters would hide it.
  Init({openButton});
  LeadTo(promotion.SaleChainPromotionId, *fromSaleTutorButton);
  LeadTo(promotion.QuestChainPromotionId, *fromQuestChainTutorButton);
  const ResourceType token = promotion.Lottery.CardPrice->ResourceType();
  const std::string name = Localization::GetResourceLoc(token, 1);
  if (fromSale) fromSale->SetText(name);
  if (header) header->SetText(Localization::LocEx("#MOBILE_SCRATCH_CARDS_COINS_GET", name));

  const auto& producers = TheDataBase().BuildingsByItemId;
  const auto buildings = producers.find(token.Id.value_or(0));
  fromEntityTutorButton->Object().Parent()->SetActive(buildings != producers.end());
  // Without a building the row is hidden, and the iterator must not be dereferenced.
  if (buildings == producers.end()) return;
  fromEntity->SetText(Localization::LocEx("#MOBILE_STORE_MONEY_BUILDING [n]",
                                          HintTextFactory::GenerateBuildingsList(buildings->second)));
  // The id is copied into the handler, since token is a local that is gone by the time of a tap.
  fromEntityTutorButton->OnClick.Add(this, [id = *token.Id] {
    TheTutorials().StartTutorial(New<ResourceTutorial>(AwardType::item, id, true));
  });
}

// The handler is added in any case and uses source unchecked. Hiding the row when the promotion is
// missing or inactive is what keeps a tap from reaching a null source.
void ScratchCardHint::LeadTo(int promotionId, Button& button) {
  const Ptr<Promotion> source = ThePromotions().GetPromotion(promotionId);
  button.Object().Parent()->SetActive(source && source->IsActive());
  button.OnClick.Add(this,
                     [source] { TheWindows().OpenWindowOnTop(source->WindowPrefabPath(), source, true); });
}

// --- The window

DESCRIBE(ScratchCardPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(hintTooltipPrefab, cardPrefab, cardProgressBar, cardProgress, priceText, currencyName, priceIcon,
         resourceCounter, buyButton, hintButton, receiveButton, closeButton, pricePanel, cardLayout);
  OPERATIONS(BuyCard, ReceiveAwards, ShowHint);
}

std::string ScratchCardPromotionWindow::GetWindowPrefabPath(std::string_view prefabsPrefix) {
  return Format("Prefabs/UI/Windows/Promotions/ScratchCard/{}/MainWindow", prefabsPrefix);
}

ScratchCardPromotion& ScratchCardPromotionWindow::Cards() const {
  return promotion->As<ScratchCardPromotion>();
}

void ScratchCardPromotionWindow::Fill() {
  const Resource& price = *Cards().Lottery.CardPrice;
  resourceCounter->Init(price.ResourceType(), false);
  currencyName->SetText(Localization::GetResourceLoc(price.ResourceType(), price.Count()));
  IconsManager::Instance->SetResourceToIcon(*priceIcon, price);
  priceText->SetText(std::to_string(price.Count()));
  UpdateProgress();
  UpdateButtons();
  // These handlers must be in place before InitCard: if a card is already held, that call
  // scratches its covered slots at once, and buttons and progress have to follow.
  Cards().CardBought.Add(this, &ScratchCardPromotionWindow::OnCardBought);
  Cards().OnScratch.Add(this, &ScratchCardPromotionWindow::UpdateButtons);
  Cards().OnScratch.Add(this, &ScratchCardPromotionWindow::UpdateProgress);
  Cards().Buying.Subscribe(this, [this](bool isBuying) { buyButton->ShowSpinner(isBuying); });
  InitCard();
}

void ScratchCardPromotionWindow::InitCard() {
  if (card) card->Object().Destroy();
  card = Instantiate(*cardPrefab, cardLayout.Get()).Find<ScratchCardPanel>();
  card->Init(Cards());
}

// What still lies covered on the card would give it away.
void ScratchCardPromotionWindow::UpdateProgress() {
  const auto isCovered = [](const ScratchCardSlot& slot) { return slot.Award && !slot.Scratched; };
  const auto& held = Cards().Card;
  // ReceivedCount is taken to include the awards of the held card, so those still covered are
  // subtracted. With 7 received, 2 of them covered, and a pool of 20, the label reads 5/20 and the
  // bar stands at 0.25.
  const auto won =
      Cards().Lottery.ReceivedCount() - (held ? std::ranges::count_if(held->Slots, isCovered) : 0);
  const auto all = Cards().Lottery.AwardsPool.size();
  cardProgressBar->SetNormalizedValue(static_cast<float>(won) / static_cast<float>(all));
  cardProgress->SetText(Format("{}/{}", won, all));
}

void ScratchCardPromotionWindow::UpdateButtons() {
  const auto& held = Cards().Card;
  // Without a card the player can buy or close. With a covered card there is no buying, receiving
  // or closing. Once it is scratched, the player can receive, or buy the next one unless the pool
  // is exhausted.
  buyButton->Object().SetActive(!Cards().Lottery.IsExhausted() && (!held || held->IsScratched()));
  pricePanel->SetActive(Cards().Lottery.FreeCardsLeft <= 0);
  receiveButton->SetActive(held && held->IsScratched());
  closeButton->SetActive(!held);
}

// A card in hand gets a fresh panel first, since the old one may have flipped already. Whether
// there was a card is noted beforehand, because Card may have changed when the callback runs: if
// the payment fails, the old card's awards can still be received, so that button returns.
void ScratchCardPromotionWindow::BuyCard() {
  const bool hadCard = Cards().Card.has_value();
  if (hadCard) InitCard();
  Cards().BuyCard({this, [this, hadCard](bool isPaid) { receiveButton->SetActive(hadCard && !isPaid); }});
}

void ScratchCardPromotionWindow::OnCardBought() {
  UpdateButtons();
  card->Flip();
}

void ScratchCardPromotionWindow::ReceiveAwards() {
  // Hidden before the awards are requested, so that a second tap cannot ask for them again.
  receiveButton->SetActive(false);
  Cards().ReceiveCardAwards();
  Close();
}

void ScratchCardPromotionWindow::ShowHint() {
  Instantiate(*hintTooltipPrefab, &Object()).Find<ScratchCardHint>()->Init(Cards(), *hintButton);
}

void ScratchCardPromotionWindow::TutorialStep::OnStartWindowStep() {
  // The cast is to a reference, so a step that meets another kind of window throws std::bad_cast.
  dynamic_cast<ScratchCardPromotionWindow&>(*window).ShowHint();
  Finish();
}

}  // namespace Ostrel
