// Describes which children an element may have, and in which order. Internal to the platform library.
#pragma once

#include <cstddef>
#include <vector>

struct XmlDeclaration;

// The content model of an element type. It is a state machine: each step allows one child, or is a choice between two
// steps, and refers to the step that follows. A step can only be created after the step that follows it, so build a
// model from the end to the beginning.
class XmlContentModel
{
public:
    using Step = std::size_t;
    static constexpr Step End = 0;     // The element may end here.
    static constexpr Step DeadEnd = 1; // Matches nothing. Fills the unused option of a choice.

    Step AddChild(const XmlDeclaration* child, Step next);
    Step AddChoice(Step first = DeadEnd, Step second = DeadEnd);

    // Replaces the two options of an existing choice. Use this function to build loops: create the choice, then the
    // steps that lead back to it, and then make these steps an option of the choice.
    void SetChoice(Step choice, Step first, Step second);

    void SetFirstStep(Step step) { m_firstStep = step; }

    bool Contains(const XmlDeclaration* child) const;

private:
    friend class XmlContentMatcher;

    struct StepData
    {
        const XmlDeclaration* child = nullptr; // Null if this step is a choice between `next` and `alternative`.
        Step next = DeadEnd;
        Step alternative = DeadEnd;
    };
    std::vector<StepData> m_steps = std::vector<StepData>(2); // The first two elements are End and DeadEnd.
    Step m_firstStep = End;
};

// Checks the children of one element against its content model, one child at a time. The matcher remembers all steps
// that the previous children may have led to, so it never has to go back and try another choice.
class XmlContentMatcher
{
public:
    void Start(const XmlContentModel& model);

    // Returns false if the child is not allowed here. The matcher then ignores the child, and expects the same children
    // as before.
    bool Accept(const XmlDeclaration* child);

    bool IsComplete() const;
    std::vector<const XmlDeclaration*> GetExpectedChildren() const;

private:
    // Adds `step` to m_possibleSteps. If the step is a choice, adds the steps that the choice leads to instead.
    void AddPossibleSteps(XmlContentModel::Step step);

    const XmlContentModel* m_model = nullptr;
    // The steps for all children that are allowed next. Contains End if the element may end here.
    std::vector<XmlContentModel::Step> m_possibleSteps;
    // The previous value of m_possibleSteps. Used only by Accept().
    std::vector<XmlContentModel::Step> m_previousSteps;
    std::vector<XmlContentModel::Step> m_stepsToProcess; // The steps that AddPossibleSteps still has to process.
    std::vector<bool> m_isStepAdded;
};
