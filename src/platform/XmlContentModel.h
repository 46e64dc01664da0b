// Describes which children an element may have, and in which order. Internal to the platform library.
#pragma once

#include <cstddef>
#include <vector>

struct XmlDeclaration;

// The children that an element may have, as a state machine. Add the last step first, because each step refers to the
// next one.
class XmlContentModel
{
public:
    using Step = std::size_t;
    static constexpr Step End = 0;     // No more children are required.
    static constexpr Step DeadEnd = 1; // Accepts nothing. A choice uses it as a placeholder for a missing option.

    Step AddChild(const XmlDeclaration* child, Step next);       // Accepts one child, then continues with `next`.
    Step AddChoice(Step first = DeadEnd, Step second = DeadEnd); // Continues with either step.

    // Changes the options of a choice, for example to build a loop:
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

// Checks the children of one element, one at a time. Follows all options of a choice in parallel, so it never has to
// backtrack.
class XmlContentMatcher
{
public:
    void StartElement(const XmlContentModel& model);

    // Returns false if `child` is not allowed next. The matcher skips such a child, so you can continue with the next.
    bool Accept(const XmlDeclaration* child);

    bool IsComplete() const;
    std::vector<const XmlDeclaration*> GetExpectedChildren() const;

private:
    // Adds `step` to m_possibleSteps. If the step is a choice, adds the steps that the choice leads to instead.
    void AddPossibleStep(XmlContentModel::Step step);

    const XmlContentModel* m_model = nullptr;
    // The steps that can accept the next child. Contains End if no more children are required.
    std::vector<XmlContentModel::Step> m_possibleSteps;
    std::vector<XmlContentModel::Step> m_previousSteps;  // A buffer for Accept().
    std::vector<XmlContentModel::Step> m_stepsToProcess; // A buffer for AddPossibleStep().
    // Marks the steps that AddPossibleStep() has already processed. Without this, it would run forever if the model
    // contains a loop.
    std::vector<bool> m_isStepVisited;
};
