import { defineAsyncComponent } from 'vue'

export { ItemView } from './item-view.tsx'
export { MarkdownItem as Item } from './markdown-item.ts'
export { MarkdownViewHandler as ViewHandler } from './markdown-view-handler.ts'

// Loaded when the text is there: the buttons below it bring much of the component kit along.
export const FloatingBar = defineAsyncComponent(
  async () => (await import('./floating-bar.tsx')).FloatingBar,
)
