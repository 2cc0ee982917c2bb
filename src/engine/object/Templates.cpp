/*
 * Turns indented text into trees of objects in three stages. Reading stores one raw node per
 * template in a shared table, without asking whether its components or the templates it names
 * exist. When a template is first wanted, its "like" keys are worked in and the merged node
 * replaces the raw one, so later builds reuse it. Building walks that node twice: first it makes
 * the objects and components, then it fills the fields, which may refer to anything in the tree.
 * Making wakes the finished tree; checking destroys it unwoken and gathers the complaints.
 */
#include "engine/object/Templates.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/World.h"
#include "engine/ui/Area.h"
#include <filesystem>
#include <fstream>
#include <sstream>

// While this is null a layer key counts as not understood, so it must be set before templates with
// layers are made.
Layer (*Templates::layerNamed)(std::string_view) = nullptr;

namespace {

using Values = std::vector<std::pair<std::string, std::string>>;

struct Part {                          // a component
    std::string type;                  // its class's registered name
    Values values;
};
struct Node {
    std::string name, place;           // place: file:line
    // In the order of the text, which matters: build() applies them one after another, so offsets
    // can rest on a pivot set before.
    Values keys;
    std::vector<Part> parts;
    std::vector<Node> children;
};
struct Entry {                         // a template
    Node node;
    std::string bundle;
    bool resolved = false, resolving = false;  // its "like" keys: done; under way
};

Dict<std::string, Entry>& entries() {
    static Dict<std::string, Entry> entries;
    return entries;
}
List<std::string>* problems = nullptr;  // gathered by check()

// While check() runs, complaints go to its list and not to the log.
void complain(const std::string& place, const std::string& what) {
    if (problems) problems->add(place + ": " + what);
    else Log::once(Log::Level::Error, place + ": " + what);
}

// ---- Reading ----------------------------------------------------------------------------------------------------

struct Word {
    std::string key, value;            // value: what follows "="
    bool quoted = false;
};

// Splits `key=value key="two words" flag :` into its words.
std::vector<Word> wordsOf(std::string_view line, const std::string& place) {
    std::vector<Word> words;
    for (size_t i = 0; i < line.size();) {
        if (line[i] == ' ') { ++i; continue; }
        Word word;
        std::string* into = &word.key;
        for (; i < line.size() && line[i] != ' '; ++i) {
            // Only the first "=" outside quotes ends the key: a=b=c gives the key a and the value
            // b=c.
            if (line[i] == '=' && into == &word.key) { into = &word.value; continue; }
            if (line[i] != '"') { *into += line[i]; continue; }
            // Quotes don't end a word, they only let it hold blanks. The mark keeps a quoted ":"
            // from starting a component.
            word.quoted = true;
            for (++i; i < line.size() && line[i] != '"'; ++i) {
                // After a backslash, n becomes a line break and any other character stands for
                // itself, so a quote can be part of the text.
                if (line[i] != '\\' || i + 1 == line.size()) *into += line[i];
                else *into += line[++i] == 'n' ? '\n' : line[i];
            }
            if (i >= line.size()) {
                complain(place, "a quote is not closed");
                break;
            }
        }
        words.push_back(std::move(word));
    }
    return words;
}

// Sorts words by where they stand: num at=0,-32 : Text font=20 gives the name num, one key, and a
// part Text with one value.
Node nodeOf(std::string_view line, const std::string& place) {
    Node node;
    node.place = place;
    bool expectType = false, hasLike = false;
    for (Word& word : wordsOf(line, place)) {
        if (word.key == ":" && !word.quoted) expectType = true;
        else if (expectType) node.parts.push_back({word.key, {}}), expectType = false;
        else if (node.name.empty() && node.parts.empty()) node.name = word.key;
        else if (node.parts.empty() && word.key == "like" && std::exchange(hasLike, true)) complain(place, "a second like=" + word.value);
        else (node.parts.empty() ? node.keys : node.parts.back().values).emplace_back(word.key, word.value);
    }
    return node;
}

// ---- like -------------------------------------------------------------------------------------------------------

void set(Values& values, const std::string& key, const std::string& value) {
    for (auto& [known, old] : values)
        if (known == key) { old = value; return; }
    values.emplace_back(key, value);
}

// Lays what `by` says over a copy of the template that it is like. A child that both have stays like the template's own:
// a "like" of its own counts only for a new one.
void change(Node& base, const Node& by) {
    // Complaints about a changed node then name the line that changes it, not the template's own.
    base.place = by.place;
    for (const auto& [key, value] : by.keys)
        if (key != "like") set(base.keys, key, value);
    for (const Part& part : by.parts) {
        // Components are told apart by type alone: if the base has a Text, a Text here sets fields
        // of that one and never adds another.
        const auto known = std::find_if(base.parts.begin(), base.parts.end(), [&](const Part& p) { return p.type == part.type; });
        if (known == base.parts.end()) { base.parts.push_back(part); continue; }
        for (const auto& [key, value] : part.values) set(known->values, key, value);
    }
    for (const Node& child : by.children) {
        const auto known = std::find_if(base.children.begin(), base.children.end(), [&](const Node& n) { return n.name == child.name; });
        // A new child still carries its own "like"; resolve() works it in when it goes through the
        // merged node's children.
        if (known == base.children.end()) base.children.push_back(child);
        else change(*known, child);
    }
}

// The template of that name with every "like" worked in; null after a complaint. `asker`: who wants it, for the log.
const Node* resolved(const std::string& name, const std::string& asker);

void resolve(Node& node) {
    const auto like = std::find_if(node.keys.begin(), node.keys.end(), [](const auto& k) { return k.first == "like"; });
    if (like != node.keys.end()) {
        if (const Node* base = resolved(like->second, node.place)) {
            // A copy, since the template must stay as it is for others that are like it.
            Node merged = *base;
            merged.name = node.name;
            change(merged, node);
            node = std::move(merged);
        } else {
            // Left in, the key would reach setKey() and be reported again as not understood.
            node.keys.erase(like);
        }
    }
    // Children that came from the template are resolved already and have no "like" left, so a
    // second pass changes nothing in them.
    for (Node& child : node.children) resolve(child);
}

// The flags do the work once and stop circles. With A like=B and B like=A, asking for A marks it
// and goes on to B, which asks for A and is refused. B drops its "like", and A is then laid over
// B.
const Node* resolved(const std::string& name, const std::string& asker) {
    // This pointer is held across resolve() and handed out below, so nothing on that way may add
    // or remove entries.
    Entry* entry = entries().find(name);
    if (!entry || entry->resolving) {
        complain(asker, (entry ? "goes round in a circle: like=" : "there is no template ") + name);
        return nullptr;
    }
    if (!entry->resolved) {
        entry->resolving = true;
        resolve(entry->node);
        entry->resolving = false;
        entry->resolved = true;
    }
    return &entry->node;
}

// ---- Building ---------------------------------------------------------------------------------------------------

bool setAnchor(Area& area, std::string_view text) {
    if (float f[4]; std::sscanf(std::string(text).c_str(), "%f,%f,%f,%f", f, f + 1, f + 2, f + 3) == 4) {
        area.anchorLow = {f[0], f[1]};
        area.anchorHigh = {f[2], f[3]};
        return true;
    }
    // Words apply from left to right, and later ones overrule earlier ones on the same axis:
    // right+high gives low {1, 0} and high {1, 1}. With middle the anchor keeps what it had.
    for (const std::string& word : text::split(text, '+')) {
        if (word == "left") area.anchorLow.x = area.anchorHigh.x = 0;
        else if (word == "right") area.anchorLow.x = area.anchorHigh.x = 1;
        else if (word == "top") area.anchorLow.y = area.anchorHigh.y = 1;
        else if (word == "bottom") area.anchorLow.y = area.anchorHigh.y = 0;
        else if (word == "stretch") area.anchorLow = {0, 0}, area.anchorHigh = {1, 1};
        else if (word == "wide") area.anchorLow.x = 0, area.anchorHigh.x = 1;
        else if (word == "high") area.anchorLow.y = 0, area.anchorHigh.y = 1;
        else if (word != "middle") return false;
    }
    return true;
}

// False when the key is unknown, the value does not parse, or the key needs an area that the
// object lacks. The ", true" turns a call without a result into success.
bool setKey(Object& object, const std::string& key, const std::string& value) {
    Vec2 pair;
    float number = 0;
    if (key == "at" && object.area) return parseValue(value, object.area->position);
    if (key == "at") return parseValue(value, pair) && (object.setLocalPosition(pair), true);
    if (key == "size") return object.area && parseValue(value, object.area->size);
    if (key == "anchor") return object.area && setAnchor(*object.area, value);
    if (key == "pivot") return object.area && parseValue(value, object.area->pivot);
    if (key == "offsets") {
        float f[4];
        if (!object.area || std::sscanf(value.c_str(), "%f,%f,%f,%f", f, f + 1, f + 2, f + 3) != 4) return false;
        object.area->stretch(f[0], f[1], f[2], f[3]);
        return true;
    }
    if (key == "angle") return parseValue(value, number) && (object.setLocalAngle(number), true);
    if (key == "scale") return parseValue(value, pair) && (object.setLocalScale(pair), true);
    if (key == "depth") return parseValue(value, object.depth);
    if (key == "tag") return object.tag = value, true;
    if (bool hides = false; key == "hidden") return parseValue(value, hides) && (object.activate(!hides), true);
    if (key == "layer") {
        if (Templates::layerNamed) object.layer = Templates::layerNamed(value);
        return Templates::layerNamed != nullptr;
    }
    return false;
}

// "at" is missing here because it fits both kinds of object and so decides nothing.
bool onCanvas(const Node& node) {
    return std::any_of(node.keys.begin(), node.keys.end(), [](const auto& k) { return k.first == "size" || k.first == "pivot" || k.first == "anchor" || k.first == "offsets"; });
}

// Refers into the template table and the new tree, so such a list must not outlive buildTree().
struct Made {                          // a component, and where the template speaks of it
    Component& component;
    const Node& node;
    const Part& part;
};

// Makes the objects and components. What was made is noted for fill(), which needs the whole tree.
Object& build(const Node& node, Object* parent, std::vector<Made>& made) {
    Object& object = World::build(node.name, parent);
    // Must come before the keys: without an area, setKey() refuses size, anchor, pivot and
    // offsets, and takes "at" for a local position.
    if ((parent && parent->area) || onCanvas(node)) object.area = std::make_unique<Area>();
    for (const auto& [key, value] : node.keys) {
        bool fits = false;
        try { fits = setKey(object, key, value); } catch (const Failure&) {}  // an unknown layer
        if (!fits) complain(node.place, key + "=" + value + " of " + node.name + " is not understood");
    }
    for (const Part& part : node.parts) {
        ClassInfo* info = ClassInfo::named(part.type);
        // A component that can't be made is left out; the rest of the tree is still built.
        if (info && info->make) made.push_back({object.add(*info), node, part});
        else complain(node.place, "there is no component " + part.type);
    }
    for (const Node& child : node.children) build(child, &object, made);
    return object;
}

void fill(Object& root, const std::vector<Made>& made) {
    for (const auto& [component, node, part] : made) {
        FieldText text{root, component.object(), node.place, part.values, {}};
        if (component.type().fill) component.type().fill(component, text);
        // What is left in values after the fill is what the class did not take. For a class
        // without a fill that is everything the text gave.
        for (const auto& [key, value] : text.values) complain(node.place, component.type().name + " has no field " + key);
        if (problems)
            for (const std::string& field : text.unbound) complain(node.place, component.type().name + "." + field + " is bound to nothing");
    }
}

Object* buildTree(std::string_view name) {
    const Node* node = resolved(std::string(name), "make");
    if (!node) return nullptr;
    std::vector<Made> made;
    Object& tree = build(*node, nullptr, made);
    fill(tree, made);
    return &tree;
}

}  // namespace

