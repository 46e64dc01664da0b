// Describes which children an element may have, and in which order. Internal to the platform library.
#pragma once

#include <cstddef>
#include <vector>

struct XmlDeclaration;

// A state machine that describes which children an element may have. Build it from back to front, because each step
// needs to know the next one.
class XmlContentModel
{
public:
    using Step = std::size_t;
    static constexpr Step End = 0;     // No more children are required.
    static constexpr Step DeadEnd = 1; // Accepts nothing. Stands for a missing option of a choice.

    Step AddChild(const XmlDeclaration* child, Step next);       // Accepts one child, then continues with `next`.
    Step AddChoice(Step first = DeadEnd, Step second = DeadEnd); // Continues with either step.

    // Sets where a choice leads. You need this for a loop, where the choice must exist before the steps that lead back
    // to it:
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

// Checks the children of an element one by one. It keeps track of all options of a choice at once, so it never has to
// go back.
class XmlContentMatcher
{
public:
    void StartElement(const XmlContentModel& model);

    // Returns false if `child` is not allowed at this point. You can then simply go on with the next child.
    bool Accept(const XmlDeclaration* child);

    bool IsComplete() const;
    std::vector<const XmlDeclaration*> GetExpectedChildren() const;

private:
    // Adds `step` to m_possibleSteps. A choice is replaced with the steps that it offers.
    void AddPossibleStep(XmlContentModel::Step step);

    const XmlContentModel* m_model = nullptr;
    // The steps that can accept the next child. Contains End if no more children are required.
    std::vector<XmlContentModel::Step> m_possibleSteps;
    std::vector<XmlContentModel::Step> m_previousSteps;  // A buffer for Accept().
    std::vector<XmlContentModel::Step> m_stepsToProcess; // A buffer for AddPossibleStep().
    // The steps that AddPossibleStep() has already visited, so that a loop in the model does not keep it running
    // forever.
    std::vector<bool> m_isStepVisited;
};
