#pragma once

#include "city/quests/bingo/bingo_table.h"
#include "core/results/callback.h"
#include "core/time/timer_manager.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Animator;
class Template;
class Text;
}  // namespace platform

namespace Vestra {
class CustomMeshImage;
}

// The card on the screen, the choice of a new one, and the balls.
namespace Ostrel {

class BingoWindow;

// The face of a ball: a letter, and over it a number.
class ViewBallBingo final : public platform::Component {
 public:
  static void Describe(platform::Description<ViewBallBingo>);
  static constexpr std::string_view NUMBER_WAY = "Sprite/Windows/Bingo/Numbers/Icon",
                                    LETTERS_WAY = "Sprite/Windows/Bingo/Letters/",
                                    STAR_WAY = "Sprite/Windows/Bingo/Letters/star";

  void Init(Vestra::Callback<> onLaunched) { callback = std::move(onLaunched); }
  void SetNumber(int number);
  void SetIcon(BingoLetter letter);
  void OnPlayEnd() { callback(); }  // the launch ends with this

 private:
  platform::Ref<Vestra::CustomMeshImage> meshImage;
  Vestra::Callback<> callback;
};

// Carries a number to its cell, and is gone.
class FlyingBall final : public platform::Component {
 public:
  static void Describe(platform::Description<FlyingBall>);
  static constexpr std::string_view keyplay = "LaunchBall";

  void SetIcon(BingoLetter letter) { ViewBallBingo->SetIcon(letter); }
  void Play(int number, platform::Vector3 endPosition, Vestra::Callback<> callback,
            platform::Vector3 middlePos);

 private:
  void Land(platform::Vector3 endPosition, Vestra::Callback<> callback);
  void OnDestroy() override;

  int ROTATION_TIME_MS = 130;
  platform::Ref<platform::Animator> animator;
  platform::Ref<Ostrel::ViewBallBingo> ViewBallBingo;
  platform::Ptr<Vestra::TimerManager::ITimer> timer;
};

class BingoCellObject final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoCellObject>);
  static BingoCellObject& Crete(const platform::Template& prefab, const Ostrel::BingoCell& cell,
                                platform::SceneObject& layout, bool isMid);

  Ostrel::BingoCell BingoCell;

  // As the middle of a card that is just appearing it waits for its ball.
  void Init(const Ostrel::BingoCell& cell, bool withAnim, bool isMid);
  void Fade();

 private:
  void LateSet();

  platform::Ref<platform::Text> Label;
  platform::Ref<platform::SceneObject> Star;
  platform::Ref<platform::Animator> anim;
  bool isMarked_ = false;
};

class BingoTableObject final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoTableObject>);

  void Init(const BingoTable& table);
  void Refresh(const BingoTable& table);
  platform::Vector3 GetPos(int number, BingoLetter letter) const;  // its own for one that is not on it
  void SetLineComplete(const BingoTable& table);
  void FinishAnim();  // its appearing ends with this

 private:
  void LateFly();

  platform::Ptr<platform::Template> cellPrefab;
  platform::Ref<platform::Animator> anim;  // without one no ball marks its middle
  platform::Ref<FlyingBall> firstMidFly;
  platform::Ref<platform::SceneObject> pos;
  std::vector<platform::Ref<platform::SceneObject>> Layouts;  // the columns, from B to O
  std::vector<platform::Ref<Vestra::CustomMeshImage>> Balls;  // above them
  std::vector<platform::Ref<BingoCellObject>> cells_;
};

// A card that lies face down.
class BingoTableSet final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoTableSet>);

  void SetInteractable(bool value);
  void SetAnimator(std::string_view key, Vestra::Callback<> onEnd = {});
  void ChooseEnd() { callback(); }  // its turning ends with this

 private:
  void OnWake() override;

  platform::Ref<Vestra::CustomMeshImage> customMeshImage;  // may be empty
  std::string texture, chinaTexture;
  Vestra::Callback<> callback;
  platform::Ref<platform::Animator> anim;
};

class ChooseBingoTables final : public platform::Component {
 public:
  static void Describe(platform::Description<ChooseBingoTables>);
  static constexpr std::string_view LEFT = "FlyLeft", RIGHT = "FlyRight", OPEN = "Open";

  platform::Ref<BingoTableSet> Left, Center, Right;

  void Init(BingoWindow& owner);
  platform::SignalStream CompleteObservable() const { return completeSubject; }
  const platform::Ref<BingoTableSet>& SelectedTable() const { return selected_; }
  BingoTableObject& SetTable(const BingoTable& table);
  void SetInteractable(bool value);

 private:
  void OnWake() override;
  void OnChooseClick(BingoTableSet& set);
  void PlayAnim();

  platform::Ref<BingoTableObject> tableObject;  // what the chosen one turns into
  platform::Ref<BingoWindow> window;
  platform::Ref<BingoTableSet> selected_;
  platform::Subject<platform::Nothing> completeSubject;
  bool skipAnim = false;
};

}  // namespace Ostrel
