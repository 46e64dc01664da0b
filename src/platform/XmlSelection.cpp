#include "platform/XmlSelection.h"

#include "platform/ComError.h"
#include "platform/XmlText.h"

#include <algorithm>
#include <charconv>
#include <unordered_set>

namespace {
using Node = XmlNode::Node;
using Type = XmlNode::Type;

enum class Axis
{
    Self,
    Parent,
    Child,
    Attribute
};

struct Test;

struct Step
{
    bool MatchesName(const Node& node) const;

    Axis axis = Axis::Child;
    bool isRecursive = false; // True if "//" precedes this step.
    std::string name;         // With the prefix, as in "fdt:Tag". Empty if the step is the wildcard "*".
    std::string local;
    std::string uri; // Empty if the name has no prefix, or if DeclarePrefixes() did not declare the prefix.
    std::vector<Test> tests;
};

struct Path
{
    bool YieldsDocumentOrder() const;

    bool startsAtDocument = false;
    std::vector<Step> steps;
};

// A condition in brackets, such as [@id='1'] or [0].
struct Test
{
    enum class Kind
    {
        Position,
        Exists,
        Missing,
        Equals
    };
    Kind kind = Kind::Exists;
    std::size_t position = 0;
    Path path;
    std::string value;
};

// Parses paths such as "//Lamp[@id={}]", in which "{}" is a placeholder for the next element of `values`.
// In this grammar, [ x ] means that x is optional, and { x } means that x can occur any number of times:
//
//     selection = path { "|" path } | "(" selection ")"
//     path      = [ "/" | "//" ] step { ( "/" | "//" ) step }
//     step      = "." | ".." | [ "@" ] ( [ prefix ":" ] name | "*" ) { "[" test "]" }
//     test      = position | term { "and" term }
//     term      = path [ "=" ( "'" value "'" | "{}" ) ] | "not(" path ")"
class PathParser
{
public:
    PathParser(std::u16string_view path, std::span<const std::u16string_view> values,
               const std::vector<Utf8PrefixDeclaration>* prefixes)
        : m_text(ToUtf8(path)),
          m_rest(m_text),
          m_values(values),
          m_prefixes(prefixes)
    {
    }

    std::vector<Path> ReadSelection();

private:
    Path ReadPath();
    Step ReadStep();
    void ReadTest(std::vector<Test>& tests);
    Test ReadTerm();
    std::string ReadValue();
    XmlName ReadName();

    bool SkipIfNext(std::string_view token);
    void Skip(std::size_t length); // Skips `length` bytes and any spaces after them.
    void RequireNext(std::string_view token) { Require(SkipIfNext(token)); }
    void Require(bool condition) const;

