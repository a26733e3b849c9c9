#include "lobby/dialogues/dialogue_parts.h"

#include "core/resources/atlas_config.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/static_tables.h"
#include "scene/scene_game.h"
#include "scene/text_binding.h"
#include "telemetry/analytics/events/lobby_events.h"
#include "telemetry/analytics/events/session_events.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DialogueCharacterView) {
  BASE(Component);
  FIELDS(Img_Portrait, Img_PortraitSub, Img_Talk, Text_Name, Go_NameTag, dialoguePos,
         ExpressionTransitionSec);
  OPERATIONS(Test_SetPivot);
}
DESCRIBE(DialogueItemView) {
  BASE(Component);
  FIELDS(Text_Dialogue);
  OPERATIONS(OnClickDialogueButton);
}
DESCRIBE(DialoguePortraitView) {
  BASE(Component);
  FIELDS(Img_Portrait, Img_CompanyCard, Img_CookSticker, Img_BirthdayHat);
}

namespace {

constexpr float secondsToTurn = 1, secondsToSlide = 0.5f, silentShade = 0.7f;

Ptr<Sprite> PortraitOf(const GDECharacterData& character, DialogueExpressionType expression) {
  const std::string name = Format("{}_{}", character.Illust, static_cast<int>(expression) + 1);
  return AtlasConfig::Instance->GetSceneGameIcon(HasPicture(name) ? name : character.Illust + "_1");
}

// A stranger has a name from a quest on, or from the line after the one that tells it.
bool IsNameKnown(const GDECharacterData& character) {
  if (character.NameCheckQuest == 0 && character.NameCheckDialogueGroup == 0) return true;
  if (TheSave().Quest->Completed.Contains(character.NameCheckQuest)) return true;
  const DialogueLine& line = TheDialogues().GetDatas();
  return !line.empty() && line.front()->Group == character.NameCheckDialogueGroup &&
         line.front()->Index > character.NameCheckDialogueIndex;
}

}  // namespace

void DialogueCharacterView::Reset() {
  _currentTarget.clear();
  _currentExpression = DialogueExpressionType::IDLE;
  Img_Portrait->SetSprite(nullptr);
  _showAnimation = true;
}

void DialogueCharacterView::SetView(const std::string& actor, DialogueExpressionType expression) {
  if (!actor.empty() && actor == _currentTarget && expression == _currentExpression) return;
  ChangeExpression();
  _currentTarget = actor;
  _currentExpression = expression;
  const Ref<GDECharacterData> character = GDEDataManager::Get<GDECharacterData>(actor);
  Img_Portrait->SetSprite(PortraitOf(*character, expression));
  Img_Portrait->SetNativeSize();
  AppUtils::I2Format(Text_Name, IsNameKnown(*character) ? character->NameKey : "Text_UnknownName");
  SetPivot(Img_Portrait);
}

void DialogueCharacterView::ChangeExpression() {
  StopTweens(Img_Portrait);
  StopTweens(Img_PortraitSub);
  const Ptr<Sprite> before = Img_Portrait->GetSprite();
  Img_PortraitSub->SetSprite(before);
  Img_PortraitSub->Object().SetActive(static_cast<bool>(before));
  if (before) {
    Img_PortraitSub->SetNativeSize();
    SetPivot(Img_PortraitSub);
    Img_PortraitSub->SetAlpha(1);
    FadeTo(*Img_PortraitSub, 0, ExpressionTransitionSec);
  }
  Img_Portrait->SetColor(Color::White.WithAlpha(0));
  FadeTo(*Img_Portrait, 1, ExpressionTransitionSec);
}

void DialogueCharacterView::SetPivot(const Ref<Image>& image) {
  if (!image || !image->GetSprite()) return;
  RectTransform& rect = RectTransform::Of(image->Object());
  const Sprite& picture = *image->GetSprite();
  rect.SetPivot({picture.Pivot().x / picture.Area().width, 0});
  rect.SetAnchoredPosition({0, rect.AnchoredPosition().y});
  if (std::exchange(_showAnimation, false) && dialoguePos != DialoguePosType::Center) SlideIn();
}

// From the place's own origin, which lies at the edge of the screen. The speaker comes first.
void DialogueCharacterView::SlideIn() {
  SceneObject& portrait = Img_Portrait->Object();
  const Vector3 home = portrait.LocalPosition();
  portrait.SetLocalPosition({0, home.y, home.z});
  MoveLocalXTo(portrait, home.x, secondsToSlide).Delayed(_isMain ? 0 : secondsToSlide);
}

void DialogueCharacterView::SetColor(bool isMain) {
  _isMain = isMain;
  const float shade = isMain ? 1 : silentShade;
  const Color color{shade, shade, shade};
  if (std::exchange(_currentColor, shade) != shade && IsActive()) {
    ColorTo(*Img_Portrait, color, secondsToTurn);
  } else {
    Img_Portrait->SetColor(color);
  }
  Img_Talk->Object().SetActive(isMain);
  SetNameTag(isMain);
  SetScale(isMain ? 1 : scaleValue);
}

// All portraits look to the left, so who stands there is mirrored.
void DialogueCharacterView::SetScale(float value) {
  const Vector3 scale{dialoguePos == DialoguePosType::Left ? -value : value, value, value};
  const bool glides = std::exchange(_currentScale, value) != value && IsActive();
  for (const Ref<Image>& image : {Img_Portrait, Img_PortraitSub}) {
    if (glides) {
      ScaleTo(image->Object(), scale, secondsToTurn);
    } else {
      image->Object().SetLocalScale(scale);
    }
  }
}

void DialogueCharacterView::SetNameTag(bool on) { Go_NameTag->SetActive(on); }

void DialogueCharacterView::Test_SetPivot() {
  Img_Portrait->SetNativeSize();
  SetPivot(Img_Portrait);
}

void DialogueItemView::SetView(GDEDialogueData& row, Callback<> onClick) {
  _data = row;
  AppUtils::I2Format(Text_Dialogue, row.DescriptionKey);
  onClickEvnet = std::move(onClick);
}

void DialogueItemView::OnClickDialogueButton() {
  using namespace AnalyticsController;
  if (_data) {
    if (_data->Group == 100) ReportProgress(FirstProgress::First_Choice_Ended);
    if (_data->Group == 200) ReportProgress(FirstProgress::Second_Choice_Ended);
    LogEvent_Lobby_ScriptChoiced(_data->SelectingGroup);
  }
  GameSoundController::Instance->PlaySfx(SFX::xu_changjiande_dianji);
  onClickEvnet();
}

void DialoguePortraitView::SetSprite(Ptr<Sprite> sprite) { Img_Portrait->SetSprite(std::move(sprite)); }
void DialoguePortraitView::SetNativeSize() { Img_Portrait->SetNativeSize(); }

}  // namespace Vestra
