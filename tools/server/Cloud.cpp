#include "Calendar.h"
#include "Call.h"
#include "state/records/npcData.h"

// Cloud saves: the player and his cave.

namespace {

constexpr size_t kLargestSave = 8 << 20;

std::string cloudInfo(Call& call) {
    const Account& player = call.player();
    return player.cloudTime ? std::to_string(player.cloudTime) + "-" + std::to_string(player.lv) : "no_info_data";
}

// Half a save must never take the place of a whole one.
const std::string& wholeSave(Call& call, bool orNull, std::string_view field = "data") {
    const std::string& data = call.text(field, kLargestSave);
    try {
        const JsonText json = JsonText::parse(data, "data");
        if (json.root().kind() == JsonNode::Kind::Object || (orNull && json.root().isNull())) return data;
    } catch (const Failure&) {
    }
    throw Refusal{400, "no save"};
}

std::string saveCloud(Call& call) {
    Account& player = call.changed();
    player.name = call.text("name");
    player.lv = call.whole("lv", 0, 1000);
    player.cloudTime = now();
    player.cloud.store(wholeSave(call, false));
    return "success";
}

std::string loadCloud(Call& call) { return call.player().cloudTime ? call.player().cloud.load() : "no_info_data"; }

std::string saveCave(Call& call) {
    const std::string& data = wholeSave(call, true);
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
