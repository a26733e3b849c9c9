#pragma once

#include "journeys/kit/mayor.h"

namespace Journeys {

// Somebody to whom everything is new. What begins by itself he follows to its end, and closes the rest.
class Novice : public Mayor {
 public:
  // For Beginning::city: two streets with free plots between them, and castles whose rent is due.
  static void LayOutTown(const platform::JsonObject& city, int castles = 0);

  const Ostrel::Entity& PutsUp(int entityId);  // from the shop; then it waits for his hammer
  void Builds(int entityId);                   // up to its last step
  void Finishes(const Ostrel::Entity& site);
  void ReachesLevel(int level);  // by the rent of the castles
  void CollectsRent();           // of the next castle
  void HandsIn(int order);       // on the board that is shown
  void Settles();                // until nothing points at anything, and nothing lies over the game

 private:
  bool Follows();
  bool Closes();
  std::string DescribeLesson() const;

  int plots_ = 0, collected_ = 0;
};

}  // namespace Journeys
