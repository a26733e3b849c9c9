#include "lobby/passes/flower_garden/factory_views.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "core/time/time_util.h"
#include "core/widgets/tweens.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/board/board_cells.h"
#include "merge/board/board_messages.h"
#include "merge/board/flower_garden/garden_factories.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "savedata/board/merge_item_local.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(FlowerGardenFactory) {
  BASE(Component);
  FIELDS(_slot, _animator);
}
DESCRIBE(FlowerGardenFactoryViewInitBase) { BASE(Component); }
DESCRIBE(FlowerGardenFactoryUnlockView) {
  BASE(FlowerGardenFactoryViewInitBase);
  FIELDS(_textJewel, _button);
}
DESCRIBE(FlowerGardenFactoryItemView) {
  BASE(Component);
  FIELDS(_goComplete, _imageIcon, _buttonInfo);
}
DESCRIBE(FlowerGardenFactoryQuestView) {
  BASE(FlowerGardenFactoryViewInitBase);
  FIELDS(_items, _balloon, _button, _scale, CanEarnEventPointsObjView);
}
DESCRIBE(FlowerGardenFactoryProductView) {
  BASE(FlowerGardenFactoryViewInitBase);
  FIELDS(_buttonTimeSkip, _buttonProduct, _textTime, _textJewel, _goWorking, _transProductSpawn,
         _particleProduct, _transProducts);
}

// The board stands only at the end of the frame in which its factories are made.
void FlowerGardenFactory::OnWake() {
  _containerManager->ObservableGetContainer(_slot).Subscribe(this,
                                                             [this](Ref<FlowerGardenFactoryContent> made) {
                                                               AtEndOfFrame(this, [this, made] {
                                                                 if (made) Init(*made);
                                                               });
                                                             });
}

void FlowerGardenFactory::Init(FlowerGardenFactoryContent& container) {
  container.Process();
  for (const auto& view : Object().FindAllBelow<FlowerGardenFactoryViewInitBase>(Inactive::Include))
    view->Init(container, _animator);
}

void FlowerGardenFactoryViewInitBase::Init(FlowerGardenFactoryContent& container, Ref<Animator> animator) {
  _container = container;
  animator_ = animator;
  Follow(container);
}

void FlowerGardenFactoryViewInitBase::Animate(std::string_view state) const { animator_->Play(state); }

// --- Locked

void FlowerGardenFactoryUnlockView::OnWake() {
  OnClickSoundAsObservable(*_button, 0.25f).Subscribe(this, [this] {
    if (!_container || _container->IsOpen().Get() || !_container->TryOpen()) return;
    PlaySfx(SFX::xu_keneng_wangluo_xiaochu);
    Animate("SF_active");
    ScaleTo(Object(), 0, 0.25f);
  });
}

void FlowerGardenFactoryUnlockView::Follow(FlowerGardenFactoryContent& factory) {
  _textJewel->SetText(std::to_string(factory.GetOpenJewel()));
  Object().SetActive(!factory.IsOpen().Get());
  if (!factory.IsOpen().Get()) Animate("SF_deactivate");
}

// --- Asking

void FlowerGardenFactoryItemView::OnWake() {
  OnClickSoundAsObservable(*_buttonInfo).Subscribe(this, [this] { ItemInfoPopup::CheckAndShow(type_); });
}

void FlowerGardenFactoryItemView::Show(ItemType type, bool complete) {
  type_ = type;
  _imageIcon->SetSprite(AtlasConfig::Instance->GetItemIcon(type));
  ShowIf(_goComplete, complete);
}

SceneObject& FlowerGardenFactoryItemView::Icon() const { return _imageIcon->Object(); }

void FlowerGardenFactoryQuestView::OnWake() {
  OnClickSoundAsObservable(*_button).Subscribe(this, [this] {
    if (isReady_ && _container && _container->PossibleQuest.Get()) CompleteQuest();
  });
}

void FlowerGardenFactoryQuestView::Follow(FlowerGardenFactoryContent& factory) {
  StopTweens(Object());
  Object().SetLocalScale(Vector3::One * (factory.PossibleQuest.Get() ? _scale : 0));
  if (factory.PossibleQuest.Get()) Animate("SF_idle");
  factory.PossibleQuest.Values().Skip(1).Subscribe(factory, Callback<bool>(this, [this](bool isAsking) {
                                                     ScaleTo(isAsking,
                                                             1);  // the items have a second to fly in
                                                     if (isAsking && _container->NumberProgress() > 0)
                                                       Animate("SF_idle");
                                                   }));

  isReady_ = false;
  BalloonScaleAni(false);
  CombineLatest(std::logical_and(), _questManager->ObservableIsComplete(factory),
                factory.PossibleQuest.Values())
      .Subscribe(factory, Callback<bool>(this, [this](bool isComplete) { ShowItems(isComplete); }));
}

