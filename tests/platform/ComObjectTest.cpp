/*
 * Checks the COM object base, its smart pointer and ComError with a small test object. `Lamp`
 * writes what happens to it into a log that the test owns, so the order of pressing, preparing
 * destruction and destruction can be compared afterwards. The tests steer it by its constructor
 * argument, which can make construction fail, and by its public fields.
 */
#include "platform/ComObject.h"
#include "platform/Thread.h"

#include <gtest/gtest.h>

namespace {

struct ISwitch : IDispatch
{
    static constexpr GUID iid = u"7C2B6C1E-2C0B-4B8C-8B3B-0B8E5F0A1C11"_guid;
    virtual HRESULT Press() = 0;

protected:
    // Protected and not virtual, so that code outside cannot delete the object through an
    // interface pointer; the reference count alone decides its lifetime.
    ~ISwitch() = default;
};

struct IDimmer : IDispatch
{
    static constexpr GUID iid = u"7C2B6C1E-2C0B-4B8C-8B3B-0B8E5F0A1C12"_guid;

protected:
    ~IDimmer() = default;
};

class Lamp final : public ComObject<IClassFactory, ISwitch, IDimmer>
{
public:
    explicit Lamp(std::vector<std::string>& log, HRESULT constructionResult = S_OK)
        : m_log(log),
          m_constructionResult(constructionResult)
    {
        AddAndReleaseReference();
    }
    ~Lamp() override { m_log.push_back("destroyed"); }

    HRESULT CreateInstance(IUnknown*, const GUID&, void**) override { return E_NOTIMPL; }
    HRESULT LockServer(std::int32_t) override { return E_NOTIMPL; }
    HRESULT Press() override
    {
        // This may release the last reference, yet the next line still uses the member `m_log`.
        // The caller must therefore hold a reference of its own during the call.
        ownReference = nullptr;
        m_log.push_back("pressed");
        return S_OK;
    }

    bool canDim = false;
    ComPtr<ISwitch> ownReference;

private:
    void FinishConstruction() override
    {
        AddAndReleaseReference();
        ThrowIfFailed(m_constructionResult);
    }
    void PrepareDestruction() override
    {
        AddAndReleaseReference();
        m_log.push_back("ends");
    }
    // IDimmer is refused until `canDim` is set. The flag is read at each query, so the answer can
    // change while the object lives.
    bool OffersInterface(const GUID& id) const override { return id != IDimmer::iid || canDim; }
    // Called while the object is being created or destroyed. Releasing the temporary reference must not destroy the
    // object too early or twice.
    void AddAndReleaseReference() { const ComPtr<ISwitch> self = this; }

    std::vector<std::string>& m_log;
    const HRESULT m_constructionResult;
};

TEST(ComObject, QueryInterfaceReturnsOnlyOfferedInterfaces)
{
    std::vector<std::string> log;
    const ComPtr<Lamp> lamp = MakeObject<Lamp>(log);
    const ComPtr<ISwitch> lampSwitch = lamp.As<ISwitch>();
    EXPECT_EQ(lampSwitch.As<IUnknown>(), lamp.As<IClassFactory>().As<IUnknown>())
        << "IUnknown is the object's identity";
    // ISwitch and IDimmer both derive from IDispatch, so the object contains more than one
    // IDispatch; ISwitch comes first in the list.
    EXPECT_EQ(lampSwitch.As<IDispatch>(), ComPtr<IDispatch>(lampSwitch)) << "the first of the list that can";
    EXPECT_FALSE(lampSwitch.As<IDimmer>());
    lamp->canDim = true;
    EXPECT_TRUE(lampSwitch.As<IDimmer>());

    // Starts as a valid address, so that the check below proves that a failed query sets it to
    // null.
    void* object = &log;
    EXPECT_EQ(lampSwitch->QueryInterface(GUID{}, &object), E_NOINTERFACE);
    EXPECT_EQ(object, nullptr);
    EXPECT_EQ(lampSwitch->QueryInterface(ISwitch::iid, nullptr), E_POINTER);
}

TEST(ComObject, StaysAliveDuringACallThatReleasesIt)
{
    // Declared before the lamp, because locals are destroyed in reverse order and ~Lamp() still
    // writes to the log.
    std::vector<std::string> log;
    ComPtr<Lamp> lamp = MakeObject<Lamp>(log);
    EXPECT_TRUE(ModuleLock::IsInUse());
    Lamp* const rawLamp = lamp.Get();
    // The lamp now refers to itself, so it survives the reset of `lamp`, and `rawLamp` stays
    // valid.
    rawLamp->ownReference = rawLamp;
    lamp = nullptr;
    const ComPtr<ISwitch> heldLamp = rawLamp; // Keeps the lamp alive when Press() releases `ownReference`.
    EXPECT_EQ(heldLamp->Press(), S_OK);
    EXPECT_EQ(log, std::vector<std::string>{"pressed"});
}

TEST(ComObject, IsDestroyedIfItsConstructionFails)
{
    std::vector<std::string> log;
    try {
        MakeObject<Lamp>(log, E_OUTOFMEMORY);
        FAIL();
    } catch (const ComError& error) {
        EXPECT_EQ(error.Result(), E_OUTOFMEMORY);
    }
    EXPECT_EQ(log, (std::vector<std::string>{"ends", "destroyed"}));
    EXPECT_FALSE(ModuleLock::IsInUse());
}

TEST(ComPtr, DereferencingNullThrowsInsteadOfCrashing)
{
    const ComPtr<ISwitch> nothing;
    EXPECT_FALSE(nothing.As<IDispatch>());
    EXPECT_THROW(nothing->Press(), ComError);
}

TEST(ComError, ContainsErrorInfoOnlyIfThrownForAFailedCall)
{
    SetErrorInfo(ErrorInfo{.description = u"No bulb"});
    // An error created directly must leave the stored error info in place, because ThrowIfFailed()
    // below still has to find it.
    EXPECT_EQ(ComError(E_FAIL).Description(), u"");
    try {
        ThrowIfFailed(E_FAIL);
        FAIL();
    } catch (const ComError& error) {
        EXPECT_EQ(error.Description(), u"No bulb");
    }
}

#ifndef NDEBUG
TEST(ComObjectDeathTest, AbortsWhenUsedOnAnotherThread)
{
    std::vector<std::string> log;
    const ComPtr<Lamp> lamp = MakeObject<Lamp>(log);
    EXPECT_DEATH(Thread([&] { lamp.As<ISwitch>(); }).Join(), "foreign thread");
}
#endif

} // namespace
