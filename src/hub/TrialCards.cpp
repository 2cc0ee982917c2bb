/*
 * Sends trial disciples away by the server's time: end() asks for it if there are any, and an
 * answer that holds a date goes on to dismiss(), which takes out those whose time is up, then
 * saves and uploads.
 */
#include "hub/TrialCards.h"
#include "core/widgets/Dialogs.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "sect/disciples/npcCtrl.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/CloudUpload.h"

static void dismiss(DateTime now) {                    // the server's
    List<Shared<npcInfo>>& disciples = game.NPCData.listNpcDongFu;
    // A copy, as remove() below changes the list; it also keeps each disciple alive until the name
    // is told.
    const List<Shared<npcInfo>> all = disciples;
    for (const Shared<npcInfo>& one : all)
        if (one->isInspectCard && one->InspectCardEndTime.date <= now) {
            npcCtrl::popInRealDongFu(*one);            // out of the cave
            disciples.remove(one);
            showTipsUntilRead(one->name + "同行期满，已告辞离去");
        }
    saveNpcData(true);
    autoSaveClound();
}

void TrialCards::end(Component& asker) {
    const auto& disciples = game.NPCData.listNpcDongFu;
    if (std::none_of(disciples.begin(), disciples.end(), [](const Shared<npcInfo>& one) { return one->isInspectCard; })) return;
    MyWebRequest::serverTime(asker, [](const std::string& reply) {
        if (const auto now = reply::date(reply)) dismiss(*now);
    });
}
