/*
 * Shows the mails that serverMail holds, either as a list or as one letter over it, and sends the
 * player's claims and lottery draws to the server. The panel keeps no copy: the button, its words
 * and the mark follow serverMail.action(), and the open letter is the one in curReadingMail.
 * Replies to reading and claiming end in refreshList, which does nothing while a letter is open,
 * so backToList draws the list anew.
 */
#include "online/login/mailPanel.h"
#include "core/SceneHelper.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "engine/base/Text.h"
#include "online/web/Asking.h"
#include "online/web/Mail.h"
#include "state/service/Rewards.h"

const Registered<mailPanel> mailScreen("mailPanel");

// The beginning of a mail's text. Dots follow even where nothing is left out.
static std::string beginning(const std::string& body) {
    // Counted in characters, not bytes, so that the cut can't split a Chinese character: 50 of
    // them take 150 bytes in UTF-8.
    constexpr int kCharacters = 50;
    size_t at = 0;
    for (int i = 0; i < kCharacters && at < body.size(); ++i) text::next(body, at);
    return text::replaced(body.substr(0, at), "\n", " ") + "...";
}

void mailPanel::made() {
    btnClose->onTap([this] { oneMailPanel->active() ? backToList() : object().activate(false); });
    btnDoing->visibleIf([] { return serverMail.action() != ServerMail::Action::None; });
    // During Wait the button stays visible but can't be pressed, so a second tap sends nothing.
    btnDoing->onTap([this] { act(); }).pressableIf([] { return serverMail.action() != ServerMail::Action::Wait; });
    // Gifts with no action left have been claimed; a letter that never had any gets no mark.
    taken->visibleIf([] { return serverMail.action() == ServerMail::Action::None && !serverMail.gifts().empty(); });
    word->shows([] {
        using enum ServerMail::Action;
        switch (serverMail.action()) {
            case Claim: return std::string("领取附件");
            case Lottery: return std::string("参与抽奖");
            case Wait: return std::string("等候服务器……");
            default: return std::string("点击关闭");
        }
    });
}

void mailPanel::shown() {
    oneMailPanel->activate(false);
    stale->activate(false);
    showList();                                        // the mails that the server told last
    // Must follow showList, which writes its own words here.
    none->find("words")->need<Text>().set("正在收取邮件……");
    askUntilHeard(*this, "mails", [this](const WebAction& heard) {
        // `heard` runs only once the server was reached; until then askUntilHeard keeps asking.
        // Its reply is empty because the mails already lie in serverMail.
        serverMail.GetMailData(*this, [heard] { if (serverMail.reached) heard({}); });
    }, [this](const std::string&) { stale->activate(false), refreshList(); }, [this] {
        // With no older mails to show, `none` tells of the bad line instead.
        stale->activate(!serverMail.mailDataDictionary.empty());
        refreshList();
    });
}

void mailPanel::refreshList() {
    if (!oneMailPanel->active()) showList();
}

void mailPanel::backToList() {
    oneMailPanel->activate(false);
    showList();
}

void mailPanel::showList() {
    // Gifts that come while a letter is open are told here once he goes back.
    if (const std::string goods = serverMail.takeUnheardGifts(); !goods.empty()) showGetItem(goods);
    constexpr Colour kRead{1, 1, 1, 0.45f};            // steps back behind those that wait
    Helper::RemoveAllChildrenPool(*listContent);
    none->activate(serverMail.mailDataDictionary.empty());
    // An empty list proves an empty mailbox only if the server was reached.
    none->find("words")->need<Text>().set(serverMail.reached ? "暂无邮件" : "山路不通，邮件还没送到");
    for (const auto& [id, mail] : serverMail.mailDataDictionary) {
        Object* cell = Helper::addPrefabitem("mailPrefab", *listContent);
        if (!cell) return;
        cell->rename("mail" + id);
        cell->find("title")->need<Text>().set(mail.emailTitle);
        cell->find("content")->need<Text>().set(beginning(mail.emailBody));
        Image& letter = cell->find("ImageReaded")->need<Image>();
        letter.setPicture(serverMail.isReaded(id) ? "icon:envelope:1" : "icon:envelope:5");
        letter.tint = serverMail.isReaded(id) ? kRead : Colour{1, 1, 1, 1};
        cell->find("ImageGot")->activate(!mail.gifts.empty());
        cell->find("ImageGot")->need<Image>().setPicture(serverMail.giftsWait(id) ? "img_item_icon_99001" : "img_qiandao_yilingqu");
        cell->findBelow("mark")->activate(serverMail.waits(id));
        // The id is copied, as the button outlives this loop.
        cell->find("background")->need<Button>().onTap([this, id = id] {
            // Set first, since changeToOneMailPage looks the mail up by it.
            serverMail.curReadingMail = id;
            changeToOneMailPage();                     // the mail's words are here already; the server only marks it as read
            serverMail.addReadedMail(*this, [this] { refreshList(); });
        });
    }
}

void mailPanel::changeToOneMailPage() {
    const MailData* mail = serverMail.mailDataDictionary.find(serverMail.curReadingMail);
    if (!mail) return;
    txtTitle->set(mail->emailTitle);
    txtContent->set(mail->emailBody);
    Helper::RemoveAllChildrenPool(*listAwardsContent);
    // Asked of serverMail, not of the mail, so that a redraw after the lottery shows the drawn
    // prize.
    for (const auto& [item, count] : serverMail.gifts())
        Helper::addPrefabitem("itemRander", *listAwardsContent)->need<itemRander>().init(item, count);
    oneMailPanel->activate(true);
}

void mailPanel::act() {
    switch (serverMail.action()) {
        case ServerMail::Action::Claim:
            return whenRoomFor(serverMail.gifts(), [this] { serverMail.addAwardedMark(*this, [this] { refreshList(); }); });
        case ServerMail::Action::Lottery:              // of all its prizes the letter then shows the one that he drew
            // The reply may come after he has gone back to the list.
            return serverMail.SendLotteryRequest(*this, [this] { oneMailPanel->active() ? changeToOneMailPage() : showList(); });
        case ServerMail::Action::Close: return backToList();
        case ServerMail::Action::None:
        case ServerMail::Action::Wait: return;
    }
}
