#include "city/quests/bingo/bingo_quest.h"

#include "city/economy/currency_manager.h"
#include "city/hud/messages/messages.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/quest_requests.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

BingoLetter LetterNamed(const std::string& name) {
  BingoLetter letter{};
  if (!FromName(name, letter)) Raise("A bingo card has no column \"{}\"", name);
  return letter;
}

}  // namespace

Stream<PayResult> PayInBingo(Ptr<Resource> price, SignalStream cancel) {
  return TheCurrencies().ObserveTryToUseResources(
      {std::move(price)}, {.Purpose = PaymentPurpose::Bingo, .CancelObservable = std::move(cancel)});
}

BingoQuest::BingoQuest(const JsonObject& json)
    : RandomQuest(RandomQuestData(json)), Letter(LetterNamed(json.GetNonEmptyString("category"))) {
  Exercise().OnItemPriceChanged.Add(this, [this](float price) {
    NetworkController::Instance->SendRequest(NetworkRequests::Bingo::UnitCostExerciseRequest(Id, 0, price));
  });
}

void BingoQuest::ExerciseChanged(Ostrel::Exercise& exercise, bool finished) {
  RandomQuest::ExerciseChanged(exercise, finished);
  const int progress = exercise.GetAndResetPrevCount();
  if (progress != 0) CityServer().BingoCollectExcercise(Id, 0, progress, exercise.Need());
}

void BingoQuest::FinishQuest() {
  if (State == RandomQuestsState::Finished || GettingAward) return;
  StopTracking();
  Exercise().RemoveCurrentCount();
  State = RandomQuestsState::Finished;
  TakeAwards();
  CityServer().BingoQuestComplete(Id, {this, &BingoQuest::OnNumberDrawn});
}

Stream<PayResult> BingoQuest::ObserveSkipQuest(std::optional<int> boosterId, SignalStream cancelObservable) {
  const std::optional<int> cost = Exercise().SkipCost();
  if (!cost) {
    Vestra::Report::Error("BingoQuest: ObserveSkipQuest: its exercise cannot be skipped");
    return Empty<PayResult>();
  }
  const Ptr<Resource> price =
      boosterId ? Ptr<Resource>(New<ItemResource>(*boosterId, 1)) : New<Resource>(AwardType::cash, *cost);
  return PayInBingo(price, Merge(cancelObservable, Exercise().SkipCostChanges()))
      .Also([quest = Ref(*this), paid = OnSkipEventArgs{*cost, boosterId}](PayResult result) {
        if (result == PayResult::Success) quest->Skip(paid);
      });
}

void BingoQuest::Skip(const OnSkipEventArgs& paid) {
  StopTracking();
  if (!paid.BoosterId) Exercise().RemoveCurrentCount();
  Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(
      paid.SkipCost, std::to_string(Exercise().AnaliticsItemId()),
      Vestra::AnalyticsController::JewelSpent::BingoQuestBuyExercise);
  TakeAwards();
  CityServer().BingoQuestSkip(Id, paid.SkipCost, paid.BoosterId, {this, &BingoQuest::OnNumberDrawn});
}

void BingoQuest::OnNumberDrawn(const JsonObject& answer) {
  State = RandomQuestsState::Finished;
  OnFinished(answer.GetNonNullInt("number"));
}

void BingoQuest::TakeAwards() {
  GettingAward = true;
  OnGetAward();
  ProfileController& profile = TheProfile();
  const Resources awards = profile.BingoController->QuestAwards;
  for (const auto& award : awards) PictureCanvasMessage::CreateResourseMsg(*award, true);
  profile.AddResources(awards);
}

void BingoQuest::HandleOnDropped(bool manually) {
  if (!manually) return;
  NetworkController::Instance->SendRequest(NetworkRequests::Bingo::BingoRemoveQuestRequest(Id));
  State = RandomQuestsState::Deleted;
}

}  // namespace Ostrel
