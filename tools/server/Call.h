#pragma once
#include "Saved.h"
#include <map>

// Ends a call with an HTTP error.
struct Refusal {
    int status;
    const char* reason;
};

using Form = std::map<std::string, std::string, std::less<>>;
Form readForm(std::string_view body);  // url-encoded; throws a Refusal when it is not, or no UTF-8

// One call of the game on its way through an endpoint. Fields are checked where they are read: what is missing, too long
// or no number refuses the call.
class Call {
public:
    Call(const Form& form, Saved& saved) : form(form), saved(saved) {}

    const std::string& text(std::string_view field, size_t longest = 200) const;
    int whole(std::string_view field, int least, int greatest) const;

    const Account& player(std::string_view field = "openid") const;  // as new when the server does not know it
    Account& changed(std::string_view field = "openid");             // to be saved before the answer goes out
    bool anyChange = false;

private:
    const std::string& id(std::string_view field) const;
    const Form& form;
    Saved& saved;
};

std::string answer(std::string_view path, const Form& form, Call& call);  // of the endpoint there
