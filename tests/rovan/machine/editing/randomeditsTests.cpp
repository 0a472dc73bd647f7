/*
 * Makes random edits to sample machines and keeps a plain model of what each edit ought to do.
 * RandomEditor changes the real machine through the tree and its PlainMachine by simple map
 * operations, and both are written as sets of lines and compared after each edit. At the end the
 * machine is saved and loaded again, and the copy must have the same lines, run a job with the
 * same events and place its objects alike. The model is read from the machine once, at the start,
 * so later differences come from the edits.
 */
#include "EditedTree.h"

#include <rovan/shell/core/Scope.h>

#include <cadcam/values/matrices.h>

#include <misc/core/numbertext.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <random>
#include <set>

namespace
{

using namespace tests;
using misc::vxstring;
using Node = vxRovanMDefNode;
using Type = Node::NodeType;

/// A number as text that doesn't depend on what files and conversions round away.
std::string Write(double number)
{
    // Adding 0.0 turns a negative zero into a plain one: -0.0001 is rounded to -0.0 and would
    // otherwise be written with a minus sign, and so differ from 0.
    const double rounded = std::round(number * 1000) / 1000 + 0.0;
    return misc::ToString(rounded, 3).ToAscii() + " ";
}

std::string Write(const Node::Point& point)
{
    return Write(point.x) + Write(point.y) + Write(point.z);
}

std::string Write(const Node::Matrix& matrix)
{
    std::string text;
    for (std::size_t index = 0; index < 12; ++index)
        text += Write(matrix[index]);
    return text;
}

std::string WriteColor(std::uint32_t color)
{
    return std::to_string(color) + " ";
}

/// What a record of an object says that is saved with the machine. Nothing of it depends on how the object is shown.
std::string Describe(const Node& node)
{
    const std::string surface = "surface " + Write(node.InitialTransparency) + Write(node.Reflectivity);
    // Randomize sets nearly all fields whatever the type, so only those that the type really keeps
    // may be written. Otherwise an edit of, say, the axis direction of a fixture would count as a
    // difference.
    switch (node.Type)
    {
    case Node::RotationalAxis:
    case Node::TranslationalAxis:
        // The centre is written for rotational axes only. Kind 1 adds the step, kind 2 the list of
        // values, and with other kinds neither is written.
        return "axis " + Write(node.AxisDirection) +
               (node.Type == Node::RotationalAxis ? "about " + Write(node.RotationCenter) : "") + "limits " +
               Write(node.MinValue) + Write(node.MaxValue) + "start " + Write(node.InitialValue) +
               (node.DiscreteKind == 1   ? "step " + Write(node.DiscreteStep)
                : node.DiscreteKind == 2 ? "values " + node.DiscreteValues.ToAscii() + " "
                                         : "") +
               (node.ShowSlider ? "slider" : "");
    case Node::CoordinateTransform:
    case Node::MountAdapter:
        return "transform " + Write(node.Transform);
    case Node::RevolvingSet:
        return std::string(node.IsWorkpieceSpindle ? "workpiece" : "tool") + (node.ReverseSpindle ? " reverse" : "");
    case Node::Tool:
        return "tool " + WriteColor(node.CuttingColor) + WriteColor(node.NonCuttingColor) +
               WriteColor(node.ArborColor) + WriteColor(node.HolderColor) + Write(node.InitialTransparency);
    case Node::Toolpath:
        return "toolpath";
    default:
        // A part whose file couldn't be found is still part of the machine, as "empty".
        return "part " + WriteColor(node.Color) + surface + (node.HasTriangles ? "solid " : "empty ") +
               node.AssociatedHeadName.ToAscii();
    }
}

/// The machine as plain lists: what the edits ought to have made of it.
struct PlainMachine
{
    struct Object
    {
        // The name of the object that this one hangs on, in the same tree. It is empty at the top.
        vxstring parent;
        Node data;
    };
    using Objects = std::map<vxstring, Object>;
    struct Check
    {
        std::vector<vxstring> first;
        std::vector<vxstring> second;
    };

    Objects objects;
    // Each magazine has a tree of its own, so the same name may stand in several of them and in
    // the machine's own tree.
    std::map<vxstring, Objects> magazines;
    std::map<vxstring, Check> checks;
    vxstring name;

