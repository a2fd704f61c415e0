// A document may be given any shape, shapes another form, and texts another direction.
import '#office/drawing/geometry/adjust-handle-handlers.ts'
import '#office/drawing/presets/all-presets.ts'
import '#office/layout/lines/line-order.ts'
// Each of these adds the changes of its subject to those that transforms make.
import './charts/chart-steps.ts'
import './parsing/schema-parser.ts'
import './slides/slide-operations.ts'
import './lists/list-operations.ts'
import './tables/table-operations.ts'
