#include "platform/XmlContentModel.h"

#include <algorithm>

XmlContentModel::Step XmlContentModel::AddChild(const XmlDeclaration* child, Step next)
{
    m_steps.push_back({child, next, Never});
    return m_steps.size() - 1;
}

XmlContentModel::Step XmlContentModel::AddChoice(Step first, Step second)
{
    m_steps.push_back({nullptr, first, second});
    return m_steps.size() - 1;
}

void XmlContentModel::SetChoice(Step choice, Step first, Step second) { m_steps[choice] = {nullptr, first, second}; }

bool XmlContentModel::Contains(const XmlDeclaration* child) const
{
    return child && std::ranges::find(m_steps, child, &StepData::child) != m_steps.end();
}

void XmlContentMatcher::Start(const XmlContentModel& model)
{
    m_model = &model;
    m_reached.clear();
    m_isReached.assign(model.m_steps.size(), false);
    AddReachable(model.m_begin);
}

bool XmlContentMatcher::Accept(const XmlDeclaration* child)
{
    if (!child) return false;
    m_before.swap(m_reached);
    m_reached.clear();
    m_isReached.assign(m_model->m_steps.size(), false);
    for (const XmlContentModel::Step step : m_before) {
        if (m_model->m_steps[step].child == child) AddReachable(m_model->m_steps[step].next);
    }
    if (!m_reached.empty()) return true;
    m_reached.swap(m_before);
    return false;
}

bool XmlContentMatcher::IsComplete() const
{
    return std::ranges::find(m_reached, XmlContentModel::End) != m_reached.end();
}

std::vector<const XmlDeclaration*> XmlContentMatcher::Expected() const
{
    std::vector<const XmlDeclaration*> expected;
    for (const XmlContentModel::Step step : m_reached) {
        if (step != XmlContentModel::End) expected.push_back(m_model->m_steps[step].child);
    }
    return expected;
}

void XmlContentMatcher::AddReachable(XmlContentModel::Step step)
{
    m_open.push_back(step);
    while (!m_open.empty()) {
        step = m_open.back();
        m_open.pop_back();
        if (step == XmlContentModel::Never || m_isReached[step]) continue;

        m_isReached[step] = true;
        const XmlContentModel::StepData& data = m_model->m_steps[step];
        if (data.child || step == XmlContentModel::End) {
            m_reached.push_back(step);
        } else {
            m_open.insert(m_open.end(), {data.other, data.next});
        }
    }
}
