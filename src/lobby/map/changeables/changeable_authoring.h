#pragma once

#include "lobby/map/changeables/changeable_child.h"

namespace Vestra {

class ChangeablePressInteractionObj;
class PlaceableChildFacade;

// For those who lay out an area: put it beside an object with looks, and it builds and tidies that object's
// lists. The game never calls it.
class ChangeableAuthoring final : public platform::Component {
 public:
  static void Describe(platform::Description<ChangeableAuthoring>);
  using Sprite = platform::Ptr<platform::Sprite>;

  void Test_Init();  // one part with one look, which shows all that is below the object
  void Test_CheckEmptyData() const;
  void Test_AddSpriteRenderer(platform::SpriteRenderer& added) const;  // one more part, like the first
  void Test_AddSpriteFlash(const platform::Ptr<platform::Material>& material) const;
  void Test_ResetTargetOrders(std::string parent) const;

  // --- Flowers
  void Test_AddSpriteToFlower(const Sprite& added) const;
  void Test_AddWitheredFlower(const Sprite& after) const;
  void Test_InitLocalPos() const;

  // --- One more look
  void Test_AddEmptyDataWithDisableObjects() const;           // it hides what the first one hides,
  void Test_AddEmptyDataWithDisableAddtionalObjects() const;  // also in its additional entries,
  void Test_AddDisableTargetRendererData() const;             // or the placeables of the parts
  void Test_AddEmptyDataWithDisableObjects(int index) const;  // as the parts look now

  // --- All placeables below the parent that show one sprite
  void Test_CustomLobbyFromTo(bool isClear, const Sprite& from, Sprite to, const Sprite& to2,
                              const platform::Ref<platform::SceneObject>& targetParent,
                              int targetIndex) const;
  static void Test_CustomLobbyFromTo(const Sprite& from,
                                     const platform::Ref<platform::SceneObject>& targetParent);

  // --- Moving the object, but not what is seen of it
  void Test_MovePosToCenter() const;
  void Test_MovePos(const platform::Ref<platform::SceneObject>& target) const;  // none: to its middle
  void Test_SetPos();
  void Test_MovePos();  // it was moved by hand since Test_SetPos

 private:
  std::vector<ChangeableChildData>& Parts() const;
  template <class Deed>
  void ForEachFlowerPart(Deed deed) const;
  template <class Deed>
  void AddLook(Deed copyFromFirst) const;
  void MoveWithout(const SceneObjects& staying, const platform::Vector3& to) const;

  platform::Vector3 testLocalPos;
};

}  // namespace Vestra
