// Takes out of the DTM's documents what an older frame does not know.
#pragma once

#include "framework/IDTMStatus.h"
#include "framework/base/Logger.h"
#include "platform/Xml.h"

#include <span>

class CXMLTagFilterBase
{
public:
    explicit CXMLTagFilterBase(const IDTMStatus& status) : m_status(status) {}

    // Each replaces the text by the filtered one, and leaves it alone if it cannot be filtered.
    virtual void FilterParameterDocument(Text& xml) = 0;
    virtual void FilterInformationDocument(Text& xml) = 0;
    virtual void FilterFunctionsDocument(Text& xml) = 0;

protected:
    ~CXMLTagFilterBase() = default;

    // Each leaves a record of what it did to which document.
    void RemoveXMLAttribute(const XmlNode& node, std::u16string_view name, std::u16string_view document,
                            LogLevel level) const;
    void RemoveXMLElement(const XmlNode& node, std::u16string_view document, LogLevel level) const;
    void ReplaceXMLElement(const XmlNode& old, const XmlNode& replacement, std::u16string_view document,
                           LogLevel level) const;

    const IDTMStatus& m_status;
};

// Changes nothing: the documents are written for the newest version.
class CXMLTagFilterDummy final : public CXMLTagFilterBase
{
public:
    using CXMLTagFilterBase::CXMLTagFilterBase;
    void FilterParameterDocument(Text&) override {}
    void FilterInformationDocument(Text&) override {}
    void FilterFunctionsDocument(Text&) override {}
};

// Each filter hands its result to that of the next version.
class CXMLTagFilter_1_2_1 final : public CXMLTagFilterBase
{
public:
    explicit CXMLTagFilter_1_2_1(const IDTMStatus& status) : CXMLTagFilterBase(status), m_next(status) {}
    void FilterParameterDocument(Text& xml) override { m_next.FilterParameterDocument(xml); }
    void FilterInformationDocument(Text& xml) override { m_next.FilterInformationDocument(xml); }
    void FilterFunctionsDocument(Text& xml) override { m_next.FilterFunctionsDocument(xml); }

private:
    CXMLTagFilterDummy m_next;
};

class CXMLTagFilter_1_2 final : public CXMLTagFilterBase
{
public:
    explicit CXMLTagFilter_1_2(const IDTMStatus& status) : CXMLTagFilterBase(status), m_next(status) {}
    void FilterParameterDocument(Text& xml) override;
    void FilterInformationDocument(Text& xml) override;
    void FilterFunctionsDocument(Text& xml) override;

    void FilterDeviceType(const XmlNode& deviceType) const; // One element, in place.

private:
    void RemoveAll(std::span<const XmlNode> nodes, std::u16string_view document, LogLevel level) const;
    void FilterBusInformation(const XmlNode& bus) const;
    void MakeOrdinary(const XmlNode& function, std::u16string_view name) const;
    void KeepOneIcon(const XmlNode& deviceType) const;

    CXMLTagFilter_1_2_1 m_next;
};
