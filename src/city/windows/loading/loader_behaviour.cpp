/*
 * Drives the texts and the progress bar that loading screens share. Progress set at once and
 * progress that is animated both end in SetProgressInstantly, so bar and percentage agree at each
 * step. Apart from the two download texts, the parts a template may leave out are checked before
 * use, and a screen without them simply shows less.
 */
#include "city/windows/loading/loader_behaviour.h"

#include <algorithm>

#include "city/windows/loading/loading_tips_view.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DownloadDataBinder) { FIELDS(downloadWhatText, downloadHowManyText); }

void DownloadDataBinder::Init() const {
  for (const auto& text : {downloadWhatText, downloadHowManyText}) text->Object().SetActive(true);
  downloadWhatText->SetAsFunc([] { return InReadingOrder({Localization::Loc("#LOADER_LOADING"), "..."}); });
  downloadHowManyText->SetAsFunc([] { return std::string(); });
}

DESCRIBE(LoaderBehaviour) {
  BASE(Component);
  FIELDS(ProgressBar, ProgressField, PlayerID, IDFA, VersionNumber, LoadingTag, PreloaderPlaceHolder);
  FIELDS(AttributionId, tipsView, download);
}

namespace {

void Write(const Ref<Text>& text, const std::string& value) {
  if (text) text->SetText(value);
}

}  // namespace

void LoaderBehaviour::OnWake() {
  SetProgressInstantly(0);
  const auto preloader = Template::Load("Prefabs/UI/Loaders/content/Preloader");
  if (preloader && PreloaderPlaceHolder) Instantiate(*preloader, PreloaderPlaceHolder.Get());
}

void LoaderBehaviour::Init(LoaderType type) {
  download.Init();
  // The tips get the download's own stream, so that a new text there also brings the next tip.
  if (tipsView) tipsView->Init(type, download.DownloadTextChangedObservable);
}

void LoaderBehaviour::SetProgressInstantly(float value) {
  value = Clamp01(value);
  if (ProgressBar) ProgressBar->SetValue(value);
  // The fraction is cut off, not rounded: 0.999 shows as 99%, and 100% appears only when the bar
  // is full.
  Write(ProgressField, Format("{}%", static_cast<int>(value * 100)));
}

void LoaderBehaviour::SetProgress(float desireValue, float duration) {
  if (!ProgressBar || !ProgressField) return;
  // The old animation must end before the new one starts from the bar's present value, or both
  // would write to the bar.
  tween.Kill();
  // A duration of 0, which LoaderManager passes for steps in a loop, is raised to 0.1 seconds, so
  // the bar glides instead of jumping.
  tween = Animate(this, ProgressBar->Value(), desireValue, std::max(duration, MinDurationToDesireValue),
                  [this](float value) { SetProgressInstantly(value); });
}

void LoaderBehaviour::SetPlayerId(const std::string& platformId, const std::string& gameId,
                                  const std::string& mergeId) {
  // Ids 12, 34 and 56 give "ID: 12.34" with 56 on a second line. An empty game or merge id takes
  // its separator with it.
  std::string ids = "ID: " + platformId;
  if (!gameId.empty()) ids += "." + gameId;
  if (!mergeId.empty()) ids += "\n" + mergeId;
  Write(PlayerID, ids);
}

void LoaderBehaviour::SetIDFA(const std::string& id) { Write(IDFA, id); }
void LoaderBehaviour::SetAttributionId(const std::string& id) { Write(AttributionId, id); }

void LoaderBehaviour::SetVersionNumber(const std::string& version) { Write(VersionNumber, version); }
void LoaderBehaviour::SetLoadingTag(const std::string& tag) { Write(LoadingTag, tag); }
std::string LoaderBehaviour::GetLoadingTag() const { return LoadingTag ? LoadingTag->GetText() : ""; }

}  // namespace Ostrel
