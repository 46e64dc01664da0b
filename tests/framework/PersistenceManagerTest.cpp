#include "framework/data/PersistenceManager.h"

#include "framework/data/StreamWrapper.h"
#include "tests/framework/DtmStandIn.h"
#include "tests/framework/Failure.h"
#include "tests/framework/LogFile.h"

#include <atomic>
#include <future>
#include <random>
#include <thread>

using Bytes = std::vector<std::uint8_t>;

using namespace std::chrono_literals;

namespace {

constexpr std::size_t c_dataSetSize = 746; // The size of the data set that FilledDtm saves, in bytes.

// A DTM with data to save.
struct FilledDtm : DtmStandIn
{
    // Setting the values marks the DTM as modified. The final TakeCalls discards the calls made
    // during this setup, so that a test sees only its own.
    FilledDtm()
    {
        InitNew();
        dataSetState = FdtDataSetState::ValidModified;
        savedString.SetValue(u"Zorvik KX20 Multiplexer [5]");
        busAddress.SetSlaveAddress(5);
        TakeCalls();
    }
};

// By default the DTM stays modified after the save, as for a copy. Pass true to make the save
// count as the real one.
Bytes Save(DtmStandIn& dtm, bool clearDirty = false)
{
    const ComPtr<IStream> stream = MakeMemoryStream();
    dtm.manager.Save(stream.Get(), clearDirty);
    return ReadAllBytes(*stream);
}

void Load(DtmStandIn& dtm, const Bytes& data) { dtm.manager.Load(MakeMemoryStream(data).Get()); }

std::uint32_t NumberAt(const Bytes& data, std::size_t offset)
{
    return CStreamWrapper(MakeMemoryStream(std::span(data).subspan(offset))).ReadDWORD();
}

// Converts `data` to an older format, in which the fields after the device type take `fieldBytes` bytes instead of 12.
Bytes ConvertToOlderFormat(const Bytes& data, std::uint32_t version, std::size_t fieldBytes)
{
    // Bytes 366 to 377 hold three numbers of 4 bytes, and older formats have fewer of them. With 4
    // field bytes, the number at 366 stays and the bytes from 370 to 377 are cut out. This works
    // only while the repository is empty, because its items would follow the count at 374.
    Bytes older(data.begin(), data.begin() + 366 + static_cast<std::ptrdiff_t>(fieldBytes));
    older.insert(older.end(), data.begin() + 378, data.end());
    // Only the lowest byte of the version number is replaced, which is enough for versions below
    // 256.
    older[76] = static_cast<std::uint8_t>(version);
    return older;
}

} // namespace

TEST(PersistenceManager, SavesTheDataSetOfADtm)
{
    FilledDtm dtm;
    EXPECT_TRUE(dtm.manager.IsModified());
    // Calculating the size must not call the hooks that surround a real save.
    EXPECT_EQ(dtm.manager.CalculatePersistSize(), c_dataSetSize);
    EXPECT_EQ(dtm.TakeCalls(), "");
    Save(dtm);
    EXPECT_TRUE(dtm.manager.IsModified());
    EXPECT_EQ(dtm.TakeCalls(), "4 5 ");

    // Clearing the modified state adds one status notification between the two hooks.
    const Bytes data = Save(dtm, true);
    EXPECT_FALSE(dtm.manager.IsModified());
    EXPECT_EQ(dtm.TakeCalls(), "4 changed 5 ");
    // The texts start at offset 378. Each is a 4-byte length followed by UTF-16 text without a
    // terminator: 378 + (4 + 54) + (4 + 306) = 746.
    ASSERT_EQ(data.size(), c_dataSetSize);

    // The offset and the value of each number in the data set.
    const std::pair<std::size_t, std::uint32_t> numbers[] = {{0, 72},  {76, 4},  {80, 2},   {84, 278}, {366, 1},
                                                             {370, 0}, {374, 0}, {378, 54}, {436, 306}};
    // The numbers at 0 and 84 are lengths: 0 + 4 + 72 leads to 76, and 84 + 4 + 278 leads to 366.
    // The version is at 76 and the count of saved objects at 80. From 366 on follow the data set
    // state, the flag for changes in the device and the item count of the repository.
    for (const auto& [offset, number] : numbers)
        EXPECT_EQ(NumberAt(data, offset), number) << offset;
    CStreamWrapper texts(MakeMemoryStream(std::span(data).subspan(378)));
    EXPECT_EQ(texts.ReadString(), u"Zorvik KX20 Multiplexer [5]");
    EXPECT_EQ(texts.ReadString(),
              u"<BusInformation xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\n"
              u"<SlaveAddress slaveAddress='5' />\n</BusInformation>");
}

