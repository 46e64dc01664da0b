// An instrument of the simulated plant, with its own DTM. Reads the measured value and formats it as a table row.
#pragma once

#include "peers/instrument/ChildDtm.h"
#include "platform/Xml.h"

#include <functional>
#include <string>

class Instrument
{
public:
    // `entry` is this instrument's element in the instrument list from the multiplexer's DTM.
    Instrument(const XmlNode& entry, std::shared_ptr<CallLog> log);

    const Text& ChannelId() const { return m_channelId; }
    const ComPtr<ChildDtm>& Dtm() const { return m_dtm; }

    // Connects if necessary, and reads the primary variable. Calls `done` when the value arrives or the attempt fails.
    void ReadValue(std::function<void()> done);
    void Disconnect(std::function<void()> done);

    const std::string& Tag() const { return m_tag; }

    // Returns the value with its unit, such as "5.02 bar", or the reason why there is no value.
    const std::string& DisplayText() const { return m_displayText; }
    bool HasValue() const { return m_hasValue; }

    static std::string GetTableHeading();
    std::string GetTableRow() const;

private:
    void HandleCall(const PeerCall& call);
    void SendReadCommand();
    void ReadResponse(std::u16string_view response);
    void Fail(const std::string& reason);
    void FinishRequest(std::string measurementColumns);

    Text m_channelId;
    std::string m_deviceColumns; // The part of the table row before the measured value.
    std::string m_measurementColumns;
    std::string m_tag;
    std::string m_displayText;
    bool m_hasValue = false;
    ComPtr<ChildDtm> m_dtm;
    std::function<void()> m_onDone; // Empty if no request is pending.
};
