// Provides the documents that the frame prints. Each DTM function, such as the online user interface, can have a
// document. The parameter `function` is the id of the DTM function.
//
// A registered document is printed as it is. A generated document is created again each time it is printed.
// CreateDocumentation and CreateStoreDocumentation define its content.
//
// RequestPrint is thread-safe. After initialization, call the other functions only on the command worker thread.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    // Asks the frame to print a DTM function's document. The frame then requests the document from the DTM. Errors are
    // only logged.
    virtual void RequestPrint(std::int32_t function) = 0;

    // Both functions return an empty string if the DTM function has no document. If the document cannot be created,
    // they also show an error to the user.
    //
    // If `uploadAllowed` is true, both functions first read outdated values from the device again.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // Registers a document that is printed as it is. Returns false if the DTM function already has one.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Both functions define the content of a generated document. They return false if the DTM function already has one.
    //
    // - CreateDocumentation: the parameters that are added with AddSectionParameter, with their values in the data set.
    // - CreateStoreDocumentation: the parameters that the user interface of the DTM function shows, with their values
    //   in `store`.
    //
    // `title` can be a language key. If it is empty, the title is the name and version of the device type.
    virtual bool CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName) = 0;
    virtual bool CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;

    // These functions change the sections of a generated document. Each document has a root section with the id 0.
    //
    // They return false if the document or the section does not exist, or if the id of a new section is already in use.
    // Only AddSectionParameter ignores an unknown section and returns true.
    virtual void SetRootSectionName(const Text& name, std::int32_t function) = 0;
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t function) = 0;
    virtual bool RemoveSection(std::uint32_t section, std::int32_t function) = 0;
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
};
