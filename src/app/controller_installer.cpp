/*
 * Fills a container with the controllers of the merge game, from downloads and the shop to quests,
 * guilds and chat. Each Bind names a type. AtOnce changes when that type is made, Order gives it a
 * number, and its place in the list settles its turn at the start and the end. Moving a line
 * therefore changes behaviour even though nothing else in the code refers to it.
 * AddressableController is not bound here, because it is a Singleton and is reached through its
 * Instance.
 */
#include "app/controller_installer.h"

#include <limits>

#include "app/downloads/contents_download_controller.h"
#include "app/services/local_notification_controller.h"
#include "app/services/watchers.h"
#include "backend/mail/mail_box_controller.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/mission_game_event_manager.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/map/interactions/interaction_obj.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/passes/season/season_pass_quest_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "lobby/story_events/dialogue/local_event_dialogue_controller.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/flower_garden/flower_garden_inventory_controller.h"
#include "merge/board/flower_garden/garden_quests.h"
#include "merge/board_views/board/board_effects.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/level_controller.h"
#include "merge/economy/links/deep_link_reward_controller.h"
#include "merge/economy/reward_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/merge_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/piggy_bank/piggy_bank_controller.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/store/billing_adapter.h"
#include "merge/shop/store/billing_controller.h"
#include "merge/shop/time_skip_reward_ad_controller.h"
#include "platform/container/composition.h"
#include "social/friends/friends_controller.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/guild_controller.h"
#include "social/profile/profile_image_controller.h"
#include "ui/popups/back_button_controller.h"
#include "ui/popups/interactable_controller.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"
#include "ui/screens/screen_controller.h"
#include "ui/screens/tollwick_controller.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

// The managers of the merge game, in the order in which they are told of its start and its end. Who is not
// marked is made when somebody asks for him.
void ControllerInstaller::Install(platform::Container& container) {
  // Its Initialize is empty and GetEssentialAssets is static, so the downloads on the start scene
  // can ask for the essential content without this object having been made.
  container.Bind<ContentsDownloadController>();
  // Made without being asked for, while SeasonPassController and SeasonPassQuestController further
  // down wait for a request. It also has its turn before both of them.
  container.Bind<SeasonPassStepController>().AtOnce();
  container.Bind<ProductBuffController>();
  // Reading a static Instance is not a request to the container, so it would not cause the object
  // to be made. Without AtOnce the tables could come too early and find nobody there.
  container.Bind<FlowerGardenInventoryController>().AtOnce();  // the tables ask its Instance
  container.Bind<QuestPassRateController>();
  container.Bind<PiggyBankController>();
  container.Bind<ShopController>();
  container.Bind<BillingAdaptController>();
  // Has its turn after the shop and the billing adapter above, although it is made at once and
  // they are not. Making and starting are two separate orders.
  container.Bind<BillingController>().AtOnce();
  container.Bind<BoardEffectController>();
  container.Bind<GuideController>();
  container.Bind<ScreenController>();
  container.Bind<InteractableController>();
  container.Bind<EnergyController>();
  container.Bind<FundController>().AtOnce();
  container.Bind<LevelController>().AtOnce();
  container.Bind<RewardController>().AtOnce();
  container.Bind<AdditionalItemRewardController>();
  container.Bind<FlowerBoardQuestController>().AtOnce();
  container.Bind<EventQuestController>();
  container.Bind<EventCityBoardQuestController>();
  container.Bind<FlowerGardenFactoryQuestViewController>();
  // Stands behind the quest controllers of the flower board, the events and the city board, so
  // these have had their turn when its own comes.
  container.Bind<QuestController>();
  container.Bind<LocalEventDialogueController>().AtOnce();
  container.Bind<UIViewController>();
  container.Bind<GetEffectController>().AtOnce();
  container.Bind<GameSoundController>();
  container.Bind<LocalNotificationController>().AtOnce();
  container.Bind<MailBoxController>().AtOnce();
  container.Bind<ChangeObjectController>().AtOnce();
  container.Bind<LocalEventController>();
  container.Bind<FriendsController>();
  container.Bind<ProfileImageController>().AtOnce();
  container.Bind<CustomQuestController>();
  container.Bind<LobbyEventController>();
  container.Bind<SeasonPassController>();  // after last year's market has been paid out
  container.Bind<PeriodicalEventController>();
  container.Bind<MissionGameEventManager>();
  container.Bind<LobbyObjectController>().AtOnce();
  container.Bind<SeasonPassQuestController>();
  container.Bind<BackButtonController>();
  container.Bind<GameAppEventController>();
  // The one negative number in this list. It is given outright, so the place of this line alone
  // does not tell its turn.
  container.Bind<AppEventScreenController>().Order(-1);
  container.Bind<TollwickController>();
  // The largest int there is: no other binding can be given a higher number, at most the same one.
  container.Bind<DeepLinkRewardController>().Order(std::numeric_limits<int>::max());
  container.Bind<Attention>().AtOnce();
  container.Bind<FirstViewController>();
  container.Bind<ChatController>().AtOnce();
  container.Bind<TimeSkipRewardAdController>().AtOnce();
  container.Bind<ColliderTouchController>().AtOnce();
  container.Bind<MemoryGCController>();
  container.Bind<GuildController>();
  container.Bind<MergeQuestController>().AtOnce();
}

}  // namespace Vestra
