// An object in the data set that other threads can safely read while the DTM's thread changes it.
#pragma once

#include "framework/data/IPersistence.h"

#include <mutex>

template <typename Object>
class ThreadSafeObject final : public IPersistence
{
public:
    // `work` runs while m_mutex is locked. To avoid a deadlock, `work` must not call functions of this
    // ThreadSafeObject, or wait for a thread that does.
    template <typename Work>
    auto Read(Work work) const
    {
        const std::scoped_lock lock(m_mutex);
        return work(m_object);
    }
    template <typename Work>
    auto Change(Work work)
    {
        const std::scoped_lock lock(m_mutex);
        return work(m_object);
    }

    void ReadFromXML(std::u16string_view xml) override
    {
        Change([&](Object& object) { object.ReadFromXML(xml); });
    }
    Text WriteToXML() const override
    {
        return Read([](const Object& object) { return object.WriteToXML(); });
    }
    bool IsDirty() const override
    {
        return Read([](const Object& object) { return object.IsDirty(); });
    }
    void ResetDirty() override
    {
        Change([](Object& object) { object.ResetDirty(); });
    }

private:
    mutable std::mutex m_mutex; // Guards the object.
    Object m_object;
};
