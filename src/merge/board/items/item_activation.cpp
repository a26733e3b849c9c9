#include "merge/board/items/item_activation.h"

#include <algorithm>

#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/mission_game_event_manager.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/item_registry.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/board_effects.h"
#include "merge/board_views/items/item_facade.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/level_controller.h"
#include "platform/stream/broker.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/shop_view_events.h"
#include "telemetry/analytics/events/story_events.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

void ItemActivation::Tap() {
  const auto cell = Cell();
  if (!PossibleTap.Get() || !cell) return;
  const ItemType own = itemLocal_->ItemType;
  const ItemType given =
      MissionGameEventManager::IsOutOfSeason(own) ? MissionGameEventManager::GetExpireReplace(own) : own;
  const GDEItemTapData& holds = *DataItem::GetData(given)->ItemTap;
  HandOut(holds);
  if (Fence([&] { HandOutEventPoints(holds); })) {
    const bool pointsFly = holds.HalloweenXP > 0 || holds.Winter21XP > 0 || holds.LobbyEventXP > 0;
    if (!pointsFly) GetEffect(given);
    Publish(EffectItemActivation{own, *cell});
  }
  if (holds.TimeBooster < 1) items_->Remove(*itemLocal_);
}

void ItemActivation::HandOut(const GDEItemTapData& holds) {
  const MergeBoardIdent board = MergeBoardController::Current();
  const auto play = [](SFX sound) { GameSoundController::Instance->PlaySfx(sound); };
  if (holds.XP > 0) {
    LevelController::Instance->AddExp(holds.XP);
    play(SFX::xu_qingqiao_jingyan);
    if (EnumAssistant::IsEventBoard(board)) AnalyticsController::LogEvent_EVENT_EXP(itemLocal_->ItemType);
    CountForEvent(&EventAppEventData::MainExpAcquired, holds.XP);
  }
  if (holds.Energy > 0) {
    EnergyController::Instance->AddEnergy(holds.Energy);
    play(SFX::xu_qingqiao_huoli);
    AnalyticsController::LogEvent_CHARGE_ENERGY(board, NameOf(itemLocal_->ItemType), holds.Energy);
  }
  if (holds.Gold > 0) {
    FundController::Instance->AddGold(holds.Gold, FundController::CoinEarnedBy::Missiongame_Board);
    play(SFX::xu_qingqiao_yingbi);
  }
  if (holds.Jewel > 0) {
    FundController::Instance->AddJewel(holds.Jewel, FundController::JewelEarnedBy::Missiongame_Board,
                                       {ToText(board)});
    play(SFX::xu_qingqiao_baoshi);
  }
  if (holds.TimeSkip > 0) {
    items_->ProcessAllItem(holds.TimeSkip * 60.0f);
    play(SFX::xu_qingqiao_shiguangfeishi);
  }
  if (holds.TimeBooster > 0) item_->Booster->Active();
  if (holds.Event_XP > 0) {
    LocalEventController::Instance->AddEventXp(holds.Event_XP);
    play(SFX::xu_qingqiao_jingyan);
    if (EnumAssistant::IsEventBoard(board)) AnalyticsController::LogEvent_EVENT_EXP(itemLocal_->ItemType);
    CountForEvent(&EventAppEventData::EventExpAcquired, holds.Event_XP);
  }
  if (holds.SeasonXP > 0) {
    play(SFX::xu_qingqiao_jingyan);
    SeasonPassController::Instance->AddExp(holds.SeasonXP);
  }
}

void ItemActivation::HandOutEventPoints(const GDEItemTapData& holds) const {
  const std::pair<LobbyEventKey, int> shares[] = {{LobbyEvent::Halloween_0, holds.HalloweenXP},
                                                  {LobbyEvent::Christmas_0, holds.Winter21XP},
                                                  {holds.LobbyEventKey, holds.LobbyEventXP}};
  for (const auto& [event, points] : shares) {
    if (points <= 0) continue;
    constexpr auto source = EventPointEarnedCategory::MissionGame;
    const Vector3 place = item_->Facade()->Object().Position();
    if (event.empty()) {
      LobbyEventController::Instance->AddCurrentEventPoint(points, 0, place, source);
    } else {
      LobbyEventController::Instance->AddCurrentEventPoint(points, event, place, source);
    }
    GameSoundController::Instance->PlaySfx(SFX::xu_qingqiao_jingyan);
  }
}

void ItemActivation::GetEffect(ItemType given) const {
  using enum ItemCategory;
  static constexpr ItemCategory counted[] = {
      Gold, XP, Jewel, huoli, jijie_muban_jingyanzhi, shijian_jingyanzhi};
  if (!Contains(counted, DataItem::GetCategory(given))) return;
  GetEffectController::Instance->Get(given, item_->Facade()->Object().Position());
}

void ItemBooster::Active() {
  if (IsActive()) return;
  itemLocal_->Booster = New<BoosterLocal>();
  ObservableActive.Set(true);
  selection_->SetForceSelect(item_.Get());
  Publish(ActivationBooster{item_.Get()});
  Publish(ForceDirtyItemSelectIndicator());
}

TimeSpan ItemBooster::Left() const {
  return IsActive() ? std::max(TimeSpan(), itemLocal_->Booster->StartTime + duration_ - DateTime::Now())
                    : duration_;
}

void ItemBooster::HandlerProcess(float deltaTime) {
  const auto own = Cell();
  if (!IsActive() || !own) return;
  BoosterLocal& run = *itemLocal_->Booster;
  // When the device's clock was put back, it runs no longer for that.
  if (const TimeSpan back = run.LastProcess - DateTime::Now(); back > TimeSpan()) {
    run.StartTime = run.StartTime - back;
    run.LastProcess = DateTime::Now();
  }
  const float seconds =
      std::min<float>((run.StartTime + duration_ - run.LastProcess).TotalSeconds(), deltaTime);
  run.LastProcess = DateTime::Now();
  for (const Coord cell : own->GetBoosterArea()) {
    if (const auto neighbour = items_->Get(cell); neighbour && seconds > 0)
      neighbour->BoosterProcess(seconds);
  }
  if (Left() > TimeSpan()) return;
  LeaveSoon({effects_, [effects = Ref(*effects_)](Coord cell) {
               effects->Spawn(PrefabType::Effect_DestroyMergeItem, cell);
             }});
}

}  // namespace Vestra
