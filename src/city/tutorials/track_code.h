#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// How far a new player has come. The server keeps these numbers, and promotions can wait for one.
ENUM(TrackCode, welcome_started = 49, welcome_finished, finish_building_started, finish_building_progress,
     finish_building_finished, to_shop_started = 62, to_shop_finished, to_shop_category_started,
     to_shop_category_finished, buy_administratoin_started, buy_administratoin_finished,
     set_administratoin_started, set_administratoin_finished, build_administratoin_started,
     build_administratoin_finished, collect_profits_quest_window_started,
     collect_profits_quest_window_finished, collect_profits_started, collect_profits_tap1,
     collect_profits_finished = 79, collect_profits_quest_complete_window_started,
     collect_profits_quest_complete_window_finished, finish_administratoin_progress = 84, level_up_started,
     level_up_finished, to_do_list_started, to_do_list_finished, flower_kiosk_quest_window_started,
     flower_kiosk_quest_window_finished, fill_with_goods_started, fill_with_goods_finished,
     tap_to_fill_finished = 94, open_menu_started, open_menu_finished, speed_up_started, speed_up_finished,
     collect_item_click_started, collect_item_click_finished, collect_item_progress_started,
     collect_item_progress_finished, complete_quest_started, complete_quest_finished,
     quest_window_use_started, quest_window_use_finished, complete_quest_window_started,
     complete_quest_window_finished, finish_started, finish_tap1, finish_tap2, finish_tap3, finish_finished,
     speed_up_started_second_tap = 121, speed_up_finished_second_tap, main_quest_started_tap1 = 130,
     main_quest_finished_tap1, main_quest_started_tap2, main_quest_finished_tap2, main_quest_started_tap3,
     main_quest_finished_tap3, first_start_tutor_passed = 999);

}  // namespace Ostrel
