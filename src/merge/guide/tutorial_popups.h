#pragma once

#include "social/common/notice_popups.h"

// What the guide tells at great moments of the garden's story.
namespace Vestra {

class GDEQuestData;

class TutorialWeddingCarPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TutorialWeddingCarPopup>);

 private:
  void Construct() override;
  void Seek();

  platform::Ref<platform::Button> _btnSeek;
  int _targetQuestId = 44940;
  platform::Ref<GDEQuestData> _dataQuest;
};

class Tutorial_FlowerGardenPopup final : public NoticePopup {
 public:
  static void Describe(platform::Description<Tutorial_FlowerGardenPopup>);
};

class Tutorial_UnlockFlowerGardenView final : public NoticePopup {
 public:
  static void Describe(platform::Description<Tutorial_UnlockFlowerGardenView>);
};

}  // namespace Vestra
