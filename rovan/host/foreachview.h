#pragma once

#include <rovan/host/vxIRovanViewService.h>

/// Each view is the one that the user works with while its turn is. A single one has the number 0.
template <class Work>
void ForEachView(vxIRovanViewService& service, const Work& work)
{
    using Update = vxIRovanViewService::MultiViewUpdate;
    if (!service.IsMultiView())
    {
        work(0);
        return;
    }
    Update update(&service, Update::AllViews + Update::Queued);
    for (auto view = update.begin(); view != update.end(); ++view)
        work(*view);
}
