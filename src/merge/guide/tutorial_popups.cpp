#include "merge/guide/tutorial_popups.h"

#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/quest_tables.h"

namespace Vestra {

using namespace platform;

DESCRIBE(TutorialWeddingCarPopup) {
  BASE(BasePopup);
  FIELDS(_btnSeek);
}
DESCRIBE(Tutorial_FlowerGardenPopup) { BASE(NoticePopup); }
DESCRIBE(Tutorial_UnlockFlowerGardenView) { BASE(NoticePopup); }

void TutorialWeddingCarPopup::Construct() { _btnSeek->OnClick.Add(this, &TutorialWeddingCarPopup::Seek); }

void TutorialWeddingCarPopup::Seek() {
  if (!_dataQuest) _dataQuest = QuestData::GetData(_targetQuestId);
  if (_dataQuest) Close();
}

}  // namespace Vestra
