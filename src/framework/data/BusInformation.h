// The bus address of a device. Parameter documents store the address in a <BusInformation> element. There is a derived
// class for each type of bus.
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

    // Reads the first <BusInformation> element in the document. If there is no such element, clears all values. Throws
    // CBaseException if the document is invalid.
    virtual void Parse(std::u16string_view xml) = 0;
    virtual Text BuildXML() const = 0;
    virtual bool IsEqual(const CBusInformation& other) const = 0; // Compares the bus type and the address.
    virtual std::unique_ptr<CBusInformation> Clone() const = 0;

    XmlNode GetNode() const; // Returns a new <BusInformation> element, which can be added to any document.

protected:
    // The attributes that say whether the address may be read and written. Empty if the element does not have them.
    struct AccessRights
    {
        Text read;
        Text write;
    };
    static AccessRights ParseAccessRights(const XmlNode& address);

    // Returns the value of the attribute at `path`. Throws an exception if the attribute is missing or not a number. An
    // empty attribute is valid and means that the address has not been set yet.
    static Text ParseAddress(const XmlDocument& document, std::u16string_view path);

    // Returns a <BusInformation> element with one child, the address element. `startTag` is the unfinished start tag of
    // the address element, for example "<SlaveAddress slaveAddress='5' ". This function adds the access rights to it.
    static Text BuildXML(std::u16string_view startTag, const AccessRights& access);

    ModifiedFlag m_isDirty = true;
};
