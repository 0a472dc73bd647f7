// Shows a machine in a window and lets its user run, stop and step a programme. A list tells what goes wrong. The
// toolpath shows where the tool goes, and a double click on it goes there, too.

#include "Viewer.h"
#include "widgets.h"

#include <gdk/gdkx.h>

#include <cstdio>

int main(int argc, char** argv)
{
    gdk_set_allowed_backends("x11"); // only there can one program draw in a part of another's window
    if (!gtk_init_check(&argc, &argv) || argc != 3)
    {
        std::fprintf(stderr, "usage: viewer machine.xml programme.txt (or file.sim), on an X11 screen\n");
        return 2;
    }
    Viewer viewer;
    bool isLoaded = false;
    Try(viewer.GetWindow(),
        [&]
        {
            viewer.Load(argv[1], argv[2]);
            isLoaded = true;
        });
    if (isLoaded)
        gtk_main();
    vxRovanFacade::Destroy();
    return isLoaded ? 0 : 1;
}
