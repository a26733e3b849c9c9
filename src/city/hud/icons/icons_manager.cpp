/*
 * Finds the icon for awards, items, stickers, characters and entities and loads it into an image.
 * The path methods return a Path that is empty when there is nothing to show. The setters hand it
 * to SetWaitAssetToImage, which checks that the asset exists, puts a WaitSpinner on the image's
 * object and starts the load. Its result tells that a load has begun, not that the picture is
 * there. Without a load, SetOrMarkMissing leaves a spinner turning, while setters that call
 * SetWaitAssetToImage directly leave the image as it was.
 */
#include "city/hud/icons/icons_manager.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/goods/skins_db.h"
#include "city/config/quests/characters_db.h"
#include "city/config/quests/exercise_description.h"
#include "city/hud/icons/wait_spinner.h"
#include "core/helpers/debug.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

namespace {

using Vestra::Report;

struct AwardIcons {
  AwardType type;
  // An empty big name means that the award has no large picture.
  std::string_view small, big = {};
};

constexpr AwardIcons awardIcons[] = {
    {AwardType::money, "Money/zuv_icon_coin", "Coins"},
    {AwardType::material, "zuv_icon_goods", "Goods"},
    {AwardType::experience, "zuv_icon_xp", "Exp"},
    {AwardType::cash, "zuv_icon_banknotes", "Cash"},
    {AwardType::energy, "zuv_icon_energy", "Energy"},
    {AwardType::needItem, "zuv_icon_needItem"},
    {AwardType::friendEnergy, "ZUV_ICON_energyPurpleGlow"},
    {AwardType::collection_score, "zuv_icon_collection_points"},
    {AwardType::expedition_energy, "zuv_icon_expedition_energy", "Energy"},
    {AwardType::protectEnergy, "zuv_icon_protectEnergy", "ProtectEnergy"},
};

IconsManager::Path AwardIconPath(std::string_view folder, AwardType type,
                                 std::string_view AwardIcons::* size) {
  // The member pointer chooses the column, so one search serves both sizes. A type that is not in
  // the table and one with an empty column both give no path: needItem has a small icon but no big
  // one.
  const auto* icons = std::ranges::find(awardIcons, type, &AwardIcons::type);
  if (icons == std::end(awardIcons) || (icons->*size).empty()) return {};
  return std::string(folder).append(icons->*size);
}

std::string_view CoinPile(int count) {
  // The lower bound belongs to the higher pile: 99 has no suffix, 100 gives "_1", 300 gives "_2"
  // and 1000 gives "_3".
  return count < 100 ? "" : count < 300 ? "_1" : count < 1000 ? "_2" : "_3";
}

// False when the picture is missing, which the image shows then.
bool SetOrMarkMissing(Image& image, const IconsManager::Path& path, IconsManager::Done action = {},
                      bool cache = false) {
  if (IconsManager::SetWaitAssetToImage(image, path, std::move(action), cache)) return true;
  WaitSpinner& spinner = image.Object().FindOrAdd<WaitSpinner>();
  // There is no load behind this request; the spinner just keeps turning in place of a picture.
  spinner.BeginRequest();
  spinner.Spin();
  return false;
}

IconsManager::Done NativeSizeOf(Image& image, bool wanted) {
  if (!wanted) return {};
  // The size can be taken only when the sprite is there, so this is left to the Done that runs
  // after the load. It is tied to the image, whose bare pointer it uses.
  return {image, [image = &image] { image->SetNativeSize(); }};
}

}  // namespace

void IconsManager::MakeReady() { PreparePicture(WAIT_SPINNER_ANIMATOR_CONTROLLER_PATH); }

void IconsManager::FillBundles(BundleSet& bundleSet) const {
  // GetItemIconPath can put this icon in place of many different items, so its bundle has to be in
  // the set.
  bundleSet.FillByAsset(GetItemIconPathFromName(UNKNOWN_AWARD_ICON_NAME));
}

// --- Paths

