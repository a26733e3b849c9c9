// What lights the mark on a promotion's button, kind by kind.

#include "city/economy/inventory.h"
#include "city/promotions/hud/promotion_status_helper.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/kinds/quest_chain_promotion.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/quests/global_quest_manager.h"

namespace Ostrel {

using namespace platform;

namespace {

void LightOn(Event<>& news, PromotionStatusHelper& helper) {
  news.Add(helper, [helper = Ref(helper)] { helper->SetMark(true); });
}

void MarkEachStatus(PromotionStatusHelper& helper, Promotion& promotion) {
  LightOn(promotion.OnStatusChanged, helper);
}

void MarkQuestChain(PromotionStatusHelper& helper, Promotion& promotion) {
  MarkEachStatus(helper, promotion);
  const Ref chain(promotion.As<QuestChainPromotion>());
  chain->OnProgress.Add(helper, [helper = Ref(helper), chain] {
    if (!chain->AllQuestsFinished()) helper->SetMark(true);
  });
  TheGlobalQuests().OnQuestViewed.Add(helper, [helper = Ref(helper), chain](int id) {
    if (chain->ContainsQuest(id)) helper->SetMark(false);
  });
}

void MarkTownspeople(PromotionStatusHelper& helper, Promotion& promotion) {
  MarkEachStatus(helper, promotion);
  auto& event = promotion.As<RandomQuestPromotion>();
  LightOn(event.OnProgress, helper);
  event.QuestManager->OnQuestProgressViewed.Add(helper, [helper = Ref(helper)] { helper->SetMark(false); });
}

void MarkTotalPayGift(PromotionStatusHelper& helper, Promotion& promotion) {
  LightOn(promotion.As<TotalPayGiftPromotion>().CanGetTotalPayAward, helper);
}

// Only a look at the packs takes it away.
void MarkNewbieOffer(PromotionStatusHelper& helper, Promotion& promotion) {
  const Ref packs(promotion.As<NewbieOfferPromotion>());
  const auto update = [helper = Ref(helper), packs] { helper->SetMark(!packs->IsPromotionHasShown()); };
  packs->OnPromotionHasShown.Add(helper, update);
  update();
  helper.Click = PromotionStatusHelper::OnClick::Ignore;
}

void MarkScratchCards(PromotionStatusHelper& helper, Promotion& promotion) {
  MarkEachStatus(helper, promotion);
  LightOn(promotion.As<ScratchCardPromotion>().OnProgress, helper);
}

// It stays for as long as there is something to take or to hand in.
void MarkPassCard(PromotionStatusHelper& helper, Promotion& promotion) {
  const Ref pass(promotion.As<QuestPassCardPromotion>());
  const auto update = [helper = Ref(helper), pass] { helper->SetMark(pass->NeedShowHudMark()); };
  TheInventory().OnItemCountChanged.Add(helper, update);
  pass->OnNeedsUpdated().Add(helper, update);
  pass->OnGetPassCardAward.Add(helper, update);
  pass->OnExtraPassCardPurchased.Add(helper, update);
  update();
  helper.Click = PromotionStatusHelper::OnClick::KeepMark;
}

constexpr std::pair<PromotionType, void (*)(PromotionStatusHelper&, Promotion&)> markRules[] = {
    {PromotionType::quest_chain, MarkQuestChain},      {PromotionType::random_quests_chain, MarkTownspeople},
    {PromotionType::total_pay_gift, MarkTotalPayGift}, {PromotionType::newbie_offer, MarkNewbieOffer},
    {PromotionType::lottery_stamps, MarkEachStatus},   {PromotionType::scratch_cards, MarkScratchCards},
    {PromotionType::quests_passcard, MarkPassCard},
};

}  // namespace

void AdaptMarkToKind(PromotionStatusHelper& helper, Promotion& promotion) {
  for (const auto& [type, follow] : markRules) {
    if (type == promotion.Type) follow(helper, promotion);
  }
}

}  // namespace Ostrel
