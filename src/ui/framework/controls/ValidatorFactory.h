// Creates validators from their descriptions in a layout or in control data. Each CUIController owns one factory and
// passes its text resource to the factory.
#pragma once

#include "platform/Xml.h"
#include "ui/framework/controls/IValidator.h"

#include <memory>

class CTextProvider;

// Applications implement this interface to add their own types of validators.
class ICustomValidatorFactory
{
public:
    virtual std::unique_ptr<IValidator> CreateValidator(const XmlNode& validator) = 0; // May return null.

protected:
    ~ICustomValidatorFactory() = default;
};

class CValidatorFactory
{
public:
    // Both functions ignore null.
    void SetTextResource(const CTextProvider* texts);
    void SetCustomValidatorFactory(ICustomValidatorFactory* factory);

    // Returns null if `element` has no Validator element, or if the Validator element is invalid or has an unknown
    // type.
    std::unique_ptr<IValidator> CreateValidator(const XmlNode& element) const;

private:
    std::unique_ptr<IValidator> CreateFromValidatorElement(const XmlNode& validator,
                                                           std::u16string_view valueType) const;

    ICustomValidatorFactory* m_customFactory = nullptr;
    const CTextProvider* m_texts = nullptr;
};
