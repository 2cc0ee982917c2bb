#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

// Breaks the lines of the text beside it so that numbers stay whole: a short rest of one may stand out of its line, a
// longer one goes to the next line together with its beginning. No shipped template has one so far.
class TextTest : public Component {
public:
    Ref<Text> m_CompText;                              // the text; none given: the one beside it
    bool UseWrapCondition = true;                      // false: the text breaks its lines as usual
    int DiffNum = 2;                                   // longest rest that may stand out of its line, in characters

    void SetTextContent(std::string content);          // while hidden, its lines break as usual
    FIELDS(m_CompText, UseWrapCondition, DiffNum)
    void made() override;

private:
    Task breakLines();                                 // once the text has been laid out
    Task breaking;
};

// A character with its width; tags and line feeds have none.
struct MeasuredLetter {
    std::string_view bytes;
    char32_t code = 0;
    float width = 0;
};
// The letters as one text, with a line feed wherever a line has to end. lineWidth: in the unit of the letters' widths.
std::string brokenLines(const std::vector<MeasuredLetter>& letters, float lineWidth, int DiffNum);