    [[nodiscard]] bool IsBelow(const Objects& tree, vxstring object, const vxstring& top) const
    {
        // Climbs from parent to parent, and an object counts as below itself. Each parent must
        // still be in the tree, or at() throws.
        for (; !object.empty(); object = tree.at(object).parent)
            if (object == top)
                return true;
        return false;
    }

    void Remove(Objects& tree, const vxstring& top)
    {
        // The names are collected before anything is erased. If a parent were erased first,
        // IsBelow would fail on its children, as their way up would be cut.
        std::set<vxstring> gone;
        for (const auto& [object, entry] : tree)
            if (IsBelow(tree, object, top))
                gone.insert(object);
        for (const vxstring& object : gone)
            tree.erase(object);
        // Heads that have just gone must no longer be named by other parts. The checks keep such
        // names on purpose; Write leaves them out when it tells what is saved.
        for (auto& [object, entry] : objects)
            if (!objects.contains(entry.data.AssociatedHeadName))
                entry.data.AssociatedHeadName = {};
    }

    void Rename(Objects& tree, const vxstring& from, const vxstring& to)
    {
        // The entry is taken out, given its new key and put back. The old name must exist, and the
        // new one must be free, or the insertion would drop the entry.
        auto entry = tree.extract(from);
        entry.key() = to;
        entry.mapped().data.Name = to;
        tree.insert(std::move(entry));
        for (auto& [object, other] : tree)
        {
            if (other.parent == from)
                other.parent = to;
            if (other.data.AssociatedHeadName == from)
                other.data.AssociatedHeadName = to;
        }
        // Checks name objects of the machine's own tree, so renaming a namesake in a magazine must
        // not touch them.
        if (&tree == &objects)
            for (auto& [check, groups] : checks)
                for (std::vector<vxstring>* const group : {&groups.first, &groups.second})
                    std::ranges::replace(*group, from, to);
    }

    /// One line for each thing. What is saved differs from what is there: groups lose the names of objects that have
    /// gone, and checks without names on both sides go, too.
    [[nodiscard]] std::set<std::string> Write(bool asSaved) const
    {
        // A set makes the result independent of the order in which parts were added or read.
        std::set<std::string> lines = {"machine " + name.ToAscii()};
        const auto add = [&](const Objects& tree, const std::string& owner)
        {
            for (const auto& [object, entry] : tree)
                lines.insert(owner + "/" + entry.parent.ToAscii() + "/" + object.ToAscii() + ": " +
                             Describe(entry.data));
        };
        add(objects, "");
        for (const auto& [magazine, tree] : magazines)
        {
            lines.insert("magazine " + magazine.ToAscii());
            add(tree, magazine.ToAscii());
        }
        // Taken by value, because names are erased from the groups below while the model itself
        // has to stay as it is.
        for (auto [check, groups] : checks)
        {
            std::string line = "check " + check.ToAscii() + ":";
            for (std::vector<vxstring>* const group : {&groups.first, &groups.second})
            {
                if (asSaved)
                    std::erase_if(*group, [&](const vxstring& object) { return !objects.contains(object); });
                for (const vxstring& object : *group)
                    line += " " + object.ToAscii();
                line += " |";
            }
            // Say a check has "a b" against "c", and c has gone. A host still sees "a b | c |",
            // but the saved machine has an empty second group, so there the line is left out
            // altogether.
            if (!asSaved || (!groups.first.empty() && !groups.second.empty()))
                lines.insert(line);
        }
        return lines;
    }
};

/// The lines that only one of them has.
std::string Compare(const std::set<std::string>& machine, const std::set<std::string>& plain)
{
    // An empty text means that both sets agree, so the tests compare the result with "". Otherwise
    // it lists first what only the machine has and then what only the model has.
    std::string text;
    for (const std::string& line : machine)
        if (!plain.contains(line))
            text += "  is       " + line + "\n";
    for (const std::string& line : plain)
        if (!machine.contains(line))
            text += "  ought to " + line + "\n";
    return text;
}

/// What hosts see.
PlainMachine ReadPlainly(EditedTree& edited)
{
    PlainMachine machine;
    machine.name = edited.Read({}, Node::Machine).MachineName;
    // A std::function, so that the lambda can call itself. It carries the tree to fill and the
    // parent's name down through the levels.
    const std::function<void(PlainMachine::Objects&, const Node&, const vxstring&)> read =
        [&](PlainMachine::Objects& objects, const Node& node, const vxstring& parent)
    {
        for (const Node& child : edited.GetChildren(node))
            if (child.Type == Node::CollisionCheck)
                machine.checks[child.Name] = {child.CollisionGroup1, child.CollisionGroup2};
            else if (child.Type == Node::SubDefinitions || child.Type == Node::SubDefinition)
                read(child.Type == Node::SubDefinitions ? objects : machine.magazines[child.Name], child, {});
            else
            {
                objects[child.Name] = {parent, child};
                read(objects, child, child.Name);
            }
    };
    read(machine.objects, {}, {});
    return machine;
}

/// Edits a machine at random, and a plain one in the same way.
class RandomEditor
{
public:
    /// @param addsTools not where wires are cut with: the first tool beside a head is the wire, and files don't keep
    /// the order in which parts were added
    RandomEditor(EditedTree& edited, bool addsTools, unsigned seed)
        : plain(ReadPlainly(edited)), m_edited(edited), m_addsTools(addsTools), m_random(seed)
    {
    }