IconsManager::Path IconsManager::GetIconPath(AwardType type, int count) {
  Path path = AwardIconPath(SPRITE_AWARDS_SIMPLE_PATH, type, &AwardIcons::small);
  // Money is in the table with a small icon, so there is a path to append to. For 250 coins it
  // ends in "Money/zuv_icon_coin_1".
  if (type == AwardType::money) path->append(CoinPile(count));
  return path;
}

IconsManager::Path IconsManager::GetIconPathBig(AwardType type) {
  Report::ErrorIf(type == AwardType::expedition_energy,
                  "IconsManager: GetIconPathBig: not implemented for expedition_energy");
  return AwardIconPath(SPRITE_AWARDS_BIG_PATH, type, &AwardIcons::big);
}

std::string IconsManager::GetIconPath(char bingoLetter) {
  return std::string(SPRITE_BINGO_LETTER_PATH) + bingoLetter;
}

std::string IconsManager::GetItemIconName(int itemId) {
  const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
  if (!item) return {};
  // An item that stands for an entity takes the entity's model and not its own. A missing item or
  // entity gives an empty name without a report, unlike GetItemIconPath.
  if (!item->EntityId) return item->Model;
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(*item->EntityId);
  return entity ? entity->ViewData.Model : "";
}

IconsManager::Path IconsManager::GetItemIconPath(int itemId, bool unknownEnabled) const {
  const DataBaseController& tables = TheDataBase();
  const Ptr<ItemData> item = tables.GetItemData(itemId);
  if (!item) {
    Report::Error(Format("IconsManager: GetItemIconPath: Can't find item id: {}", itemId));
    return {};
  }
  // Comes before the entity and the model, so the unknown icon wins over both when the caller
  // allows it.
  if (unknownEnabled && item->IsCompensationAvailable())
    return GetItemIconPathFromName(UNKNOWN_AWARD_ICON_NAME);
  if (item->EntityId) {
    const Ptr<EntityData> entity = tables.GetEntityData(*item->EntityId);
    return entity ? std::optional(entity->Thumb()) : std::nullopt;
  }
  // Without this an empty model would give the bare folder as a path.
  if (item->Model.empty()) return {};
  return GetItemIconPathFromName(item->Model);
}

std::string IconsManager::GetItemIconPathFromName(std::string_view name) {
  return std::string(SPRITE_ICONS).append(name);
}

std::string IconsManager::GetChestIconImagePath(std::string_view iconName) {
  return std::string(CHEST_ICONS).append(iconName);
}

// --- Images

void IconsManager::SetIconToImage(Image& image, AwardType type, int count, Done action) const {
  // The result is dropped: without a path or an asset the image keeps its old picture and the
  // action does not run.
  SetWaitAssetToImage(image, GetIconPath(type, count), std::move(action), true);
}

void IconsManager::SetIconToImage(Image& image, char bingoLetter) const {
  SetWaitAssetToImage(image, GetIconPath(bingoLetter), {}, true);
}

void IconsManager::SetIconToImage(Image& image, std::string_view path, bool setNativeSize) const {
  SetWaitAssetToImage(image, std::string(path), NativeSizeOf(image, setNativeSize));
}

void IconsManager::SetIconToImageBig(Image& image, AwardType type) const {
  SetOrMarkMissing(image, GetIconPathBig(type));
}

void IconsManager::SetItemIconToImage(Image& image, int itemId, Done action, bool unknownEnabled) const {
  // Checked ahead of everything else, so an unknown item changes nothing on the image and does not
  // run the action.
  if (!TheDataBase().GetItemData(itemId)) {
    return Report::Error(Format("IconsManager: SetItemIconToImage: item not found, itemId: {}", itemId));
  }
  image.SetKeepAspect(true);
  // The action is copied and not moved, since it is still needed when no load begins. It then runs
  // at once, so that a caller who waits for it is not left waiting.
  if (!SetOrMarkMissing(image, GetItemIconPath(itemId, unknownEnabled), action, true)) action();
}

