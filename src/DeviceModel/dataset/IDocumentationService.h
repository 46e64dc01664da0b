// Provides the documents that the frame prints. Each DTM function, such as the online user interface, can have a
// document. The parameter `function` is the id of the DTM function.
//
// There are two kinds of documents:
//
// - Registered documents are finished XML documents, which are printed without changes.
// - Generated documents are built from the current parameter values each time they are printed.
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

    // Returns an empty string if the DTM function has no document. If a generated document cannot be built, also shows
    // an error to the user.
    //
    // If `uploadAllowed` is true, first reads outdated parameter values from the device again.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;

    // Like GetDocumentation, but takes the id of the DTM function from the XML document `functionCall`. Returns an
    // empty string if `functionCall` is invalid.
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // Returns false if the DTM function already has a registered document.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Defines a generated document with values from the data set. Call AddSectionParameter to select the parameters.
    // Returns false if the DTM function already has a generated document.
    //
    // `title` can be a language key. If it is empty, the title is the name and version of the device type.
    virtual bool CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName) = 0;

    // Like CreateDocumentation, but the document contains all parameters that the user interface of the DTM function
    // shows, with their values in `store`.
    virtual bool CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;

    // A generated document groups its parameters into sections. At first, there is only the root section with the id 0.
    virtual void SetRootSectionName(const Text& name, std::int32_t function) = 0;

    // Returns false if the document does not exist, or if it already has a section with this id.
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t function) = 0;

    // Returns false if the document or the section does not exist.
    virtual bool RemoveSection(std::uint32_t section, std::int32_t function) = 0;

    // Returns false if the document does not exist. If only the section does not exist, returns true but adds nothing.
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;

    // Returns false if the document or the section does not exist.
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
};