    /// @returns what it did
    std::string Edit()
    {
        // Of ten edits, three add something on average and one removes something. Since one
        // removal can take a whole branch with it, this keeps the machine from running empty.
        switch (Pick(10))
        {
        case 0:
        case 1:
        case 2:
            return Add();
        case 3:
            return Remove();
        case 4:
            return Rename();
        case 5:
            return ChangeCheck();
        case 6:
            return ChangeMagazines();
        default:
            return Change();
        }
    }

    PlainMachine plain;

private:
    // The count must not be zero, so callers first make sure that there is something to pick from.
    unsigned Pick(std::size_t count) { return static_cast<unsigned>(m_random() % count); }
    // Gives -100 to 100 in steps of one half. Such numbers are exact in binary and survive the
    // rounding to three decimals in Write.
    double PickNumber() { return (Pick(401) - 200.0) / 2; }
    float PickPercent() { return static_cast<float>(Pick(21)) * 5; }
    std::uint32_t PickColor() { return Pick(0x1000000); }

    /// Such as users type.
    vxstring PickNewName(const PlainMachine::Objects& tree)
    {
        constexpr const char* Names[] = {"arm", "Träger", "a,b", "5\" chuck", "<x&y>", " blank ", "mh_door"};
        vxstring name;
        // Repeats until the name is free in this tree. The names hold what a file has to escape or
        // keep: a letter beyond ASCII, a comma, a quote, angle brackets, an ampersand and blanks.
        do
            name = vxstring(Names[Pick(std::size(Names))]) + misc::ToString(Pick(1000));
        while (tree.contains(name));
        return name;
    }

    std::pair<vxstring, PlainMachine::Objects*> PickTree()
    {
        // Three edits in four go to the machine's own tree, and all of them while there are no
        // magazines. The pointer leads into the model and holds until that magazine is removed.
        if (plain.magazines.empty() || Pick(4) != 0)
            return {{}, &plain.objects};
        const auto magazine = std::next(plain.magazines.begin(), Pick(plain.magazines.size()));
        return {magazine->first, &magazine->second};
    }

    static bool CarriesObjects(Type type)
    {
        return type == Node::TranslationalAxis || type == Node::RotationalAxis || type == Node::CoordinateTransform ||
               type == Node::RevolvingSet;
    }

    std::optional<Node> PickObject(const PlainMachine::Objects& tree, const std::function<bool(Type)>& isWanted)
    {
        // Works on copies, so the result remains usable after the object has been removed from the
        // model. There is no result if nothing fits.
        std::vector<Node> found;
        for (const auto& [name, entry] : tree)
            if (isWanted(entry.data.Type))
                found.push_back(entry.data);
        return found.empty() ? std::nullopt : std::optional(found[Pick(found.size())]);
    }

