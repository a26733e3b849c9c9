#include "city/config/validation/table_validators.h"

#include <set>

#include "core/constants/environment.h"

namespace Ostrel {

using namespace platform;

void BuildingIssuesValidator::ValidateInternal() {
  for (const auto& [id, quest] : questsDb.Quests) {
    if (quest->Level.value_or(0) == 0) continue;
    for (const Ptr<ExerciseDescription>& exercise : quest->Exercises) {
      if (exercise->Type != ExerciseType::HaveBuilding) continue;
      const Ptr<EntityData> building = buildingsDb.GetBuildingData(exercise->ItemId);
      if (building && building->UnlockData.Level > quest->Level) {
        LogError(
            New<QuestRequiresLockedBuilding>(id, building->Id, *quest->Level, *building->UnlockData.Level));
      } else if (!building && !mapObjectsDb.GetMapObjectData(exercise->ItemId)) {
        LogError(New<BuildingNotFound>(exercise->ItemId, id));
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
    const bool isAllowed = page != ShopPage::NEW && page != ShopPage::mapobjects && page != ShopPage::zoo;
    if (entity->HiddenMobile || isAllowed) continue;
    LogError(New<UniqueFail>("{} : element {} has not allowed ShopPage parameter value: {}", file, id,
                             ToText(page)));
  }
}

void IapUndefinedValidator::ValidateInternal() {
  using Vestra::BuildKinds::BuildPlatform;
  constexpr BuildPlatform buildPlatform = Vestra::BuildConfig::Platform;
  constexpr bool isAndroid = buildPlatform == BuildPlatform::Android;
  const auto check = [&](const std::string& product) {
    if (isAndroid ? marketData.HasAndroidIap(product) : marketData.HasIosIap(product)) return;
    LogError(New<UniqueFail>(isAndroid ? "Android: IAP is not defined: {}" : "IOS: IAP is not defined: {}",
                             product));
  };
  for (const Ptr<BankDB::Rate>& rate : bankDb.Rates()) check(rate->IAP);
  if (!isAndroid && buildPlatform != BuildPlatform::iOs) return;
  for (const auto& [id, action] : actionsDb.allData) {
    const std::string& product = isAndroid ? action->GooglePlayIAP : action->IosIAP;
    if (!product.empty()) check(product);
  }
}

void IapDuplicationValidator::ValidateInternal() {
  std::set<std::string_view> seen;
  for (const std::string& value : values) {
    if (!seen.insert(value).second) LogError(New<UniqueFail>("One IAP used in several places: {}", value));
  }
}

void CutSceneValidator::ValidateInternal() {
  for (const auto& [id, scene] : cutSceneDB.sceneById) {
    for (const CutSceneData::CutSceneDialog& dialog : scene->Dialog) {
      if (scene->ExpeditionStyle && dialog.Phrases.size() > 1) {
        LogError(New<UniqueFail>("Only one phrase in ExpeditionStyle cutscene Id = {}", id));
      }
    }
    if (scene->Probability && (*scene->Probability > 100 || *scene->Probability < 0)) {
      LogError(New<UniqueFail>("wrong probability Id = {}", id));
    }
    const ExerciseType start = scene->ExerciseDescription->Type;
    if (scene->Repitable && (start == ExerciseType::QuestShowed || start == ExerciseType::QuestReady)) {
      LogError(New<UniqueFail>("{} wrong Repitable Id = {}", ToText(start), id));
    }
  }
}

}  // namespace Ostrel
