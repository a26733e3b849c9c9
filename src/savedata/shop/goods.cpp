/*
 * Turns the key of a good into a gift, a sound, a picture or a text. Giving, picturing and naming
 * each try the possible kinds in a fixed order, so a key that would fit several is taken for the
 * first. TryGetItem plays the sound, hands the amount to the controller in charge and returns the
 * kind of thing it was. The pictures for the shop replace a few of the general ones and leave the
 * rest to them.
 */
#include "savedata/shop/goods.h"

#include "core/resources/atlas_config.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "merge/board/calculators.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/level_controller.h"
#include "merge/economy/reward_controller.h"
#include "platform/draw/sprite.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/localized_text.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

namespace {

// Takes the singular and the plural, but compares exactly: "coin" is no match.
bool IsCoin(std::string_view key) { return key == "Coin" || key == "Coins"; }
bool IsDiamond(std::string_view key) { return key == "Diamond" || key == "Diamonds"; }

Ptr<Sprite> CurrencyIcon(std::string_view key, int count) {
  if (IsCoin(key)) return CurrenciesData::GetCoinIcon(count);
  if (IsDiamond(key)) return CurrenciesData::GetDiamondIcon(count);
  if (key == CurrenciesData::Energy) return CurrenciesData::GetEnergyIcon(count);
  if (key == CurrenciesData::XP) return CurrenciesData::GetXPIcon(count);
  if (key == CurrenciesData::EventCoin) return CurrenciesData::GetEventCoinShopIcon();
  if (key == CurrenciesData::huoli_wuqiong) return CurrenciesData::Gethuoli_wuqiongIcon();
  // Null tells TryGetSprite that the key is no currency, and it goes on to decorations, profile
  // images and items.
  return nullptr;
}

// The first item of the points of the event that runs.
ItemType EventPointItem() {
  // The first event that yields an item decides. One without a row, without a category or without
  // a first item is passed over.
  for (const std::string& key : LobbyEventController::GetCurrentEvents()) {
    const auto event = GDEDataManager::Get<GDELobbyEventData>(key);
    const auto chain = event ? DataItem::GetItemCategoryInfo(event->ItemCategoryName) : ItemCategory();
    // Items are numbered upwards from the value of their category: one of value 1200 would begin
    // with item 1201. The check of the name below rejects a number that belongs to no item.
    const auto first = static_cast<ItemType>(static_cast<int>(chain) + 1);
    if (chain != ItemCategory() && !NameOf(first).empty()) return first;
  }
  // Stands in when no running event yields an item, so the caller gets a picture to show in that
  // case too.
  return ItemType::chuntian_22_jingyanzhi_01;
}

}  // namespace

bool ShopDataUtils::IsLobbyEventXP(std::string_view ItemKey) {
  ItemType type;
  // A key that names no item ends here, before type is used.
  if (!FromName(ItemKey, type)) return false;
  const auto item = DataItem::GetData(type);
  // Points set in the item's own row are enough. Otherwise the category decides, so an item of the
  // chains below counts even if its row gives no points.
  if (item && item->ItemTap && item->ItemTap->LobbyEventXP > 0) return true;
  switch (DataItem::GetCategory(type)) {
    case ItemCategory::wanshengjie_jingyanzhi:
    case ItemCategory::dongtian_21_jingyanzhi:
    case ItemCategory::chuntian_22_jingyanzhi:
    case ItemCategory::xiatian_22_jingyanzhi:
    case ItemCategory::xiatian_tebiede_22_jingyanzhi:
      return true;
    default:
      return false;
  }
}

void ShopDataUtils::PlayGetSound(std::string_view ItemKey) {
  // Without a sound controller the good is still given, only silently.
  const auto play = [](SFX sound) {
    if (GameSoundController::Instance) GameSoundController::Instance->PlaySfx(sound);
  };
  if (IsCoin(ItemKey) || ItemKey == CurrenciesData::EventCoin) play(SFX::xu_qingqiao_yingbi);
  if (IsDiamond(ItemKey)) play(SFX::xu_qingqiao_baoshi);
  if (ItemKey == CurrenciesData::Energy || ItemKey == CurrenciesData::huoli_wuqiong)
    play(SFX::xu_qingqiao_huoli);
}

