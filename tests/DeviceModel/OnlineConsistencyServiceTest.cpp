/*
 * Checks how the service uploads parameters from a simulated device into the online data set.
 * During an upload it sends requests to the device and reports progress both to the frame and to
 * the user interfaces, which the test doubles record. The Take functions are called after each
 * step to compare what was recorded, so the order of uploads and checks matters.
 */
#include "DeviceModel/dataset/OnlineConsistencyService.h"

#include "DeviceModel/parameters/NumberParameters.h"
#include "fdt/DtmNotification.h"
#include "platform/Numbers.h"
#include "tests/DeviceModel/RecordingFrame.h"
#include "tests/DeviceModel/SimulatedDevice.h"
#include "tests/DeviceModel/Stores.h"

namespace {

using Notifications = std::vector<std::pair<std::int32_t, Text>>;

struct Controls final : IUIManager
{
    void NotifyControl(std::u16string_view, std::int32_t, std::u16string_view) override {}
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override
    {
        notifications.emplace_back(code, text);
    }
    std::uint32_t FindControl(std::u16string_view) const override { return 1; }
    // Leaves an empty list behind, so the next check sees only the notifications of the next
    // upload.
    Notifications TakeNotifications() { return std::exchange(notifications, {}); }
    Notifications notifications;
};

// Returns the notifications that the user interfaces should receive during an upload.
Notifications UploadNotifications(std::initializer_list<std::int32_t> percents, std::u16string_view result)
{
    Notifications all{{DtmNotification::ConsistencyUploadStarts, u""}};
    for (const std::int32_t percent : percents)
        all.emplace_back(DtmNotification::ConsistencyUploadProgress, NumberToText(percent));
    all.emplace_back(DtmNotification::ConsistencyUploadHasEnded, result);
    return all;
}

// Parameters 1 to 4 have observers, so the service reads them by default. Parameter 5 has no observer.
class OnlineConsistencyService : public testing::Test
{
protected:
    OnlineConsistencyService()
    {
        for (const std::uint32_t id : {1, 2, 3, 4, 5}) {
            CPrimitiveParameter& parameter = *stores.online.factory.CreateNumericParameter(id, u"", ValueType::EUInt8);
            if (id < 5) parameter.AddObserver(std::make_unique<CountingObserver>(observerCalls));
        }
    }

    // Members are initialized in this order. The service refers to the others, so it must come
    // last, which also destroys it first.
    Stores stores;
    SimulatedDevice device{stores.parameters};
    RecordingFrame frame;
    Controls controls;
    CountingObserver::Counts observerCalls;
    COnlineConsistencyService service{device, stores.online.memory, frame, controls};
};

TEST_F(OnlineConsistencyService, ReadsOnlyObservedParametersByDefault)
{
    EXPECT_FALSE(service.IsOnlineDataSetConsistent());
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet());
    EXPECT_TRUE(service.IsOnlineDataSetConsistent());
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 read 4 "); // Parameter 3 is read together with parameter 2.
    EXPECT_EQ(observerCalls.changed, 4);
    // Progress counts parameters, not requests: four parameters give steps of 25, although
    // parameter 3 needs no request of its own.
    EXPECT_EQ(controls.TakeNotifications(), UploadNotifications({0, 25, 50, 75, 100}, u"success"));
    EXPECT_EQ(frame.TakeSignals(), "progress 0 shown\nprogress 25 shown\nprogress 50 shown\nprogress 75 shown\n"
                                   "progress 100 shown\nprogress 100 hidden\n");

    device.optimizer.Clear();
    service.SetReadMode(ParametersToRead::AllReadable);
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet());
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 read 4 read 5 ");
}

TEST_F(OnlineConsistencyService, StopsAfterAFailureOrACancelRequest)
{
    // The data set starts out as consistent, so the check below proves that a failed upload
    // withdraws this state.
    service.SetOnlineDataSetConsistent();
    device.unansweredId = 2;
    EXPECT_FALSE(service.CreateConsistentOnlineDataSet());
    EXPECT_FALSE(service.IsOnlineDataSetConsistent());
    EXPECT_EQ(device.TakeRequests(), "read 1 read 2 ");
    // Only parameter 1 was read, which gives 25. The failure then jumps to 100, and the result
    // text tells it from a success.
    EXPECT_EQ(controls.TakeNotifications(), UploadNotifications({0, 25, 100}, u"error"));
    EXPECT_TRUE(device.optimizer.pendingParameters.empty());
    EXPECT_TRUE(frame.TakeSignals().ends_with("progress 100 hidden\n"));

    device.unansweredId = 0;
    // The cancel request arrives while parameter 1 is being read. That read still completes and
    // counts as 25, but parameter 2 is not requested.
    device.onReadRequest = [&](std::uint32_t) { service.CancelConsistencyUpload(); };
    EXPECT_FALSE(service.CreateConsistentOnlineDataSet());
    EXPECT_EQ(device.TakeRequests(), "read 1 ");
    EXPECT_EQ(controls.TakeNotifications(), UploadNotifications({0, 25, 100}, u"canceled"));

    device.onReadRequest = nullptr;
    // A cancel request applies to the running upload only, so this one succeeds again.
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet());
}

} // namespace
