/*
 * Compares the loaded tables with each other and with the store's product lists, and logs a Fail
 * for each contradiction. Validator::Validate calls ValidateInternal, which walks the tables
 * through references, so these must outlive the validator; only the check for duplicates owns its
 * values. The tables carry no positions, so every finding describes its element as a
 * SourceElement, and the source file is opened only once something is wrong.
 */
#include "city/config/validation/table_validators.h"

#include <map>

#include "city/config/validation/source_xml.h"
#include "core/constants/environment.h"

namespace Ostrel {

using namespace platform;

void BuildingIssuesValidator::ValidateInternal() {
  for (const auto& [id, quest] : questsDb.Quests) {
    // Quests without a level, or with level 0, are not checked. Past this line quest->Level holds
    // a value and may be dereferenced.
    if (quest->Level.value_or(0) == 0) continue;
    for (const Ptr<ExerciseDescription>& exercise : quest->Exercises) {
      if (exercise->Type != ExerciseType::HaveBuilding) continue;
      const Ptr<EntityData> building = buildingsDb.GetBuildingData(exercise->ItemId);
      const SourceElement asked{"quests_mob.xml", id, "itemId", std::to_string(exercise->ItemId)};
      // An empty level compares lower than any number, so a building without one is never reported
      // and both levels exist inside the branch. A quest of level 5 that asks for a building of
      // level 10 is reported.
      if (building && building->UnlockData.Level > quest->Level) {
        LogError(
            New<QuestRequiresLockedBuilding>(id, building->Id, *quest->Level, *building->UnlockData.Level),
            asked.Place());
      } else if (!building && !mapObjectsDb.GetMapObjectData(exercise->ItemId)) {
        LogError(New<BuildingNotFound>(exercise->ItemId, id), asked.Place());
      }
    }
  }
}

void ShopPageValidator::ValidateInternal() {
  Check(decorDb.DecorData, "decor.xml");
  Check(buildingsDb.BuildingsData, "buildings.xml");
}

void ShopPageValidator::Check(const Entities& entities, std::string_view file) {
  for (const auto& [id, entity] : entities) {
    const ShopPage page = entity->ShopData->ShopPage;
    // Three pages are refused and all others pass. Entities with HiddenMobile set may stand on any
    // page.
    const bool isAllowed = page != ShopPage::NEW && page != ShopPage::mapobjects && page != ShopPage::zoo;
    if (entity->HiddenMobile || isAllowed) continue;
    LogError(New<UniqueFail>("{} : element {} has not allowed ShopPage parameter value: {}", file, id,
                             ToText(page)),
             SourceElement{file, id, "shopPage"}.Place());
  }
}

void IapUndefinedValidator::ValidateInternal() {
  using Vestra::BuildKinds::BuildPlatform;
  constexpr BuildPlatform buildPlatform = Vestra::BuildConfig::Platform;
  constexpr bool isAndroid = buildPlatform == BuildPlatform::Android;
  // Every platform other than Android takes the iOS side here and in the check below.
  constexpr std::string_view bankFile = isAndroid ? "bank_google_play.xml" : "bank_ios.xml";
  const auto check = [&](std::string_view file, const std::string& product) {
    if (isAndroid ? marketData.HasAndroidIap(product) : marketData.HasIosIap(product)) return;
    LogError(New<UniqueFail>(isAndroid ? "Android: IAP is not defined: {}" : "IOS: IAP is not defined: {}",
                             product),
             SourceElement{.file = file, .text = product}.Place());
  };
  for (const Ptr<BankDB::Rate>& rate : bankDb.Rates()) check(bankFile, rate->IAP);
  // A build for neither store stops here: its bank rates have been checked against the iOS
  // products, its actions are not.
  if (!isAndroid && buildPlatform != BuildPlatform::iOs) return;
  for (const auto& [id, action] : actionsDb.allData) {
    const std::string& product = isAndroid ? action->GooglePlayIAP : action->IosIAP;
    // An action may have no product for this store, which is no fault. The old price is a product
    // id too, and is looked up on Android alone.
    if (!product.empty()) check("actions.xml", product);
    if (isAndroid && !action->OldPrice().empty()) check("actions.xml", action->OldPrice());
  }
}

void IapDuplicationValidator::ValidateInternal() {
  // The keys are views into the values member, which does not change while the map lives.
  std::map<std::string_view, std::size_t> seen;
  for (const std::string& value : values) {
    // The count before the increment is the number of equal values already passed. A third "gold"
    // gets 2, so Place skips two matching elements and points at the third, provided iaps.xml
    // lists them in the same order.
    const std::size_t before = seen[value]++;
    if (before == 0) continue;
    LogError(New<UniqueFail>("One IAP used in several places: {}", value),
             SourceElement{.file = "iaps.xml", .text = value, .skipped = before}.Place());
  }
}

void CutSceneValidator::ValidateInternal() {
  for (const auto& [id, scene] : cutSceneDB.sceneById) {
    const auto placeOf = [&](std::string_view element) {
      return SourceElement{"cutScenes.xml", id, element}.Place();
    };
    for (const CutSceneData::CutSceneDialog& dialog : scene->Dialog) {
      if (scene->ExpeditionStyle && dialog.Phrases.size() > 1) {
        LogError(New<UniqueFail>("Only one phrase in ExpeditionStyle cutscene Id = {}", id),
                 placeOf("dialogs"));
      }
    }
    // Both 0 and 100 are allowed, and a scene without a probability is not checked.
    if (scene->Probability && (*scene->Probability > 100 || *scene->Probability < 0)) {
      LogError(New<UniqueFail>("wrong probability Id = {}", id), placeOf("probability"));
    }
    // Every scene must have an ExerciseDescription, as it is dereferenced unchecked.
    const ExerciseType start = scene->ExerciseDescription->Type;
    if (scene->Repitable && (start == ExerciseType::QuestShowed || start == ExerciseType::QuestReady)) {
      LogError(New<UniqueFail>("{} wrong Repitable Id = {}", ToText(start), id), placeOf("repitable"));
    }
  }
}

}  // namespace Ostrel
