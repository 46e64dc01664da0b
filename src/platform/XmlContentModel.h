// Describes which children an element may have, and in which order. Internal to the platform library.
#pragma once

#include <cstddef>
#include <vector>

struct XmlDeclaration;

// Defines the valid children of an element as a state machine. Each state, called a step, either accepts one child
// element or is a choice between two other steps.
class XmlContentModel
{
public:
    using Step = std::size_t;
    static constexpr Step End = 0;     // The final step: the element is complete.
    static constexpr Step DeadEnd = 1; // An option that is never taken, for a choice with only one real option.

    Step AddChild(const XmlDeclaration* child, Step next);
    Step AddChoice(Step first = DeadEnd, Step second = DeadEnd);

    // To build a loop, add a choice first, and then let one of its options return to the choice. This example accepts
    // any number of <lamp> elements, and then continues with `next`:
    //
    //     const Step loop = model.AddChoice();
    //     model.SetChoiceOptions(loop, model.AddChild(lamp, loop), next);
    void SetChoiceOptions(Step choice, Step first, Step second);

    void SetFirstStep(Step step) { m_firstStep = step; }

    bool ContainsChild(const XmlDeclaration* child) const;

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

// Checks the children of an element one by one.
class XmlContentMatcher
{
public:
    void StartElement(const XmlContentModel& model);

    // Returns false and ignores `child` if it is not allowed at this point.
    bool Accept(const XmlDeclaration* child);

    bool IsComplete() const;
    std::vector<const XmlDeclaration*> GetExpectedChildren() const;

private:
    // Adds `step` to m_possibleSteps. If `step` is a choice, adds its options instead.
    void AddPossibleStep(XmlContentModel::Step step);

    const XmlContentModel* m_model = nullptr;

    // The steps of `m_model` that may come next. Includes the step End if the element may end here.
    std::vector<XmlContentModel::Step> m_possibleSteps;

    // Buffers for Accept() and AddPossibleStep(), kept to avoid new allocations.
    std::vector<XmlContentModel::Step> m_previousSteps;
    std::vector<XmlContentModel::Step> m_stepsToProcess;

    // The steps that AddPossibleStep() has already visited. Prevents endless loops.
    std::vector<bool> m_isStepVisited;
};
