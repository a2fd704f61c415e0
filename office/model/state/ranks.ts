/** How much a node needs of the next update of derived state. New nodes start at `STATE_UPDATE`. */
export const STATE_NONE = 0
/** Something below the node needs work. */
export const STATE_PASSING = 1
/** The node's whole subtree has to be visited. */
export const STATE_SCAN = 2
/** The node's own update functions have to run. */
export const STATE_UPDATE = 3
/** Updated, and to be drawn again. */
export const STATE_REDRAW = 4
/** Not a rank of nodes: update functions return it once they have marked all that inherit from the node. */
export const STATE_FIND = 100

/** How much of a node's drawing has to be made again. */
export const RENDER_NONE = 0
export const RENDER_PASSING = 1
export const RENDER_REDRAW = 2
