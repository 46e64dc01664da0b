// Provides the documents that the frame prints for the functions of the DTM. A function can have a registered document,
// which is printed without changes. Otherwise the document is created from the documentation that has the same id as
// the function.
//
// RequestPrint is thread-safe. After the initialization, only the command worker may call the other functions.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    // Asks the frame to print the document of a function. The frame then requests the document from the DTM. Errors are
    // logged.
    virtual void RequestPrint(std::int32_t function) = 0;

    // Return the document of a function. Return an empty string if the function has no document, or after an error.
    // Errors are reported to the user.
    //
    // If `uploadAllowed` is true, outdated values in the online store are read from the device first.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // Registers a document that is printed without changes. Returns false if the function already has a registered
    // document.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Create or change a documentation. `title` may be a language key. If `title` is empty, the document has the name
    // and the version of the device type as its title.
    //
    // A store documentation contains the parameters that the function's user interface shows, with the values in
    // `store`. Any other documentation contains the parameters in its sections, with the values in the data set. The
    // multiplexer has only store documentations.
    //
    // Return false if the id of the new documentation or section is already in use, or if an id is unknown.
    virtual bool CreateDocumentation(std::int32_t id, const Text& title, const Text& rootName) = 0;
    virtual bool CreateStoreDocumentation(std::int32_t id, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;
    virtual void SetRootSectionName(const Text& name, std::int32_t documentation) = 0; // The root section has the id 0.
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t documentation) = 0;
    virtual bool RemoveSection(std::uint32_t section, std::int32_t documentation) = 0;
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t documentation, std::uint32_t section) = 0;
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t documentation, std::uint32_t section) = 0;
};
