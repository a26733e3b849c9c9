#pragma once

#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/quests/quests_db.h"
#include "city/config/validation/validator.h"

// What the quests ask for, also those that only the server knows. These validators read the source files.
namespace Ostrel {

// What was produced cannot be handed in.
class MakeProductionRemoveFlagChecker final : public Validator {
 public:
  explicit MakeProductionRemoveFlagChecker(const QuestsDB& questsDb) : QuestsDb(questsDb) {}

 protected:
  void ValidateInternal() override;

 private:
  void Fix();

  const QuestsDB& QuestsDb;
};

// Every item that a quest wants exists, can be had, and fits into the inventory in that number.
class QuestsItemReferenceValidator final : public Validator {
 public:
  QuestsItemReferenceValidator(const QuestsDB& questsDb, const ItemsDB& itemsDb, const CraftDB& craftDb)
      : questsDb(questsDb), itemsDb(itemsDb), craftDb(craftDb) {}

 protected:
  void ValidateInternal() override;

 private:
  void CheckQuestItems();
  void CheckExercise(int quest, const ExerciseDescription& exercise);
  void CheckRandomQuests();
  void FixLimits();

  const QuestsDB& questsDb;
  const ItemsDB& itemsDb;
  const CraftDB& craftDb;
};

// Random quests of promotions ask only for items that can be bought for diamonds.
class Qvd12849 final : public Validator {
 public:
  explicit Qvd12849(const ItemsDB& itemsDb) : itemsDb(itemsDb) {}

 protected:
  void ValidateInternal() override;

 private:
  const ItemsDB& itemsDb;
};

}  // namespace Ostrel
