/*
 * Draws the bingo card, the choice of a new one, and the balls that fly to the cells.
 * ChooseBingoTables takes one click on three sets, hands PlayAnim to the window as a callback, and
 * signals CompleteObservable once the chosen set has opened; SetTable fills the card that takes
 * its place. BingoTableObject builds its cells column by column, and Refresh relies on that order.
 * OnPlayEnd and ChooseEnd run the stored callbacks, so the ball's landing and the end of the
 * choice wait for those calls.
 */
#include "city/quests/bingo/bingo_card_views.h"

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_window.h"
#include "core/graphics/meshes.h"
#include "core/resources/resources_manager.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;
using Vestra::CustomMeshImage;

namespace {

// Centred on the origin, from -0.5 to 0.5, while the texture runs from 0 to 1. The corners go
// round the square, so the two triangles share the diagonal from 0 to 2.
Ptr<Mesh> UnitSquare() {
  const auto square = New<Mesh>();
  for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
    square->vertices.emplace_back(corner.x - 0.5f, corner.y - 0.5f);
    square->texturePlaces.push_back(corner);
  }
  square->triangles = {0, 1, 2, 0, 2, 3};
  square->RecalculateBounds();
  return square;
}

// In a material of its own: copies of a template share theirs.
void ShowLayer(CustomMeshImage& image, std::string_view layer, std::string_view picture, bool cache = true) {
  // The copy starts from what the image wears now, so a number set after a letter keeps the
  // letter's layer.
  const Ptr<Material> own = image.GetMaterial()->Copy();
  own->SetTexture(layer, ResourcesManager::Instance->TryLoadAsset<Texture>(picture, cache));
  image.SetMaterial(own);
  image.SetMesh(UnitSquare());
}

void ShowLetter(CustomMeshImage& ball, BingoLetter letter) {
  ShowLayer(ball, "_LetterTex",
            Localization::IsChinaDevice ? std::string(ViewBallBingo::STAR_WAY)
                                        : Format("{}{}", ViewBallBingo::LETTERS_WAY, NameOf(letter)));
}

}  // namespace

// --- Balls

DESCRIBE(ViewBallBingo) {
  BASE(Component);
  FIELDS(meshImage);
  OPERATIONS(OnPlayEnd);
}

void ViewBallBingo::SetNumber(int number) {
  ShowLayer(*meshImage, "_NumberTex", Format("{}{}", NUMBER_WAY, number), false);
}

void ViewBallBingo::SetIcon(BingoLetter letter) {
  ShowLetter(*meshImage, letter);
  // Only after ShowLetter, which gives the ball its own material; before it, the colour would fall
  // on a shared one.
  meshImage->GetMaterial()->SetColor("_Color", Color::Hex(0xFFEF25));
}

DESCRIBE(FlyingBall) {
  BASE(Component);
  FIELDS(ROTATION_TIME_MS, animator, ViewBallBingo);
}

constexpr float secondsOfBallsLeg = 0.5f;

// After 130 ms by default the ball sets off for middlePos and takes half a second. Landing does
// not wait for that move but for OnPlayEnd.
void FlyingBall::Play(int number, Vector3 endPosition, Vestra::Callback<> callback, Vector3 middlePos) {
  Object().SetActive(true);
  ViewBallBingo->SetNumber(number);
  // Dividing by 1000.0 keeps the fraction: 130 gives 0.13 seconds, where whole numbers would give
  // 0.
  timer = TheProfile().TimerManager->MakeTimer(TimeSpan::Seconds(ROTATION_TIME_MS / 1000.0));
  timer->OnTimer.Add(
      this, [this, middlePos] { MoveTo(Object(), middlePos, secondsOfBallsLeg).Eased(Ease::Linear); });
  animator->SetTrigger(keyplay);
  ViewBallBingo->Init({this, [this, endPosition, callback] { Land(endPosition, callback); }});
  CityAudioController::Instance->PlaySound(AudioClipType::BingoBallAppear);
}

