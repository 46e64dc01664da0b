// Describes which children an element may have, and in which order. Internal to the platform library.
#pragma once

#include <cstddef>
#include <vector>

struct XmlDeclaration;

// The content model of an element type: a state machine whose steps refer to the steps that may follow. A step can only
// be created after its successor, so build a model from its last step to its first.
class XmlContentModel
{
public:
    using Step = std::size_t;
    static constexpr Step End = 0;   // The element may end here.
    static constexpr Step Never = 1; // A dead end, for a choice that has no second option.

    Step AddChild(const XmlDeclaration* child, Step next);
    Step AddChoice(Step first = Never, Step second = Never);

    // Changes a choice that was created before its options were known. Needed for parts that can be repeated.
    void SetChoice(Step either, Step first, Step second);

    void SetFirstStep(Step step) { m_begin = step; }

    bool Contains(const XmlDeclaration* child) const;

private:
    friend class XmlContentMatcher;

    struct StepData
    {
        const XmlDeclaration* child = nullptr; // Null if this step is a choice between `next` and `other`.
        Step next = Never;
        Step other = Never;
    };
    std::vector<StepData> m_steps = std::vector<StepData>(2); // The first two steps are End and Never.
    Step m_begin = End;
};

// Checks the children of one element against its content model, one child at a time. The matcher keeps track of all
// steps that the previous children may have led to, so it never needs to backtrack.
class XmlContentMatcher
{
public:
    void Start(const XmlContentModel& model);

    // Returns false if the child is not allowed here. The matcher then ignores the child and expects the same children
    // as before.
    bool Accept(const XmlDeclaration* child);

    bool IsComplete() const;
    std::vector<const XmlDeclaration*> Expected() const; // The children that are allowed next.

private:
    // Adds `step` to m_reached. If the step is a choice, adds the steps that the choice leads to instead.
    void AddReachable(XmlContentModel::Step step);

    const XmlContentModel* m_model = nullptr;
    // The children that are allowed next. Contains End if the element may end here.
    std::vector<XmlContentModel::Step> m_reached;
    std::vector<XmlContentModel::Step> m_before;
    std::vector<XmlContentModel::Step> m_open; // The steps that AddReachable still has to process.
    std::vector<bool> m_isReached;
};
