// Records the calls of a DTM to its frame, one per line: "progress 50 shown", "audit p1: 3 -> 4", "error ##KEY".
#pragma once

#include "platform/Xml.h"
#include "tests/framework/StandIns.h"

#include <string>
#include <utility>

template <typename Dtm>
class Recording : public Dtm
{
public:
    std::string Take() { return std::exchange(m_calls, {}); }

    bool acceptsTransactions = true;

    void SignalError(std::u16string_view message) override { Add("error " + ToUtf8(message)); }
    void SignalProgress(std::u16string_view title, std::int16_t percent, bool show) override
    {
        Add("progress " + (title.empty() ? "" : ToUtf8(title) + " ") + std::to_string(percent) +
            (show ? " shown" : " hidden"));
    }
    void SignalPrint(std::int32_t functionId, bool check) override
    {
        Add("print " + std::to_string(functionId) + (check ? " checked" : ""));
    }
    bool SignalAuditTrailTransaction(bool start) override
    {
        Add(start ? "audit start" : "audit end");
        return acceptsTransactions;
    }
    void SignalAuditTrailEvent(std::u16string_view event) override { Add("audit " + Describe(event)); }

private:
    void Add(const std::string& call) { m_calls += call + "\n"; }

    static std::string Describe(std::u16string_view event)
    {
        const XmlLoadResult load = LoadXml(event);
        const auto value = [&](std::u16string_view path) { return ToUtf8(load.document.SelectOne(path).InnerText()); };
        if (!load) return ToUtf8(event);
        if (load.document.SelectOne(u"//AuditTrailFunctionEvent"))
            return value(u"//AuditTrailFunctionEvent/@fdt:display");
        return value(u"//AuditTrailVariableEvent/@fdt:name") + ": " + value(u"//ChangedFrom//@fdt:display") + " -> " +
               value(u"//ChangedTo//@fdt:display");
    }

    std::string m_calls;
};

using RecordingFrame = Recording<NotificationStandIn>;
