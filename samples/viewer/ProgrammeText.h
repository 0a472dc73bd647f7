#pragma once

#include <rovan/operations/store/vxRovanOperationList.h>

#include <gtk/gtk.h>

#include <cstdint>
#include <vector>

/// The text of a programme, in which the line of the current move is marked.
class ProgrammeText
{
public:
    [[nodiscard]] GtkWidget* GetWidget() const noexcept { return m_view; }

    /// @param operations that the simulation has made of the file. They are shown when their moves aren't those of its
    /// text.
    void Show(const char* fileName, const opCollection::vxRovanOperationList& operations);
    /// @param move counted from 1 through all operations
    void Mark(std::uint32_t move);

private:
    GtkWidget* const m_view = gtk_text_view_new();
    GtkTextBuffer* const m_buffer = gtk_text_view_get_buffer(GTK_TEXT_VIEW(m_view));
    std::vector<int> m_lines; ///< of the moves
    std::uint32_t m_marked = 0;
};
