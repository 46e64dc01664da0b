// Describes which children an element may have, and in which order. Internal to the platform library.
#pragma once

#include <cstddef>
#include <vector>

struct XmlDeclaration;

// Stores the allowed order of an element's children as a state machine. Each step accepts one child or offers a choice.
// Add the last step first, because each step refers to the next one, which must already exist.
class XmlContentModel
{
public:
    using Step = std::size_t;
    static constexpr Step End = 0; // The final step: the element is complete.

    // A step that never accepts a child. AddChoice() takes two steps. If you have only one, pass DeadEnd as the other.
    static constexpr Step DeadEnd = 1;

    // Adds a step that accepts `child` and then continues with `next`.
    Step AddChild(const XmlDeclaration* child, Step next);

    // Adds a step that continues with either `first` or `second`.
    Step AddChoice(Step first = DeadEnd, Step second = DeadEnd);

    // Sets the two steps that can follow `choice`. To build a loop, let one of them lead back to `choice`. This example
    // accepts any number of <lamp> elements before `next`:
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

// Checks the children of an element one by one. If the model allows alternatives, tracks each alternative that still
// matches.
class XmlContentMatcher
{
public:
    void StartElement(const XmlContentModel& model);

    // Returns false if `child` is not allowed at this point. The matcher ignores such a child.
    bool Accept(const XmlDeclaration* child);

    bool IsComplete() const;
    std::vector<const XmlDeclaration*> GetExpectedChildren() const;

private:
    // Adds `step` to m_possibleSteps. If `step` is a choice, adds its options instead.
    void AddPossibleStep(XmlContentModel::Step step);

    const XmlContentModel* m_model = nullptr;

    // The steps that can accept the next child. Contains End if the element may end here.
    std::vector<XmlContentModel::Step> m_possibleSteps;

    // Buffers for Accept() and AddPossibleStep(), kept to avoid new allocations.
    std::vector<XmlContentModel::Step> m_previousSteps;
    std::vector<XmlContentModel::Step> m_stepsToProcess;

    // The steps that AddPossibleStep() has already visited. Prevents endless loops.
    std::vector<bool> m_isStepVisited;
};
