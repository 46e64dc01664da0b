// Makes a DTM work with the FDT version that its frame application supports. Each FDT version has its own subclass.
#pragma once

#include "framework/base/FdtEnumerations.h"
#include "framework/frame/XMLTagFilter.h"

class CFdtVersionExtenderBase
{
public:
    explicit CFdtVersionExtenderBase(const IDTMStatus& status) : m_status(status) {}
    virtual ~CFdtVersionExtenderBase() = default;

    virtual FdtVersion GetFdtVersion() const { return FdtVersion::V1_2; }
    virtual CXMLTagFilterBase& GetXMLTagFilter() = 0;

    // Returns true if the DTM's current state allows this kind of request to the frame application.
    virtual bool VerifyOutgoingCondition(DTMOutgoingCondition) const { return true; }

protected:
    const IDTMStatus& m_status;
};

class CFdtVersionExtender_1_2 : public CFdtVersionExtenderBase
{
public:
    explicit CFdtVersionExtender_1_2(const IDTMStatus& status) : CFdtVersionExtenderBase(status), m_filter(status) {}
    CXMLTagFilterBase& GetXMLTagFilter() override { return m_filter; }

private:
    CXMLTagFilter_1_2 m_filter;
};

class CFdtVersionExtender_1_2_1 final : public CFdtVersionExtender_1_2
{
public:
    explicit CFdtVersionExtender_1_2_1(const IDTMStatus& status) : CFdtVersionExtender_1_2(status), m_filter(status) {}
    FdtVersion GetFdtVersion() const override { return FdtVersion::V1_2_1; }
    CXMLTagFilterBase& GetXMLTagFilter() override { return m_filter; }
    bool VerifyOutgoingCondition(DTMOutgoingCondition condition) const override;

private:
    CXMLTagFilter_1_2_1 m_filter;
};
