#pragma once
#include "engine/base/Containers.h"

struct Item;

struct needCaiLiao {  // so many of an item, needed or held
    int ItemId = 0, Count = 0;

    needCaiLiao(int itemid = 0, int count = 0) : ItemId(itemid), Count(count) {}
    explicit needCaiLiao(std::string_view text);       // "item:count"; throws on anything else
};

// The bag of counted items. Every change saves it. A cost is "item:count,item:count"; an item named twice needs both.
namespace CaiLiaoCtrl {
int getCaiLiaoNum(int itemid);
int getCaiLiaoNum(int type, int value);                // of the first held item with that kind and value
void addCaiLiao(int itemid, int num);                  // alchemy materials only as far as there is room, unique items once
void bringHome(int itemid, int num);                   // all of it, also into a full bag: a find does not come again
int roomFor(int itemid);                               // how many more the bag takes; a shop asks before it sells
inline constexpr char kFull[] = "炼丹材料背包已满，请扩容";
std::string shortfallOf(const Dict<int, int>& refused);  // "灵芝少收3、凝露草少收6"
bool reduceCaiLiao(int itemid, int num);               // all or nothing, as the other three; false: nothing
bool reduceCaiLiao(const List<needCaiLiao>& cost);
bool reduceCaiLiao(const std::string& cost);
bool reduceCaiLiao(const Dict<int, int>& cost);
bool isEnough(int itemid, int count);
bool isEnough(const Dict<int, int>& cost);
bool isEnough(const std::string& cost);
int isEnoughNum(const std::string& cost);              // how many times the bag can pay it; 0 when it is free
List<needCaiLiao> getAllDanYao();                      // pills held
List<const Item*> getPiFuList(int heroId);             // skins held for a hero
bool getCaiLiaoGeZiIsEought(int needleft);             // room for so many of each base material
void clearCaiLiao();
}  // namespace CaiLiaoCtrl
