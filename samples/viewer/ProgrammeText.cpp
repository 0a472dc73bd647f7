/*
 * Shows the programme in a read-only text view and highlights the line of the current move. Show
 * takes the file's own text or, if its moves don't match, a listing made from the operations, and
 * FindMoves turns either into line numbers. Mark looks moves up in these, so it does nothing
 * before Show. Show has to run just once for each object, since a buffer takes a tag name only
 * once.
 */
#include "ProgrammeText.h"

#include <fstream>
#include <sstream>
#include <string>

namespace
{

// A file that can't be opened gives an empty text, so Show then writes the listing if there are
// moves.
std::string Read(const char* fileName)
{
    std::ostringstream text;
    text << std::ifstream(fileName).rdbuf();
    return text.str();
}

std::string Write(const opCollection::vxRovanOperationList& operations)
{
    std::ostringstream text;
    for (auto operation = operations.GetOperationListBegin(); operation != operations.GetOperationListEnd();
         ++operation)
    {
        text << "operation " << operation->GetOperationNumber() << ' ' << operation->GetOperationComment().ToAscii()
             << "\naxes";
        for (const auto& name : operation->GetAxisNames())
            text << ' ' << name->ToAscii();
        for (auto move = operation->GetComplexMoveListBegin(); move != operation->GetComplexMoveListEnd(); move++)
        {
            text << (move->IsRapid() ? "\nrapid " : "\nfeed ") << move->GetTime();
            for (std::size_t axis = 0; axis < operation->GetAxisNames().size(); ++axis)
                text << ' ' << move->GetAxisValue(axis);
        }
        text << "\n\n";
    }
    return text.str();
}

/// @returns the numbers of their lines
std::vector<int> FindMoves(const std::string& text)
{
    std::vector<int> lines;
    std::istringstream programme(text);
    // From 0, as GTK counts the lines of a buffer.
    int number = 0;
    for (std::string line; std::getline(programme, line); ++number)
    {
        std::string word;
        std::istringstream(line) >> word;
        if (word == "rapid" || word == "feed")
            lines.push_back(number);
    }
    return lines;
}

} // namespace

void ProgrammeText::Show(const char* fileName, const opCollection::vxRovanOperationList& operations)
{
    std::string text = Read(fileName);
    m_lines = FindMoves(text);
    if (m_lines.size() != operations.GetOverallMoveCount()) // it is no text, or the machine's scripts have added moves
    {
        text = Write(operations);
        m_lines = FindMoves(text);
    }
    gtk_text_view_set_editable(GTK_TEXT_VIEW(m_view), FALSE);
    gtk_text_view_set_monospace(GTK_TEXT_VIEW(m_view), TRUE);
    gtk_text_buffer_create_tag(m_buffer, "current", "paragraph-background", "#ffe08a", nullptr);
    gtk_text_buffer_set_text(m_buffer, text.c_str(), -1);
}

void ProgrammeText::Mark(std::uint32_t move)
{
    // While the move stays the same, the user can scroll elsewhere without being pulled back.
    if (move == m_marked || move == 0 || move > m_lines.size())
        return;
    m_marked = move;
    GtkTextIter start;
    GtkTextIter end;
    // Clearing the whole buffer saves remembering which line was marked before.
    gtk_text_buffer_get_bounds(m_buffer, &start, &end);
    gtk_text_buffer_remove_tag_by_name(m_buffer, "current", &start, &end);
    gtk_text_buffer_get_iter_at_line(m_buffer, &start, m_lines[move - 1]);
    end = start;
    gtk_text_iter_forward_line(&end);
    gtk_text_buffer_apply_tag_by_name(m_buffer, "current", &start, &end);
    // Where the line is may be known only later, in a long programme.
    gtk_text_buffer_place_cursor(m_buffer, &start);
    // Scrolls no further than needed to keep the line a fifth of the view away from its edges.
    gtk_text_view_scroll_to_mark(GTK_TEXT_VIEW(m_view), gtk_text_buffer_get_insert(m_buffer), 0.2, FALSE, 0, 0);
}
