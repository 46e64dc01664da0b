#include "DeviceModel/parameters/PrimitiveParameter.h"

#include "DeviceModel/methods/IOperations.h"
#include "DeviceModel/parameters/EnumParameters.h"
#include "DeviceModel/parameters/NumericParameter.h"
#include "DeviceModel/parameters/UpdaterExample.h"
#include "framework/base/BaseException.h"
#include "tests/DeviceModel/TestParameterStore.h"
#include "tests/framework/LogFile.h"

#include <array>

namespace {

// Records the last device method that was started. Method 12 fails, and method 13 throws an exception.
class OperationsStandIn final : public IOperations
{
public:
    bool ExecuteMethod(std::uint32_t method, std::u16string_view progId) override
    {
        if (method == 13) throw CBaseException(Text(u"Method"), u"no device", u"detail");
        last = ToUtf8(progId) + " " + std::to_string(method);
        return method != 12;
    }
    bool ExecuteMethodByName(std::u16string_view, std::u16string_view) override { return false; }
    bool ReserveMethod() override { return false; }
    void ReleaseReservation() override {}
    bool CancelMethod() override { return false; }
    bool SetMethodResponse(const Text&) override { return false; }
    bool CanCancelWithoutAbortMethods() const override { return true; }
    bool IsMethodRunning() const override { return false; }
    IMethod* GetMethod(std::uint32_t) const override { return nullptr; }
    IMethod* GetMethodByName(std::u16string_view) const override { return nullptr; }

    std::string last;
};

class FailingUpdater final : public CUpdaterExample
{
public:
    FailingUpdater(int& runs) : CUpdaterExample(nullptr, 0), m_runs(runs) {}
    bool Update(CPrimitiveParameter&, Text& message) override
    {
        ++m_runs;
        message = u"not now";
        return false;
    }
    bool HandleUpdateFailure(CPrimitiveParameter&) override { throw std::logic_error("nobody asks for it"); }

private:
    int& m_runs;
};

class LastValueObserver final : public IParameterObserver
{
public:
    LastValueObserver(CPrimitiveParameter& parameter, Text& value) : m_parameter(parameter), m_value(value) {}
    ~LastValueObserver() override { m_value = m_parameter.GetValueWrapper().GetString(); }
    void ValueChanged() override {}
    void ValueRefreshed() override {}

private:
    CPrimitiveParameter& m_parameter;
    Text& m_value;
};

} // namespace

TEST(PrimitiveParameter, CanBeReadByObserversDuringTheirDestruction)
{
    Text last;
    {
        TestParameterStore store;
        CPrimitiveParameter& parameter = *store.factory.CreateNumericParameter(7, u"", ValueType::EUInt8);
        parameter.GetValueWrapper().SetUInt8(5);
        parameter.AddObserver(std::make_unique<LastValueObserver>(parameter, last));
    }
    EXPECT_EQ(last, u"5");
}

TEST(PrimitiveParameter, RunsDeviceMethodsBeforeAndAfterAnEdit)
{
    TestParameterStore store;
    store.memory.AddUserInterface(u"Test.UI");
    CPrimitiveParameter& parameter = *store.factory.CreateNumericParameter(7, u"", ValueType::EUInt8);
    EXPECT_TRUE(parameter.ExecutePreEditAction());

    OperationsStandIn unused, operations;
    parameter.SetPreEditAction(11, &unused);
    parameter.SetPostEditAction(12, &operations);
    EXPECT_TRUE(parameter.ExecutePreEditAction());
    EXPECT_EQ(operations.last, "Test.UI 11");
    EXPECT_FALSE(parameter.ExecutePostEditAction());

    parameter.SetPostEditAction(13, &operations);
    const LogFile log;
    EXPECT_FALSE(parameter.ExecutePostEditAction());
    EXPECT_TRUE(log.Records().starts_with("Level: 1\nCPrimitiveParameter::ExecutePostEditAction (src/DeviceModel/"));
    EXPECT_TRUE(log.Records().ends_with(")\nMethod\nno device\ndetail\n"));
}

TEST(PrimitiveParameter, CallsItsUpdaterOnEachWriteAndValidation)
{
    TestParameterStore store;
    NotificationRecorder userInterfaces(store.memory);
    CNumericParameter& parameter = *store.factory.CreateNumericParameter(7, u"", ValueType::EUInt8);
    int runs = 0;
    parameter.SetUpdater(std::make_unique<FailingUpdater>(runs));

    parameter.GetValueWrapper().SetUInt8(1);
    EXPECT_EQ(runs, 1);
    // The parameter has no observers, so no user interface is notified.
    EXPECT_EQ(userInterfaces.TakeNotifications(), NotificationRecorder::Notifications());
    store.memory.WriteParameterData(7, std::array<std::uint8_t, 1>{1});
    EXPECT_EQ(runs, 2);
    Text message;
    EXPECT_TRUE(parameter.Validate(message));
    EXPECT_EQ(message, u"not now");
}

TEST(PrimitiveParameter, KeepsANewValueWhenAnObserverThrows)
{
    struct FailingObserver final : IParameterObserver
    {
        void ValueChanged() override { throw std::runtime_error("no"); }
        void ValueRefreshed() override { throw std::runtime_error("no"); }
    };
    TestParameterStore store;
    CEnumParameter& parameter = *store.factory.CreateEnumParameter(1, u"", ValueType::EEnum8);
    parameter.AddPossibleValue(5, u"five", u"");
    CountingObserver::Counts counts;
    parameter.AddObserver(std::make_unique<FailingObserver>());
    parameter.AddObserver(std::make_unique<CountingObserver>(counts));
    Text error;
    EXPECT_TRUE(parameter.SetFromEngineeringValue(u"5", error));
    EXPECT_EQ(parameter.GetEngineeringValue(), u"5");
    EXPECT_EQ(counts.changed, 1);
}
