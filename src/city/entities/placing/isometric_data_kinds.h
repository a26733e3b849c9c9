#pragma once

#include <string_view>

#include "city/entities/placing/entity_isometric_data.h"

namespace Ostrel {

// Streets of two by two cells stand on odd cells, so that they always join.
class RoadIsometricData final : public EntityIsometricData {
 public:
  using EntityIsometricData::EntityIsometricData;

  void SetPosition(Vector2i value) override;
};

// A building that belongs to one spot of one location.
class SpecZoneIsometricData final : public EntityIsometricData {
 public:
  using EntityIsometricData::EntityIsometricData;

  static bool IsSpecial(int id);
  bool CanBePlaced() const override;
  void MoveToTarget();
};

// The monster is wherever its view has walked to.
class GodzillaIsometricData final : public EntityIsometricData {
 public:
  using EntityIsometricData::EntityIsometricData;

  Vector2i Position() const override;
  void SetPixelsPosition() override;

 private:
  void OnMade() override;
};

}  // namespace Ostrel
