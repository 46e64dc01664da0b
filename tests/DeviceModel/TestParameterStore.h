// A parameter store for tests, and classes that record notifications about changed values.
#pragma once

#include "DeviceModel/CommonServices.h"
#include "DeviceModel/parameters/IParameterObserver.h"
#include "DeviceModel/parameters/ParameterFactory.h"
#include "DeviceModel/parameters/VirtualMemory.h"
#include "framework/frame/IUIManager.h"

#include <gtest/gtest.h>

// Records the notifications that a store sends to its user interface.
class NotificationRecorder final : public IUIManager
{
public:
    using Notifications = std::vector<std::pair<std::int32_t, Text>>;

    explicit NotificationRecorder(IVirtualMemory& store)
    {
        store.SetUIManager(this);
        store.AddUserInterface(u"Test.UI");
    }

    void NotifyControl(std::u16string_view progId, std::int32_t code, std::u16string_view text) override
    {
        EXPECT_EQ(progId, u"Test.UI");
        m_notifications.emplace_back(code, text);
    }
    void NotifyAllControls(std::int32_t, std::u16string_view) override { ADD_FAILURE() << "meant for one control"; }
    std::uint32_t FindControl(std::u16string_view) const override { return 1; }

    Notifications TakeNotifications() { return std::exchange(m_notifications, {}); }

private:
    Notifications m_notifications;
};

// Counts the notifications from a parameter. `counts` must outlive the observer.
class CountingObserver final : public IParameterObserver
{
public:
    struct Counts
    {
        int changed = 0, refreshed = 0;
        bool operator==(const Counts&) const = default;
    };

    explicit CountingObserver(Counts& counts) : m_counts(counts) {}
    void ValueChanged() override { ++m_counts.changed; }
    void ValueRefreshed() override { ++m_counts.refreshed; }

private:
    Counts& m_counts;
};

// A parameter store that is initially empty. Use `factory` to add parameters.
struct TestParameterStore
{
    explicit TestParameterStore(Text name = u"OfflineParameters", bool isOnline = false)
        : memory(services, std::move(name), isOnline)
    {
    }

    // Returns all values as one hexadecimal string, without changes that have not been applied yet.
    std::string ValuesAsHex() const { return ToUtf8(memory.GetBuffer(false).ToHexString()); }
    // Returns all values as one hexadecimal string, including changes that have not been applied yet.
    std::string WorkingCopyAsHex() const { return ToUtf8(memory.GetBuffer(true).ToHexString()); }

    CCommonServices services;
    CVirtualMemory memory;
    CParameterFactory factory{memory, nullptr};
};