void FlyingBall::Land(Vector3 endPosition, Vestra::Callback<> callback) {
  constexpr float sizeInCell = 0.2f;
  // Left on, the animator could overwrite the scale and position that the tweens set.
  animator->SetEnabled(false);
  ScaleTo(Object(), sizeInCell, secondsOfBallsLeg).Eased(Ease::InCubic);
  MoveTo(Object(), endPosition, secondsOfBallsLeg).Eased(Ease::InCubic).OnCompleted(this, [this, callback] {
    callback();
    Object().Destroy();
  });
  CityAudioController::Instance->PlaySound(AudioClipType::BingoBallDisappear);
}

void FlyingBall::OnDestroy() {
  // The timer is made by the profile's manager and may still be running when the ball goes.
  if (timer && timer->IsActive()) timer->Cancel();
}

// --- BingoCellObject

DESCRIBE(BingoCellObject) {
  BASE(Component);
  FIELDS(Label, Star, anim);
}

BingoCellObject& BingoCellObject::Crete(const Template& prefab, const Ostrel::BingoCell& cell,
                                        SceneObject& layout, bool isMid) {
  BingoCellObject& view = *Instantiate(prefab, &layout).Find<BingoCellObject>();
  view.Init(cell, false, isMid);
  return view;
}

void BingoCellObject::Init(const Ostrel::BingoCell& cell, bool withAnim, bool isMid) {
  constexpr float untilBallHasLanded = 3.4f;
  BingoCell = cell;
  // A number below 1 means the free cell, which shows a star in place of a label.
  const bool isFreeMiddle = cell.Number < 1;
  Star->SetActive(isFreeMiddle);
  Label->Object().SetActive(!isFreeMiddle);
  Label->SetText(Localization::LocNumber(cell.Number));
  // Refresh calls Init on every cell again; the flag keeps a marked cell from playing its mark
  // twice. An incomplete cell leaves the flag alone.
  if (!cell.IsComplete() || std::exchange(isMarked_, true)) return;
  // The flag is already set here, so a Refresh during these 3.4 seconds does not mark the middle
  // early.
  if (isFreeMiddle && isMid) return void(InSeconds(untilBallHasLanded, this, [this] { LateSet(); }));
  anim->SetTrigger(withAnim && !isFreeMiddle ? "play" : "set");
}

void BingoCellObject::LateSet() { anim->SetTrigger("set"); }

void BingoCellObject::Fade() { Object().FindOrAdd<CanvasGroup>().SetAlpha(0.5f); }

// --- BingoTableObject

DESCRIBE(BingoTableObject) {
  BASE(Component);
  FIELDS(cellPrefab, anim, firstMidFly, pos, Layouts, Balls);
  OPERATIONS(FinishAnim);
}

void BingoTableObject::Init(const BingoTable& table) {
  constexpr float untilFirstBall = 1.6f;
  Object().SetActive(true);
  // The list is emptied before its cells are destroyed, and they go at once so as not to share the
  // layouts with the new ones.
  for (const auto& cell : std::exchange(cells_, {})) cell->Object().DestroyNow();
  for (const BingoLetter letter : BingoLetters) {
    // The letter's value is the index, so Layouts and Balls need an entry for each letter; `at`
    // throws if one is lacking.
    const int column = static_cast<int>(letter);
    for (const BingoCell& cell : table.GetCellsByLetter(letter))
      cells_.push_back(
          BingoCellObject::Crete(*cellPrefab, cell, *Layouts.at(column), static_cast<bool>(anim)));
    ShowLetter(*Balls.at(column), letter);
  }
  if (!anim) return;
  anim->SetEnabled(true);
  InSeconds(untilFirstBall, this, [this] { LateFly(); });
}

void BingoTableObject::LateFly() {
  constexpr int firstNumberOfN = 31;
  if (!firstMidFly) return;
  firstMidFly->SetIcon(BingoLetter::N);
  // Middle and end are the same place, so the landing only shrinks the ball there.
  firstMidFly->Play(firstNumberOfN, pos->Position(), {this, [] { Log("Finish"); }}, pos->Position());
}

void BingoTableObject::FinishAnim() {
  anim->SetEnabled(false);
  Object().FindOrAdd<CanvasGroup>().SetAlpha(1);
}

