/*
 * One shared controller owns the two texts and a camera, and draws them into whichever texture a
 * sign view hands it. The view creates that controller when there is none yet, makes its own
 * texture, gives it to a sprite component and asks for a new drawing when the name, the population
 * or the language changes or the window is lost. The sprite component copies visibility and
 * sorting from the sign in its late update, so a move of the sign needs no new drawing.
 */
#include "city/entities/views/city_sign.h"

#include "city/config/languages/localization.h"
#include "city/economy/population.h"
#include "city/entities/surroundings.h"
#include "city/profile/friend_profile_controller.h"
#include "city/social/friend.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

DESCRIBE(CitySignController) {
  BASE(Component);
  FIELDS(nameText, populationText, renderCamera);
}

DESCRIBE(CitySignRenderer) {
  BASE(Component);
  FIELD(selftRenderer);
}

void CitySignController::OnWake() {
  SingletonBehaviour::OnWake();
  SetCameraActive(false);
}

void CitySignController::SetCameraActive(bool active) { renderCamera->Object().SetActive(active); }
Ptr<Texture> CitySignController::CreateTexture(int size) { return New<Texture>(size, size, "city sign"); }

// The camera is on only during this call. The texts and the target must be set before RenderNow,
// which draws at once with what it finds.
void CitySignController::Render(Texture& target, std::string_view cityName, int population) {
  SetCameraActive(true);
  nameText->SetText(std::string(cityName));
  populationText->SetText(Localization::LocEx("#POPULATION_SIGN", population));
  renderCamera->SetTarget(target);
  renderCamera->RenderNow();
  SetCameraActive(false);
}

void CitySignRenderer::Init(EntityView& sign, Texture& text) {
  sign_ = sign;
  Object().Find<SpriteRenderer>()->SetSprite(New<Sprite>(text));
}

void CitySignRenderer::OnLateUpdate() {
  if (!sign_) return;
  selftRenderer->SetEnabled(sign_->IsVisible());
  // One above the sign's own order, so the text lies over its board.
  selftRenderer->SetSortingOrder(sign_->SortingOrder() + 1);
  const std::string_view layer = Consts::GetSortingLayerName(sign_->SortingLayerName());
  if (selftRenderer->SortingLayer() != layer) selftRenderer->SetSortingLayer(layer);
}

void CitySignView::OnMade() {
  EntityView::OnMade();
  ResourcesManager& resources = *ResourcesManager::Instance;
  if (!CitySignController::Instance)
    ResourcesManagerExt::InstantiatePrefab(resources, CitySignController::Template, &TheProfile().Object());
  renderTexture = CitySignController::CreateTexture(TEXTURE_SIZE);
  ResourcesManagerExt::InstantiatePrefab<CitySignRenderer>(resources, CitySignRenderer::Template,
                                                           ViewObject.Get())
      ->Init(*this, *renderTexture);

  TheProfile().OnCityRenamed.Add(this, &CitySignView::Render);
  TheProfile().Population->OnCurrentPopulationChange.Add(this, &CitySignView::Render);
  // The current language is skipped because the Render below already draws the first picture with
  // it.
  Localization::CurrentLanguage().SkipCurrent().Subscribe(this, &CitySignView::Render);
  Window::OnLost().Add(this, &CitySignView::Render);
  Render();
}

void CitySignView::Render() {
  // On a friend's map the sign shows that friend's name and highest population; at home it shows
  // the current population.
  const Ptr<Friend> host = TheMap().IsFriend ? FriendProfileController::Instance->Friend : nullptr;
  CitySignController::Instance->Render(*renderTexture, host ? host->CityName : TheProfile().CityName,
                                       host ? host->MaxPopulation : TheProfile().Population->Current());
}

}  // namespace Ostrel
