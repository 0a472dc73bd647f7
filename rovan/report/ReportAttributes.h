/*
 * Turns values into attributes of a TinyXML element and back. The writer and the reader have the
 * same members with the same parameters, so a template can take either. Values go out through
 * ToReportText and come in through FromReportText. Both classes keep a reference to the element,
 * which has to outlive them and their copies.
 */
#pragma once

#include <rovan/report/reportforms.h>

#include <misc/xml/vxTiXMLReadWriteHelper.h>

#include <tinyxml.h>
#include <type_traits>

/// Writes and reads the attributes of elements, so that one list of them does for both.
namespace rovan::report
{

class AttributeWriter
{
public:
    explicit AttributeWriter(TiXmlElement& element) : m_element(element) {}

    template <class Value>
    void Add(const char* name, const Value& value)
    {
        m_element.SetAttribute(name, ToReportText(value).ToAscii());
    }

    /// Leaves out a value that goes without saying.
    template <class Value>
    void AddUnless(const Value& usual, const char* name, const Value& value)
    {
        if (value != usual)
            Add(name, value);
    }

    /// A name that only older files have.
    template <class Value>
    void AddOld(const char* /*name*/, const Value& /*value*/)
    {
    }

    // The setter is taken just to match the reader and is never called, so the owner may be
    // constant.
    template <class Owner, class Get, class Set>
    void AddProperty(const char* name, Owner& owner, Get get, Set /*set*/)
    {
        Add(name, (owner.*get)());
    }
    /// The value is written in the form of that wrapper.
    template <class Form, class Owner, class Get, class Set>
    void AddFormedProperty(const char* name, Owner& owner, Get get, Set /*set*/)
    {
        Add(name, Form{(owner.*get)()});
    }
    template <class Form, class Value>
    void AddFormed(const char* name, const Value& value)
    {
        Add(name, Form{value});
    }

private:
    TiXmlElement& m_element;
};

class AttributeReader
{
public:
    explicit AttributeReader(const TiXmlElement& element) : m_element(element) {}

    // A missing attribute arrives here as the null that TinyXML returns for it; AddOld checks for
    // that first.
    template <class Value>
    void Add(const char* name, Value& value)
    {
        FromReportText(misc::vxTiXMLReadWriteHelper::FromDocumentText(m_element.Attribute(name)), value);
    }
    template <class Value>
    void AddUnless(const Value& usual, const char* name, Value& value)
    {
        // Set first, so that a missing attribute yields the value for which the writer left it
        // out.
        value = usual;
        AddOld(name, value);
    }
    template <class Value>
    void AddOld(const char* name, Value& value)
    {
        if (m_element.Attribute(name) != nullptr)
            Add(name, value);
    }

    template <class Owner, class Get, class Set>
    void AddProperty(const char* name, Owner& owner, Get get, Set set)
    {
        // The getter supplies the type of the variable and its value before reading; auto makes a
        // copy, even if the getter returns a constant reference.
        auto value = (owner.*get)();
        Add(name, value);
        (owner.*set)(value);
    }
    template <class Form, class Owner, class Get, class Set>
    void AddFormedProperty(const char* name, Owner& owner, Get get, Set set)
    {
        Form form{(owner.*get)()};
        Add(name, form);
        (owner.*set)(form.value);
    }
    template <class Form, class Value>
    void AddFormed(const char* name, Value& value)
    {
        // The wrapper starts with the present value, and what was read has to be copied back out
        // of it.
        Form form{value};
        Add(name, form);
        value = form.value;
    }

private:
    const TiXmlElement& m_element;
};

} // namespace rovan::report