TEST(PersistenceManager, LoadsADataSetIntoNewAndExistingDtms)
{
    FilledDtm saved;
    saved.isModifiedInDevice = true;
    saved.manager.GetRepository().SetItem(u"loops", Variant(8));
    const Bytes data = Save(saved);

    DtmStandIn dtm;
    // A new DTM counts as modified until it has been loaded or saved.
    EXPECT_TRUE(dtm.manager.IsModified());
    Load(dtm, data);
    EXPECT_EQ(dtm.TakeCalls(), "initialize 2 3 ");
    EXPECT_FALSE(dtm.manager.IsModified());
    EXPECT_TRUE(dtm.deviceType.IsEqual(saved.deviceType));
    EXPECT_EQ(dtm.dataSetState, FdtDataSetState::ValidModified);
    EXPECT_TRUE(dtm.isModifiedInDevice);
    EXPECT_EQ(VariantToInt(dtm.manager.GetRepository().GetItem(u"loops")), 8);
    EXPECT_EQ(dtm.savedString.WriteToXML(), u"Zorvik KX20 Multiplexer [5]");
    EXPECT_EQ(dtm.busAddress.GetSlaveAddress(), 5);

    const CDeviceType deviceTypeBefore = dtm.deviceType;
    // The DTM is already initialized, so the second load skips that step and keeps the device
    // type. The load replaces data that was in use, so the DTM counts as modified this time.
    Load(dtm, data);
    EXPECT_EQ(dtm.TakeCalls(), "2 3 ");
    EXPECT_TRUE(dtm.manager.IsModified());
    dtm.deviceType.SetSubDeviceType(u"own");
    // Copies of a device type share their data. If the second load had replaced the device type, this change would not
    // appear in `deviceTypeBefore`.
    EXPECT_EQ(deviceTypeBefore.GetSubDeviceType(), u"own");
}

TEST(PersistenceManager, LoadsDataSetsOfAllVersions)
{
    FilledDtm saved;
    saved.isModifiedInDevice = true;
    const Bytes data = Save(saved);

    // The oldest format has neither the header (84 bytes) nor the fields after the device type (12 bytes).
    Bytes oldest(data.begin() + 84, data.begin() + 366);
    // Without the header and the three numbers, 746 - 84 - 12 = 650 bytes remain.
    oldest.insert(oldest.end(), data.begin() + 378, data.end());
    ASSERT_EQ(oldest.size(), 650u);
    Bytes newer = data;
    // A version higher than the current one must still load, read as the current format.
    newer[76] = 200;
    const struct
    {
        Bytes data;
        bool hasState, hasModified;
    } versions[] = {{oldest, false, false},
                    {ConvertToOlderFormat(data, 1, 0), false, false},
                    {ConvertToOlderFormat(data, 2, 4), true, false},
                    {ConvertToOlderFormat(data, 3, 8), true, true},
                    {data, true, true},
                    {newer, true, true}};
    for (const auto& version : versions) {
        DtmStandIn dtm;
        // These values differ from those of a new DTM, so the checks show whether a load overwrote
        // them. Formats without a state must leave it alone, and the item must survive even a
        // format that contains an empty repository.
        dtm.dataSetState = FdtDataSetState::AllDataLoaded;
        dtm.manager.GetRepository().SetItem(u"kept", Variant(1));
        Load(dtm, version.data);
        EXPECT_EQ(dtm.dataSetState, version.hasState ? FdtDataSetState::ValidModified : FdtDataSetState::AllDataLoaded);
        EXPECT_EQ(dtm.isModifiedInDevice, version.hasModified);
        EXPECT_EQ(VariantToInt(dtm.manager.GetRepository().GetItem(u"kept")), 1);
        EXPECT_EQ(dtm.busAddress.GetSlaveAddress(), 5);
    }

    Bytes fewer = data; // Contains one saved object, but the DTM expects two.
    fewer[80] = 1;
    DtmStandIn dtm;
    Load(dtm, fewer);
    // The load itself succeeds. The object without data reports the problem only when its value is
    // used.
    EXPECT_EQ(dtm.savedString.WriteToXML(), u"Zorvik KX20 Multiplexer [5]");
    EXPECT_EQ(Failure([&] { dtm.busAddress.GetSlaveAddress(); }), "550 Input is empty");
}

