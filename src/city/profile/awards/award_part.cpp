/*
 * Carries one part of an award from its place to its counter. TryRelease gives the element two
 * callbacks: departure sets off the next part of the award, arrival runs CompleteRelease. That
 * tells the owner, which answers with Collect unless the flight is only for show, and there the
 * profile or the sticker book receives the gain. A part can also be completed before it has an
 * element or has flown.
 */
#include "city/profile/awards/award_part.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/profile/awards/award.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

AwardPart::AwardPart(Award& owner) : owner(owner) {}

void AwardPart::InitElement(int index, Ref<IAwardElement> made) {
  element = made;
  element->Init(*this, GetElementPosition(index));
  IsInited = true;
}

Vector3 AwardPart::GetElementPosition(int) const { return owner->GetPosition(*this); }

bool AwardPart::TryRelease(Vector3 destination, Vestra::Callback<> onStartReleaseNextAward) {
  if (element)
    element->StartRelease(destination, onStartReleaseNextAward, {this, &AwardPart::CompleteRelease});
  return true;
}

void AwardPart::CompleteRelease() {
  // The flag is set before the owner hears, so CountNotYetHis no longer includes the part while
  // Collect is crediting it. An arrival after CompleteAtOnce stops here and credits nothing twice.
  if (std::exchange(isReleaseComplete, true)) return;
  owner->OnPartReleaseComplete(*this);
  if (const auto flown = std::exchange(element, nullptr)) flown->Remove();
}

ResourceAwardPart::ResourceAwardPart(Award& owner, Ptr<Ostrel::Resource> resource)
    : AwardPart(owner),
      Resource(std::move(resource)),
      ItemId(Resource->Type == AwardType::item ? Resource->ResourceType().Id : std::nullopt) {}

void ResourceAwardPart::Collect() {
  if (!ProfileController::Instance) return;  // the game ends while it flies; the server has it already
  TheProfile().AddResource(*Resource);
  CityAudioController::Instance->CollectItem(Resource->Type, ItemId.value_or(0));
}

// A ticket has a tooltip of its own.
bool ResourceAwardPart::TryRelease(Vector3 destination, Vestra::Callback<> onStartReleaseNextAward) {
  if (!ItemId || TheDataBase().GetItemData(*ItemId)->Source != ItemSource::Ticket)
    return AwardPart::TryRelease(destination, std::move(onStartReleaseNextAward));
  // An element made beforehand is removed here as well, and the false sends the owner's loop
  // straight on to the next part.
  CompleteRelease();
  return false;
}

Vector3 ResourceAwardPart::GetElementPosition(int index) const {
  const int offset = owner->PartPositionOffset();
  // With index 2, an offset of 50 and a share of 0.25 the part lies 1.75 * 50 = 87.5 along the
  // row, and up to 50 above or below it.
  const float along = static_cast<float>(index) - RandomShare();
  return owner->GetPosition(*this) +
         Vector3(along * static_cast<float>(offset), static_cast<float>(RandomInt(-offset, offset)), 0);
}

void StickerAwardPart::Collect() {
  StickerbookController& book = TheStickerbook();
  // That of a quest is in the book before it flies.
  if (book.GetStickerState(StickerId) == StickerState::UnAchieved) book.AddSticker(StickerId);
}

}  // namespace Ostrel
