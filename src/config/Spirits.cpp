#include "config/Spirits.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, qiLing> SD::qiLingDic;
Dict<int, qiLingRand> SD::qiLingRandDic;
Dict<int, qiLingAttr> SD::qiLingAttr_dic;
Dict<int, QLSkin> SD::QLSkin_dic;

List<Table> spiritsTables() {
    return {
        table("qiLing", SD::qiLingDic, &qiLing::Init),
        table("qiLingRand", SD::qiLingRandDic),
        table("QiLingAttr", SD::qiLingAttr_dic, &qiLingAttr::Init),
        table("QLSkin", SD::QLSkin_dic, &QLSkin::Init),
    };
}

void qiLing::Init() {
    const auto floats = [](std::string_view packed) {
        List<float> all;
        for (const std::string& value : text::split(packed, ',')) all.add(float(Helper::numberOf(value)));
        return all;
    };
    LbaseValue = parsed("baseValue", baseValue, floats);
    Lbaselvup1 = parsed("baselvup1", baselvup1, floats);
    Lbaselvup2 = parsed("baselvup2", baselvup2, floats);
    Lbaselvup3 = parsed("baselvup3", baselvup3, floats);
}

float qiLing::value(int index, int lv) const {
    if (index == 1 && basetype <= 2) return 0;         // only spirits that raise both have a second value
    float sum = LbaseValue[index];                     // floats round: the order of the sums is part of the value
    for (int level = 71; level <= lv; ++level) sum += Lbaselvup3[index];
    for (int level = 51; level <= std::min(lv, 70); ++level) sum += Lbaselvup2[index];
    for (int level = 2; level <= std::min(lv, 50); ++level) sum += Lbaselvup1[index];
    return sum;
}

void qiLingAttr::Init() { dicXianDing = parsed("xiandingid", xiandingid, Helper::getSplitDictionary); }

List<int> qiLingAttr::valuesAt(int maxlv) const {
    // The cap rises by tens; `tpup` begins with that of 20.
    return Helper::getSplitArray(maxlv <= 10 ? value : text::split(tpup, '_')[maxlv / 10 - 2]);
}

void QLSkin::Init() {
    dicStoryId.clear();
    for (const std::string& course : text::split(storyid, '_')) {
        if (dicStoryId.has(course)) throw Failure("storyid: " + course + " stands there twice");
        dicStoryId.set(course, 1);
    }
}

// The account and the number of calls settle the share, and chance alone which of the share's three spirits comes.
int callSpirit(int times) {
    const List<std::string> shares = text::split(SD::qiLingRandDic.at(1).gl, ',');
    int left = Global::RDInt2(1, 100, times);          // 1 to 99: the last share has one roll less than its weight
    // A share is "weight:spirit:spirit:spirit".
    const auto spiritOf = [](const std::string& share) { return Helper::wholeOf(text::split(share, ':')[Global::RDInt(1, 3)]); };
    for (const std::string& share : shares)
        if ((left -= Helper::wholeOf(text::split(share, ':')[0])) <= 0) return spiritOf(share);
    return spiritOf(shares[0]);                        // also what the shares leave of the hundred
}

const QLSkin* skinAfter(const List<int>& stories) {
    std::string course;
    for (const int story : stories) Helper::append(course, std::to_string(story));
    for (const auto& [id, skin] : SD::QLSkin_dic)
        if (skin.dicStoryId.has(course)) return &skin;
    return nullptr;
}
