/*
 * Creates and deletes records inside the component, so that memory which crosses to a host comes
 * from and returns to the same allocator.
 */
#include <rovan/machine/editing/vxRovanMDefNode.h>

#include <memory>

vxRovanMDefNode* vxRovanMDefNode::Alloc()
{
    return std::make_unique<vxRovanMDefNode>().release();
}

vxRovanMDefNode* vxRovanMDefNode::Alloc(const vxRovanMDefNode& source)
{
    return std::make_unique<vxRovanMDefNode>(source).release();
}

void vxRovanMDefNode::Free(vxRovanMDefNode* node)
{
    const std::unique_ptr<vxRovanMDefNode> last(node);
}
