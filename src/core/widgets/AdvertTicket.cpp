#include "core/widgets/ScreenKit.h"
#include "state/service/Adverts.h"
#include "state/service/Wallet.h"

namespace {

// The sign on a button that asks for an advert, or on the words about it: a film, or the voucher that a press will spend instead.
// Template: advertTicket.
struct AdvertTicket : Image {
    bool always = false;                               // whatever the words say that it lies on
    FIELDS_AFTER(Image, always)

    void made() override {
        Image::made();
        visibleIf([this] { return always || asksNow(); });
        shows([] { return Wallet::owned(kVoucher) > 0 ? "img_item_icon_7" : "badge:water:film-projector"; });
    }

    // Known by the word 广告, "advert"; where the words lack it, the template says `always`.
    bool asksNow() const {
        const Object& below = *object().parent();
        const Button* button = below.get<Button>();
        const Text* words = below.get<Text>();
        return (button ? button->label : words ? words->text : "").find("广告") != std::string::npos;
    }
};

const Registered<AdvertTicket> entry("AdvertTicket");

}  // namespace
