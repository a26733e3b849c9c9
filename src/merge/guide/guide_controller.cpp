#include "merge/guide/guide_controller.h"

#include "core/constants/environment.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "merge/board/board_cells.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_registry.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/city_link.h"
#include "merge/economy/energy_controller.h"
#include "merge/guide/chest_guide_steps.h"
#include "merge/guide/flower_guide_steps.h"
#include "merge/guide/guide_steps.h"
#include "merge/guide/pointer_guide_steps.h"
#include "merge/guide/shop_guide_steps.h"
#include "merge/presses.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"
#include "savedata/tables/items/data_item.h"
#include "scene/game_log.h"
#include "social/guilds/guild_controller.h"
#include "telemetry/analytics/events/quest_events.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

GuideLocal& GuideController::Saved() const { return *_userData->Tutorial; }

Property<bool> GuideController::GetStep(TutorialStep step) const { return Saved().GetStep(step); }

void GuideController::Initialize() {
  if (GlobalVars::BoardEditor || !AppUtils::OpenGuide) return;
  InitializeBoardMainButton().OwnedBy(this);
  Guide_NoOperation().OwnedBy(this);
  _screenManager->ScreenState()
      .Values()
      .First([](ScreenState screen) { return screen == ScreenState::MissionGame; })
      .Subscribe(this, [] {
        AnalyticsController::ReportProgressV2(AnalyticsController::FirstProgress_V2::First_Load_MissionGame);
      });
  LeadToGarden().OwnedBy(this);
  TellOfFlowerGarden().OwnedBy(this);
  RegisterSteps();
  SetFinish(TutorialStep::OpenBrownChest);
  AnnounceSteps();
}

template <class Step, class... Arguments>
void GuideController::Instantiate(TutorialStep step, Arguments... arguments) {
  if (IsFinish(step)) return;
  GetStep(step).Values().First(std::identity()).Subscribe(this, [step] {
    AnalyticsController::LogEvent_Tutorial_Finish(NameOf(step));
  });
  const Ptr<Step> made = _container->Make<Step>(std::move(arguments)...);
  steps_.push_back(made);
  made->Initialize(step);
}

void GuideController::RegisterSteps() {
  using enum TutorialStep;
  Instantiate<GuideStepMerge>(Merge_1_GardenToolBox01, ItemType::huayuan_gongjuxiang_01,
                              "ORDER_TASK_GUIDANCE",
                              AnalyticsController::FirstProgress_V2::First_Merge_Finished);
  Instantiate<GuideStepMerge>(Merge_1_GardenToolBox02, ItemType::huayuan_gongjuxiang_02,
                              "ORDER_TASK_GUIDANCE_2");
  Instantiate<GuideStepMerge>(Merge_1_GardenToolBox03, ItemType::huayuan_gongjuxiang_03,
                              "ORDER_TASK_GUIDANCE_3");
  Instantiate<GuideStepMerge>(Merge_1_GardenGloves01, ItemType::huayuan_shoutao_01, "ORDER_TASK_GUIDANCE_5");
  Instantiate<GuideStepMerge>(Merge_1_GardenGloves02, ItemType::huayuan_shoutao_02, "ORDER_TASK_GUIDANCE_6");
  Instantiate<GuideStepProduct>(ProductItem1);
  Instantiate<GuideStepQuestComplete>(Quest1000, Define::FirstQuestId);
  Instantiate<GuideStepMainQuestButtonClick>(MainQuestButtonClick);
  Instantiate<GuideStepQuestClear>(QuestClear1000, Define::FirstQuestId);
  Instantiate<GuideStepItemSelect>(SelectGardenToolBox1);
  Instantiate<GuideStepShopPurchase>(ShopPurchase);
  Instantiate<GuideStepShowClickInventory>(UnlockShopInven);
  Instantiate<GuideStepOpenChest>(OpenChest);
  Instantiate<GuideStepBook>(UnlockBook);
  Instantiate<GuideStepQuestsComplete>(Quest1150, 1150);
  Instantiate<GuideStepShowCityBuildingTips>(ShowCityBuildingTips);
  Instantiate<GuideStepLemonTreeProduct>(ProductLemonTreeItem1, 0, "WEDDING_EVENTS");
  Instantiate<GuideStepLemonTreeProduct>(ProductLemonTreeItem2, 1, "WEDDING_EVENTS_2");
  Instantiate<GuideStepLemonTreeMerge>(Merge_4_Lemon01, ItemType::Lemon_01, "WEDDING_EVENTS_3");
  Instantiate<GuideStepLemonTreeQuestComplete>(LemonTreeQuest1000, EventQuestController::FirstQuestIds[0]);
  Instantiate<TutorialStepFlowerGardenFirstMissionGame>(FlowerGarden_FirstMissionGame);
  Instantiate<GuideStepFlowerGardenFactoryFirstQuestReady>(FlowerGarden_FactoryFirstQuestReady);
  Instantiate<GuideStepFlowerGardenFactoryFirstWork>(FlowerGarden_FactoryFirstWork);
  Instantiate<GuideStepFlowerGardenSpawnMaxFlower>(FlowerGarden_SpawnMaxFlower);
  Instantiate<GuideStepFlowerGardenFactoryFirstInventory>(FlowerGarden_FirstInventory);
}

