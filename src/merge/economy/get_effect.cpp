#include "merge/economy/get_effect.h"

#include <algorithm>

#include "core/resources/atlas_config.h"
#include "merge/board/merge_board_controller.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/image.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/rows/events.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GetEffect) {
  BASE(Component);
  FIELDS(_image);
}

namespace {

namespace Id = ZenId;

constexpr float secondsOfFlight = 0.5f;

bool IsBoardShown() { return ScreenController::Instance->ScreenState().Get() == ScreenState::MissionGame; }

const char* CounterOf(ItemCategory category) {
  switch (category) {
    case ItemCategory::Gold:
      return Id::RectTransformGold;
    case ItemCategory::XP:
      return Id::RectTransformLevel;
    case ItemCategory::Jewel:
      return Id::RectTransformJewel;
    case ItemCategory::huoli:
      return Id::RectTransformEnergy;
    case ItemCategory::jijie_muban_jingyanzhi:
      return Id::RectTransformSeasonXPMissionGame;
    case ItemCategory::shijian_jingyanzhi:
      return Id::RectTransformEventBoardButtonMissionGame;
    default:
      return nullptr;
  }
}

const char* LobbyButtonOf(MergeBoardIdent board) {
  switch (board) {
    case MergeBoardIdent::LemonTree:
      return Id::RectTransformEventBoardButton;
    case MergeBoardIdent::FlowerGarden:
      return Id::RectTransformFlowerBoardButton;
    case MergeBoardIdent::CityMan:
    case MergeBoardIdent::Season:
      return Id::RectTransformCityManEventBoardButton;
    case MergeBoardIdent::Fortress:
      return Id::RectTransformFortressEventBoardButton;
    default:
      return Id::RectTransformMainBoardButton;
  }
}

// By the first word that the name of the picture contains.
const char* PlaceOfPicture(std::string_view name) {
  const char* const eventCoins =
      IsBoardShown() ? Id::RectTransformQuestButtonMissionGame : Id::RectTransformQuestButton;
  const char* const items = IsBoardShown() ? Id::StackButton : Id::RectTransformMainBoardButton;
  const std::pair<std::string_view, const char*> places[] = {
      {"img_Halloween_0", Id::RectTransformHalloweenPoint},
      {"tuxiang_tubiao_wanshengjie_fangzi", Id::RectTransformHalloweenPoint},
      {"EventCoin", eventCoins},
      {"shijian_yingbi_dengji", eventCoins},
      {"Coin", Id::RectTransformGold},
      {"Gold", Id::RectTransformGold},
      {"yingbi_dengji", Id::RectTransformGold},
      {"Diamond", Id::RectTransformJewel},
      {"Jewel", Id::RectTransformJewel},
      {"zuanshi_dengji", Id::RectTransformJewel},
      {"huoli_hezi_01", items},
      {"Energy", Id::RectTransformEnergy},
      {"huoli_0", Id::RectTransformEnergy},
      {"huoli_wuqiong", Id::RectTransformEnergy},
      {"XP", Id::RectTransformLevel},
      {"img_DecorItem_", Id::RectTransformLobbyHUDButton},
      {"User_pic_", Id::RectTransformSettingButton}};
  for (const auto& [word, place] : places) {
    if (name.contains(word)) return place;
  }
  return ContainsInAnyCase(name, "plantxp") ? Id::RectTransformFlowerBoardQuestPeriodicalPassPoint : items;
}

Ref<SceneObject> TakeEffect(std::string_view name, SceneObject& parent) {
  const Ptr<Template> original = Template::Load(Format("Effect/{}", name));
  if (!original) return {};
  SceneObject& effect = TakeCopy(*original, &parent);
  effect.SetLocalPosition({});
  effect.SetLocalScale(Vector3::One);
  return effect;
}

Ptr<Sprite> IconOf(ItemType type) { return AtlasConfig::Instance->GetItemIcon(type); }

}  // namespace