void classes::badField(const FieldText& text, std::string_view field, std::string_view value) {
    complain(text.place, std::string(field) + "=" + std::string(value) + " does not fit");
}

void Templates::addText(std::string_view text, const std::string& file, const std::string& bundle) {
    // The path from the root to the last node read. Adding a child may move its siblings in
    // memory, but pointers to those are cut off before, so the ones kept here stay valid.
    std::vector<Node*> open;           // by depth
    Node root;
    int number = 0;
    const auto finish = [&] {
        if (open.empty()) return;
        // The later one wins and starts unresolved. Templates that have already merged the earlier
        // one keep their copy of it.
        if (has(root.name)) Log::error(root.place + ": the template " + root.name + " is written twice");
        Entry& entry = entries()[root.name];
        entry = {std::move(root), bundle, false, false};
        open.clear();
        root = {};
    };
    for (const std::string& line : text::split(text, '\n')) {
        ++number;
        const size_t indent = line.find_first_not_of(' ');
        if (indent == line.npos || line[indent] == '#') continue;
        const std::string place = file + ":" + std::to_string(number);
        // An odd blank is ignored: 5 blanks give depth 2.
        const size_t depth = indent / 2;
        // A line may go at most one level deeper than the last node: with only a root open the
        // size is 1, so depth 1 fits and 2 does not.
        if (depth > open.size()) {
            complain(place, "the line stands too far to the right; left out");
            continue;
        }
        Node node = nodeOf(std::string_view(line).substr(indent), place);
        if (depth == 0) {
            finish();
            root = std::move(node);
            open = {&root};
            continue;
        }
        // Cuts the path back to the parent: after depths 0, 1, 2 it holds three nodes, and a line
        // at depth 1 leaves just the root.
        open.resize(depth);
        open.back()->children.push_back(std::move(node));
        open.push_back(&open.back()->children.back());
    }
    // No further root line follows to close the last template.
    finish();
}

