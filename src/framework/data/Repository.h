#pragma once

#include "framework/base/ModifiedFlag.h"
#include "framework/data/IRepository.h"

#include <map>

class CRepository final : public IRepository
{
public:
    void SetItem(std::u16string_view name, const VARIANT& value) override;
    Variant GetItem(std::u16string_view name) const override;
    void WriteToStream(CStreamWrapper& stream) const override;
    void ReadFromStream(CStreamWrapper& stream) override;
    bool IsModified() const override { return m_isModified; }
    void ResetModified() override { m_isModified = false; }

private:
    std::map<Text, Variant, std::less<>> m_items;
    ModifiedFlag m_isModified = true;
};
