// Where a device sits on the bus of its parent: the element <BusInformation> of a parameter document. Each kind of bus
// has a class of its own.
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

    // Finds the element anywhere in the document; without one all is empty afterwards. Throws CBaseException.
    virtual void Parse(std::u16string_view xml) = 0;
    virtual Text BuildXML() const = 0;
    virtual bool IsEqual(const CBusInformation& other) const = 0; // The same kind and address.
    virtual std::unique_ptr<CBusInformation> Clone() const = 0;

    XmlNode GetNode() const; // A new element, free to be put into any document.

protected:
    // Who may read and write the address.
    struct Access
    {
        Text read;
        Text write;
    };
    static Access ParseAccess(const XmlNode& address);

    // Throws for an attribute that is missing or no number. Empty is the address that was never set.
    static Text ParseAddress(const XmlDocument& document, std::u16string_view path);

    // `address` is the beginning of the address element, such as "<SlaveAddress slaveAddress='5' ".
    static Text BuildXML(std::u16string_view address, const Access& access);

    ModifiedFlag m_isDirty = true;
};