void FlowerGardenFactoryQuestView::ShowItems(bool isComplete) {
  const auto& asked = _container->QuestItems();
  for (std::size_t i = 0; i < std::min(asked.Size(), _items.size()); ++i)
    _items[i]->Show(asked[i], _questManager->HasQuestItem(asked[i]));
  SetText(GetPoint());
  ShowIf(_button, isComplete);
  if (std::exchange(isReady_, isComplete) == isComplete) return;
  BalloonScaleAni(isComplete);
  if (isComplete) Publish(FlowerFactoryQuestReady{_button->Object()});
}

void FlowerGardenFactoryQuestView::ScaleTo(bool enable, float delay) {
  StopTweens(Object());
  platform::ScaleTo(Object(), enable ? _scale : 0, 0.3f).Delayed(delay);
}

void FlowerGardenFactoryQuestView::BalloonScaleAni(bool enable) const {
  StopTweens(_balloon);
  _balloon->SetLocalScale(Vector3::One);
  if (enable)
    platform::ScaleTo(*_balloon, 0.95f, 0.5f).Eased(Ease::InOutSine).Repeated(kEndless, Loop::ThereAndBack);
}

int FlowerGardenFactoryQuestView::GetPoint() {
  if (!_container || LobbyEventController::GetCurrentEvents(EventPointEarnedCategory::Flower_Task).empty())
    return 0;
  return _questManager->GetQuestEventPoints(*_container);
}

void FlowerGardenFactoryQuestView::CompleteQuest() {
  const int points = _questManager->GetQuestEventPoints(*_container);
  const std::vector<TakenItem> taken = _questManager->CompleteQuest(*_container);
  LobbyEventController::Instance->AddCurrentEventPoint(points, _container->NumberProgress(),
                                                       _button->Object().Position(),
                                                       EventPointEarnedCategory::Flower_Task);
  PlaySfx(SFX::xu_qingqiao_jingyan);
  for (std::size_t i = 0; i < std::min(taken.size(), _items.size()); ++i)
    GetEffectController::Instance->Get(taken[i].type, taken[i].position, _items[i]->Icon());
  Publish(FlowerFactoryStartWork());
}

// --- Working, and done

void FlowerGardenFactoryProductView::OnWake() {
  OnClickSoundAsObservable(*_buttonTimeSkip, 0.5f).Subscribe(this, [this] {
    if (_container) _container->TrySpeedUp();
  });
  OnClickSoundAsObservable(*_buttonProduct).Subscribe(this, [this] { OnClickProduct(); });
}

void FlowerGardenFactoryProductView::Follow(FlowerGardenFactoryContent& factory) {
  _goWorking->SetLocalScale(Vector3::One * (factory.InProduction.Get() ? 1 : 0));
  if (factory.InProduction.Get()) Animate("SF_ing");
  factory.InProduction.Values().Skip(1).Subscribe(
      factory, Callback<bool>(this, [this](bool isWorking) {
        StopTweens(_goWorking);
        ScaleTo(*_goWorking, isWorking ? 1 : 0, 0.3f).Delayed(isWorking ? 1.3f : 0);  // after the balloon
        if (!isWorking) return;
        Animate("SF_start");
        PlaySfx(SFX::xu_keneng_gongchang_kaishi);
      }));
  factory.ObservableRemainTime.Subscribe(
      factory, Callback<int>(this, [this](int seconds) {
        _textTime->SetText(TimeUtil::ToTimeString(TimeSpan::Seconds(seconds)));
      }));
  factory.TimeSkipJewel.Subscribe(
      factory, Callback<int>(this, [this](int price) { _textJewel->SetText(std::to_string(price)); }));
  for (const ObjectRef& icon : _transProducts) icon->SetLocalScale({});
  factory.ObservableProductAmount().Subscribe(
      factory, Callback<int>(this, [this](int count) { ProductIconOnOff(count); }));
}

void FlowerGardenFactoryProductView::ProductIconOnOff(int count) const {
  ShowIf(_buttonProduct, count > 0);
  if (count > 0) Animate("SF_complete");
  for (int i = 0; const ObjectRef& icon : _transProducts) TweenTool::ScaleOnOff(*icon, i++ < count);
}

void FlowerGardenFactoryProductView::OnClickProduct() {
  const auto board = MergeBoardController::Instance->Content();
  const auto product = board && _container ? _container->TabProduct() : std::nullopt;
  if (!product) return;
  PlaySfx(SFX::xu_qingqiao);
  const Ptr<MergeItemLocal> item = MergeItemLocalFactory::CreateDefault(*product);
  if (const auto cell = board->SlotManager->GetEmptyAnyRandom()) {
    board->ItemContentManager->CreateByFlowerFactory(*item, *cell, *_transProductSpawn);
  } else {
    stack_->Push(*item);
    GetEffectController::Instance->Get(*product, _transProductSpawn->Position(), true);
  }
  _particleProduct->SetActive(false);
  _particleProduct->SetActive(true);
}

}  // namespace Vestra
