#pragma once

#include "city/config/goods/production.h"
#include "city/tutorials/track_code.h"
#include "city/tutorials/tutorial_step.h"

namespace Ostrel {

class Entity;
class EntityData;
class Promotion;
class ResourceType;
enum class AwardType;
enum class ShopPage;

}  // namespace Ostrel

// What many tutorials share.
namespace Ostrel::TutorialLibraryHelper {

void Track(TrackCode key);
void OpenShopCategory(ShopPage pageType);  // in place of the present window

// False, with nothing added, when the player is there already.
bool AddTravelStepsIfNeeded(TutorialSteps& steps, std::string_view location,
                            Vestra::Callback<> onFinished = {});
bool AddTravelStepsIfNeeded(TutorialSteps& steps, const Entity& entity, Vestra::Callback<> onFinished = {});

bool IsOpenToWork(std::string_view location);  // to build and to clear; no expedition, and not locked
std::string_view NearestWorkplace();           // the place that is shown, else the town

const Productions* ProduceProductions(const EntityData& entityData);  // none but for buildings
// The first of its productions that can yield this. A type without an id stands for any item.
platform::Ptr<Production> GetProductionByResource(const EntityData& entityData, const ResourceType& resource);
bool ProducesItem(const EntityData& entityData, AwardType type);
bool ProducesItem(const EntityData& entityData, int itemId);

bool CostsOnlyMoney(const EntityData& entityData);
bool VisibleInShop(const EntityData& entityData);
bool IsWithinReach(const Entity& entity);  // not in a closed zone of an expedition

bool IsOnShow(const Promotion& promotion);
void QueueWindowOf(Promotion& promotion);  // unless it is queued or open

void StartFirstStep();  // the welcome
void HideQuestButton();
void ShowQuestButton();
void HideSideArrows();

}  // namespace Ostrel::TutorialLibraryHelper
