#include "DeviceModel/dataset/OnlineConsistencyService.h"

#include "DeviceModel/parameters/NumberParameters.h"
#include "tests/DeviceModel/RecordingFrame.h"
#include "tests/DeviceModel/Stores.h"
#include "tests/DeviceModel/TransferDevice.h"

namespace {

struct Controls final : IUIManager
{
    void NotifyControl(std::u16string_view, std::int32_t, std::u16string_view) override {}
    void NotifyAllControls(std::int32_t code, std::u16string_view text) override
    {
        heard += std::to_string(code) + " '" + ToUtf8(text) + "' ";
    }
    std::string Take() { return std::exchange(heard, {}); }
    std::string heard;
};

// Four parameters with observers, and a fifth without.
class OnlineConsistencyService : public testing::Test
{
protected:
    OnlineConsistencyService()
    {
        for (const std::uint32_t id : {1, 2, 3, 4, 5}) {
            CPrimitiveParameter& parameter = *stores.online.factory.CreateNumericParameter(id, u"", ValueType::EUInt8);
            if (id < 5) parameter.AddObserver(std::make_unique<CountingObserver>(observed));
        }
    }

    Stores stores;
    TransferDevice device{stores.registry};
    RecordingFrame frame;
    Controls controls;
    CountingObserver::Counts observed;
    COnlineConsistencyService service{device, stores.online.memory, frame, controls};
};

TEST_F(OnlineConsistencyService, ReadsWhatSomebodyObserves)
{
    EXPECT_FALSE(service.IsOnlineDataSetConsistent());
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet());
    EXPECT_TRUE(service.IsOnlineDataSetConsistent());
    EXPECT_EQ(device.Take(), "read 1 read 2 read 4 "); // 3 comes with 2.
    EXPECT_EQ(observed.changed, 4);
    EXPECT_EQ(controls.Take(), "141 '' 140 '0' 140 '25' 140 '50' 140 '75' 140 '100' 142 'success' ");
    EXPECT_EQ(frame.Take(), "progress 0 shown\nprogress 25 shown\nprogress 50 shown\nprogress 75 shown\n"
                            "progress 100 shown\nprogress 100 hidden\n");

    device.optimizer.Clear();
    service.SetReadMode(ConsistencyReadMode::AllReadable);
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet());
    EXPECT_EQ(device.Take(), "read 1 read 2 read 4 read 5 ");
}

TEST_F(OnlineConsistencyService, EndsWithTheFirstFailureOrACancelRequest)
{
    service.SetOnlineDataSetConsistent();
    device.silentTo = 2;
    EXPECT_FALSE(service.CreateConsistentOnlineDataSet());
    EXPECT_FALSE(service.IsOnlineDataSetConsistent());
    EXPECT_EQ(device.Take(), "read 1 read 2 ");
    EXPECT_EQ(controls.Take(), "141 '' 140 '0' 140 '25' 140 '100' 142 'error' ");
    EXPECT_TRUE(device.optimizer.marks.empty());
    EXPECT_TRUE(frame.Take().ends_with("progress 100 hidden\n"));

    device.silentTo = 0;
    device.onRead = [&](std::uint32_t) { service.CancelConsistencyUpload(); };
    EXPECT_FALSE(service.CreateConsistentOnlineDataSet());
    EXPECT_EQ(device.Take(), "read 1 ");
    EXPECT_EQ(controls.Take(), "141 '' 140 '0' 140 '25' 140 '100' 142 'canceled' ");

    device.onRead = nullptr;
    EXPECT_TRUE(service.CreateConsistentOnlineDataSet());
}

} // namespace