TEST(PersistenceManager, RejectsDamagedDataSets)
{
    FilledDtm saved;
    const Bytes data = Save(saved);
    // A truncated data set must be rejected, no matter where it ends.
    for (std::size_t size = 0; size < data.size(); ++size) {
        DtmStandIn dtm;
        const std::string failure =
            Failure([&] { Load(dtm, Bytes(data.begin(), data.begin() + std::ptrdiff_t(size))); });
        EXPECT_NE(failure, "none") << size;
        // The closing hook must run even when the load fails.
        EXPECT_TRUE(dtm.TakeCalls().ends_with("3 ")) << size;
    }
    DtmStandIn dtm;
    // Offset 400 lies inside the first text, which covers the bytes from 382 to 435.
    EXPECT_TRUE(Failure([&] { Load(dtm, Bytes(data.begin(), data.begin() + 400)); }).starts_with("550 "));

    Bytes unsupported = data;
    // The device type data starts at 88, behind its length, and has two bytes per character, so
    // this changes the character with index 108.
    unsupported[88 + 2 * 108] = 'X'; // Changes the device type to one that the DTM does not support.
    DtmStandIn other;
    EXPECT_EQ(Failure([&] { Load(other, unsupported); }), "575 ");
    // Hook 2 is missing, because the device type is checked before that hook is called.
    EXPECT_EQ(other.TakeCalls(), "3 ");
    other.state = DTMState::Zombie;
    EXPECT_EQ(Failure([&] { Load(other, data); }), "525 Reload in state Zombie not allowed!");
    // The DTM is still in the state Zombie, so the error shows that the stream is checked before
    // the state.
    EXPECT_EQ(Failure([&] { other.manager.Load(nullptr); }), "528 ");
}

TEST(PersistenceManager, KeepsChangesAfterAFailedSave)
{
    // This object fails while it is being written. It is declared before the DTM and therefore
    // outlives the manager it is registered with.
    struct : IPersistence
    {
        void ReadFromXML(std::u16string_view) override {}
        Text WriteToXML() const override { throw std::runtime_error("broken"); }
        bool IsDirty() const override { return false; }
        void ResetDirty() override {}
    } broken;

    FilledDtm dtm;
    // Start from an unmodified DTM, so that the change below is the one that must survive.
    Save(dtm, true);
    dtm.savedString.SetValue(u"changed");
    dtm.manager.RegisterPersistentObject(broken);
    dtm.TakeCalls();
    EXPECT_EQ(Failure([&] { Save(dtm, true); }), "550 broken");
    // The status notification is missing because the modified state was not cleared, but the
    // closing hook still runs.
    EXPECT_EQ(dtm.TakeCalls(), "4 5 ");
    EXPECT_TRUE(dtm.manager.IsModified());

    DtmStandIn empty;
    // This DTM was not initialized, so it has nothing that can be saved or measured.
    EXPECT_EQ(Failure([&] { Save(empty); }), "528 ");
    EXPECT_EQ(Failure([&] { empty.manager.CalculatePersistSize(); }), "528 ");
}

TEST(PersistenceManager, ContinuesWhenAHookFails)
{
    const LogFile log;
    FilledDtm saved;
    // The exception is logged and goes no further, so both the save and the load below must
    // complete.
    saved.onStatusChanged = [] { throw std::runtime_error("hook"); };
    const Bytes data = Save(saved, true);
    EXPECT_EQ(data.size(), c_dataSetSize);

    DtmStandIn dtm;
    dtm.onStatusChanged = saved.onStatusChanged;
    Load(dtm, data);
    EXPECT_FALSE(dtm.manager.IsModified());
    EXPECT_NE(log.Records().find("C++ Exception\nhook"), std::string::npos);
}

