#include "merge/quests/city_hints.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/quests/quest_description.h"
#include "city/economy/currency_manager.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/tutorials/library/main_quest_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "core/reactive/click_streams.h"
#include "merge/board/board_messages.h"
#include "merge/board/merge_board_controller.h"
#include "merge/city_link.h"
#include "platform/files/key_value_file.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using Ostrel::ProfileController;
using Ostrel::TheCurrencies;
using Ostrel::TheProfile;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(CityQuestButton) {
  BASE(Component);
  FIELDS(_notifier, _mainNotifier, _notifierCount);
}
DESCRIBE(CityBuildingTips) {
  BASE(Component);
  FIELDS(_root, _title, _icon, _loader, _btn, _canvas, _duration, _showTime, _ease);
}

namespace {

SignalStream BalanceChanges() {
  return SignalStream::Make([](Receiver<Nothing>& to) {
    TheCurrencies().OnCurrencyCountChanged.Add(to, [to = &to] { to->Next({}); });
  });
}

struct Tip {
  int questId;
  const Ostrel::EntityData* building;
};

// The building that the city's main quest asks for, when it can be paid.
std::optional<Tip> MainQuestTip() {
  const auto city = ProfileController::Instance;
  const auto main =
      city && city->GlobalQuestManager ? city->GlobalQuestManager->GetCurrentMainQuest() : nullptr;
  if (!main) return {};
  const auto& task = *city->GlobalQuestManager->GetQuestDescription(main->Id)->Exercises.at(0);
  if (task.Type != Ostrel::ExerciseType::HaveBuilding) return {};
  const auto building = Ostrel::TheDataBase().GetEntityData(task.ItemId);
  if (!building || !building->ShopData || !building->ShopData->Price) return {};
  if (!city->CurrencyManager->HaveResources(*building->ShopData->Price)) return {};
  return Tip{main->Id, &*building};
}

}  // namespace

// --- The button

void CityQuestButton::OnWake() {
  OnClickSoundAsObservable(*Object().Find<Button>()).Subscribe(this, [] { CityLink::OpenQuestsWindow(); });
  _boardManager->ObservableIsMain(true).Subscribe(this, [this](bool isMain) { Object().SetActive(isMain); });
  Merge(_boardManager->BoardIdent().Values().Signal(), Receive<ItemSpawn>().Signal(),
        Receive<ItemRemove>().Signal(), BalanceChanges())
      .AfterQuiet(0.5f)
      .Subscribe(this, &CityQuestButton::Refresh);
}

void CityQuestButton::Refresh() {
  const auto city = ProfileController::Instance;
  if (!IsActive() || !city || !city->GlobalQuestManager) return;
  const bool hasMain = city->GlobalQuestManager->GetMainQuestCanRemoveCount() > 0 || HasMainQuestTip();
  const int count = city->GlobalQuestManager->GetBuildingQuestCanRemoveCount();
  if (_mainNotifier) _mainNotifier->SetActive(hasMain);
  if (_notifier) _notifier->SetActive(!(hasMain && _mainNotifier) && count > 0);
  if (_notifierCount) _notifierCount->SetText(std::to_string(count));
}

bool CityQuestButton::HasMainQuestTip() { return MainQuestTip().has_value(); }

// --- The panel

void CityBuildingTips::OnInjected() {
  Hide(true);
  OnClickSoundAsObservable(*_btn).Subscribe(
      this, [] { Ostrel::TheTutorials().StartTutorial(New<Ostrel::MainQuestShowTutorial>()); });
  const SignalStream screens = _screenManager->ScreenState().Values().Signal();
  Merge(screens, BalanceChanges()).Subscribe(this, &CityBuildingTips::RefreshState);
  Merge(screens, Receive<UIViewPush>().Signal(), Receive<UIViewPop>().Signal(), CityLink::WindowOpens(),
        CityLink::LastWindowCloses())
      .Subscribe(this, &CityBuildingTips::RefreshCanvas);
  Receive<ShowCityBuildingTips>().AfterQuiet(_showTime).Subscribe(this, [this] {
    if (_state == State::Opened) Hide(false);
  });
}

void CityBuildingTips::RefreshState() {
  const auto tip =
      _screenManager->ScreenState().Get() == ScreenState::MissionGame ? MainQuestTip() : std::nullopt;
  if (!tip) {
    if (_state != State::Closed) Hide(false);
    return;
  }
  _title->SetText(Ostrel::Localization::Loc(Ostrel::Localization::GetEntityNameTag(tip->building->Id)));
  SetIcon(tip->building->Id);
  const auto player = TheProfile().PlayerId;
  const std::string mark =
      Format("MAIN_QUEST_TIPS_{}_{}", tip->questId, player ? std::to_string(*player) : "");
  if (_state != State::Closed || Preferences().Has(mark)) return;
  Preferences().Set(mark, 0);
  Show(false);
}

void CityBuildingTips::RefreshCanvas() {
  _canvas->SetOverridesOrder(_viewController->IsEmpty() && !CityLink::IsAnyWindowOpen());
}

void CityBuildingTips::SetIcon(int entityId) {
  _loader->SetActive(true);
  Ostrel::IconsManager::Instance->SetEntityThumbToImage(*_icon, entityId,
                                                        {this, [this] { _loader->SetActive(false); }});
}

void CityBuildingTips::Show(bool instantly) {
  _root->Object().SetActive(true);
  SlideTo(0, instantly, State::Opened);
  Publish(ShowCityBuildingTips{});
}

void CityBuildingTips::Hide(bool instantly) {
  SlideTo(-_root->Width(), instantly, State::Closed);
  Publish(CityBuildingTipsClose{});
}

void CityBuildingTips::SlideTo(float x, bool instantly, State then) {
  const auto arrive = [this, then] {
    _state = then;
    _root->Object().SetActive(then == State::Opened);  // in a wide window it would still be seen
    if (then == State::Opened) Publish(CityBuildingTipsOpened{});
  };
  StopTweens(_root->Object());
  _state = State::Runing;
  if (!instantly) {
    MoveLocalXTo(_root->Object(), x, _duration).Eased(_ease).OnCompleted(this, arrive);
    return;
  }
  _root->Object().SetLocalPosition({x, 0, 0});
  arrive();
}

}  // namespace Vestra
