/*
 * Congratulates the player on a finished quest and offers a second helping of its awards for
 * watching a film. Init stores the data and the quest's description, then fills in sticker, awards
 * and buttons from them. OnDoubleClick locks the window, notes the quest on the client variables
 * and starts the film, whose outcome arrives through two separate events: one gives the awards in
 * the game, the other claims them from the server. The ordinary awards come from the caller's
 * OnClose callback, which runs when the window closes.
 */
#include "city/feature_windows/quests/quest_complete_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization_component.h"
#include "city/config/quests/quest_description.h"
#include "city/config/stickers/stickers_db.h"
#include "city/economy/ad_controllers.h"
#include "city/economy/client_vars.h"
#include "city/entities/buildings/building_entity.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/ui_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_buildings.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

namespace {

// So that the server can pay, should the game end before the claim.
void NoteFilmFor(const JsonValue& quest) { TheClientVars().SaveVar("filmForQuest", quest); }

// Turns awards into a JSON list of type and count; an item also carries its itemId. Two awards, 50
// money and 1 item, give two entries, the second with the extra field.
JsonArray AsClaim(const Resources& awards) {
  const JsonArray claim;
  for (const Ptr<Resource>& award : awards) {
    const JsonObject entry{{"type", ToText(award->Type)}, {"count", award->Count()}};
    if (award->Type == AwardType::item) entry.Add("itemId", award->ResourceType().Id);
    claim.Add(entry);
  }
  return claim;
}

}  // namespace

DESCRIBE(QuestCompleteWindow) {
  BASE(AppearingAwardsWindow);
  FIELDS(personageImage, stickerImage, questNameTextField, questCompleteTextField, buildButtonTextFiled,
         stickerContainer, awardsLayout, loaderBG, closeButton, buildButton, doubleButton);
  OPERATIONS(OnDoubleClick);
}

void QuestCompleteWindow::AddWindowToQueue(const Data& data) {
  // The data is captured by value, because the window may be made long after the caller has
  // returned.
  TheWindows().AddWindowToQueue<QuestCompleteWindow>(
      PREFAB_PATH, [data](QuestCompleteWindow& window) { window.Init(data); });
}

void QuestCompleteWindow::Init(const Data& completed) {
  const Ref<GlobalQuestManager> quests = TheProfile().GlobalQuestManager;
  // The data and quest_ have to be set before the Show methods below, which read them.
  data = completed;
  quest_ = quests->GetQuestDescription(data.QuestId);
  questNameTextField->SetAsFunc([quests, id = data.QuestId] { return quests->GetQuestName(id); });
  questCompleteTextField->SetAsLangKey(quests->GetCompleteTag(data.QuestId));
  IconsManager::Instance->SetPersonageIconToImage(*personageImage, quest_->Personage);
  ShowSticker();
  ShowAwards();
  ShowButtons();
}

void QuestCompleteWindow::OnClose() {
  // The ordinary awards hang on this call, so a close after the film brings them just as the close
  // button does.
  data.OnClose();
  BaseWindow::OnClose();
}

void QuestCompleteWindow::ShowSticker() {
  const Ptr<StickerData> sticker = TheDataBase().StickersDB->TryGetStickerForQuest(data.QuestId);
  stickerContainer->SetActive(static_cast<bool>(sticker));
  if (!sticker) return;
  IconsManager::Instance->SetStickerIconToImage(*stickerImage, sticker->Id);
  // Opening the window also puts the sticker into the book; it does not wait for the close.
  TheStickerbook().AddSticker(sticker->Id);
}

void QuestCompleteWindow::ShowAwards() {
  // The merged list is for display. The film's awards are given and claimed from quest_->Awards as
  // they stand.
  for (const Ptr<Resource>& award : Resource::MergeResources(quest_->Awards))
    Appears(NeedResourceElement::Create(*award, *awardsLayout, ResourceElementType::questComplete));
}