    std::string m_text;
    std::string_view m_rest;
    std::span<const std::u16string_view> m_values;
    const std::vector<Utf8PrefixDeclaration>* m_prefixes;
};

std::vector<Path> PathParser::ReadSelection()
{
    if (m_rest.empty()) return {{}};

    std::size_t open = 0;
    while (SkipIfNext("("))
        ++open;
    std::vector<Path> paths;
    do
        paths.push_back(ReadPath());
    while (SkipIfNext("|"));
    for (; open > 0; --open)
        RequireNext(")");
    Require(m_rest.empty() && m_values.empty());
    return paths;
}

Path PathParser::ReadPath()
{
    Path path;
    bool isRecursive = SkipIfNext("//");
    path.startsAtDocument = isRecursive || SkipIfNext("/");
    while (true) {
        path.steps.push_back(ReadStep());
        path.steps.back().isRecursive = isRecursive;
        isRecursive = SkipIfNext("//");
        if (!isRecursive && !SkipIfNext("/")) return path;
    }
}

Step PathParser::ReadStep()
{
    Step step;
    if (SkipIfNext("..")) {
        step.axis = Axis::Parent;
        return step;
    }
    if (SkipIfNext(".")) {
        step.axis = Axis::Self;
        return step;
    }
    if (SkipIfNext("@")) step.axis = Axis::Attribute;
    if (!SkipIfNext("*")) {
        const XmlName name = ReadName();
        step.name = name.qualifiedName;
        step.local = name.Local();
        if (m_prefixes && !name.Prefix().empty()) {
            const auto declared = std::ranges::find(*m_prefixes, name.Prefix(), &Utf8PrefixDeclaration::prefix);
            if (declared != m_prefixes->end()) step.uri = declared->uri;
        }
    }
    while (SkipIfNext("[")) {
        ReadTest(step.tests);
        RequireNext("]");
    }
    return step;
}

void PathParser::ReadTest(std::vector<Test>& tests)
{
    Test position;
    position.kind = Test::Kind::Position;
    const auto [end, error] = std::from_chars(m_rest.data(), m_rest.data() + m_rest.size(), position.position);
    if (error == std::errc()) {
        Skip(static_cast<std::size_t>(end - m_rest.data()));
        tests.push_back(position);
        return;
    }
    do
        tests.push_back(ReadTerm());
    while (SkipIfNext("and "));
}

Test PathParser::ReadTerm()
{
    Test test;
    if (SkipIfNext("not(")) {
        test.kind = Test::Kind::Missing;
        test.path = ReadPath();
        RequireNext(")");
        return test;
    }
    test.path = ReadPath();
    if (SkipIfNext("=")) {
        test.kind = Test::Kind::Equals;
        test.value = ReadValue();
    }
    return test;
}

std::string PathParser::ReadValue()
{
    if (SkipIfNext("{}")) {
        Require(!m_values.empty());
        // Remove the characters that XML forbids, as XmlNode::SetText() does. Otherwise, a value that was stored with
        // SetText() might not be found.
        std::string value = ToXmlUtf8(m_values.front());
        m_values = m_values.subspan(1);
        return value;
    }
    const std::size_t end = m_rest.find('\'', 1);
    Require(m_rest.starts_with('\'') && end != m_rest.npos);
    std::string value(m_rest.substr(1, end - 1));
    Skip(end + 1);
    return value;
}

XmlName PathParser::ReadName()
{
    const std::string name(m_rest.substr(0, m_rest.find_first_of(" /|[]()=@*'")));
    Require(IsXmlName(name));
    Skip(name.size());
    return XmlName(name);
}

bool PathParser::SkipIfNext(std::string_view token)
{
    if (!m_rest.starts_with(token)) return false;
    Skip(token.size());
    return true;
}

void PathParser::Skip(std::size_t length)
{
    m_rest.remove_prefix(length);
    m_rest.remove_prefix(std::min(m_rest.find_first_not_of(' '), m_rest.size()));
}

void PathParser::Require(bool condition) const
{
    if (!condition) throw ComError(E_INVALIDARG, {{}, {}, u"Invalid selection: " + FromUtf8(m_text)});
}

bool Step::MatchesName(const Node& node) const
{
    if (name.empty()) return axis != Axis::Attribute || !node.name->IsNamespaceDeclaration();
    if (!uri.empty() && !node.name->uri.empty()) return node.name->uri == uri && node.name->Local() == local;
    // Nodes that were created without a namespace URI must still be found, so compare the names including the prefix.
    return node.name->qualifiedName == name;
}

// Returns true if VisitMatches finds the nodes in document order and without duplicates.
bool Path::YieldsDocumentOrder() const
{
    bool isNested = false;
    for (const Step& step : steps) {
        // Several <Lamp> elements can have the same parent, so "Lamp/.." could find that parent more than once.
        if (step.axis == Axis::Parent && (step.isRecursive || &step != &steps.front())) return false;
        // "//Lamp" can find a <Lamp> inside another <Lamp>. A longer path, such as "//Lamp//Switch", could then find
        // the same <Switch> twice, or find nodes out of order.
        if (isNested && (step.axis != Axis::Attribute || step.isRecursive)) return false;
        isNested = isNested || step.isRecursive;
    }
    return true;
}

bool MatchesStep(const Step& step, std::size_t testCount, Node& node);

// Calls `visit` for each node that the path finds. Stops and returns true as soon as `visit` returns true.
template <typename Visit>
bool VisitMatches(const Path& path, std::size_t stepIndex, Node& from, const Visit& visit)
{
    if (stepIndex == path.steps.size()) return visit(from);

    const Step& step = path.steps[stepIndex];
    const auto reach = [&](Node* node) {
        return node && MatchesStep(step, step.tests.size(), *node) && VisitMatches(path, stepIndex + 1, *node, visit);
    };
    // An absolute path such as "/Lamp" normally starts at the document node and looks for <Lamp> among its children. If
    // the tree has no document node, `from` is the top element, so check whether `from` itself is the <Lamp>.
    const bool isRoot = stepIndex == 0 && path.startsAtDocument && from.type != Type::Document;
    if (step.axis == Axis::Child && !step.isRecursive && !isRoot) {
        for (Node* node = from.firstChild; node; node = node->next) {
            if (reach(node)) return true;
        }
        return false;
    }
    for (Node* node = &from; node; node = step.isRecursive ? node->NextInDocumentOrder(&from) : nullptr) {
        if (step.axis == Axis::Child && (isRoot || node != &from) && reach(node)) return true;
        if (step.axis == Axis::Self && reach(node)) return true;
        if (step.axis == Axis::Parent && reach(node->parent)) return true;
        if (step.axis != Axis::Attribute) continue;
        for (Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
            if (reach(attribute)) return true;
        }
    }
    return false;
}

bool MatchesTest(const Step& step, std::size_t testIndex, Node& node)
{
    const Test& test = step.tests[testIndex];
    if (test.kind == Test::Kind::Position) {
        // In "Lamp[@on='1'][0]", [0] means the first <Lamp> that has on="1", not the first <Lamp>. So count only
        // siblings that also match the conditions to the left of [0].
        std::size_t position = 0;
        for (Node* other = node.previous; other && position <= test.position; other = other->previous) {
            if (MatchesStep(step, testIndex, *other)) ++position;
        }
        return position == test.position;
    }
    const bool isFound =
        VisitMatches(test.path, 0, test.path.startsAtDocument ? *node.Root() : node, [&](const Node& found) {
            return test.kind != Test::Kind::Equals ||
                   (found.type == Type::Element ? found.InnerText() : found.value) == test.value;
        });
    return isFound == (test.kind != Test::Kind::Missing);
}

// Returns true if `node` matches the name and the first `testCount` conditions of `step`.
bool MatchesStep(const Step& step, std::size_t testCount, Node& node)
{
    if (step.axis == Axis::Self || step.axis == Axis::Parent) return true;
    if (step.axis == Axis::Child && node.type != Type::Element) return false;
    if (!step.MatchesName(node)) return false;
    for (std::size_t i = 0; i < testCount; ++i) {
        if (!MatchesTest(step, i, node)) return false;
    }
    return true;
}

std::vector<Node*> SortInDocumentOrder(const std::vector<Node*>& nodes, Node& top)
{
    const std::unordered_set<const Node*> found(nodes.begin(), nodes.end());
    std::vector<Node*> ordered;
    for (Node* node = &top; node && ordered.size() < found.size(); node = node->NextInDocumentOrder(&top)) {
        if (found.contains(node)) ordered.push_back(node);
        for (Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
            if (found.contains(attribute)) ordered.push_back(attribute);
        }
    }
    return ordered;
}
} // namespace

std::vector<Node*> SelectNodes(Node& from, std::u16string_view path, std::span<const std::u16string_view> values,
                               bool onlyFirst)
{
    Node& root = *from.Root();
    const std::vector<Path> paths = PathParser(path, values, root.declaredPrefixes.get()).ReadSelection();
    const bool isOrdered = paths.size() == 1 && paths.front().YieldsDocumentOrder();

    std::vector<Node*> nodes;
    for (const Path& each : paths) {
        VisitMatches(each, 0, each.startsAtDocument ? root : from, [&](Node& node) {
            nodes.push_back(&node);
            return onlyFirst && isOrdered;
        });
    }
    return isOrdered || nodes.size() < 2 ? nodes : SortInDocumentOrder(nodes, root);
}