void IconsManager::SetItemIconToImage(Image& image, int itemId, std::string_view alterPath,
                                      std::string_view alterSuffix) const {
  const std::string path = Format("{}{}{}", alterPath, GetItemIconName(itemId), alterSuffix);
  // With "A/" and "_b" around the icon name "hat" this asks for "A/hat_b". Testing first lets a
  // missing variant fall back to the usual icon without the report that SetWaitAssetToImage would
  // make.
  if (!ResourcesManager::Instance->IsAssetExist(path)) return SetItemIconToImage(image, itemId);
  SetWaitAssetToImage(image, path);
}

void IconsManager::SetItemIconToImage(Image& image, std::string_view name) const {
  SetOrMarkMissing(image, GetItemIconPathFromName(name), {}, true);
}

bool IconsManager::SetEntityThumbToImage(Image& image, int id, Done action) const {
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(id);
  // False for an unknown entity as well as for a missing picture, so that the caller can choose
  // another icon.
  return entity && SetWaitAssetToImage(image, entity->Thumb(), std::move(action));
}

void IconsManager::SetEntitySkinToImage(Image& image, const SkinData& data, Done action) const {
  SetWaitAssetToImage(image, data.Thumb(), std::move(action));
}

void IconsManager::SetChestIconToImage(Image& image, std::string_view iconName) const {
  SetOrMarkMissing(image, GetChestIconImagePath(iconName));
}

void IconsManager::SetPersonageIconToImage(Image& image, std::string_view personage, bool failIcon,
                                           bool big) const {
  // The big portrait uses the name as it was given: there is no look into the character table, and
  // failIcon has no effect.
  if (big) {
    SetWaitAssetToImage(image, Format("{}{}", CHARACTERS_BIG_ICONS, personage), NativeSizeOf(image, true),
                        true);
    return;
  }
  const Ptr<CharacterData> character = TheDataBase().CharactersDB->GetCharacterData(personage);
  // A name that is not in the table serves as the icon name itself. The view points into the
  // argument or into the character's record, and both live until the path is built.
  const std::string_view name = !character ? personage
                                : failIcon ? character->QuestFailIcon
                                           : character->QuestIcon;
  const auto standOnPivot = [image = &image] {
    image->SetNativeSize();
    // The sprite's pivot divided by its size is the fraction that the layout wants: (50, 20) in an
    // area of 100 by 200 gives (0.5, 0.1). It needs the loaded sprite, so it runs as the Done.
    RectTransform::Of(image->Object())
        .SetPivot(image->GetSprite()->Pivot() / image->GetSprite()->Area().Size());
  };
  SetWaitAssetToImage(image, Format("{}{}", CHARACTERS_ICONS, name), {image, standOnPivot}, true);
}

void IconsManager::SetStickerbookCategoryIconToImage(
    Image& image, Stickerbook::StickerbookCategoryType categoryType) const {
  SetOrMarkMissing(image, Format("{}{}", STICKERBOOK_CATEGORIES_PATH, NameOf(categoryType)));
}

void IconsManager::SetStickerbookCollectionIconToImage(Image& image, int collectionId) const {
  SetOrMarkMissing(image, Format("{}collection_{}", STICKERBOOK_COLLECTIONS_PATH, collectionId));
}

void IconsManager::SetStickerIconToImage(Image& image, int stickerId, bool setNativeSize) const {
  SetOrMarkMissing(image, Format("{}sticker_{}", STICKERBOOK_STICKERS_PATH, stickerId),
                   NativeSizeOf(image, setNativeSize));
}

void IconsManager::SetResourceToIcon(Image& img, const Resource& res, Done action) const {
  // The count is lost on this way, so money is drawn as for one coin, without a pile suffix.
  SetResourceToIcon(img, res.ResourceType(), std::move(action));
}