void QuestCompleteWindow::ShowButtons() {
  // A building that waits for this quest decides between the two buttons: build if there is one,
  // close if not. One of them is therefore shown in either case.
  const Ptr<BuildingEntity> building = BuildingWaitingFor(*quest_);
  buildButton->Object().SetActive(static_cast<bool>(building));
  closeButton->Object().SetActive(!building);
  const bool isSpecial = building && building->Data->BuildingData->Type == BuildingType::SpecialEvent;
  buildButtonTextFiled->SetAsLangKey(isSpecial ? "#BUILD_SUPER_EVENT" : "#BUILD");
  // The offer needs the caller's consent, a film at hand and awards without entities. A quest that
  // gives 50 money and a building is not offered for doubling.
  doubleButton->Object().SetActive(data.CanShowAd &&
                                   TheProfile().DoubleAwardQuestController->IsAdsAvailable() &&
                                   Resource::GetEntitiesFrom(quest_->Awards).empty());
}

// --- Twice as much for a film

void QuestCompleteWindow::SetWaiting(bool isWaiting) {
  // Locks or frees the buttons, the loader and the tap outside the window together, so that the
  // player cannot leave while the claim is under way.
  for (const auto& button : {buildButton, closeButton, doubleButton}) button->SetInteractable(!isWaiting);
  loaderBG->SetActive(isWaiting);
  CloseOnClickFree = !isWaiting;  // the film is claimed through this window
}

void QuestCompleteWindow::OnDoubleClick() {
  SetWaiting(true);
  NoteFilmFor(data.QuestId);
  // Both handlers are added before ShowAd, so that an outcome reported at once still finds them.
  TheProfile().DoubleAwardQuestController->OnShowAdComplete.Add(this, &QuestCompleteWindow::OnShowAdComplete);
  TheProfile().DoubleAwardQuestController->OnShowAdFinishedComplete.Add(
      this, &QuestCompleteWindow::OnShowAdFinishedComplete);
  TheProfile().DoubleAwardQuestController->ShowAd();
}

// Gives the second helping in the game. Each of the two handlers removes itself first, so it
// answers for one film.
void QuestCompleteWindow::OnShowAdFinishedComplete(bool adCompleted) {
  TheProfile().DoubleAwardQuestController->OnShowAdFinishedComplete.Remove(
      this, &QuestCompleteWindow::OnShowAdFinishedComplete);
  if (adCompleted) AwardController::Instance->GiveAwards(quest_->Awards, *this);
}

void QuestCompleteWindow::OnShowAdComplete(bool adCompleted, const std::string& transactionId) {
  TheProfile().DoubleAwardQuestController->OnShowAdComplete.Remove(this,
                                                                   &QuestCompleteWindow::OnShowAdComplete);
  if (!adCompleted) {
    // The empty value clears the note, since an unfinished film earns nothing. The window then
    // closes with the ordinary awards.
    NoteFilmFor({});
    loaderBG->SetActive(false);
    return Close();
  }
  const auto claim =
      NetworkRequests::GetAdAwardRequest("doubleaward_quest", transactionId, AsClaim(quest_->Awards));
  NetworkController::Instance->ObserveRequest(claim).Subscribe(
      this,
      [this](const Resources& awards) {
        // The server's list is logged, not given out; the awards came from
        // OnShowAdFinishedComplete.
        Log("Awards for the advertisement: {}", AsClaim(awards).ToJson());
        NoteFilmFor({});
        loaderBG->SetActive(false);
        Close();
      },
      nullptr,
      [this](const std::exception_ptr& error) {
        // The player can go on and close the window, but the film is not offered again. Unlike the
        // other endings, this one leaves the filmForQuest note standing, as the claim has not been
        // confirmed.
        SetWaiting(false);
        doubleButton->Object().SetActive(false);
        Vestra::Report::Error(error);
      });
}

}  // namespace Ostrel
