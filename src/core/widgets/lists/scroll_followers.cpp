/*
 * Lets an object and a scrollbar follow a RecyclingList by the share of its scroll position, from
 * 0 to 1. Both listen to the list's value changes. The bar can also show its images at each
 * movement and fade them out a second after the last one, for which Init must have noted their
 * alphas.
 */
#include "core/widgets/lists/scroll_followers.h"

#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "scene/fades.h"

namespace Vestra {

using namespace platform;

DESCRIBE(EnhancedScrollActiveObject) {
  BASE(Component);
  FIELDS(scroller, changeValue, isActive);
}
DESCRIBE(EnhancedScrollbar) {
  BASE(Component);
  FIELD(_images).Named("images");
  FIELD(_autoHide).Named("autoHide");
  FIELD(_slider).Named("slider");
}

// It listens also while its object is hidden.
void EnhancedScrollActiveObject::OnWake() {
  if (scroller) scroller->Scroller().OnValueChanged.Add(this, &EnhancedScrollActiveObject::Follow);
}

void EnhancedScrollActiveObject::Follow() {
  if (!scroller || scroller->ScrollSize() <= 0) return;
  const float share = Clamp01(scroller->ScrollPosition() / scroller->ScrollSize());
  // With changeValue 0.5 and isActive true, a share of 0.6 shows the object and 0.3 hides it;
  // isActive false turns this round.
  Object().SetActive((share >= changeValue) == isActive);
}

void EnhancedScrollbar::Init(RecyclingList& scroller) {
  if (!_slider) _slider = Object().Find<Slider>();
  _scroller = scroller;
  if (_slider) _slider->SetValue(0);
  scroller.Scroller().OnValueChanged.Add(this, &EnhancedScrollbar::Follow);
  _imageMaxAlphas.clear();
  // A missing image gets an entry too, so that the indexes of both vectors match.
  for (const Ref<Image>& image : _images) _imageMaxAlphas.push_back(image ? image->GetColor().a : 0);
}

void EnhancedScrollbar::Follow() {
  if (!_scroller || _scroller->ScrollSize() <= 0) return;
  if (_slider) _slider->SetValue(Clamp01(_scroller->ScrollPosition() / _scroller->ScrollSize()));
  if (_autoHide) TryHide();
}

void EnhancedScrollbar::TryHide() {
  Fade(true);
  if (timer) timer->Cut();
  timer = InSeconds(1, this, [this] { Fade(false); });
}

void EnhancedScrollbar::Fade(bool onOff) {
  if (_imageMaxAlphas.size() != _images.size()) return;
  for (std::size_t i = 0; i < _images.size(); ++i) {
    AppCommonUtils::Fade(_images[i], _imageMaxAlphas[i], onOff, 0.5f).OwnedBy(this);
  }
}

void EnhancedScrollbar::OnDisable() {
  if (timer) timer->Cut();
  if (!_autoHide || _imageMaxAlphas.size() != _images.size()) return;
  for (std::size_t i = 0; i < _images.size(); ++i) {
    if (!_images[i]) continue;
    // A fade still running would overwrite the alpha that is restored next.
    StopTweens(_images[i]);
    _images[i]->SetAlpha(_imageMaxAlphas[i]);
  }
}

}  // namespace Vestra