    void Randomize(Node& node)
    {
        // All of them have length one, the last since 0.36 + 0.64 is 1, so they read back the same
        // even if the machine normalises them.
        const Node::Point directions[] = {{1, 0, 0}, {0, -1, 0}, {0, 0, 1}, {0.6F, 0.8F, 0}};
        node.AxisDirection = directions[Pick(std::size(directions))];
        const auto place = [&] { return static_cast<float>(PickNumber()); };
        node.RotationCenter = {place(), place(), place()};
        // The lower limit falls between -300 and -100 and the upper one between 100 and 300. The
        // start lies from -100 to 100, so it is within the limits whatever is drawn.
        node.MinValue = PickNumber() - 200;
        node.MaxValue = PickNumber() + 200;
        node.InitialValue = PickNumber();
        node.ShowSlider = Pick(2) == 0;
        // Quarter turns only, so the rotation holds nothing but values at or next to 0, 1 and -1.
        node.Transform = cadcam::RotationMatrixAroundAxis<float>({0, 0, 1}, Pick(4) * 90.0);
        node.Transform.SetTranslation(Node::Point{place(), place(), place()});
        node.IsWorkpieceSpindle = Pick(2) == 0;
        node.ReverseSpindle = Pick(2) == 0;
        node.Color = PickColor();
        node.Transparency = PickPercent();
        node.Reflectivity = PickPercent();
        for (std::uint32_t* const color :
             {&node.CuttingColor, &node.NonCuttingColor, &node.ArborColor, &node.HolderColor})
            *color = PickColor();
    }

    std::string Add()
    {
        const auto [owner, tree] = PickTree();
        const std::optional<Node> parent = PickObject(*tree, CarriesObjects);
        constexpr Type Types[] = {Node::TranslationalAxis,
                                  Node::RotationalAxis,
                                  Node::Geometry,
                                  Node::Tool,
                                  Node::CoordinateTransform,
                                  Node::Workpiece,
                                  Node::Stock,
                                  Node::Toolpath,
                                  Node::InitialStock,
                                  Node::Fixture,
                                  Node::MountAdapter,
                                  Node::RevolvingSet,
                                  Node::WireEDMHead,
                                  Node::TailStock};
        Node node = MakeNode(Types[Pick(std::size(Types))], PickNewName(*tree));
        // On a wire-cutting machine another tool beside a head could take the place of the wire,
        // so a fixture is added instead.
        if (node.Type == Node::Tool && !m_addsTools)
            node.Type = Node::Fixture;
        Randomize(node);
        constexpr const char* Files[] = {"vice", "spindle", "missing"};
        const auto file = DataFile("../samples/machines/mill3/" + std::string(Files[Pick(std::size(Files))]) + ".stl");
        node.FileName = misc::vxFileName(file.string(), false).GetFullPath();
        // What the machine should answer differs from what is asked for. The transparency given
        // becomes the initial one, except that an initial stock gets 80 and a tool 0. Workpieces
        // and both kinds of stock get a fixed colour, and workpieces and stocks a reflectivity of
        // 40. A fixture with transparency 35, for example, reads back with an initial transparency
        // of 35 and its own colour.
        Node expected = node;
        expected.InitialTransparency = node.Type == Node::InitialStock ? 80 : node.Transparency;
        if (node.Type == Node::Workpiece || node.Type == Node::Stock)
            expected.Reflectivity = 40;
        if (node.Type == Node::Workpiece || node.Type == Node::Stock || node.Type == Node::InitialStock)
            expected.Color = 0xC0C0C0;
        if (node.Type == Node::Tool)
            expected.InitialTransparency = 0;
        // One of the three names has no file, so parts without a shape occur as well.
        expected.HasTriangles = std::filesystem::exists(file);

        // Without a parent the object goes to the top: of the machine if the owner is empty, else
        // of the magazine with that name.
        const Node top = MakeNode(owner.empty() ? Node::Machine : Node::SubDefinition, owner);
        m_edited.tree.AddNode(parent ? *parent : top, node);
        (*tree)[node.Name] = {parent ? parent->Name : vxstring(), expected};
        (*tree)[node.Name].data.OwnerName = owner;
        return "add " + node.Name.ToAscii();
    }

    std::string Remove()
    {
        const auto [owner, tree] = PickTree();
        // Objects that can carry others are eligible only one time in three, drawn anew for each,
        // so that whole branches go less often than single parts.
        const std::optional<Node> node =
            PickObject(*tree, [&](Type type) { return Pick(3) == 0 || !CarriesObjects(type); });
        if (!node)
            return "remove nothing";
        m_edited.tree.RemoveNode(*node);
        plain.Remove(*tree, node->Name);
        return "remove " + node->Name.ToAscii();
    }