void BingoTableObject::Refresh(const BingoTable& table) {
  for (std::size_t i = 0; i < cells_.size(); ++i) {
    const auto& column = table.GetCellsByLetter(cells_[i]->BingoCell.Letter);
    // Needs columns of equal length: with five cells each, cell 7 is row 2 of the second column,
    // as 7 % 5 = 2.
    cells_[i]->Init(column[i % column.size()], true, false);
  }
}

Vector3 BingoTableObject::GetPos(int number, BingoLetter letter) const {
  for (const auto& cell : cells_)
    if (cell->BingoCell.Letter == letter && cell->BingoCell.Number == number)
      return cell->Object().Position();
  return Object().Position();
}

void BingoTableObject::SetLineComplete(const BingoTable& table) {
  const std::vector<BingoCell> line = table.CompleteLine();
  if (line.empty()) return;
  // Cells are compared with the line by their stored copies, so these must be current before the
  // others fade.
  Refresh(table);
  for (const auto& cell : cells_)
    if (std::ranges::count(line, cell->BingoCell) == 0) cell->Fade();
}

// --- Choosing a card

DESCRIBE(BingoTableSet) {
  BASE(Component);
  FIELDS(customMeshImage, texture, chinaTexture);
  OPERATIONS(ChooseEnd);
}

void BingoTableSet::OnWake() {
  anim = Object().Find<Animator>();
  // Needs anim from the line above; without it SetAnimator only stores the callback.
  SetAnimator("idle");
  if (customMeshImage)
    ShowLayer(*customMeshImage, "_SpecTex", Localization::IsChinaDevice ? chinaTexture : texture);
}

void BingoTableSet::SetInteractable(bool value) { Object().FindOrAdd<CanvasGroup>().SetBlocksTouches(value); }

void BingoTableSet::SetAnimator(std::string_view key, Vestra::Callback<> onEnd) {
  // Replaced on every call, so a set that is sent away without a callback drops any earlier one.
  callback = std::move(onEnd);
  if (!anim) return;
  anim->SetEnabled(true);
  anim->SetTrigger(key);
}

DESCRIBE(ChooseBingoTables) {
  BASE(Component);
  FIELDS(tableObject, Left, Right, Center, skipAnim);
}

void ChooseBingoTables::OnWake() {
  for (const auto& set : {Left, Center, Right})
    set->Object().Find<Button>()->OnClick.Add(this, [this, set] { OnChooseClick(*set); });
}

void ChooseBingoTables::Init(BingoWindow& owner) {
  window = owner;
  Object().SetActive(true);
  // The search includes inactive objects because the card may be hidden, as the next line leaves
  // it.
  if (!tableObject) tableObject = Object().FindBelow<BingoTableObject>(Inactive::Include);
  tableObject->Object().SetActive(false);
  SetInteractable(true);
}

void ChooseBingoTables::SetInteractable(bool value) {
  for (const auto& set : {Left, Center, Right}) set->SetInteractable(value);
}

void ChooseBingoTables::OnChooseClick(BingoTableSet& set) {
  // The first click wins; later ones find selected_ filled.
  if (selected_) return;
  SetInteractable(false);
  selected_ = set;
  window->OnChooseTable({this, &ChooseBingoTables::PlayAnim});
}

// The others make way, each to its own side.
void ChooseBingoTables::PlayAnim() {
  const Vestra::Callback<> complete(this, [this] { completeSubject.Send({}); });
  CityAudioController::Instance->PlaySound(AudioClipType::GenericClick);
  if (skipAnim) complete();
  // Sets before the chosen one fly left, those after it right. With Center chosen, Left goes left
  // and Right goes right; with Left chosen, both others go right.
  std::string_view away = LEFT;
  for (const auto& set : {Left, Center, Right}) {
    if (skipAnim) {
      set->Object().SetActive(false);
    } else if (set == selected_) {
      set->SetAnimator(OPEN, complete);
      away = RIGHT;
    } else {
      set->SetAnimator(away);
    }
  }
}

BingoTableObject& ChooseBingoTables::SetTable(const BingoTable& table) {
  // Init also makes the card visible again, after the choice had hidden it.
  tableObject->Init(table);
  return *tableObject;
}

}  // namespace Ostrel
