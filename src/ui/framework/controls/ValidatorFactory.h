// Makes the validator that an element of a layout or of control data describes. Each controller has one factory, and
// gives it its texts.
#pragma once

#include "platform/Xml.h"
#include "ui/framework/controls/IValidator.h"

#include <memory>

class CTextProvider;

// Through it an application adds kinds of validators of its own.
class ICustomValidatorFactory
{
public:
    virtual std::unique_ptr<IValidator> CreateValidator(const XmlNode& validator) = 0; // May answer null.

protected:
    ~ICustomValidatorFactory() = default;
};

class CValidatorFactory
{
public:
    // Null leaves the old one.
    void SetTextResource(const CTextProvider* texts);
    void SetCustomValidatorFactory(ICustomValidatorFactory* factory);

    // Null if the element describes none, or one that cannot be read.
    std::unique_ptr<IValidator> CreateValidator(const XmlNode& element) const;

private:
    std::unique_ptr<IValidator> Create(const XmlNode& validator, std::u16string_view valueType) const;

    ICustomValidatorFactory* m_customFactory = nullptr;
    const CTextProvider* m_texts = nullptr;
};