    std::string Rename()
    {
        const auto [owner, tree] = PickTree();
        const std::optional<Node> picked = PickObject(*tree, [](Type) { return true; });
        if (!picked)
            return "rename nothing";
        Node node = m_edited.Read(picked->Name, picked->Type, owner);
        const bool isTaken = Pick(4) == 0;
        // One time in four the new name is one that is in use, perhaps the object's own. Then the
        // name in the record must stay as it was, and the model isn't touched.
        node.NewName = isTaken ? PickObject(*tree, [](Type) { return true; })->Name : PickNewName(*tree);
        const vxstring newName = node.NewName;
        m_edited.tree.SetNodeData(node);
        EXPECT_EQ(node.Name, isTaken ? picked->Name : newName);
        if (!isTaken)
            plain.Rename(*tree, picked->Name, newName);
        return "rename " + picked->Name.ToAscii() + " to " + newName.ToAscii();
    }

    std::string Change()
    {
        const auto [owner, tree] = PickTree();
        const std::optional<Node> picked = PickObject(*tree, [](Type) { return true; });
        if (!picked)
            return "change nothing";
        Node node = m_edited.Read(picked->Name, picked->Type, owner);
        Node before = node;
        Randomize(node);
        // The model stays as it is after a refusal, so the comparison that follows shows whether
        // the failed edit has changed something before it threw.
        if (Pick(4) == 0) // something that no machine can have: all stays as it was
        {
            node.Transparency = 150;
            node.AxisDirection = {};
            node.Transform[0] = std::numeric_limits<float>::quiet_NaN();
            const bool canFail = node.Type != Node::RevolvingSet && node.Type != Node::Toolpath;
            if (canFail)
            {
                EXPECT_ANY_THROW(m_edited.tree.SetNodeData(node)) << picked->Name.ToAscii();
                return "refuse " + picked->Name.ToAscii();
            }
            // Revolving sets and toolpaths use none of the spoilt fields and wouldn't refuse them.
            // They go on with the record as it was read.
            node = before;
        }
        // A third of the changes set a step, and a third of the rest, or two in nine, set a list.
        // The others keep the kind that was read.
        if (Pick(3) == 0)
        {
            node.DiscreteKind = 1;
            node.DiscreteStep = 2.5;
        }
        else if (Pick(3) == 0)
        {
            node.DiscreteKind = 2;
            node.DiscreteValues = u"0,90,180";
        }
        m_edited.tree.SetNodeData(node);
        // The machine takes the transparency of an edit as its new initial one, so the model has
        // to do the same before it stores the record.
        node.InitialTransparency = node.Transparency;
        (*tree)[node.Name].data = node;
        return "change " + picked->Name.ToAscii();
    }

    std::string ChangeCheck()
    {
        std::vector<vxstring> names;
        for (const auto& [name, entry] : plain.objects)
            if (entry.data.Type == Node::Geometry || entry.data.Type == Node::Fixture || entry.data.Type == Node::Tool)
                names.push_back(name);
        // After the shuffle the first four names are different objects, so none stands on both
        // sides of a check.
        std::ranges::shuffle(names, m_random);
        if (names.size() < 4)
            return "check nothing";
        PlainMachine::Check check{{names[0], names[1]}, {names[2], names[3]}};
        const bool isNew = plain.checks.empty() || Pick(2) == 0;
        Node node = MakeNode(Node::CollisionCheck,
                             isNew ? vxstring(u"check") + misc::ToString(Pick(1000))
                                   : std::next(plain.checks.begin(), Pick(plain.checks.size()))->first);
        if (!isNew && Pick(3) == 0)
        {
            m_edited.tree.RemoveNode(node);
            plain.checks.erase(node.Name);
            return "remove check " + node.Name.ToAscii();
        }
        node.CollisionGroup1 = check.first;
        node.CollisionGroup2 = check.second;
        // Erased before the new entry is made: after a renaming the old name must be gone. It also
        // keeps the check from standing in its own way when the new name is compared with those in
        // use.
        plain.checks.erase(node.Name);
        if (isNew)
            m_edited.tree.AddNode({}, node);
        else
        {
            node.NewName = u"renamed" + misc::ToString(Pick(1000));
            // Another check has this name already, so the present one keeps its own and only its
            // groups change.
            if (plain.checks.contains(node.NewName))
                node.NewName = {};
            m_edited.tree.SetNodeData(node);
        }
        // The tree updates the name in the record, so this stores the check under the name that it
        // has after the edit.
        plain.checks[node.Name] = check;
        return "set check " + node.Name.ToAscii();
    }

