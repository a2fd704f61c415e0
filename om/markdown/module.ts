export { FloatingBar } from './floating-bar.tsx'
export { ItemView } from './item-view.tsx'
export { MarkdownItem as Item } from './markdown-item.ts'
export { MarkdownViewHandler as ViewHandler } from './markdown-view-handler.ts'