void GuideController::AnnounceSteps() {
  std::vector<Stream<bool>> open;
  for (const auto& [step, isDone] : Saved().TutorialStep) {
    if (!isDone.Get()) open.push_back(isDone.Changes());
  }
  Merge(std::move(open)).GatherPerFrame().Subscribe(this, [] { Publish(TutorialStepFinish{}); });
}

void GuideController::ForceClearAll() {
  for (const int quest :
       {QuestIdUnlockItem, QuestIdShopOpen1, QuestIdFriendsOpen, QuestIdInventory, QuestIDBoookOpen})
    _questManager->CompleteQuest_Force(quest);
  for (const TutorialStep step : ValuesOf<TutorialStep>()) {
    if (step < TutorialStep::FlowerGarden_FirstMissionGame) SetFinish(step);
  }
}

// --- Hints of its own

Task<> GuideController::InitializeBoardMainButton() {
  if (!CityLink::IsFirstTutorialFinished() || IsFinish(TutorialStep::MainQuestButtonClick) ||
      GuideStep::HaveViewPopup())
    co_return;
  co_await Frames(2);
  if (const auto button = CityLink::BoardButton())
    GuideHandClick::Spawn(*button,
                          {.offset{-45, 30}, .moveTo = Vector2(-168, 122), .angle = 70, .isFlip = true});
}

bool GuideController::HasMetAlice() const {
  return _userData->DialogueData->IsCompletedOneTime(DialogueController::WelcomeGroup) ||
         IsClear(QuestIDChestOpen);
}

// What the orders wake lies behind a button of the city. The hand shows the way once a visit, until Alice has
// welcomed him there.
Task<> GuideController::LeadToGarden() {
  const auto isFree = [this] {
    return _screenManager->ScreenState().Get() == ScreenState::Lobby && IsClear(Define::FirstQuestId) &&
           !GuideStep::HaveOtherTutorial() && CityLink::IsQuiet() && Attention::IsCalm();
  };
  while (!HasMetAlice()) {
    do {
      co_await Until(isFree);
      co_await Seconds(0.5f);  // a window may be what he has come for
    } while (!isFree());
    if (const auto button = CityLink::GardenButton(); button && !HasMetAlice()) {
      GuideHandClick::Spawn(*button, {.offset{20, -20}, .moveTo = Vector2(70, -70)});
      GuideDialog::Say("GARDEN_GUIDANCE", {.posY = -400});
      Attention::TakeTurn();
    }
    co_await _screenManager->WaitUntilScreen(ScreenState::MissionGame);
  }
}

// Who has quit before he has read it is told again, unless he has found the garden himself.
Task<> GuideController::TellOfFlowerGarden() {
  const std::string news = "Tutorial_UnlockFlowerGarden";
  if (!IsClear(QuestIdFlowerGarden)) {
    co_await NextOf(ObsClear(QuestIdFlowerGarden).Filter(std::identity()));
    co_await Until([] { return !GuideStep::HaveViewPopup(); });
  } else {
    if (SeenMarkers::Has(news)) co_return;
    co_await Attention::Turn();
    if (IsFinish(TutorialStep::FlowerGarden_FirstMissionGame)) co_return;
  }
  if (const auto view = UIViewController::ShowView(news)) co_await NextOf(ValuesOf(view->OnHideStart, *view));
  SeenMarkers::Set(news);
}

// A beginner who rests is shown where new items come from.
Task<> GuideController::Guide_NoOperation() {
  constexpr int lastLevel = 3;
  while (_userData->Level.Get() <= lastLevel) {
    co_await Until([] {
      return MergeBoardController::Current() == MergeBoardIdent::Main && !GuideStep::HaveViewPopup();
    });
    const Ptr<Tie> hint = InSeconds(6, this, [this] { PointAtGenerator(); });
    co_await NextOf(Merge(Receive<ItemMove>().Signal(), Receive<ItemStackPush>().Signal(),
                          Receive<ItemRemove>().Signal(), Receive<ItemSpawn>().Signal(),
                          Receive<UIViewPush>().Signal(), Receive<EnterScreen>().Signal(),
                          CityLink::WindowOpens()));
    hint->Cut();
    if (GuideHandClick::ShowId() == "NoOperation") GuideHandClick::Despawn();
    co_await NextFrame();
  }
}