    std::string ChangeMagazines()
    {
        Node node = MakeNode(Node::SubDefinition, u"magazine" + misc::ToString(Pick(1000)));
        if (plain.magazines.size() < 3 && !plain.magazines.contains(node.Name))
        {
            m_edited.tree.AddNode({}, node);
            // Indexing alone creates the empty tree of the new magazine.
            plain.magazines[node.Name];
            return "add " + node.Name.ToAscii();
        }
        const vxstring newName = node.Name;
        // There is at least one magazine here: either there are three, or the name that was drawn
        // is in use.
        node.Name = plain.magazines.begin()->first;
        if (Pick(2) == 0)
        {
            m_edited.tree.RemoveNode(node);
            plain.magazines.erase(node.Name);
            return "remove " + node.Name.ToAscii();
        }
        if (plain.magazines.contains(newName))
            return "rename no magazine";
        node.NewName = newName;
        auto entry = plain.magazines.extract(node.Name);
        entry.key() = newName;
        // Add and Remove hand these records back to the tree, which tells objects of the same name
        // apart by their owner. An old owner would lead it to a magazine that is no longer there.
        for (auto& [name, object] : entry.mapped())
            object.data.OwnerName = newName;
        plain.magazines.insert(std::move(entry));
        m_edited.tree.SetNodeData(node);
        return "rename magazine";
    }

