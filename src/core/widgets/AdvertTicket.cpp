#include "core/widgets/ScreenKit.h"
#include "state/service/Adverts.h"
#include "state/service/Wallet.h"

namespace {

// On a button that asks for an advert, or on the words about it: a press will spend a voucher instead. Template: advertTicket.
struct AdvertTicket : Image {
    bool always = false;                               // whatever the words below it say
    FIELDS_AFTER(Image, always)

    void made() override {
        Image::made();
        visibleIf([this] { return Wallet::owned(kVoucher) > 0 && (always || asksNow()); });
    }

    bool asksNow() const {
        const Object& below = *object().parent();
        const Button* button = below.get<Button>();
        const Text* words = below.get<Text>();
        return (button ? button->label : words ? words->text : "").find("广告") != std::string::npos;
    }
};

const Registered<AdvertTicket> entry("AdvertTicket");

}  // namespace
