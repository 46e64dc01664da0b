// Which children an element may have, and in which order. For the platform's own files.
#pragma once

#include <cstddef>
#include <vector>

struct XmlDeclaration;

// A list of steps, each of which knows what may follow it. So a model is built from its end: every part is told where
// to go on.
class XmlContentModel
{
public:
    using Step = std::size_t;
    static constexpr Step End = 0;   // The element is complete.
    static constexpr Step Never = 1; // Leads nowhere.

    Step Child(const XmlDeclaration* child, Step next);
    Step Either(Step first = Never, Step second = Never);
    void SetEither(Step either, Step first, Step second); // For a part that leads back to itself.
    void Begin(Step step) { m_begin = step; }

    bool Mentions(const XmlDeclaration* child) const;

private:
    friend class XmlContentMatcher;

    struct StepData
    {
        const XmlDeclaration* child = nullptr; // Null for a choice between two steps.
        Step next = Never;
        Step other = Never;
    };
    std::vector<StepData> m_steps = std::vector<StepData>(2); // End and Never come first.
    Step m_begin = End;
};

// Follows the children of one element after the other. It keeps all steps that the children so far can have led to, so
// it never has to go back.
class XmlContentMatcher
{
public:
    void Start(const XmlContentModel& model);
    bool Accept(const XmlDeclaration* child); // False if it cannot stand here; the next one is then tried instead.
    bool IsComplete() const;
    std::vector<const XmlDeclaration*> Expected() const; // What may come next.

private:
    void Reach(XmlContentModel::Step step); // And all steps behind choices.

    const XmlContentModel* m_model = nullptr;
    std::vector<XmlContentModel::Step> m_reached; // Children that may come next, and the end if it may.
    std::vector<XmlContentModel::Step> m_before;
    std::vector<XmlContentModel::Step> m_open; // Choices of which one side was not looked at yet.
    std::vector<bool> m_isReached;
};
