// An instrument as the user sees it: its place in the list of the multiplexer's DTM, and what its own DTM has last
// read.
#pragma once

#include "peers/instrument/ChildDtm.h"
#include "platform/Xml.h"

#include <functional>
#include <string>

class Instrument
{
public:
    // `entry` comes from the list of instruments.
    Instrument(const XmlNode& entry, std::shared_ptr<CallLog> log);

    const Text& ChannelId() const { return m_channelId; }
    const ComPtr<ChildDtm>& Dtm() const { return m_dtm; }

    // Connects if need be and reads the primary variable. `done` runs when there is an answer, or none to be had.
    void Read(std::function<void()> done);
    void Disconnect(std::function<void()> done);

    const std::string& Tag() const { return m_tag; }
    const std::string& Value() const { return m_value; } // "5.02 bar", or why there is none.
    bool HasValue() const { return m_hasValue; }

    static std::string Heading();
    std::string Row() const;

private:
    void Hear(const PeerCall& call);
    void ReadVariable();
    void TakeVariable(std::u16string_view response);
    void Fail(const std::string& reason);
    void Finish(std::string reading);

    Text m_channelId;
    std::string m_place; // What the row begins with.
    std::string m_reading;
    std::string m_tag;
    std::string m_value;
    bool m_hasValue = false;
    ComPtr<ChildDtm> m_dtm;
    std::function<void()> m_done; // Empty while nothing is asked.
};
