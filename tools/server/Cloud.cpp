#include "Calendar.h"
#include "Call.h"
#include "engine/data/FieldList.h"
#include "state/records/npcData.h"

// Cloud saves: the player and his cave.

namespace {

constexpr size_t kLargestSave = 8 << 20;               // bytes

std::string cloudInfo(Call& call) {
    const Account& player = call.player();
    return player.cloudTime ? std::to_string(player.cloudTime) + "-" + std::to_string(player.lv) : "no_info_data";
}

// Half a save must never take the place of a whole one. orNull: the game may say that it has none.
const std::string& wholeSave(Call& call, bool orNull, std::string_view field = "data") {
    const std::string& data = call.text(field, kLargestSave);
    try {
        const JsonText json = JsonText::parse(data, "data");
        if (json.root().kind() == JsonNode::Kind::Object || (orNull && json.root().isNull())) return data;
    } catch (const Failure&) {
    }
    throw Refusal{400, "no save"};
}

// The player, until the cave of the same mark has come: one without the other would lose or double what moved between them.
struct HalfSave {
    std::string mark, name;
    int lv = 0;
    FiledJson player;
    FIELDS(mark, name, lv, player)
};
Records<HalfSave> halves("halfSaves", 1000);

void keep(Call& call) {
    HalfSave& half = halves.change(call.id());
    Account& player = call.changed();
    player.name = half.name;
    player.lv = half.lv;
    player.cloudTime = now();
    player.cloud.take(half.player);
    halves.remove(call.id());
}

std::string saveCloud(Call& call) {
    HalfSave& half = halves.change(call.id());
    half.name = call.text("name");
    half.lv = call.whole("lv", 0, 1000);
    half.player.store(wholeSave(call, false));
    if (call.has("mark")) half.mark = call.text("mark");
    else keep(call);                                   // earlier games mark nothing
    return "success";
}

std::string loadCloud(Call& call) { return call.player().cloudTime ? call.player().cloud.load() : "no_info_data"; }

std::string saveCave(Call& call) {
    const std::string& data = wholeSave(call, true);
    if (call.has("mark")) {
        const HalfSave* half = halves.find(call.id());
        if (!half || half->mark != call.text("mark")) refuse("outdated");
        keep(call);
    }
    call.changed().cave.store(data == "null" ? "" : data);
    return "success";
}

std::string loadCave(Call& call) { return call.player().cave.empty() ? "no_dongfu_data" : call.player().cave.load(); }

// One record by itself; the game sends only its disciples so, and never asks for them.
std::string saveRecord(Call& call) {
    if (call.text("whatis") != npcData::saveString) throw Refusal{400, "no such record"};
    call.changed().disciples.store(wholeSave(call, false, "whatdata"));
    return "success";
}

const Endpoints endpoints{
    {"/getSaveinfo.php", "", cloudInfo},
    {"/saveinfo.php", "", saveCloud},
    {"/loadinfo.php", "", loadCloud},
    {"/dongfu/saveDongFuinfo.php", "", saveCave},
    {"/dongfu/loadDongFuinfo.php", "", loadCave},
    {"/saveinfo_ZANGSHUJU.php", "", saveRecord},
};

}  // namespace