    EditedTree& m_edited;
    bool m_addsTools;
    std::mt19937 m_random;
};

/// Where everything stands when the axes are where they start.
std::map<vxstring, std::string> GetPlaces(EditedTree& edited)
{
    auto& processor = edited.simulation.shell.GetKinematicsProcessor();
    // A job leaves the axes where it ended or failed. Without this, places would differ for
    // reasons that have nothing to do with the edits.
    processor.ResetAxes();
    std::map<vxstring, std::string> places;
    for (const vxstring& name : processor.GetObjectNames())
        places[name] = Write(processor.GetObjectTransform(name));
    return places;
}

/// Stocks that machines get when they are loaded, beside workpieces that have none. Checks may name them: others have
/// stood there before.
void RemoveNewStocks(PlainMachine& reloaded, const PlainMachine& edited)
{
    const auto remove = [](auto& tree, const auto& before)
    {
        // Both conditions are needed: a stock that was there before saving has to stay in the
        // comparison, and any other new object is a real difference.
        std::erase_if(tree,
                      [&](const auto& entry)
                      { return !before.contains(entry.first) && entry.first.find(u"stock") != vxstring::npos; });
    };
    remove(reloaded.objects, edited.objects);
    for (auto& [name, tree] : reloaded.magazines)
        if (const auto before = edited.magazines.find(name); before != edited.magazines.end())
            remove(tree, before->second);
}

constexpr char CantBeDone[] = "can't be done";

/// What a host hears of a job on the machine, collisions included. These come in the order of their names.
std::string RunJob(EditedTree& edited, const SampleJob& job)
{
    std::vector<std::string> heard;
    std::set<std::string> collisions;
    edited.simulation.listener.react = [&](const std::string& words)
    {
        if (words.starts_with("collision"))
            collisions.insert(words);
        else
        {
            // Collisions that come together are held back until the next other event and then
            // added in sorted order before it. Their own order depends on the order of the parts,
            // which a file doesn't keep.
            std::ranges::move(collisions, std::back_inserter(heard));
            collisions.clear();
            heard.push_back(words);
        }
    };
    // Declared after the collected words, so the listener is taken away before they are destroyed,
    // also when the job throws.
    const shell::Scope end([&](bool /*isFailing*/) { edited.simulation.listener.react = {}; });
    try
    {
        edited.simulation.Load(job);
        edited.simulation.Run(1000);
    }
    catch (const misc::vxException&)
    {
        return CantBeDone; // what comes first of several errors depends on the order in which parts were added
    }
    std::string text;
    for (const std::string& words : heard)
        text += words + ", ";
    return text;
}

/// The sample machine with all its numbers in inches.
void CopyInInches(const std::string& machine, const MachineFolder& folder)
{
    const auto source = DataFile("../samples/machines/" + machine);
    for (const auto& entry : std::filesystem::directory_iterator(source))
        std::filesystem::copy(entry.path(), folder.GetSystemPath(entry.path().filename().string()));
    std::string text = ReadBytes(source / (machine + ".xml"));
    const std::string_view metric = "units=\"metric\"";
    // Only the unit is exchanged and no number is converted, so what was 10 millimetres is now 10
    // inches. If the text isn't found, replace throws.
    text.replace(text.find(metric), metric.size(), "units=\"inch\"");
    WriteBytes(folder.GetSystemPath("machine.xml"), text);
}

struct EditedMachines : testing::TestWithParam<const char*>
{
};
INSTANTIATE_TEST_SUITE_P(Samples, EditedMachines,
                         testing::Values("mill3", "trunnion5", "gantry5", "millturn", "wireedm"),
                         [](const auto& test) { return std::string(test.param); });

/// Some edits come while the machine is edited, some while a job stands on it, and some in between.
TEST_P(EditedMachines, AreWhatTheEditsSayAndStaySoWhenSaved)
{
    constexpr int Edits = 60;
    const struct
    {
        bool isInEditMode;
        bool hasJob;
        bool isInInches;
    } cases[] = {{true, false, false}, {false, true, false}, {false, false, true}, {true, false, true}};
    // Each sample in the list above needs a job for its machine, as the result of the search is
    // used without a test.
    const SampleJob& job = *std::ranges::find(sampleJobs, std::string_view(GetParam()), &SampleJob::machine);
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    // The seed goes up with each case, so the four cases get the seeds 0 to 3 and a failure can be
    // repeated.
    for (unsigned seed = 0; const auto& [isInEditMode, hasJob, isInInches] : cases)
    {
        SCOPED_TRACE(seed);
        const MachineFolder source;
        const MachineFolder target;
        EditedTree edited(GetParam(), params);
        if (isInInches)
        {
            CopyInInches(GetParam(), source);
            edited.Load(source.GetPath());
        }
        if (hasJob)
            edited.simulation.Load(job);
        edited.simulation.shell.SetEditMode(isInEditMode);
        // Created after the machine in inches and the job have been loaded, because the
        // constructor reads the model from the machine as it then stands.
        RandomEditor editor(edited, GetParam() != std::string_view("wireedm"), seed++);
        for (int count = 0; count < Edits; ++count)
        {
            const std::string edit = editor.Edit();
            // Compared after each single edit, so that a failure names the edit that led to it and
            // not just the end result.
            ASSERT_EQ(Compare(ReadPlainly(edited).Write(false), editor.plain.Write(false)), "") << edit;
        }
        edited.simulation.shell.SetEditMode(false);
        edited.simulation.shell.SaveMachineDefinition(target.GetPath());

        EditedTree reloaded(GetParam(), params);
        reloaded.Load(target.GetPath());
        PlainMachine saved = ReadPlainly(reloaded);
        // Loading adds stocks of its own, which no edit has asked for, so they are taken out
        // before the comparison.
        RemoveNewStocks(saved, editor.plain);
        EXPECT_EQ(Compare(saved.Write(true), editor.plain.Write(true)), "");
        const std::string heard = RunJob(edited, job);
        EXPECT_EQ(RunJob(reloaded, job), heard);
        if (hasJob && heard == CantBeDone)
            continue; // what the job has left in the tool holder turns that of a wire-cutting machine
        const auto reloadedPlaces = GetPlaces(reloaded);
        // Goes through the objects of the edited machine, so the stocks that loading has added
        // aren't looked at. An object that is missing after loading makes at() throw.
        for (const auto& [name, place] : GetPlaces(edited))
            EXPECT_EQ(reloadedPlaces.at(name), place) << name.ToAscii();
    }
}

} // namespace
