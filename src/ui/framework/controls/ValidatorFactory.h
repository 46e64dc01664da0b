// Creates input validators from their XML descriptions.
#pragma once

#include "platform/Xml.h"
#include "ui/framework/controls/IValidator.h"

#include <memory>

class CTextProvider;

// Applications implement this interface to support additional types of validators.
class ICustomValidatorFactory
{
public:
    virtual std::unique_ptr<IValidator> CreateValidator(const XmlNode& validator) = 0; // Null if the type is unknown.

protected:
    ~ICustomValidatorFactory() = default;
};

class CValidatorFactory
{
public:
    // SetTextResource() and SetCustomValidatorFactory() ignore null.
    void SetTextResource(const CTextProvider* texts);
    void SetCustomValidatorFactory(ICustomValidatorFactory* factory);

    // Returns null if the <Validator> child of `controlElement` is missing, invalid or of an unknown type.
    std::unique_ptr<IValidator> CreateValidator(const XmlNode& controlElement) const;

private:
    std::unique_ptr<IValidator> CreateFromValidatorElement(const XmlNode& validator,
                                                           std::u16string_view valueType) const;

    ICustomValidatorFactory* m_customFactory = nullptr;
    const CTextProvider* m_texts = nullptr;
};
