#pragma once

#include "platform/object/enum.h"

// The sounds of the merge game. Each name is that of a sound item.
namespace Vestra {

ENUM(BGM, None, TitleBGM, xu_datang_huanjing, MissionGameBGM, xu_hua_keneng_bgm,
     xu_wanshengjie_tanchu_huanxing, xu_datang_wanshengjie_huanjing, xu_datang_chitang_huanxing,
     sh_christmas_popup_loop, sh_christmas_lobby_loop, sh_christmas_missiongame_loop,
     xu_chuntian_tanchu_huanxing, xu_duihua_shenmi_huanxing, xu_xiatian_tanchu_huanxing,
     xu_zhenzhu_guan_tanchu_huanxing, xu_zhuhebinjiemian, xu_zhuhebinjiemian_nmy);

ENUM(SFX, None, xu_guodu, xu_changjiande_dianji, xu_changjiande_tanchu, xu_qipao_xiuxi,
     xu_qipao_baoshi_xiaochu, xu_dakaibaozhuang_hezi, xu_dengji_xiangshang, xu_dengji_xiangshang_btn_dianji,
     xu_qingqiao, xu_qingqiao_huoli, xu_qingqiao_yingbi, xu_qingqiao_baoshi, xu_qingqiao_jingyan,
     xu_qingqiao_shiguangfeishi, xu_hebing_1, xu_hebing_2, xu_hebing_3, xu_hebing_4, xu_hebing_5, xu_hebing_6,
     xu_hebing_7, xu_hebing_8, xu_hebing_1_b, xu_hebing_2_b, xu_hebing_3_b, xu_hebing_4_b, xu_hebing_5_b,
     xu_hebing_6_b, xu_hebing_7_b, xu_hebing_8_b, xu_jingyan_hebing_1, xu_jingyan_hebing_2,
     xu_jingyan_hebing_3, xu_jingyan_hebing_4, xu_jingyan_hebing_5, xu_jingyan_chanluan, xu_shiming_wanquande,
     ProduceItem, QuestSuccess, xu_faming_zai, xu_faming_chuqu, xu_fasong_liwu, xu_keneng_wangluo_xiaochu,
     xu_keneng_gongchang_kaishi, xu_shenmi_xunqiu_wanquande, xu_feiji_changjing,
     xu_datang_shengdanjie_dasha_wanquande, xu_liwu_dakai, xu_lanniao, xu_chilun_jijide, xu_pubu,
     xu_fuhuojie_tuzi, xu_changjiande_zhizhu_anzhuang, xu_bei_baolei_mao_mi_wanquande,
     xu_bei_baolei_guochangdonghua, xu_mao_paobu_huanxing, xu_mao_lajin, xu_mao_fangsong, xu_mao_hudie,
     xu_miejue_zhiwu_anzhuang, xu_gaiya_anzhuang, xu_datang_hai_dasha_anzhuang_wanquande,
     xu_zhenzhu_muli_anzhuang, xu_beike_penquan_anzhuang, xu_hai_wu_pubu_xianzhide_huanxing,
     xu_zhenzhu_guan_1, xu_zhenzhu_guan_2, xu_zhenzhu_guan_3, xu_zhenzhu_guan_4, xu_huoli_zhi_zhenzhu,
     xu_zhenzhu_souji, xu_muban_kuozhang, xu_faming_kuozhang, xu_waihui_yayuan_liushu, xu_jiaocheng_tanchu,
     xu_wanquande_quyu_wupin, xu_wanquande_quyu_pop, xu_waihui_binwei_zhiwu_2, xu_daduile_quanbu_wanquande,
     xu_daduile_xian_wanquande, xu_waihui_binguotubiao_qingchu, xu_waihui_gonghui_daduile_toubi,
     xu_datang_chahu_penquan_anzhuang, xu_datang_xiujian_anzhuang, xu_qunzi_zhuanhuan);

// On the map of the lobby.
ENUM(LobbySFX, None, xu_shuye_ganjingde, xu_zhiwu, CuttingTree, Making);

// Characters speak.
ENUM(VoiceSound, None, sangyin_wuwu, sangyin_chuanqi, sangyin_shaxiao, sangyin_haha, sangyin_wu, sangyin_ngng,
     sangyin_ye, sangyin_mao_miao_1, sangyin_mao_miao_2, sangyin_mao_miao_3);

}  // namespace Vestra
