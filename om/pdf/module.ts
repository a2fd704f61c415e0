import { lateComponent } from '#om/shell/components/late-component.ts'

export { ItemView } from './item-view.tsx'
export { OMPdfContent } from './pages/om-pdf-content.ts'
export { PdfItem as Item } from './pdf-item.ts'
export { PdfViewHandler as ViewHandler } from './pdf-view-handler.ts'
export { SearchBar } from './search/search-bar.tsx'

// Loaded when a page is there: the buttons below it bring much of the component kit along.
export const FloatingBar = lateComponent(
  async () => (await import('./floating-bar.tsx')).FloatingBar,
)
