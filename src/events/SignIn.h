#pragma once
#include "engine/ui/Controls.h"

// One day of a sign-in table: which, and what it brings.
class SignInDay : public Component {
public:
    Ref<Text> txtDay;
    Ref<Object> listContent, mark;                     // its goods; "claimed"

    void Init(const std::string& words, std::string_view reward);

    static void fields(auto& self, auto&& field) {
        field("txtDay", self.txtDay);
        field("listContent", self.listContent);
        field("mark", self.mark);
    }
};

// The first five days.
class QianDaoPanel : public Component {
public:
    Ref<Object> days;
    Ref<Button> btnQianDao, btnCloseAll;

    static void fields(auto& self, auto&& field) {
        field("days", self.days);
        field("btnQianDao", self.btnQianDao);
        field("btnCloseAll", self.btnCloseAll);
    }
    void made() override;
    void shown() override;

private:
    void signIn();
};

// Every day after them.
class QianDaoMonthPanel : public Component {
public:
    Ref<Object> listContent;
    Ref<Button> btnQianDao, btnClose;
    Ref<Text> txtMoney, txtWaPian, txtLingShi;

    static void fields(auto& self, auto&& field) {
        field("listContent", self.listContent);
        field("btnQianDao", self.btnQianDao);
        field("btnClose", self.btnClose);
        field("txtMoney", self.txtMoney);
        field("txtWaPian", self.txtWaPian);
        field("txtLingShi", self.txtLingShi);
    }
    void made() override;
    void shown() override;

private:
    void signIn();
};

void openSignIn();                     // the one that is due today; none: nothing
int monthDay(int signIns);             // the day of the table that so many sign-ins have reached
