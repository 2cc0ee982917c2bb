#pragma once
#include "Accounts.h"
#include "Calendar.h"
#include <map>
#include <random>

using Form = std::map<std::string, std::string, std::less<>>;
Form readForm(std::string_view body);  // url-encoded; throws a Refusal when it is not, or no UTF-8

// One call of the game on its way through an endpoint. Fields are checked where they are read: what is missing, too long
// or no number refuses the call.
class Call {
public:
    explicit Call(const Form& form) : form(form), madeAt(momentOfTap()) {}

    bool has(std::string_view field) const { return form.contains(field); }
    const std::string& text(std::string_view field, size_t longest = 200) const;  // longest: bytes
    int whole(std::string_view field, int least, int greatest) const;
    const std::string& id(std::string_view field = "openid") const;  // of an account

    int64_t made() const { return madeAt; }  // when the player tapped, UTC seconds by the server's clock; 0: not known

    const Account& player(std::string_view field = "openid") const { return accounts.get(id(field)); }
    Account& changed(std::string_view field = "openid") const { return accounts.change(id(field)); }  // to be changed, and saved

private:
    int64_t momentOfTap() const;
    const Form& form;
    const int64_t madeAt;              // found out before a Late changes now()
};

// An answer for what is done once a day: late by a midnight, it still counts for the day on which the player asked.
template <std::string (*answer)(Call&)>
std::string onItsDay(Call& call) {
    const Late late(call.made());
    return answer(call);
}

struct Endpoint {
    const char* path;
    const char* type;                  // answers only calls whose field "type" has this value; "": all others of the path
    std::string (*answer)(Call&);
};

// A family's file ends with its table, which makes itself known:
//
//     const Endpoints endpoints{{"/DuiHuanMa.php", "", redeem}, ...};
struct Endpoints {
    Endpoints(std::initializer_list<Endpoint> family);
    static void check();               // throws when two have the same path and type
};

std::mt19937& chance();                // for draws and lots

std::string answer(std::string_view path, const Form& form);  // of the endpoint at that path; what it changed is saved by then
