#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include <functional>

// Dialogues and the world map of the stories.

constexpr std::string_view kNarration = "::";  // in `righthero`: the words tell of the disciple, whose portrait has no name plate

// Dialogue steps; QLstory: those of the spirits. insertStroyID, deletestoryid, npcNextneed, saveToDB and saveToQL count only in
// conversations (talkPanelNPC), not in the talks of eventTable.
struct story {
    int id = 0;                       // step id; no id is in both tables
    std::string pic;                  // illustration shown with the text; empty: none
    std::string lefthero, righthero;  // portraits: picture:name:dim (1 = dim)
    std::string desc;                 // the text; %t = the disciple's name
    int nextid = 0;                   // next step; 0 ends the talk
    std::string giveitem, useitem;    // items given and taken on the tap
    std::string select;               // choices joined by |
    std::string npcnextid;            // the step after each choice, joined by |; empty or 0: the talk ends
    std::string insertStroyID;        // story that each choice marks as completed, joined by |; 0 none
    std::string deletestoryid;        // stories that count as completed no more, joined by ,
    std::string npcNextneed;          // story that must be completed for each choice to show, joined by |; 0 none
    int saveToDB = 0;                 // 1: the step's id counts as a completed story
    int fight = 0;                    // 1: a fight begins
    int fightStage = 0;               // its stage
    int gethaogan = 0;                // times 5 or 6, by chance: favour that the disciple gains; below 0: loses
    std::string dggiveitem;           // items for the room dungeon
    int dguseitem = 0;                // room dungeon: item used
    int enemyhp = 0;                  // room dungeon: percent of hit points that the enemy lacks
    int playerhp = 0;                 // percent of hit points given or, below 0, taken
    int steal = 0;                    // room dungeon: percent of the finds that the disciple takes
    int join = 0;                     // 1: room dungeon: the disciple joins
    int gonextstage = 0;              // 1: room dungeon: on to the next room
    int nextevent = 0;                // room dungeon: the dialogue in which a disciple who joined takes leave
    int die = 0;                      // 1: room dungeon: the run ends
    int saveToQL = 0;                 // 1: the spirit remembers the step as told
    FIELDS(id, pic, lefthero, righthero, desc, nextid, giveitem, useitem, select, npcnextid, insertStroyID, deletestoryid, npcNextneed,
           saveToDB, fight, fightStage, gethaogan, dggiveitem, dguseitem, enemyhp, playerhp, steal, join, gonextstage, nextevent, die,
           saveToQL)
};

struct eventTable {  // dialogues that the game starts
    int id = 0;            // event id
    int startStoryid = 0;  // first step
    int noskip = 0;        // 1: can't be skipped
    int dontsave = 0;      // 1: is not remembered as seen
    FIELDS(id, startStoryid, noskip, dontsave)
};

struct storyResource {  // places on the world map
    int id = 0;                        // place id
    int mapid = 0;                     // its map
    std::string name, taskname, desc;  // unused
    std::string gotoStoryid;           // stories that may happen here, joined by |; the first whose conditions hold is told
    std::string agreeStoryId;          // for each of them, joined by |: stories to complete first; a:b any, a&b all, 0 none
    std::string avoidStoryId;          // for each of them, joined by |: stories that end it once one is completed; a:b, 0 none
    int isentermap = 0;                // 1: opens a small map
    std::string xy;                    // cell x-y; empty: not placed
    double size = 0;                   // scale of the marker; 0 as it is
    std::string png;
    std::string rewards;               // unused
    std::string nextpoint;             // for each of them, joined by |: title of its task
    std::string tasklevel;             // for each of them, joined by |: 1 main task, 2 side task
    int isRoadPoint = 0;               // unused
    FIELDS(id, mapid, name, taskname, desc, gotoStoryid, agreeStoryId, avoidStoryId, isentermap, xy, size, png, rewards, nextpoint,
           tasklevel, isRoadPoint)

    // The story that the place leads to now; 0 for none. `complete` tells whether a story is completed.
    int currentStory(const std::function<bool(int story)>& complete) const;
    int taskLevel(int story) const;    // 1 main task, 2 side task, 0 neither
    std::string taskTitle(int story) const;  // of a story above 0
};

struct storySonMap {  // small maps
    int id = 0;        // the place that opens it
    std::string name;  // unused
    std::string pai;   // places on it, joined by ,
    FIELDS(id, name, pai)
};

struct StoryPoint {  // points to go back to in the story
    int id = 0;                // node id; 1 is the root
    std::string storyPoint;    // its name
    std::string endstory;      // stories, each of which lights it
    std::string gobackto;      // stories that are completed after going back to it
    std::string savestoryids;  // of the root: stories that going back to any point first makes uncompleted
    int canGoBack = 0;         // 1: one can go back to it
    int chapterRoot = 0;       // unused
    int gotoresource = 0;      // place where the hero then stands
    std::string des;           // text
    FIELDS(id, storyPoint, endstory, gobackto, savestoryids, canGoBack, chapterRoot, gotoresource, des)
};

struct juqingreward {  // presents for lit points
    int id = 0;              // present id
    std::string name;        // unused
    std::string desc;        // text
    int type = 0, loop = 0;  // unused
    int value = 0;           // lit points needed
    std::string reward;      // the present
    std::string need, sort;  // unused
    FIELDS(id, name, desc, type, loop, value, reward, need, sort)
};

struct mapFog {  // fog over the world map
    int id = 0;            // number of the fog on the map, from 1
    int mapid = 0;         // unused
    std::string storyid;   // stories, each of which lifts the fog, or brings it where it is not there at first
    int hideFogIndex = 0;  // unused
    int defaultShow = 0;   // 1: there at first
    FIELDS(id, mapid, storyid, hideFogIndex, defaultShow)

    List<int> storyIds;

    void Init();
};

struct mapRoadPoint {  // places that a story reveals
    int id = 0;
    int mapid = 0;                // unused
    int storyid = 0;              // the story
    std::string StoryResrouceID;  // the places
    FIELDS(id, mapid, storyid, StoryResrouceID)

    List<int> StoryResrouceIDs;

    void Init();
};

struct paiZiResrource {  // places whose picture changes
    int id = 0;                 // the place
    int mapid = 0;              // unused
    std::string ChangePicture;  // new picture
    std::string storyid;        // stories, each of which changes it
    FIELDS(id, mapid, ChangePicture, storyid)

    List<int> storyids;

    void Init();
};

namespace SD {
extern Dict<int, story> story_dic;
extern Dict<int, story> QLstory_dic;
extern Dict<int, eventTable> eventTable_dic;
extern Dict<int, storyResource> storyResource_Dic;
extern Dict<int, storySonMap> storySonMap_Dic;
extern Dict<int, StoryPoint> storyPoint_Dic;
extern Dict<int, juqingreward> juqingreward_Dic;
extern Dict<int, mapFog> mapFog_Dic;
extern Dict<int, mapRoadPoint> mapRoadPoint_Dic;
extern Dict<int, paiZiResrource> paiZiResrource_Dic;
}
