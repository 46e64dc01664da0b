// What the frame prints of the DTM's functions. A function has either a document that somebody has registered, or a
// documentation with its id, from which the document is written. The command worker works with it; what is created at
// the start comes before.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    virtual void RequestPrint(std::int32_t function) = 0; // Has the frame ask for the document. A failure is logged.

    // The document. Empty without one, and after a failure, of which the frame has heard then. Old values of the online
    // store are read from the device first, if that is allowed.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // A document as it is. The first one stays: false for a further one.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Documentations. A title may be a key of the language file; without one they are called after the device type. A
    // store documentation lists the parameters that the function's user interface shows, with the values of that store;
    // every other one lists those of its sections, with the values of the data set; the multiplexer has none of these.
    // Each false says that the id is taken or unknown.
    virtual bool CreateDocumentation(std::int32_t id, const Text& title, const Text& rootName) = 0;
    virtual bool CreateStoreDocumentation(std::int32_t id, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;
    virtual void SetRootSectionName(const Text& name, std::int32_t documentation) = 0; // The section with the id 0.
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t documentation) = 0;
    virtual bool RemoveSection(std::uint32_t section, std::int32_t documentation) = 0;
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t documentation, std::uint32_t section) = 0;
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t documentation, std::uint32_t section) = 0;
};
