// A string that the DTM saves in its data set.
#pragma once

#include "framework/base/ModifiedFlag.h"
#include "framework/data/IPersistence.h"

class CStringObject final : public IPersistence
{
public:
    void SetValue(std::u16string_view value);

    // Despite their names, these functions read and write plain text.
    void ReadFromXML(std::u16string_view xml) override;
    Text WriteToXML() const override { return m_value; }

    bool IsDirty() const override { return m_isDirty; }
    void ResetDirty() override { m_isDirty = false; }

private:
    Text m_value;
    ModifiedFlag m_isDirty = true;
};
