// The bus address of a device. Each type of bus has its own derived class.
#pragma once

#include "framework/base/ModifiedFlag.h"
#include "framework/data/IPersistence.h"
#include "platform/Xml.h"

#include <memory>

class CBusInformation : public IPersistence
{
public:
    void ReadFromXML(std::u16string_view xml) final;
    Text WriteToXML() const final { return BuildXML(); }
    bool IsDirty() const final { return m_isDirty; }
    void ResetDirty() final { m_isDirty = false; }

    // Clears the address if `xml` contains none. Throws CBaseException if `xml` is invalid.
    virtual void Parse(std::u16string_view xml) = 0;
    virtual Text BuildXML() const = 0;
    virtual bool IsEqual(const CBusInformation& other) const = 0; // Ignores the access rights.
    virtual std::unique_ptr<CBusInformation> Clone() const = 0;

    XmlNode GetNode() const; // Returns a new <BusInformation> element, which can be added to any document.

protected:
    // Specifies whether the bus address may be read and written. Each member stores the value of the XML attribute with
    // the same name, or an empty string if the attribute is missing.
    struct AccessRights
    {
        Text readAccess;
        Text writeAccess;
    };
    static AccessRights ParseAccessRights(const XmlNode& address);

    // The attribute at `path` must exist, and must be a number or empty. Otherwise, this function throws an exception.
    static Text ParseAddress(const XmlDocument& document, std::u16string_view path);

    // `addressStartTag` is an unclosed start tag, such as "<SlaveAddress slaveAddress='5' ".
    static Text BuildXML(std::u16string_view addressStartTag, const AccessRights& access);

    ModifiedFlag m_isDirty = true;
};
