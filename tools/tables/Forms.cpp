/*
 * Lists, as plain data, how columns of the JSON tables are packed and which tables their ids lead
 * to. Each entry holds one or more table names, parted by spaces, and one string of column forms,
 * parted by semicolons, in the notation of Forms.h. Nothing is read or checked here: tableForms
 * only hands out the list. To the compiler the forms are mere text, so a slip in one doesn't stop
 * the build. A form tells two things at once, how to cut a value and in which table a piece has to
 * be a row, so a column that is repacked or renamed has to change here too.
 */
#include "tables/Forms.h"

// Some forms with made-up values. For wave of stage, "n:&stage_wave ,", the value 10:3&4,20:5 has
// two entries, which name the rows 3, 4 and 5 of stage_wave. For enemy, "n:t?:n?:n?:n?", both 7
// and 7:a:2 fit, as only the first field is required. For stage_wava, "stage_wave~ | ,", the sign
// between entries comes first: 3|0,5 is a group of 3 and none, then a group of 5. For
// agreeStoryId, "story~ :& |", 8:9&0|4 is a group of three and a group of one. For rate of
// npcShenTong, "n ,3", 1,2,3 fits but 1,2 doesn't.
const List<TableForms>& tableForms() {
    // The compiler joins the pieces of a long string with nothing between them, so each piece but
    // the last has to end in "; ". Without it, "mapPre!" and "HeroXY n:n" of stage would run
    // together as the single part "mapPre!HeroXY n:n". Separators are meant as they stand: jiuxiu
    // parts its groups with the Chinese 丨, where bmCopy has the plain |, and lvcost of qiLing uses
    // _. Tables named together, such as zldg_stage and zls_stage, share all forms of the entry;
    // once a column differs in one of them, each needs an entry of its own.
    static const List<TableForms> forms = {
        // Skills
        {"skillInfo", "fromid skillInfo; name!; hate_effect n ,; function_effect n ,; MaxLv entries ,; xi n"},
        {"monsterSkill", "JieDuanHP n ,"},
        {"npcSkill", "hate! n ,"},
        {"zongmen_fufa", "name!; hate! n ,"},
        {"shenbing_skillInfo",
         "name!; elements n ,; upgradeEffect shenbing_type ,; effect1 n ,; effect2 n ,; lvupcost_1 n ,; lvupcost_2 n ,"},
        {"shenbing_type", "name!"},
        {"skillbuff skillbuff_monster", "name!"},
        // Stages
        {"monsterInfo", "skills monsterSkill ,; skillAI n:&monsterSkill ,; monsterPre!; deathWhisper monsterInfo:n ,"},
        {"stage",
         "stageName!; wave n:&stage_wave ,; bossid monsterInfo/npc_monsterinfo; bosswave stage_wave; mapPre!; "
         "HeroXY n:n; BOSSXY n:n; reward item:n ,; dropItems item:n ,; randDropItems item:n:n ,; "
         "startEvent eventTable; successEvent eventTable; zhuangbei n:n:n ,; startStory story; "
         "successStory story"},
        {"stage_wave", "enemy! n:t?:n?:n?:n?"},
        {"stage_infi", "stage stage; wave! stage_wave ,"},
        {"copymap", "stage stage"},
        {"bossfuben_reward",
         "id copymap/stage; stage_1 f ,2; reward_1 item:n ,; stage_2 f ,2; reward_2 item:n ,; stage_3 f ,2; "
         "reward_3 item:n ,; stage_4 f ,2; reward_4 item:n ,; stage_5 f ,2; reward_5 item:n ,; stage_6 f ,2; "
         "reward_6 item:n ,; passreward item:n ,; listreward item:n _; firstPassReward item:n ,"},
        {"StageReward", "stage stage; reward! item:n ,"},
        {"npc_monsterinfo", "skills npcSkill ,; npcPre!"},
        // Cave
        {"JsonResource", "Name!; PrefabName!; Image!; ResourceSum!; Resource! item; OnceDropNum!"},
        {"JsonBuilt", "Name!; NeedTechRank! item; NeedItemToBuild! item; Material! item:n ,; BuiltTime!; PrefabName!; BuildPic!; type3!; allow item ,"},
        {"techTree", "name!; desc!; preTechid techTree ,; needTechPoint! item:n; giveitem item:n ,; img!"},
        {"JsonTech", "BuildTask JsonBuilt:n ,; ItemTask item:n ,"},
        {"JsonOffer", "Name!; RequireTime!; Award item:n:n ,"},
        {"merChant", "name!; item! item:n; price! item:n; techToUnlock techTree; techToLock techTree; assignmentToUnlock merchantAssignments"},
        {"guide", "BuildTask JsonBuilt:n ,; ItemTask item:n ,; desc!; giveitem! item:n ,"},
        {"fishs", "name!; place! fishPool ,; item! item; timeLine! n ,; baits! item:n ,"},
        {"rods", "name!; endurance!; itemid! item"},
        {"fishPool", "name!; dayFishs! fishs:n ,; nightFishs! fishs:n ,"},
        {"plant", "id item; name!; materialsRequired! item:n ,; produceTime!; result! item:n; resultBianyi item:n ,; result2 item:n; resultBianyi2 item:n ,"},
        {"merchantAssignments", "name!; startEventId eventTable; endEventId eventTable; requirement! item:n ,; reward! item:n ,; preId merchantAssignments"},
        {"npcwork", "shipu item ,; danfang item ,; zhongzhi plant ,; yuzhong plant ,; tree item:n ,; stone item:n ,"},
        {"fishingQuest", "name!; requirement! item:n ,; reward! n:item/zhuangbei:n ,"},
        // Bosses
        {"bossBuff", "name!"},
        {"eventStage", "stage stage; buffs bossBuff ,; name!; firstAward item:n"},
        {"fightSceneData", "partTime! n ,; bossSkill monsterSkill ,; stage_wava stage_wave~ | ,"},
        {"progressReward", "reward! item:n ,"},
        {"progressType", "rewardIndex! progressReward ,"},
        // Perks
        {"entries fabaoEntries",
         "name!; addSkill skillInfo; upSkill n ,; need entries ,; notFor fabaoEntries ,; hcinfo skillInfo ,; "
         "deleteByXinFa zongmen_xinfa; needXinFa zongmen_xinfa"},
        {"fabaoEntriesindex", "id entries; lv1! fabaoEntries ,; lv2! fabaoEntries ,; lv3! fabaoEntries ,"},
        {"newFabaoAttrSync", "id skillInfo; syncSkills! skillInfo ,"},
        // Items
        {"item", "name!; goodevent eventTable; badevent eventTable; materialsRequired item:n ,; result item:n ,"},
        {"instead", "id item; goods! item:n ,"},
        {"libao", "id item; item! item:n:n ,"},
        {"shop", "item! item/zhuangbei:n:n:n:n:n? |"},
        {"HuoDong_shop", "itemid item/zhuangbei"},
        {"wuyi_shop shijian_shop year2026_shop", "itemid item; needitem item"},
        {"chouka", "id item"},
        {"identifyGailv", "itemid item; cost item:n; gailv! item:n:n ,"},
        {"identifyShop", "item item; needitem item:n ,"},
        {"chipTable", "chipid item; targetID item; targetID2 item"},
        {"dfjulingzhen", "need item:n; giveitem item:n; breakLv break"},
        // Daily
        {"qiandao qiandao_month", "reward! item:n ,"},
        {"qiandao2026", "awards! item:n ,"},
        {"requst", "name!; reward! item:n ,; need requst"},
        {"activePointReward", "Reward! item:n ,"},
        {"yindao", "name!; reward item:n ,"},
        {"refusal", "words!; next!"},
        {"place", "name!"},
        {"pet", "name!; desc!; picture!; icon!; petPre!"},
        {"PassCard", "itemid1 item:n; itemid2 item:n"},
        {"PasscardRequest", "desc!; reward! item:n"},
        {"paihangbang", "reward! item:n"},
        {"boss51RankAward year2026RankAward", "awards! item:n ,"},
        {"playername", "name1!"},
        {"catchPond", "outputProbability! item:n ,"},
        // Heroes
        {"break", "name!; expStr! n"},
        {"hero", "name!; upgrade item:n , |; under hero; son hero ,; companion hero"},
        {"mingZuo", "name!; gives t:n? ,"},
        {"gongfa", "name!; value! f ,; need gongfa; cost n ,"},
        {"make", "id item; name!; item item:n ,"},
        // Equipment
        {"zhuangbei",
         "name!; mainAttr! n:t; entries n:n ,; needMoney! n :; needCaiLiao! item:n ,; upgradeLvAttr! f ,; "
         "upgradeQualityAttr! f ,; lvLimit! n ,; taoZhuangId taozhuang"},
        {"taozhuang", "skillName!; entries! n:n ,; zhuangbei! zhuangbei ,"},
        {"jiuxiu",
         "itemid item; name!; effectType! n ,; effectBaseUp! n ,; effect1! n , 丨; effect2! n , 丨; "
         "lvupcost item:n ,; lvupcost2 n ,"},
        {"benmingfabao",
         "name!; upgradeEffect shenbing_type; effect! n ,; lvupcost_1 n ,; lvupcost_2 n ,; lvupcost_3 n ,; "
         "swordappear benmingfabao_appear ,"},
        {"benmingfabao_appear", "name!; pre!"},
        {"benmingfabao_fushuxing", "desc!; upgradeEffect shenbing_type; effect! n ,"},
        {"benmingfabao_canpianbaoxiang", "id item; item! item ,"},
        {"benmingfabao_xiaohui", "exp! n ,; tongbi! n ,; lingshi! n ,"},
        {"benming_ronglian", "fushuxing! benmingfabao_fushuxing ,"},
        {"fushuxing", "desc!; type!; upgradeEffect shenbing_type"},
        // Sect
        {"zongmen", "name!"},
        {"zongmen_requst", "name!; reward! item:n ,"},
        {"zongmen_cangjingge", "item! n:n:n:n ,"},
        {"zongmen_xinfa", "name!; upgrade! f :; buff skillbuff ,; xi n; huchi zongmen_xinfa ,; needs zongmen_xinfa ,; serves zongmen_shentong~ ,"},
        {"zongmen_shentong", "name!; skillid! skillInfo; buff skillbuff ,; xi n; huchi zongmen_shentong"},
        {"zongmen_neiwu", "reward item:n ,"},
        {"zongmen_assignment", "name!; reward! item:n ,; require item:n ,; zongmenid zongmen"},
        // Npc
        {"npc",
         "name1!; name2!; xingge! n ,; npchead! n ,; npcpic! npc_pifu ,; npcPre!; zongmen! zongmen ,; "
         "npcevent npc_eventTable ,"},
        {"npc_buff", "name!"},
        {"npc_eventTable", "name!; startStoryid! story/eventTable ,"},
        {"npc_pifu", "desc! t:t ,"},
        {"npcShenTong", "name!; effect! f , |; rate! n ,3"},
        {"NPCInspectCard",
         "name!; buff1 npc_buff ,; buff2 npc_buff ,; shentong npcShenTong ,; zongmen zongmen; "
         "npcevent npc_eventTable"},
        // Talisman
        {"fufa_fuzhi", "name!; fuzhiPre!"},
        {"fufa_fuwen",
         "name!; isSkill skillInfo; AdjacentNeed fufa_fuwen ,; AdjacentEffect1 f ,9; AdjacentEffect2 f ,9; "
         "Effect! f ,9; UpgradeEffect! f ,9; UpgradeCost item:n ,; fuwenPre!; fixed n ,"},
        {"fufa_fushi", "name!; GetEnergy! n ,; Effect! n ,"},
        {"fufa_randreward", "RandomDropItem! item ,"},
        // Story
        {"story QLstory",
         "nextid story; giveitem item:n ,; useitem item:n ,; npcnextid story~ |; insertStroyID story~ |; "
         "deletestoryid story ,; npcNextneed story~ |; fightStage stage; dggiveitem item:n ,; dguseitem item"},
        {"eventTable", "startStoryid! story"},
        {"storyResource",
         "gotoStoryid story |; agreeStoryId story~ :& |; avoidStoryId story~ : |; xy n -2; tasklevel n |"},
        {"storySonMap", "id storyResource; pai! storyResource ,"},
        {"huisu", "endstory story ,; gobackto story ,; savestoryids story ,; gotoresource storyResource; des!"},
        {"juqingreward", "desc!; reward! item:n ,"},
        {"mapFog", "storyid story ,"},
        {"mapRoadPoint", "storyid story; StoryResrouceID storyResource ,"},
        {"paiZiResrource", "id storyResource; ChangePicture!; storyid story ,"},
        // Spirits
        {"qiLing",
         "name!; baseValue! f ,; baselvup1! f ,; baselvup2! f ,; baselvup3! f ,; lvmax! n ,; "
         "lvcost! item:n , _; tpcost! item:n , _; jlcost! item:n , _; huaxing item:n ,; tupostory story ,; "
         "picname!; hxstory story"},
        {"qiLingRand", "item! item:n; gl! n:qiLing:qiLing:qiLing ,"},
        {"QiLingAttr", "name!; des!; value! n ,; tpup n , _; xiandingid! qiLing ,"},
        {"QLSkin", "storyid!; pic!; pictouxiang!; name!"},
        // Modes
        {"equipCopy",
         "monsterwave! n:&stage_wave ,; firstPassAward item:n ,; bossId monsterInfo; bossDrops n:n:n ,; "
         "JingYinIds monsterInfo ,; JingYinDrop n:n:n , |; lvLimite break"},
        {"equipCopyGift", "name!; funcparam! n ,; preId equipCopyGift"},
        {"collectCopyData", "id stage; Name!; ItemInfosText! item ,; LimitLevel break; PreLevel collectCopyData"},
        {"zldg_stage zls_stage", "stageName!; rate n:n ,; wave n:&stage_wave ,; mapPre!"},
        {"zldg_reward zls_reward", "item1 item:n:n? ,; item2 item:n:n? ,; item3 item:n:n? ,"},
        {"zldg_shop zls_shop", "id item; name!; rate n:n ,"},
        {"zldg_event", "haogan! n ,2; zldgitem item:eventTable; playerhp! n ,2; eventid eventTable"},
        {"zlsMap", "nextPoint n ,; randroom zls_stage ,"},
        {"zls_pass_reward", "item! item:n"},
        {"bmCopy",
         "monsterwave! n:&stage_wave , |; drop item:n ,; needLv break; yunxuJN fbshentong ,; yunxuXF fbxinfa ,; "
         "GJHPATTON n ,; GJdrop item:n ,; drop3 item:n:n ,; GJdrop2 item:n:n ,"},
        {"fbshentong", "id skillInfo; name!; cost1! n; cost2! n ,; entriesid1! entries; entriesid2! entries ,"},
        {"fbxinfa", "name!; fanwei! n ,; fanweishengji n , |; cost1! n; cost2 n ,; entriesid entries"},
        {"fbfapai", "name!; stage bmCopy; pinzhigailv! n ,; pinzhijiacheng! n ,"},
        {"fbqita", "name!; upgradeEffect n ,; cost1! n; cost2 n ,"},
        // Guild
        {"guildFormationShop", "Name!; effect_DEX!; effect_value! n ,"},
        {"guildLog", "LogMessage!; DisplayStyle!"},
        {"guildQuest", "stageid! stage; awards! item:n:n ,"},
    };
    // Each call returns the same list, built at the first one, and its pointers lead to string
    // literals, so callers needn't copy it. Where the id itself has a form, as "id item" of libao
    // and plant, the row shares its id with a row elsewhere: a new libao needs an item of the same
    // id. Links also run within a table, such as nextid of story and preTechid of techTree, so
    // whoever removes a row has to look for its id in the table's own columns as well as in the
    // others.
    return forms;
}
