// Provides the documents that the frame prints. Each DTM function, such as the online user interface, can have its own
// document:
//
// - A registered document is printed without changes.
// - Any other document is generated when it is printed. A "documentation" with the same id as the function defines
//   which parameters the document contains.
//
// RequestPrint is thread-safe. After the initialization, only the command worker may call the other functions.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    // Asks the frame to print the document of a function. The frame then requests the document from the DTM. If this
    // fails, the error is logged.
    virtual void RequestPrint(std::int32_t function) = 0;

    // Return the document of a function, or an empty string if the function has no document. If the document cannot be
    // created, show an error to the user and return an empty string.
    //
    // If `uploadAllowed` is true, outdated device values are read from the device first.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // Registers a document that is printed without changes. Returns false if the function already has a registered
    // document.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Define the content of a generated document. Return false if `id` is already in use. `title` may be a language
    // key. If `title` is empty, the name and version of the device type are used as the title.
    //
    // - CreateDocumentation: The document contains the parameters that are added with AddSectionParameter, with their
    //   values in the data set.
    // - CreateStoreDocumentation: The document contains the parameters that the function's user interface shows, with
    //   their values in `store`. The multiplexer uses only this kind.
    virtual bool CreateDocumentation(std::int32_t id, const Text& title, const Text& rootName) = 0;
    virtual bool CreateStoreDocumentation(std::int32_t id, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;

    // Change the sections of a documentation. The root section exists from the start and has the id 0. Return false if
    // the new section id is already in use, or if the documentation or the section does not exist.
    virtual void SetRootSectionName(const Text& name, std::int32_t documentation) = 0;
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t documentation) = 0;
    virtual bool RemoveSection(std::uint32_t section, std::int32_t documentation) = 0;
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t documentation, std::uint32_t section) = 0;
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t documentation, std::uint32_t section) = 0;
};
