/*
 * Ties the fields of the player, his advertisements and the award answers to their names in the
 * JSON. Times and awards stay as the server sent them until they are first asked for; then they
 * are converted and the result is kept in the object.
 */
#include "city/net/objects/player_data.h"

#include "core/time/time_manager.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(EnergyData) {
  SMALL_FIRST_LETTERS();
  FIELDS(Energy, DeltaTime, RecoveryTime, RestoreCountByWatchingAd);
}
DESCRIBE(EnergiesData) {
  SMALL_FIRST_LETTERS();
  FIELDS(Basic, Expedition);
}
// These fields begin with small letters already, so they need no change of their names.
DESCRIBE(ProtectEnergyData) { FIELDS(protectEnergy, startTime); }

DESCRIBE(PlayerInfoData) {
  SMALL_FIRST_LETTERS();
  FIELDS(Money, Cash, Material, Level, ExperienceOnLevel, Population, MaxPopulation, Energies, ProtectEnergy,
         Name, CreationTime, IsWinter, BankSegment);
  // Names with underscores do not follow from the field by a small first letter, so each is given
  // in full.
  FIELD(PlayerId).Named("player_id");
  FIELD(CityName).Named("city_name");
  FIELD(AvatarName).Named("user_avatar");
  FIELD(ThumbUrl).Named("thumb_url");
  FIELD(MergeUdid).Named("merge_udid");
}

DESCRIBE(PrivacyPolicyData) {
  FIELD(PrivacyLink).Named("privacy_link");
  FIELD(TermsLink).Named("terms_link");
  FIELD(IsFirstTime).Named("is_first_time");
}

DESCRIBE(ShowAdData::Settings) {
  SMALL_FIRST_LETTERS();
  FIELDS(Count, Timeout);
}
DESCRIBE(ShowAdData::CurrentAds) {
  SMALL_FIRST_LETTERS();
  FIELDS(Count, timer);
}
DESCRIBE(ShowAdData::Placement) {
  FIELD(Settings).Named("settings");
  FIELD(CurrentAds).Named("current_ads");
}
// The server's names follow no single pattern ("expeditionenergy", "luckyWheel", "ad_award"), so
// none can be derived from its field.
DESCRIBE(ShowAdData) {
  FIELD(Energy).Named("energy");
  FIELD(ExpeditionEnergy).Named("expeditionenergy");
  FIELD(LuckyWheel).Named("luckyWheel");
  FIELD(DoubleAwardDailyBonus).Named("doubleaward_dailybonus");
  FIELD(Quest).Named("doubleaward_quest");
  FIELD(AdAward).Named("ad_award");
  FIELD(AdBankCash).Named("ad_bank_cash");
  FIELD(AdBankMoney).Named("ad_bank_money");
  FIELD(AdBankMaterial).Named("ad_bank_material");
  FIELD(AdAccelerate).Named("ad_accelerate");
}

// Without a timer the result is empty. With one, the time is worked out at the first call and
// stays fixed, even if the clock's relation to the server is corrected later.
const std::optional<DateTime>& ShowAdData::CurrentAds::NextAdTime() {
  if (!nextAdTime_ && timer) {
    nextAdTime_ = Vestra::TheTime().ServerTimestampToClientTime(*timer);
  }
  return nextAdTime_;
}

DESCRIBE(DailyRollAutoApi) {
  FIELD(DailyRollStartTime).Named("start");
  FIELD(CurrentDay).Named("day");
}

DESCRIBE(AwardsResponse) { FIELD(awardsResources).Named("awards"); }

const Resources& AwardsResponse::Awards() {
  // Unlike the awards of a news item, these always have a value, since a missing list is simply an
  // empty one. The reference points into this response and lives no longer than it.
  if (!awards_) awards_ = ToGameResources(awardsResources);
  return *awards_;
}

// BASE brings in the "awards" of AwardsResponse, so only the additional fields are listed here.
DESCRIBE(ShowAdResponse) {
  BASE(AwardsResponse);
  FIELD(CurrentAds).Named("current_ads");
  FIELD(TransactionId).Named("transaction_id");
}
DESCRIBE(FinishStageResponse) {
  BASE(AwardsResponse);
  FIELD(StageId).Named("newStageId");
  FIELD(RemainingScore).Named("remainingScore");
}
DESCRIBE(FinishCollectionResponse) {
  BASE(AwardsResponse);
  FIELD(StickerIds).Named("stickers");
}

}  // namespace Ostrel
