/*
 * Stores the allowed orders of children as numbered steps, and matches children against them by
 * tracking all steps that could come next, so it never has to backtrack. Choices are expanded as
 * soon as they are reached. StartElement() must come before Accept(), and the model must outlive
 * the matching because the matcher keeps a pointer to it.
 */
#include "platform/XmlContentModel.h"

#include <algorithm>

// `next` must already exist, so a sequence is built backwards: for <a> then <b>, add <b> leading
// to End first.
XmlContentModel::Step XmlContentModel::AddChild(const XmlDeclaration* child, Step next)
{
    m_steps.push_back({child, next, DeadEnd});
    return m_steps.size() - 1;
}

XmlContentModel::Step XmlContentModel::AddChoice(Step first, Step second)
{
    m_steps.push_back({nullptr, first, second});
    return m_steps.size() - 1;
}

void XmlContentModel::SetChoiceOptions(Step choice, Step first, Step second)
{
    m_steps[choice] = {nullptr, first, second};
}

bool XmlContentModel::ContainsChild(const XmlDeclaration* child) const
{
    // End, DeadEnd and choices also store a null child, so searching for null would wrongly
    // succeed.
    return child && std::ranges::find(m_steps, child, &StepData::child) != m_steps.end();
}

void XmlContentMatcher::StartElement(const XmlContentModel& model)
{
    m_model = &model;
    m_possibleSteps.clear();
    m_isStepVisited.assign(model.m_steps.size(), false);
    AddPossibleStep(model.m_firstStep);
}

bool XmlContentMatcher::Accept(const XmlDeclaration* child)
{
    if (!child) return false;
    m_previousSteps.swap(m_possibleSteps);
    m_possibleSteps.clear();
    m_isStepVisited.assign(m_model->m_steps.size(), false);
    for (const XmlContentModel::Step step : m_previousSteps) {
        if (m_model->m_steps[step].child == child) AddPossibleStep(m_model->m_steps[step].next);
    }
    if (!m_possibleSteps.empty()) return true;
    // Restores the steps from before the rejected child, so matching can continue and
    // GetExpectedChildren() still tells what was allowed here.
    m_possibleSteps.swap(m_previousSteps);
    return false;
}

bool XmlContentMatcher::IsComplete() const
{
    return std::ranges::find(m_possibleSteps, XmlContentModel::End) != m_possibleSteps.end();
}

std::vector<const XmlDeclaration*> XmlContentMatcher::GetExpectedChildren() const
{
    std::vector<const XmlDeclaration*> expected;
    for (const XmlContentModel::Step step : m_possibleSteps) {
        if (step != XmlContentModel::End) expected.push_back(m_model->m_steps[step].child);
    }
    return expected;
}

void XmlContentMatcher::AddPossibleStep(XmlContentModel::Step step)
{
    m_stepsToProcess.push_back(step);
    while (!m_stepsToProcess.empty()) {
        step = m_stepsToProcess.back();
        m_stepsToProcess.pop_back();
        if (step == XmlContentModel::DeadEnd || m_isStepVisited[step]) continue;

        m_isStepVisited[step] = true;
        const XmlContentModel::StepData& data = m_model->m_steps[step];
        if (data.child || step == XmlContentModel::End) {
            m_possibleSteps.push_back(step);
        } else {
            // The last entry is processed first, so `next` is expanded before `alternative`.
            m_stepsToProcess.insert(m_stepsToProcess.end(), {data.alternative, data.next});
        }
    }
}
