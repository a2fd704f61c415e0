/*
 * What the document engine offers to apps that embed it. Importing this publishes its entries, `Vellumra` for texts and
 * `PresentationViewer` for slides, with all that it takes to show and to change a document; `demo/` has an example. The
 * viewer itself imports single files, so that it loads no more than it shows.
 *
 * `createDocEngine` gives an `EditorView` that shows the document, and an app changes it by the view's transforms, as it
 * does with what people type: the engine has no cursor, and no other mode than "viewer". Suggested content looks like
 * any other. It carries the ids of its suggestions in `data-orli-comment`, by which an app can give it colours.
 */

// Engines

export { editableDocumentParts as documentParts } from './editing/document-engine.ts'
export { editablePresentationParts as presentationParts } from './editing/presentation-engine.ts'
export { viewTransforms } from './editing/transforms/view-transforms.ts'
export type { DocEngine, DocEngineConfig, EngineParts } from './layout/viewer/doc-engine.ts'
export { createScripts, prepareDocument, prepareText } from './layout/viewer/prepare-document.ts'
export { ViewerPlugin } from './layout/viewer/viewer-plugin.ts'
export { EditorPlugin } from './view/core/plugin-host/editor-plugin.ts'
export { PluginSpec } from './view/core/plugin-host/plugin-spec.ts'
export { PriorityTaskQueue } from './view/core/task-queue/task-queues.ts'
export { EditorView } from './view/core/view/editor-view.ts'

// Documents

export type { ChartConfigJson } from './drawing/chart/chart-json.ts'
export { ChartNodeModel } from './drawing/chart/node-model.ts'
/** The `shape_type` of a shape by its usual name: that of `rightArrow` is "arrow". Any other is drawn as a rectangle. */
export { shapeTypeOfPreset } from './drawing/geometry/shape-types.ts'
export { AttrSpec } from './model/attrs/attr-spec.ts'
export * from './model/attrs/mixin-type-attrs.ts'
export * from './model/comments/comment-store.ts'
export * from './model/mixins/mixin.ts'
export { Fragment } from './model/nodes/fragment.ts'
export type { NodeJson } from './model/nodes/node-json.ts'
export { Slice } from './model/nodes/slice.ts'
export { MultiSelection } from './model/selection/multi-selection.ts'
export { NodeSelection } from './model/selection/node-selection.ts'
export { SelectionRange } from './model/selection/selection-range.ts'
export { TextSelection } from './model/selection/text-selection.ts'
export { inlineTrackingIds } from './model/tracking/tracked-items.ts'

// Changes. Most are made by the transform of a view, `tr`; steps are what it stores and sends.

export { type CustomResults, DomParser } from './editing/parsing/dom-parser.ts'
export { mapSliceInlineNodes } from './editing/steps/map-slice-inline-nodes.ts'
export { ReplaceStep } from './editing/steps/replace-step.ts'
export { Step } from './editing/steps/step.ts'
export { RevisionTransform } from './editing/transforms/revision-transform.ts'
export { TransformError } from './editing/transforms/transform-error.ts'
export * from './model/maps/make-custom-map.ts'
export { Mapping } from './model/maps/mapping.ts'

// Elements of the page

export * from './model/dom/canvas.ts'
export * from './model/dom/change-tree.ts'
export { normalizeColor } from './model/dom/color.ts'
export * from './model/dom/custom-data.ts'
export * from './model/dom/documents.ts'
export {
  getElementCategoryList,
  getElementCategoryTags,
  isElementCategory,
} from './model/dom/element-categories.ts'
export * from './model/dom/elements.ts'
export { elt } from './model/dom/elt.ts'
export * from './model/dom/font-faces.ts'
export * from './model/dom/fullscreen.ts'
export * from './model/dom/injected-css.ts'
export * from './model/dom/node-kinds.ts'
export * from './model/dom/ranges.ts'
export * from './model/dom/ready-state.ts'
export { generateResourceString } from './model/dom/resource-string.ts'
export { applyAllCssStyleRules, applyCssStyleRule } from './model/dom/style-rules.ts'
export * from './model/dom/tree.ts'
export * from './model/dom/visibility.ts'
export { createHTMLIFrame } from './text/measuring/measurement-frame.ts'

// Values

export * from '#common/text/code-points.ts'
export * from '#common/text/graphemes.ts'
export { distance, point } from './drawing/math/point.ts'
export * from './model/lists/doubly-linked-list.ts'
export * from './model/values/functions.ts'
export * from './model/values/records.ts'
