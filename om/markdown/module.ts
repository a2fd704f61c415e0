import { defineAsyncComponent } from 'vue'

export { ItemView } from './item-view.tsx'
export { MarkdownItem as Item } from './markdown-item.ts'
export { MarkdownViewHandler as ViewHandler } from './markdown-view-handler.ts'

// The text doesn't wait for the buttons below it, which bring much of the component kit along.
const floatingBar = import('./floating-bar.tsx')
export const FloatingBar = defineAsyncComponent(async () => (await floatingBar).FloatingBar)
