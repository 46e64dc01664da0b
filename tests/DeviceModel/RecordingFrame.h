// Records the signals that a DTM sends to its frame, one per line, such as "progress 50 shown" or "error ##KEY".
#pragma once

#include "platform/Xml.h"
#include "tests/framework/StandIns.h"

#include <string>
#include <utility>

template <typename Dtm>
class SignalRecorder : public Dtm
{
public:
    std::string TakeSignals() { return std::exchange(m_signals, {}); }

    bool acceptsAuditTransactions = true;

    void SignalError(std::u16string_view message) override { Record("error " + ToUtf8(message)); }
    void SignalProgress(std::u16string_view title, std::int16_t percent, bool show) override
    {
        Record("progress " + (title.empty() ? "" : ToUtf8(title) + " ") + std::to_string(percent) +
               (show ? " shown" : " hidden"));
    }
    void SignalPrint(std::int32_t functionId, bool checkPrintable) override
    {
        Record("print " + std::to_string(functionId) + (checkPrintable ? " checked" : ""));
    }
    bool SignalAuditTrailTransaction(bool start) override
    {
        Record(start ? "audit start" : "audit end");
        return acceptsAuditTransactions;
    }
    void SignalAuditTrailEvent(std::u16string_view event) override { Record("audit " + DescribeAuditEvent(event)); }

private:
    void Record(const std::string& signal) { m_signals += signal + "\n"; }

    // Returns a short description, such as "p1: 3 -> 4" or "Upload started."
    static std::string DescribeAuditEvent(std::u16string_view event)
    {
        const XmlLoadResult load = LoadXml(event);
        const auto value = [&](std::u16string_view path) { return ToUtf8(load.document.SelectOne(path).InnerText()); };
        if (!load) return ToUtf8(event);
        if (load.document.SelectOne(u"//AuditTrailFunctionEvent"))
            return value(u"//AuditTrailFunctionEvent/@fdt:display");
        return value(u"//AuditTrailVariableEvent/@fdt:name") + ": " + value(u"//ChangedFrom//@fdt:display") + " -> " +
               value(u"//ChangedTo//@fdt:display");
    }

    std::string m_signals;
};

using RecordingFrame = SignalRecorder<NotificationStandIn>;
