#pragma once

#include "city/tutorials/tutorial_step.h"

// The first start, and the first main quests after it.
namespace Ostrel {

// Finishes a house, buys and builds the town hall, and leads to the merge game. However it ends, it is
// passed.
struct FirstStartTutorial final : BaseTutorial {
  FirstStartTutorial();
  void End() override;
};

struct SecondMainQuestTutorial final : BaseTutorial {
  SecondMainQuestTutorial();
  void End() override;
};

struct ThreeMainQuestTutorial final : BaseTutorial {
  ThreeMainQuestTutorial();
};

struct FirstQuestCompleteTutorial final : BaseTutorial {
  FirstQuestCompleteTutorial();
};

struct FirstQuestStartProductionTutorial final : BaseTutorial {
  FirstQuestStartProductionTutorial();
};

struct MainQuestShowTutorial final : BaseTutorial {
  MainQuestShowTutorial();  // also from a board
};

struct ShowQuestTutorial final : BaseTutorial {
  explicit ShowQuestTutorial(int id);
};

}  // namespace Ostrel
