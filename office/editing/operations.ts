// Viewers load these for some documents, or never. A change may need them at any time: the handles that give shapes another
// form, the outlines of rare shapes, and the order of texts from right to left.
import '#office/drawing/geometry/adjust-handle-handlers.ts'
import '#office/drawing/presets/all-presets.ts'
import '#office/layout/lines/line-order.ts'
// These add their methods to `Transform`, and `schema-parser.ts` its own to `Schema`.
import './charts/chart-steps.ts'
import './parsing/schema-parser.ts'
import './slides/slide-operations.ts'
import './lists/list-operations.ts'
import './tables/table-operations.ts'
