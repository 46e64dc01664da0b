/*
 * Tests how audit events reach the frame application and how they are written as XML. The fixture
 * connects a started service with a frame that records its calls as text, so the tests can compare
 * their order. TakeSignals() also clears the record, so a check sees just the calls since the
 * previous one. Rejected events show up in the log file instead.
 */
#include "DeviceModel/dataset/AuditService.h"

#include "DeviceModel/CommonServices.h"
#include "DeviceModel/dataset/AuditTrailEvent.h"
#include "DeviceModel/dataset/AuditTransaction.h"
#include "fdt/ParameterStore.h"
#include "framework/base/XMLLoader.h"
#include "tests/DeviceModel/RecordingFrame.h"
#include "tests/framework/Failure.h"
#include "tests/framework/LogFile.h"
#include "tests/framework/SameXml.h"

namespace {

class AuditService : public testing::Test
{
protected:
    AuditService() { audit.StartService(); }

    bool HasLogged(const std::string& text) const { return log.Records().find(text) != std::string::npos; }

    const LogFile log;
    CCommonServices services;
    RecordingFrame frame;
    // Declared last because it uses `services` and `frame`: members are created in this order and
    // destroyed in reverse.
    CAuditService audit{services, frame};
};

TEST_F(AuditService, SendsEventsOnlyWithinATransaction)
{
    audit.LogEvent(u"lost");
    EXPECT_EQ(frame.TakeSignals(), "");
    EXPECT_TRUE(HasLogged("Fail to log audit event.\nCAuditService"));
    EXPECT_TRUE(HasLogged("##AUDIT_TRAIL_NOT_STARTED"));

    // The transaction ends with this block, which sends "audit end". The event "late" therefore
    // finds no open transaction and is logged as a failure.
    if (const AuditTransaction transaction(audit); transaction.IsOpen()) {
        audit.LogEvent(u"a");
        audit.LogStandardEvent(u"b");
    }
    audit.LogStandardEvent(u"late");
    EXPECT_EQ(frame.TakeSignals(), "audit start\naudit a\naudit b\naudit end\n");
    EXPECT_TRUE(HasLogged("Fail to log standard audit event."));

    // If the frame refuses, the start was already signalled, but no end may follow.
    frame.acceptsAuditTransactions = false;
    EXPECT_FALSE(AuditTransaction(audit).IsOpen());
    EXPECT_EQ(frame.TakeSignals(), "audit start\n");

    audit.StopService();
    // A stopped service does not even ask the frame, so no start is recorded.
    EXPECT_FALSE(audit.StartTransaction());
    audit.LogEvent(u"stopped");
    EXPECT_EQ(frame.TakeSignals(), "");
    EXPECT_TRUE(HasLogged("Fail to log audit trail event: service not started yet.\nstopped"));
}

TEST_F(AuditService, CachesEventsUntilTheChangesAreAppliedOrDiscarded)
{
    // Events can be cached while the service is stopped, and StartService() keeps them. They are
    // filed by store and number, so taking (online, 19) leaves "first" and "other" in the cache.
    audit.StopService();
    audit.CacheEvent(u"first", c_offlineStoreId, 19);
    audit.CacheEvent(u"online", c_onlineStoreId, 19);
    audit.CacheEvent(u"second", c_offlineStoreId, 20);
    audit.CacheEvent(u"other", c_onlineStoreId, 20);
    audit.StartService();

    // TakeCachedEvents() must remove the events, or the DTM would log them twice.
    EXPECT_EQ(audit.TakeCachedEvents(c_onlineStoreId, 19), std::vector<Text>{u"online"});
    EXPECT_EQ(audit.TakeCachedEvents(c_onlineStoreId, 19), std::vector<Text>());
    {
        const AuditTransaction transaction(audit);
        audit.CommitCachedEvents(c_offlineStoreId);
        // The second commit finds nothing left, so "first" and "second" are sent once.
        audit.CommitCachedEvents(c_offlineStoreId);
    }
    EXPECT_EQ(frame.TakeSignals(), "audit start\naudit first\naudit second\naudit end\n");

    audit.CommitCachedEvents(c_onlineStoreId); // Discards the events, because no transaction is open.
    EXPECT_TRUE(HasLogged("Fail to commit cached audit trail event: service not started yet. They are discarded."));
    audit.CacheEvent(u"dropped", c_onlineStoreId, 19);
    audit.DiscardCachedEvents(c_onlineStoreId);
    const AuditTransaction transaction(audit);
    // Sends neither "other", which the commit without a transaction discarded, nor "dropped". The
    // transaction is still open at the check, so "audit end" is not expected yet.
    audit.CommitCachedEvents(c_onlineStoreId);
    EXPECT_EQ(frame.TakeSignals(), "audit start\n");
}

TEST(LogAuditTrailEvent, CreatesDocumentsThatMatchTheSchemas)
{
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    CAuditTrailEvent event;
    // Without an Init call there is no event to write, so GetXML() must fail.
    EXPECT_EQ(Failure([&] { event.GetXML(); }), "528 ");

    const Text head = u"<FDT xmlns='x-schema:DTMAuditTrailSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
                      u"<AuditTrailEvent>";
    const Text tail = u"</AuditTrailEvent></FDT>";
    event.InitFunctionEvent(u"Upload <started>.");
    EXPECT_SAME_XML(event.GetXML(), head + u"<AuditTrailFunctionEvent fdt:display='Upload &lt;started&gt;.'/>" + tail);
    // The empty old value must still produce a ChangedFrom element. The object is reused, so
    // nothing of the function event may remain.
    event.InitVariableEvent(u"p1", u"", u"4");
    EXPECT_SAME_XML(event.GetXML(),
                    head +
                        u"<AuditTrailVariableEvent fdt:name='p1'><ChangedFrom><AuditTrailVariable fdt:display=''/>"
                        u"</ChangedFrom><ChangedTo><AuditTrailVariable fdt:display='4'/></ChangedTo>"
                        u"</AuditTrailVariableEvent>" +
                        tail);
    event.Init(CAuditTrailEvent::Kind::DeviceStatus);
    EXPECT_SAME_XML(event.GetXML(), head + u"<AuditTrailDeviceStatusEvent fdt:statusFlag=''/>" + tail);
}

} // namespace