void GuideController::PointAtGenerator() const {
  const auto words = UIViewController::CheckView<GuideDialog>("GuideDialog");
  const bool isTold = words && words->IsActive();  // of something else
  if (isTold || GuideStep::HaveOtherTutorial() || MergeBoardController::Current() != MergeBoardIdent::Main)
    return;
  std::vector<Item> generators = VisibleItems(MergeBoardIdent::Main);
  std::erase_if(generators, [](const Item& item) {
    return item->ItemLocal->Lock || !item->ItemLocal->ReachingItemProduct;
  });
  if (generators.empty()) return ShowToast("GuildNoOperator_Tips_01");
  if (_boardManager->Content()->SlotManager->GetEmptyCount() == 0) return ShowToast("SpaceNotEnough_Tips_01");
  const Item best = std::ranges::min(generators, {}, [](const Item& item) {
    return std::pair(static_cast<bool>(item->ActiveProgress()), item->Index());
  });
  const EnergyController& energy = *EnergyController::Instance;
  const bool hasEnergy = energy.Energy() > 0 || energy.GetLeftFreeTime() > TimeSpan();
  if (best->ActiveProgress() || !hasEnergy) return;  // a tap would only offer him to pay
  GuideHandClick::Spawn(best->Facade()->Object(), {.id = "NoOperation"});
}

// --- Gates

bool GuideController::IsClear(int quest) const { return _questManager->IsQuestClear(quest); }

Stream<bool> GuideController::ObsClear(int quest) const { return _questManager->ObservableQuestClear(quest); }

bool GuideController::PossibleGuild() const { return GuildController::Instance->IsGuildOpened(); }
Stream<bool> GuideController::ObsPossibleGuild() const { return GuildController::Instance->ObsGuildOpened(); }

Stream<bool> GuideController::ObsPossibleShopSale() const {
  return _questManager->ObservableQuestClearOr(QuestIdShopOpen1, QuestIdShopOpen2);
}

// --- The first products

static ItemType PopFirst(GuideLocal::Products& products, Property<int>* count = nullptr) {
  const ItemType first = products[0];
  products.RemoveAt(0);
  if (count) count->Set(count->Get() + 1);
  return first;
}

bool GuideController::HasFixedGardenToolbox() const { return !Saved().FixedGardenToolbox.IsEmpty(); }
bool GuideController::HasFixedNingMengShu() const { return !Saved().FixedNingMengShu.IsEmpty(); }
bool GuideController::HasFixedBlueChest01() const { return !Saved().FixedBlueChest01.IsEmpty(); }
bool GuideController::HasFixedBrwonChest01() const { return !Saved().FixedBrwonChest01.IsEmpty(); }

ItemType GuideController::PopFixedGardenToolbox() {
  return PopFirst(Saved().FixedGardenToolbox, &Saved().CreateFixedProductCnt);
}
ItemType GuideController::PopFixedNingMengShu() {
  return PopFirst(Saved().FixedNingMengShu, &Saved().CreateFixedProductNingMengShuCnt);
}
ItemType GuideController::PopFixedBlueChest01() { return PopFirst(Saved().FixedBlueChest01); }
ItemType GuideController::PopFixedBrwonChest01() { return PopFirst(Saved().FixedBrwonChest01); }

Stream<bool> GuideController::PossibleReachingProduct() const {
  if (FixedProductFinish()) return Constant(true);
  const auto isFree = [self = Ref(*this)](bool produced, bool handedIn) {
    return produced == handedIn || self->HasGoodTool();
  };
  return CombineLatest(isFree, GetStep(TutorialStep::ProductItem1).Values(),
                       GetStep(TutorialStep::QuestClear1000).Values());
}

bool GuideController::HasGoodTool() const {
  return std::ranges::any_of(DataItem::GetItemTypes(ItemCategory::huayuan_gongju), [](ItemType tool) {
    return DataItem::GetLevel(tool) > 3 && QuestController::GetItemCount(tool) > 0;
  });
}

// --- Items

std::vector<GuideController::Item> GuideController::VisibleItems(MergeBoardIdent board) const {
  std::vector<Item> items;
  const Ref<MergeBoardContent> shown = _boardManager->Content();  // none while the game is loaded anew
  if (!shown || MergeBoardController::Current() != board) return items;
  for (const auto& column : shown->Data->BoardItems) {
    for (const auto& saved : column) {
      if (!saved || saved->InsideBubble || saved->Visibility != ItemVisibility::Visible) continue;
      if (shown->ItemContentManager->Contains(*saved))
        items.push_back(shown->ItemContentManager->Get(*saved));
    }
  }
  return items;
}

GuideController::Item GuideController::GetFirstItem() const {
  std::vector<Item> items = VisibleItems(MergeBoardIdent::Main);
  std::erase_if(items, [](const Item& item) { return item->ItemLocal->Lock; });
  return items.empty() ? nullptr
                       : std::ranges::min(items, {}, [](const Item& item) { return item->Index(); });
}

GuideController::Item GuideController::GetItem(ItemType type, MergeBoardIdent board) const {
  for (const Item& item : VisibleItems(board)) {
    if (item->ItemType() == type && !item->ItemLocal->Lock) return item;
  }
  return nullptr;
}

// The second one may be locked.
std::optional<std::pair<GuideController::Item, GuideController::Item>> GuideController::GetMergeItems(
    ItemType type, MergeBoardIdent board) const {
  const Item first = GetItem(type, board);
  for (const Item& second : VisibleItems(board)) {
    if (first && second != first && second->ItemType() == type) return std::pair(first, second);
  }
  return {};
}

}  // namespace Vestra
