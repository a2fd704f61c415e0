import { lateComponent } from '#om/shell/components/late-component.ts'

export { ItemView } from './item-view.tsx'
export { MarkdownItem as Item } from './markdown-item.ts'
export { MarkdownViewHandler as ViewHandler } from './markdown-view-handler.ts'

// Loaded when the text is there: the buttons below it bring much of the component kit along.
export const FloatingBar = lateComponent(
  async () => (await import('./floating-bar.tsx')).FloatingBar,
)