// --- One picture

GetEffect& GetEffect::Spawn(Ptr<Sprite> icon, const Vector3& fromPos, SceneObject& parent) {
  GetEffect& effect = *TakeEffect("GetEffect", parent)->Find<GetEffect>();
  effect.SetItem(std::move(icon));
  effect.Object().SetPosition(fromPos);
  return effect;
}

void GetEffect::SetItem(Ptr<Sprite> sprite) {
  RectTransform& rect = RectTransform::Of(_image->Object());
  if (sprite) rect.SetPivot(sprite->Pivot() / sprite->Area().Size());
  rect.SetAnchoredPosition({});
  _image->SetSprite(std::move(sprite));
  _image->SetNativeSize();
  _image->SetColor(Color::White);
}

Task<> GetEffect::Swell() {
  co_await Seconds(0.1f);
  co_await ScaleTo(Object(), 1.15f, 0.15f).Ended();
  co_await Seconds(0.1f);
}

Task<> GetEffect::StartSetEffect(Ref<SceneObject> target, bool targetScale,
                                 Invalidate::TargetType targetType) {
  Invalidate::DelayedPublish(targetType, false);
  const Vector3 goal = target->Position();
  co_await Swell();
  ScaleTo(Object(), 0.5f, secondsOfFlight).Eased(Ease::InBack);
  co_await MoveTo(Object(), goal, secondsOfFlight).Eased(Ease::InOutSine).Ended();
  GiveBack(Object());
  Invalidate::DelayedPublish(targetType, true);
  if (!targetScale || !target) co_return;
  ScaleTo(*target, 1.2f, 0.15f).Repeated(2, Loop::ThereAndBack).OnCompleted(target, [target] {
    target->SetLocalScale(Vector3::One);
  });
}

Task<> GetEffect::SetEffectPopFlowerInventory() {
  co_await Swell();
  MoveLocalBy(Object(), {0, 100, 0}, secondsOfFlight).Eased(Ease::OutSine);
  co_await FadeTo(*_image, 0, secondsOfFlight).Eased(Ease::OutSine).Ended();
  GiveBack(Object());
}

Task<> GetEffect::SetScaledEffect() {
  co_await ScaleTo(Object(), 1.05f, 0.05f).Ended();
  co_await Seconds(0.1f);
  co_await ScaleTo(Object(), 0, 0.15f).Ended();
  GiveBack(Object());
}

Task<> GetEffect::SetScaleMergeOutEffect(Vector3 toPos) {
  MoveTo(Object(), toPos, 0.225f).Eased(Ease::Linear);
  co_await ScaleTo(Object(), 0, 0.3f).Eased(Ease::Linear).Ended();
  GiveBack(Object());
}

// --- Where it goes

Ref<SceneObject> GetEffectController::Widget(const char* id) const {
  const Ref<RectTransform> widget = _container->TryResolve<RectTransform>(id);
  return widget ? &widget->Object() : nullptr;
}

Ref<SceneObject> GetEffectController::GetTarget(const GDEItemData& itemData,
                                                bool isCurrentBoardItemForce) const {
  if (const char* counter = CounterOf(itemData.Type)) return Widget(counter);
  const MergeBoardIdent own =
      isCurrentBoardItemForce ? MergeBoardIdent::Main : ItemDataUtils::GetBoard(itemData);
  if (!IsBoardShown()) return Widget(LobbyButtonOf(own));
  const MergeBoardIdent shown = MergeBoardController::Current();
  const bool staysHere =
      isCurrentBoardItemForce || own == (shown == MergeBoardIdent::None ? MergeBoardIdent::Main : shown);
  return Widget(staysHere ? Id::StackButton : Id::RectTransformLobbyHUDButton);
}

Ref<SceneObject> GetEffectController::GetTarget(const Icon& item) const {
  return Widget(PlaceOfPicture(item ? item->Name() : ""));
}

