// The bus address of a device, as stored in the <BusInformation> element of a parameter document. Each type of bus has
// its own derived class.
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

    // Reads the address from a parameter document. Clears all values if the document has no <BusInformation> element.
    // Throws CBaseException if the document is invalid.
    virtual void Parse(std::u16string_view xml) = 0;
    virtual Text BuildXML() const = 0;
    virtual bool IsEqual(const CBusInformation& other) const = 0; // Ignores the access rights.
    virtual std::unique_ptr<CBusInformation> Clone() const = 0;

    XmlNode GetNode() const; // Returns a new <BusInformation> element, which can be added to any document.

protected:
    // Whether the address may be read and written. These are the values of the XML attributes, or empty strings if the
    // attributes are missing.
    struct AccessRights
    {
        Text readAccess;
        Text writeAccess;
    };
    static AccessRights ParseAccessRights(const XmlNode& address);

    // Throws an exception if the attribute is missing or not a number. An empty attribute is allowed, and means that
    // the address has not been set.
    static Text ParseAddress(const XmlDocument& document, std::u16string_view path);

    // Returns a <BusInformation> element that contains the address element. `addressStartTag` must have no closing
    // bracket ("<SlaveAddress slaveAddress='5' "), because this function appends the access rights.
    static Text BuildXML(std::u16string_view addressStartTag, const AccessRights& access);

    ModifiedFlag m_isDirty = true;
};