TEST(PersistenceManager, SharesTheLockOfTheFrameBetweenAllCallers)
{
    FilledDtm dtm;
    CPersistenceManager& manager = dtm.manager;
    // An unmodified DTM keeps save requests out of the calls recorded for the lock.
    Save(dtm, true);
    dtm.TakeCalls();

    EXPECT_FALSE(manager.UnlockDataSet());
    EXPECT_TRUE(manager.LockDataSet());
    // The second lock only raises a count, so the frame receives a single request, and the data
    // set stays locked after the first unlock.
    EXPECT_TRUE(manager.LockDataSet());
    EXPECT_TRUE(manager.UnlockDataSet());
    EXPECT_TRUE(manager.IsLocked());
    EXPECT_EQ(dtm.TakeCalls(), "lock ");

    // An external lock hides the manager's own lock without dropping it. Until it ends, locking,
    // unlocking and save requests do nothing.
    manager.SetExternallyLocked(true);
    EXPECT_FALSE(manager.IsLocked());
    EXPECT_FALSE(manager.LockDataSet());
    EXPECT_FALSE(manager.UnlockDataSet());
    manager.SetModified();
    manager.SaveRequest();
    EXPECT_EQ(dtm.TakeCalls(), "");
    manager.SetExternallyLocked(false);

    // When the frame refuses the unlock, the lock stays held and the caller can try again. The DTM
    // is still modified, so both attempts first ask for a save.
    dtm.frameAcceptsLockCalls = false;
    EXPECT_FALSE(manager.UnlockDataSet());
    EXPECT_TRUE(manager.IsLocked());
    dtm.frameAcceptsLockCalls = true;
    EXPECT_TRUE(manager.UnlockDataSet());
    EXPECT_EQ(dtm.TakeCalls(), "save unlock save unlock ");

    dtm.frameAcceptsLockCalls = false;
    EXPECT_FALSE(manager.LockDataSet());
    EXPECT_FALSE(manager.IsLocked());
}

TEST(PersistenceManager, LocksTheDataSetWhileRequestingASave)
{
    FilledDtm dtm;
    dtm.manager.SaveRequest();
    // The frame application did not save the data set, so the DTM asks a second time.
    EXPECT_EQ(dtm.TakeCalls(), "lock save save unlock ");

    // This frame saves during the request, so the DTM is no longer modified when it unlocks and
    // does not ask again.
    dtm.onSave = [&] { Save(dtm, true); };
    dtm.manager.SaveRequest();
    EXPECT_EQ(dtm.TakeCalls(), "lock save 4 changed 5 unlock ");
    dtm.manager.SaveRequest();
    EXPECT_EQ(dtm.TakeCalls(), "");

    dtm.manager.SetModified();
    // Without the lock, no save is requested.
    dtm.frameAcceptsLockCalls = false;
    dtm.manager.SaveRequest();
    EXPECT_EQ(dtm.TakeCalls(), "lock ");
}

TEST(PersistenceManager, SendsOneLockRequestForConcurrentCallers)
{
    FilledDtm dtm;
    Save(dtm, true);
    dtm.TakeCalls();
    CPersistenceManager& manager = dtm.manager;
    for (const bool frameAcceptsLockCalls : {true, false}) {
        std::future<bool> other;
        dtm.frameAcceptsLockCalls = frameAcceptsLockCalls;
        dtm.onLock = [&] {
            EXPECT_FALSE(manager.LockDataSet()); // Must fail at once, because waiting would cause a deadlock.
            // The other thread must wait for the answer to the running request. The timeout shows
            // that it has not returned yet.
            other = std::async(std::launch::async, [&] { return manager.LockDataSet(); });
            EXPECT_EQ(other.wait_for(20ms), std::future_status::timeout);
        };
        EXPECT_EQ(manager.LockDataSet(), frameAcceptsLockCalls);
        EXPECT_EQ(other.get(), frameAcceptsLockCalls);
        // If the lock was granted, both threads count as holders: the first unlock lowers the
        // count and the second one reaches the frame.
        EXPECT_EQ(manager.UnlockDataSet(), frameAcceptsLockCalls);
        EXPECT_EQ(manager.UnlockDataSet(), frameAcceptsLockCalls);
        // If the frame application grants the lock, both threads share this lock. Otherwise, the second thread sends
        // its own request.
        EXPECT_EQ(dtm.TakeCalls(), frameAcceptsLockCalls ? "lock unlock " : "lock lock ");
    }
}

