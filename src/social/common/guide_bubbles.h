#pragma once

#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Vestra {

class TextWriter;
class UserData;

// A speech bubble with which a social screen explains itself.
class GuideUI : public platform::Component {
 public:
  static void Describe(platform::Description<GuideUI>);

  virtual void OnOff(bool) {}
  void TryStartWriter();  // types the term of its text, unless it has just done so

 protected:
  platform::Ref<platform::Text> _text;
  platform::Ref<platform::Button> _buttonHide;
  bool forceHide = false;  // its screen has switched it off

 private:
  platform::Ptr<TextWriter> _writer;
  std::string term_;  // the typing unbinds the text from it
};

// Asks for a name until the player has one.
class GuideProfile final : public GuideUI {
 public:
  static void Describe(platform::Description<GuideProfile>);
  void OnOff(bool onOff) override;

 private:
  void OnInjected() override;
  platform::Need<UserData> _userData;
};

// What the tutorial of the friends asks for next.
struct FriendsTutorial {
  enum Step {
    FriendsBtn,
    FriendsControllerBtn,
    FriendsRequestBtn,
    AcceptFriendBtn,
    ReceivePresentBtn,
    SendPresentBtn,
    Done
  };
  static constexpr std::string_view FriendId = "-1";  // the scripted friend with whom it is played
};

// One step of that tutorial, with a hand.
class GuideFriends final : public GuideUI {
 public:
  static void Describe(platform::Description<GuideFriends>);

  void OnOff(bool onOff) override;
  platform::Task<> SetHandTweenAsync(int Type);
  void PlaceAt(const platform::SceneObject& target, float inwards);

  int tutorialType = 0;

 private:
  void OnInjected() override;
  platform::Task<> FollowStep(int step);

  platform::Ref<platform::SceneObject> handType;
  platform::Need<UserData> _userData;
};

}  // namespace Vestra
