#pragma once

#include "city/quests/slots/random_quest.h"
#include "core/results/callback.h"

namespace Ostrel {

// What the owner of a row of slots asks of the server.
class IRandomQuestsApi : public platform::Counted {
 public:
  using Given = Vestra::Callback<platform::Ptr<RandomPromotionQuest>>;

  explicit IRandomQuestsApi(platform::Ptr<IQuestApi> questApi) : QuestApi(std::move(questApi)) {}

  const platform::Ptr<IQuestApi> QuestApi;  // through which his quests report
  virtual void GiveQuest(int slotId, int stage, bool speedUp, Given callback) = 0;
  virtual void SpeedUpQuest(int slotId, int cashCount) = 0;
};

using SavedCharacters = std::vector<std::optional<PromotionVars::Character>>;  // by slot

struct ICharactersApi {
  virtual void SetCharacters(const SavedCharacters& characters) = 0;

 protected:
  ~ICharactersApi() = default;
};

// The slots of a promotion.
class RandomQuestPromoApi : public IRandomQuestsApi, public ICharactersApi {
 public:
  explicit RandomQuestPromoApi(int promotionId) : RandomQuestPromoApi(promotionId, 0, "characters") {}

  void GiveQuest(int slotId, int stage, bool speedUp, Given callback) final;
  void SpeedUpQuest(int slotId, int cashCount) final;
  void SetCharacters(const SavedCharacters& characters) final;

 protected:
  RandomQuestPromoApi(int promotionId, int slotOffset, std::string_view charactersVar);

 private:
  const int promotionId, slotOffset;
  const std::string_view charactersVar;
};

// A second row in one promotion. The server numbers its slots on from those of the first.
class RandomQuestsApiWithSlotOffset final : public RandomQuestPromoApi {
 public:
  static constexpr std::string_view ORDERBOARD_CHARACTERS_VAR = "ORDERBOARD_CHARACTERS_VAR";

  RandomQuestsApiWithSlotOffset(int promotionId, int slotOffset)
      : RandomQuestPromoApi(promotionId, slotOffset, ORDERBOARD_CHARACTERS_VAR) {}
};

}  // namespace Ostrel
