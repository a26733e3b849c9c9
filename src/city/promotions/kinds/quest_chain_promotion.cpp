/*
 * Ties a set of city quests to a promotion with one award. The constructor reads the award's
 * action and the quest ids, and sets a trigger that leads to canTakeAward once the quests are
 * finished. EnableQuests opens the quests and remembers that in the client vars, so SetState can
 * open them again on started; failing closes them. The window path depends on the status and on
 * whether the window was already shown.
 */
#include "city/promotions/kinds/quest_chain_promotion.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/client_vars.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/promotions/triggers/triggers.h"
#include "city/quests/quest_manager.h"
#include "core/resources/resources_manager.h"

namespace Ostrel {

using namespace platform;

QuestChainPromotion::QuestChainPromotion(const PromotionSource& source)
    : Promotion(PromotionType::quest_chain, source),
      DescKey(source.Parameters().GetText("descKey")),
      CustomBg(source.Parameters().GetBool("customBg", false)),
      QuestsStarted(clientVars->GetBool("questsStarted")),
      customWindow(source.Parameters().GetBool("customWindow", false)) {
  const int awardId = source.Data["awards"].AsArray()[0].ToInt();
  ActionData = TheDataBase().GetActionData(awardId);
  // Must come before the next line, which reads the action's awards through this pointer.
  if (!ActionData) Raise("promo {} ({}): no action with id {}", Id, PrefabsPrefix, awardId);
  const auto entities = Resource::GetEntitiesFrom(ActionData->Awards.value_or(Resources()));
  if (!entities.empty()) EntityId = entities.front().EntityData->Id;

  for (const JsonValue& quest : source.Data["quests"].AsArray())
    Quests.push_back({quest.AsObject()["id"].ToInt()});
  // Quests is filled before this return, so QuestIds and ContainsQuest work for a staged promotion
  // too; it just gets no trigger here.
  if (Staged) return;
  const auto allDone = New<QuestFinishedTrigger>(QuestIds());
  allDone->OnOneQuestFinished.Add(this, [this] { OnProgress(); });
  AddTrigger(PromotionStatus::canTakeAward, allDone);
}

std::vector<int> QuestChainPromotion::QuestIds() const {
  std::vector<int> ids;
  for (const QuestInPromotion& quest : Quests) ids.push_back(quest.Id);
  return ids;
}

bool QuestChainPromotion::ContainsQuest(int questId) const {
  return std::ranges::count(Quests, questId, &QuestInPromotion::Id) > 0;
}

// True for an empty list of quests.
bool QuestChainPromotion::AllQuestsFinished() const {
  return std::ranges::all_of(QuestIds(), [](int id) { return TheQuests().IsQuestFinished(id); });
}

// The flag is saved on the first call only, but the quests are enabled on every call, because
// SetState comes here with the flag already set.
void QuestChainPromotion::EnableQuests() {
  if (!std::exchange(QuestsStarted, true)) clientVars->SaveVar("questsStarted", true);
  TheQuests().EnablePromotionQuests(QuestIds());
}

void QuestChainPromotion::SetState(PromotionStatus state, bool) {
  if (state == PromotionStatus::failed) End();
  if (state == PromotionStatus::started && QuestsStarted) EnableQuests();
}

// The farewell carries the number of finished quests, say 2 of 3, and is skipped if the quests
// were never started. Disabling happens either way.
void QuestChainPromotion::End() {
  const std::vector<int> ids = QuestIds();
  const auto isDone = [](int id) { return TheQuests().IsQuestFinished(id); };
  if (QuestsStarted)
    SayGoodbye("#EVENT_OVER_TASKS", static_cast<int>(std::ranges::count_if(ids, isDone))).OwnedBy(this);
  TheQuests().DisablePromotionQuests(ids);
}

std::string QuestChainPromotion::WindowPrefabPath() const {
  std::string scene;
  if (Status() == PromotionStatus::showed && !windowShowed)
    scene = PromotionUiPathsResolver::GetCutScenePath(Type, PrefabsPrefix);
  if (Status() == PromotionStatus::canTakeAward)
    scene = PromotionUiPathsResolver::GetAwardWindowPath(Type, PrefabsPrefix);
  // A scene is optional: where its asset does not exist, the ordinary window is used.
  if (!scene.empty() && ResourcesManager::Instance->IsAssetExist(scene)) return scene;
  return MainWindowPath(customWindow ? PrefabsPrefix : WINDOW_PREFAB_PREFIX);
}

void QuestChainPromotion::ShowWindow() {
  Promotion::ShowWindow();
  // Set after the base call, so a path asked for during that call can still be the cut scene.
  windowShowed = true;
}

}  // namespace Ostrel