// A thread locks the data set while another thread is unlocking it. The DTM must ask the frame application for a new
// lock.
TEST(PersistenceManager, RequestsANewLockAfterTheRelease)
{
    FilledDtm dtm;
    Save(dtm, true);
    CPersistenceManager& manager = dtm.manager;
    for (const bool frameAcceptsLockCalls : {true, false}) {
        dtm.frameAcceptsLockCalls = true;
        EXPECT_TRUE(manager.LockDataSet());
        dtm.TakeCalls();

        std::future<bool> other;
        dtm.onUnlock = [&] {
            EXPECT_FALSE(manager.LockDataSet()); // Must fail at once, because waiting would cause a deadlock.
            EXPECT_FALSE(manager.UnlockDataSet());
            // This thread must wait until the release is complete and then send a request of its
            // own, instead of sharing a lock that is about to end.
            other = std::async(std::launch::async, [&] { return manager.LockDataSet(); });
            EXPECT_EQ(other.wait_for(20ms), std::future_status::timeout);
            // The new answer is set only when the new lock request arrives, so the frame still
            // accepts the unlock that is running now.
            dtm.onLock = [&] { dtm.frameAcceptsLockCalls = frameAcceptsLockCalls; };
        };
        EXPECT_TRUE(manager.UnlockDataSet());
        EXPECT_EQ(other.get(), frameAcceptsLockCalls);
        EXPECT_EQ(manager.IsLocked(), frameAcceptsLockCalls);
        EXPECT_EQ(dtm.TakeCalls(), "unlock lock ");
        // The next round must start without a lock. After a refusal there is nothing to release.
        if (frameAcceptsLockCalls) manager.UnlockDataSet();
    }
}

TEST(PersistenceManager, ReleasesAllLocksDespiteConcurrentCalls)
{
    struct DtmWithFrame final : FilledDtm
    {
        bool LockDataSet() override // The frame application grants one lock at a time.
        {
            WaitForRandomTime();
            // The old value tells whether the lock was free. If the manager sent a second request
            // before releasing the first lock, this would return false and the expectation in the
            // worker would fail.
            const bool isFree = !isLocked.exchange(true);
            WaitForRandomTime();
            return isFree;
        }
        bool UnlockDataSet() override
        {
            WaitForRandomTime();
            return isLocked.exchange(false);
        }
        static void WaitForRandomTime() // Varies the order of concurrent calls.
        {
            // Each thread has its own generator, because sharing one would be a data race.
            thread_local std::minstd_rand random(std::random_device{}());
            const auto end = std::chrono::steady_clock::now() + std::chrono::microseconds(random() % 20);
            // Waits actively for 0 to 19 microseconds, since a sleep could take far longer and
            // would hide close overlaps.
            while (std::chrono::steady_clock::now() < end) {
            }
        }
        bool SignalSaveRequest() override { return true; }
        std::atomic<bool> isLocked = false;
    } dtm;

    const auto work = [&dtm](int rounds) {
        for (; rounds > 0; --rounds) {
            // Marks the data as modified in each round, so that unlocking and the save request
            // have a reason to contact the frame.
            dtm.manager.SetModified();
            EXPECT_TRUE(dtm.manager.LockDataSet());
            EXPECT_TRUE(dtm.manager.IsLocked());
            EXPECT_TRUE(dtm.manager.UnlockDataSet());
            dtm.manager.SaveRequest();
        }
    };
    const auto end = std::chrono::steady_clock::now() + 30s; // Limits the test's run time on a slow machine.
    for (int i = 0; i < 200 && std::chrono::steady_clock::now() < end; ++i) {
        std::thread worker(work, 10), other(work, 10);
        // These saves clear the modified state while the workers are setting it and locking.
        for (int saves = 0; saves < 3; ++saves) {
            dtm.savedString.SetValue(FromUtf8(std::to_string(saves)));
            dtm.manager.Save(MakeMemoryStream().Get(), true);
        }
        worker.join();
        other.join();
        // Both workers have released what they locked, so a lock that remains on either side means
        // that an unlock was lost.
        ASSERT_FALSE(dtm.manager.IsLocked()) << i;
        ASSERT_FALSE(dtm.isLocked) << i;
    }
}

TEST(PersistenceManager, LogsAMissingUnlock)
{
    const LogFile log;
    {
        DtmStandIn dtm;
        // The lock is still held when the block ends, and the message is logged while the DTM is
        // destroyed.
        dtm.manager.LockDataSet();
    }
    EXPECT_NE(log.Records().find("Missing UnlockDataSet!"), std::string::npos);
}
