// Provides the documents that the frame prints. Each function of the DTM, such as the online user interface, can have
// its own document. The parameter `function` is the id of such a DTM function.
//
// There are two kinds of documents. A registered document is printed without changes. A generated document is created
// each time it is printed. CreateDocumentation and CreateStoreDocumentation define its content.
//
// RequestPrint is thread-safe. After the initialization, only the command worker may call the other member functions.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    // Asks the frame to print the document of a DTM function. The frame then requests the document from the DTM. Errors
    // are logged.
    virtual void RequestPrint(std::int32_t function) = 0;

    // Return the document of a DTM function, or an empty string if there is no such document. If the document cannot be
    // created, show an error to the user and return an empty string.
    //
    // If `uploadAllowed` is true, outdated values are first read from the device again.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // Registers a document that is printed without changes. Returns false if the DTM function already has a registered
    // document.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Define the content of a generated document. Return false if the DTM function already has a generated document.
    // `title` may be a language key. If it is empty, the title consists of the name and version of the device type.
    //
    // - CreateDocumentation: The document contains the parameters that are added with AddSectionParameter, with their
    //   values in the data set.
    // - CreateStoreDocumentation: The document contains the parameters that the user interface of the DTM function
    //   shows, with their values in `store`. The multiplexer uses only this kind.
    virtual bool CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName) = 0;
    virtual bool CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;

    // Change the sections of a generated document. The root section exists from the start and has the id 0. Return
    // false if the id of a new section is already in use, or if the document or the section does not exist.
    virtual void SetRootSectionName(const Text& name, std::int32_t function) = 0;
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t function) = 0;
    virtual bool RemoveSection(std::uint32_t section, std::int32_t function) = 0;
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
};
