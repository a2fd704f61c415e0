/*
 * What the document engine offers to apps that embed it. Importing this brings its viewers, `Vellumra` for texts and
 * `PresentationViewer` for slides. Apps that edit import `editing/document-engine.ts` or `editing/presentation-engine.ts`
 * after it, whose engines take the viewers' places. The viewer itself imports single files, so that it loads no more
 * than it shows.
 */

// Engines

export type { DocEngine, DocEngineConfig } from './layout/viewer/doc-engine.ts'
export { documentParts } from './layout/viewer/document-entry.ts'
export { ViewerPlugin } from './layout/viewer/viewer-plugin.ts'
export { presentationParts } from './presentation/viewer/presentation-entry.ts'
export { PriorityTaskQueue } from './view/core/task-queue/task-queues.ts'

// Documents

export { mapSliceInlineNodes } from './editing/steps/map-slice-inline-nodes.ts'
export * from './model/attrs/mixin-type-attrs.ts'
export * from './model/comments/comment-store.ts'
export * from './model/maps/make-custom-map.ts'
export { mixinFunction, mixinSetter } from './model/mixins/mixin.ts'
export { inlineTrackingIds } from './model/tracking/tracked-items.ts'

// Elements of the page

export * from './model/dom/custom-data.ts'
export { getHTMLScriptSrc, getSelectionRange, openWindow } from './model/dom/documents.ts'
export { getElementCategoryList, getElementCategoryTags } from './model/dom/element-categories.ts'
export * from './model/dom/elements.ts'
export * from './model/dom/fullscreen.ts'
export * from './model/dom/injected-css.ts'
export * from './model/dom/node-kinds.ts'
export * from './model/dom/ready-state.ts'
export { applyAllCssStyleRules } from './model/dom/style-rules.ts'
export * from './model/dom/tree.ts'
export { isShown } from './model/dom/visibility.ts'

// Values

export * from '#common/text/code-points.ts'
export * from '#common/text/graphemes.ts'
export { distance, point } from './drawing/math/point.ts'
export * from './model/lists/doubly-linked-list.ts'
export * from './model/values/functions.ts'
export * from './model/values/records.ts'