RewardType ShopDataUtils::TryGetItem(std::string_view ItemKey, int ItemCount,
                                     AnalyticsController::EarnedBy getFrom, bool withSound) {
  using AnalyticsController::EarnedBy, AnalyticsController::JewelEarnedBy;
  if (withSound) PlayGetSound(ItemKey);
  FundController& funds = *FundController::Instance;
  // This and the decorations return early because they report kinds of their own; the branches for
  // currencies and points below share the return at the end. The count is a length of time here,
  // which TryGetText shows in minutes.
  if (ItemKey == CurrenciesData::huoli_wuqiong) {
    EnergyController::Instance->Addhuoli_wuqiongTime(ItemCount);
    return RewardType::huoli_wuqiong;
  }
  if (GDEDataManager::Get<GDELobbyObjectData>(ItemKey)) {
    // Added once, whatever ItemCount says.
    LobbyObjectController::Instance->AddLobbyObject(ItemKey);
    return RewardType::LobbyItem;
  }
  if (IsCoin(ItemKey)) {
    funds.AddCurrency(Currencies::Coin, ItemCount);
  } else if (IsDiamond(ItemKey) && getFrom == EarnedBy::LobbyEventShopProgression) {
    // This case must be asked before the plain diamonds, which would enter the gain under ETC.
    funds.AddJewel(ItemCount, JewelEarnedBy::LobbyEvent, {std::string("Progression")});
  } else if (IsDiamond(ItemKey)) {
    funds.AddJewel(ItemCount, getFrom == EarnedBy::MailBox ? JewelEarnedBy::MailBox : JewelEarnedBy::ETC);
  } else if (ItemKey == CurrenciesData::XP) {
    LevelController::Instance->AddExp(ItemCount);
  } else if (ItemKey == CurrenciesData::Energy || ItemKey == CurrenciesData::EventCoin) {
    funds.AddCurrency(ItemKey == CurrenciesData::Energy ? Currencies::Energy : Currencies::EventCoin,
                      ItemCount);
  } else if (ItemKey == "LobbyEventPoint" || IsLobbyEventXP(ItemKey)) {
    // A bare point counts 1, an item as much as its experience: 3 items worth 5 points each add
    // 15.
    const int each = IsLobbyEventXP(ItemKey) ? CalcItem::GetLobbyEventExp(DataItem::GetItemType(ItemKey)) : 1;
    LobbyEventController::Instance->AddCurrentEventPoint(ItemCount * each, 0, {},
                                                         EventPointEarnedCategory::ETC);
  } else {
    const ItemType type = DataItem::GetItemType(ItemKey);
    // An unknown key ends in an error instead of passing for a gift that was made.
    if (type == ItemType::None) Raise("{} is nothing that the player can be given", ItemKey);
    RewardController::Instance->GetReward(type, ItemCount);
    return RewardType::MissionGameItem;
  }
  return RewardType::Currency;
}

Ptr<Sprite> ShopDataUtils::TryGetSprite(std::string_view ItemKey, int ItemCount) {
  if (auto icon = CurrencyIcon(ItemKey, ItemCount)) return icon;
  AtlasConfig& atlases = *AtlasConfig::Instance;
  if (const auto object = GDEDataManager::Get<GDELobbyObjectData>(ItemKey)) {
    // The picture meant for rewards goes first; the ordinary one serves where the row names none.
    return atlases.GetLobbyObject(object->RewardIconKey.empty() ? object->IconKey : object->RewardIconKey);
  }
  if (const auto image = GDEDataManager::Get<GDEProfileImageData>(ItemKey))
    return atlases.GetProfileIcon(image->Index);
  return atlases.GetItemIcon(DataItem::GetItemType(ItemKey));
}

Ptr<Sprite> ShopDataUtils::TryGetSprite_Shop(std::string_view ItemKey, int ItemCount) {
  if (IsCoin(ItemKey)) return CurrenciesData::GetCoinShopIcon(ItemCount);
  if (IsDiamond(ItemKey)) return CurrenciesData::GetDiamondShopIcon(ItemCount);
  // TryGetSprite has no case for the bare points, so they borrow the picture of an item here.
  if (ItemKey == "LobbyEventPoint") return AtlasConfig::Instance->GetItemIcon(EventPointItem());
  return TryGetSprite(ItemKey, ItemCount);
}

std::string ShopDataUtils::TryGetText(std::string_view ItemKey, int ItemCount) {
  if (ItemKey == CurrenciesData::Energy) return Format("+{}", ItemCount);
  if (ItemKey == CurrenciesData::huoli_wuqiong) return AppUtils::I2Format("DurationInfo_Minutes", ItemCount);
  // Decorations and profile images show their name in place of an amount, so the count doesn't
  // appear.
  if (const auto object = GDEDataManager::Get<GDELobbyObjectData>(ItemKey))
    return AppUtils::I2Format(object->NameKey);
  if (const auto image = GDEDataManager::Get<GDEProfileImageData>(ItemKey))
    return AppUtils::I2Format(image->NameKey);
  return Format("x{}", ItemCount);
}

}  // namespace Vestra