void IconsManager::SetResourceToIcon(Image& img, const ResourceType& res, Done action,
                                     bool unknownEnabled) const {
  if (res.Type == AwardType::item)
    return SetItemIconToImage(img, res.Id.value_or(0), std::move(action), unknownEnabled);
  // Skins are the one type left for the lines below; other types have their icon in the award
  // table.
  if (res.Type != AwardType::skin) return SetIconToImage(img, res.Type, 1, std::move(action));

  const Ptr<SkinData> skin = TheDataBase().GetAllSkinsData().Find(res.Id.value_or(0));
  // A skin that is not found raises, while an unknown item is only reported.
  if (!skin) Raise("IconsManager: SetResourceToIcon: no skin {} in skins.xml", res.Id.value_or(0));
  SetEntitySkinToImage(img, *skin, std::move(action));
}

void IconsManager::SetIconByExerciseDescription(Image& icon,
                                                const ExerciseDescription& exerciseDescription) const {
  using enum ExerciseType;
  const ExerciseType type = exerciseDescription.Type;
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(exerciseDescription.ItemId);
  // The entity may be missing, so it is tested before its decor data is read.
  const bool isAboutDecor = (type == HaveEntity || type == HaveDecoration || type == BuildDecoration) &&
                            entity && entity->DecorData;
  // The thumb is tried for these types alone. When it cannot be loaded, the call goes on to the
  // icon of the task instead of leaving the image empty.
  if ((isAboutDecor || type == HaveBuilding) && SetEntityThumbToImage(icon, exerciseDescription.ItemId))
    return;
  // A task that the server made up brings no icon for a currency.
  if (exerciseDescription.Icon.empty() && (type == CollectGoods || type == CollectMoney || type == HaveMoney))
    return SetItemIconToImage(icon, type == CollectGoods ? "icon_stuff_1" : "zuv_icon_coin");
  SetItemIconToImage(icon, exerciseDescription.Icon);
}

// --- Loading

bool IconsManager::SetWaitAssetToImage(Image& image, const Path& path, Done action, bool cache) {
  // Both refusals, here and for a missing asset, come before the spinner is touched, so the image
  // is unchanged and the action does not run.
  if (!path) return false;
  ResourcesManager& resources = *ResourcesManager::Instance;
  if (!resources.IsAssetExist(*path)) {
    const std::string complaint = "IconsManager: no asset for path " + *path;
    // The same complaint is a warning in a debug build and an error in a release build.
    if (Vestra::Debug::isDebugBuild) {
      Report::Warn(complaint);
    } else {
      Report::Error(complaint);
    }
    return false;
  }

  const Ref<WaitSpinner> spinner = image.Object().FindOrAdd<WaitSpinner>();
  // A cached picture needs no spinner while it is fetched.
  if (!resources.IsAssetCached(*path)) spinner->Spin();
  const auto show = [spinner, action](const Ptr<Sprite>& picture) {
    // The image's object may be gone when the load ends, and the load may bring nothing. In both
    // cases the action is left out, and a spinner that turns goes on turning.
    if (!spinner || !picture) return;
    spinner->Show(picture);
    // After Show, because actions such as SetNativeSize read the new sprite. It is called without
    // a check, so an empty Done has to be harmless to call.
    action();
  };
  // The callback is tied to the request that begins here, not to the image alone.
  resources.LoadAssetAsync<Sprite>(*path, {spinner->BeginRequest(), show}, cache);
  return true;
}

void IconsManager::CheckForMissingIcon(Image& image) {
  // An image that has a sprite is left alone.
  if (!image.GetSprite()) image.Object().FindOrAdd<WaitSpinner>().Spin();
}

void IconsManager::FindSpinnerAndSetIcon(SceneObject& root, Ptr<Sprite> icon) {
  // Inactive objects are searched too. The first spinner that still turns takes the icon and ends
  // the search; when none turns, nothing is changed.
  for (const Ref<WaitSpinner>& spinner : root.FindAllBelow<WaitSpinner>(Inactive::Include)) {
    if (spinner->IsSpinning()) return spinner->Show(std::move(icon));
  }
}

}  // namespace Ostrel