void Templates::addFolder(const std::string& folder, const std::string& bundle) {
    std::error_code failed;
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder, failed))
        if (file.path().extension() == ".txt") files.push_back(file.path());
    if (failed) return Log::error(folder + ": " + failed.message());
    // Directories are walked in no fixed order. Sorting settles which file wins when two write the
    // same template.
    std::sort(files.begin(), files.end());
    for (const auto& file : files) {
        std::ifstream in(file, std::ios::binary);
        std::stringstream text;
        text << in.rdbuf();
        addText(text.str(), file.filename().string(), bundle);
    }
}

void Templates::dropBundle(const std::string& bundle) {
    // names() returns a list of its own, so removing does not disturb a walk over the table.
    for (const std::string& name : names(bundle)) entries().remove(name);
}
void Templates::clear() { entries().clear(); }
bool Templates::has(std::string_view name) { return entries().has(std::string(name)); }

List<std::string> Templates::names(const std::string& bundle) {
    List<std::string> names;
    for (const auto& [name, entry] : entries())
        if (entry.bundle == bundle) names.add(name);
    return names;
}

Object* Templates::make(std::string_view name) {
    if (!has(name)) return Log::once(Log::Level::Error, "there is no template " + std::string(name)), nullptr;
    Object* tree = buildTree(name);
    if (tree) World::wake(*tree);
    return tree;
}

void Templates::wake(Object& made, Object* parent, Vec2 position) {
    // Placed before it is shown: a tree that stands nowhere is placed as if it stood in the scene.
    // On a canvas it keeps its template's place, unless another one is given.
    if (!made.area || position != Vec2{}) made.setLocalPosition(position);
    // With no parent yet, the position set above is the place in the scene. Moving afterwards with
    // Keep::World is meant to hold it there under the new parent.
    made.moveTo(parent, Object::Keep::World);
}

List<std::string> Templates::check() {
    List<std::string> found;
    problems = &found;
    for (const std::string& name : entries().keys()) {
        if (Object* tree = buildTree(name)) tree->destroy();
    }
    // It points to a local list, so it must be null again before this returns.
    problems = nullptr;
    World::free();
    return found;
}
