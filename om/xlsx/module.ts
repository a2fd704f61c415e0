import { lateComponent } from '#om/shell/components/late-component.ts'

export { ItemView } from './item-view.tsx'
export { OMXlsxContent } from './om-xlsx-content.ts'
export { XlsxItem as Item } from './xlsx-item.ts'
export { XlsxViewHandler as ViewHandler } from './xlsx-view-handler.ts'

// Loaded when a sheet is there: the buttons bring much of the component kit along.
export const FloatingBar = lateComponent(
  async () => (await import('./floating-bar.tsx')).FloatingBar,
)
