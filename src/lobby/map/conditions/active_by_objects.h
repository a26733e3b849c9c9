#pragma once

#include <optional>

#include "core/constants/lobby_objects.h"
#include "lobby/map/conditions/conditions.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"

namespace platform {
class SpriteRenderer;
}

// Things of the garden that come and go by themselves. Each must be switched on in its template, or it never
// starts; from then on it listens also while it is switched off.
namespace Vestra {

class ActiveByObj : public platform::Component {
 public:
  static void Describe(platform::Description<ActiveByObj>);

 protected:
  void OnStart() override;
  virtual void Initialize() = 0;  // the save is there
  void SetObject(bool on);        // with isFaded: the sprites fade first, and then it switches
  void SetAtOnce(bool on);
  void FadeIn();  // it is there while they fade
  virtual bool Fades(const platform::SpriteRenderer&) const { return true; }

  bool onOff = true;       // while its condition holds
  bool initOnOff = false;  // until it knows
  bool isFaded = false;
  bool bothSide = false;  // the opposite while it does not hold
  std::vector<platform::Ref<platform::SpriteRenderer>> _spriteRenderers;

 private:
  platform::Task<> InitializeWithSave();
  void StartFade(bool on);
  void ShowSprites();

  platform::Ptr<platform::Tie> fadeTimer;
};

// --- By orders and by the garden's own values

class ActiveByQuestObj : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByQuestObj>);

 protected:
  std::vector<ActiveByQuestData> QuestDatas;

 private:
  void Initialize() override;
};

// Either list will do, and an empty one holds. It first looks when an order opens or is handed in.
class ActiveByQuestMultiConditionObj final : public ActiveByQuestObj {
 public:
  static void Describe(platform::Description<ActiveByQuestMultiConditionObj>);

 private:
  void Initialize() override;
  void ActiveObject();

  std::vector<ActiveByQuestData> QuestDatas_Or;
};

class ActiveByMapAdditionalObj final : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByMapAdditionalObj>);

 private:
  void Initialize() override;
  void ActiveObject();

  std::vector<ActiveByMapAdditionalData> mapAdditionalDatas, mapAdditionalDatasOr;
};

// Always both ways.
class ActiveByQuestAndMapAdditionalObj final : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByQuestAndMapAdditionalObj>);

 private:
  void Initialize() override;

  std::vector<ActiveByMapAdditionalData> mapAdditionalDatas;
  std::vector<ActiveByQuestData> QuestDatas;
};

// --- By the shop

class ActiveByPurchaseObj : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByPurchaseObj>);

 protected:
  void Initialize() override;
  void ActiveObject();
  virtual bool Holds() const { return AllHold(purchaseDatas); }

 private:
  std::vector<ActiveByPurchaseData> purchaseDatas;
};

class ActiveByPurchaseWithQuestObj final : public ActiveByPurchaseObj {
 public:
  static void Describe(platform::Description<ActiveByPurchaseWithQuestObj>);

 private:
  void Initialize() override;
  bool Holds() const override { return ActiveByPurchaseObj::Holds() && AllHold(QuestDatas); }

  std::vector<ActiveByQuestData> QuestDatas;
};

// With the first new decoration after which its kind has a look to offer.
class ActiveByChangeableObj final : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByChangeableObj>);
  bool CanChange() const;

 private:
  void Initialize() override;

  ChangeableType dataType{};
};

// --- By the calendar, always both ways

class ActiveByTimeObj final : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByTimeObj>);

 private:
  void Initialize() override;

  std::vector<ActiveByTimeData> timeDatas;
};

// --- By the zoom

class ActiveByZoomObj : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByZoomObj>);
  void OnZoomChanged();

 protected:
  std::vector<ActiveByZoomData> ZoomDatas;

 private:
  void OnStart() override;
  platform::Task<> InitializeWithMap();
  void Initialize() override;

  std::optional<bool> currentOnOff;
};

class ActiveByZoomWithQuestObj final : public ActiveByZoomObj {
 public:
  static void Describe(platform::Description<ActiveByZoomWithQuestObj>);
  bool ZoomFailed() const { return !AllHold(ZoomDatas) && AllHold(QuestDatas); }  // only the zoom hides it

 private:
  bool Fades(const platform::SpriteRenderer& sprite) const override;

  std::vector<ActiveByQuestData> QuestDatas;
};

// --- By a line of a dialogue, once; both ways it goes back with the next step of the dialogue.

class ActiveByDialogueObj final : public ActiveByObj {
 public:
  static void Describe(platform::Description<ActiveByDialogueObj>);

 private:
  void Initialize() override;
  void Hear(const DialoguePassed& passed);

  DialogueMoment line;
  int switchesLeft_ = 0;
  platform::Ptr<platform::Tie> timer;
};

}  // namespace Vestra