// --- Flights

Ptr<Job> GetEffectController::Fly(const Icon& icon, const Place& from, const Ref<SceneObject>& target,
                                  Invalidate::TargetType counter, bool pulses) {
  if (!target) return nullptr;
  GetEffect& effect = GetEffect::Spawn(icon, from, _transformParent->Object());
  return effect.StartSetEffect(target, pulses, counter).OwnedBy(effect);
}

GetEffect& GetEffectController::Spawn(ItemType type, const Place& fromPos) {
  return GetEffect::Spawn(IconOf(type), fromPos, _transformParent->Object());
}

void GetEffectController::Get(ItemType type, const Place& fromPos, bool isCurrentBoardItemForce) {
  GetWait(type, fromPos, isCurrentBoardItemForce).OwnedBy(this);
}

Task<> GetEffectController::GetWait(ItemType type, Place fromPos, bool isCurrentBoardItemForce) {
  const auto row = DataItem::GetData(type);
  if (!row) co_return;
  const Ptr<Job> flight =
      Fly(IconOf(type), fromPos, GetTarget(*row, isCurrentBoardItemForce), Invalidate::GetTargetType(type));
  if (flight) co_await flight->Returned();
}

void GetEffectController::Get(ItemType type, const Place& fromPos, SceneObject& target) {
  Fly(IconOf(type), fromPos, target, Invalidate::GetTargetType(type));
}

void GetEffectController::Get(const Icon& item, const Place& fromPos) {
  if (const auto target = GetTarget(item)) Get(item, fromPos, *target);
}

void GetEffectController::Get(const Icon& item, const Place& fromPos, SceneObject& target,
                              std::optional<Invalidate::TargetType> invalidateType) {
  Fly(item, fromPos, target, invalidateType.value_or(Invalidate::GetTargetType(item ? item->Name() : "")));
}

Task<> GetEffectController::GetAsync(Icon item, Place fromPos, Ref<SceneObject> target) {
  const Ptr<Job> flight = Fly(item, fromPos, target, Invalidate::GetTargetType(item ? item->Name() : ""));
  if (flight) co_await flight->Returned();
}

void GetEffectController::PopInventory(ItemType type, const Place& fromPos) {
  Fly(IconOf(type), fromPos, Widget(Id::RectTransformInventoryButton), Invalidate::GetTargetType(type),
      false);
}

// --- Effects that stay where they are

void GetEffectController::PopFlowerInventory(ItemType type, const Place& fromPos) {
  GetEffect& effect = Spawn(type, fromPos);
  effect.SetEffectPopFlowerInventory().OwnedBy(effect);
}

void GetEffectController::ScaledOut(ItemType type, const Place& fromPos) {
  GetEffect& effect = Spawn(type, fromPos);
  effect.SetScaledEffect().OwnedBy(effect);
}

Ref<SceneObject> GetEffectController::Take(std::string_view effectName) {
  return TakeEffect(effectName, _transformParent->Object());
}

void GetEffectController::SpawnDespawnEffect(std::string_view effectName, SceneObject* parent) {
  TakeEffect(effectName, parent ? *parent : _transformParent->Object());
}

Ref<SceneObject> GetEffectController::ShowPeriodicalEventObjectFx(std::string_view eventKey,
                                                                  SceneObject& parent) {
  const auto event = GDEDataManager::Get<GDEPeriodicalEventData>(eventKey);
  return event ? TakeEffect(event->UIObjectFx, parent) : nullptr;
}

Ref<SceneObject> GetEffectController::ShowPeriodicalEventObjectFx(ItemCategory category,
                                                                  SceneObject& parent) {
  for (const GDEPeriodicalEventData& event : GDEDataManager::GetAllItems<GDEPeriodicalEventData>()) {
    if (event.ItemCategory == NameOf(category)) return TakeEffect(event.UIObjectFx, parent);
  }
  return {};
}

}  // namespace Vestra
