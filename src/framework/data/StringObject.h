// One text in the data set.
#pragma once

#include "framework/base/ModifiedFlag.h"
#include "framework/data/IPersistence.h"

class CStringObject final : public IPersistence
{
public:
    void SetValue(std::u16string_view value);

    // The value itself, with nothing around it. Older data sets have it in an element <StringObject>.
    void ReadFromXML(std::u16string_view xml) override;
    Text WriteToXML() const override { return m_value; }

    bool IsDirty() const override { return m_isDirty; }
    void ResetDirty() override { m_isDirty = false; }

private:
    Text m_value;
    ModifiedFlag m_isDirty = true;
};
