// Adapts the DTM's XML documents to older frame applications, which do not support all elements and attributes.
#pragma once

#include "framework/IDTMStatus.h"
#include "framework/base/Logger.h"
#include "platform/Xml.h"

#include <span>

class CXMLTagFilterBase
{
public:
    explicit CXMLTagFilterBase(const IDTMStatus& status) : m_status(status) {}

    // These functions filter a document in place. On failure, they log the error and leave `xml` unchanged.
    virtual void FilterParameterDocument(Text& xml) = 0;
    virtual void FilterInformationDocument(Text& xml) = 0;
    virtual void FilterFunctionsDocument(Text& xml) = 0;

protected:
    ~CXMLTagFilterBase() = default;

    // These functions also log each change.
    void RemoveXMLAttribute(const XmlNode& node, std::u16string_view name, std::u16string_view documentName,
                            LogLevel level) const;
    void RemoveXMLElement(const XmlNode& node, std::u16string_view documentName, LogLevel level) const;
    void ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement, std::u16string_view documentName,
                           LogLevel level) const;

    const IDTMStatus& m_status;
};

// The filters for older FDT versions form a chain. This filter is the end of the chain and leaves all documents
// unchanged.
class CXMLTagFilterDummy final : public CXMLTagFilterBase
{
public:
    using CXMLTagFilterBase::CXMLTagFilterBase;
    void FilterParameterDocument(Text&) override {}
    void FilterInformationDocument(Text&) override {}
    void FilterFunctionsDocument(Text&) override {}
};

// Passes documents to the next filter unchanged, because FDT 1.2.1 frame applications support everything that the DTM
// writes.
class CXMLTagFilter_1_2_1 final : public CXMLTagFilterBase
{
public:
    explicit CXMLTagFilter_1_2_1(const IDTMStatus& status) : CXMLTagFilterBase(status), m_nextFilter(status) {}
    void FilterParameterDocument(Text& xml) override { m_nextFilter.FilterParameterDocument(xml); }
    void FilterInformationDocument(Text& xml) override { m_nextFilter.FilterInformationDocument(xml); }
    void FilterFunctionsDocument(Text& xml) override { m_nextFilter.FilterFunctionsDocument(xml); }

private:
    CXMLTagFilterDummy m_nextFilter;
};

class CXMLTagFilter_1_2 final : public CXMLTagFilterBase
{
public:
    explicit CXMLTagFilter_1_2(const IDTMStatus& status) : CXMLTagFilterBase(status), m_nextFilter(status) {}
    void FilterParameterDocument(Text& xml) override;
    void FilterInformationDocument(Text& xml) override;
    void FilterFunctionsDocument(Text& xml) override;

    // Removes from a <fdt:DtmDeviceType> element everything that FDT 1.2 frame applications do not support.
    void FilterDeviceType(const XmlNode& deviceType) const;

private:
    void RemoveElements(std::span<const XmlNode> nodes, std::u16string_view documentName, LogLevel level) const;
    void FilterBusInformation(const XmlNode& bus) const;
    void ReplaceWithOrdinaryFunction(const XmlNode& function, std::u16string_view elementName) const;
    void RemoveAllButOneIcon(const XmlNode& deviceType) const;

    CXMLTagFilter_1_2_1 m_nextFilter;
};
