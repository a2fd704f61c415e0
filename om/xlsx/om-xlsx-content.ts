import { loadPatiently } from '#common/waiting/load-patiently.ts'
import type { ZoomableStore } from '#om/framework/stores/zoomable-store.ts'
import type { SheetApi } from './sheet-api.ts'
import { SheetContentView } from './sheet-content-view.ts'
import { xlsxStores } from './stores.ts'

/** Excel and CSV files in the spreadsheet engine, which loads with the first of them. */
export class OMXlsxContent extends SheetContentView {
  override getZoomableStore(): ZoomableStore {
    return xlsxStores.useZoomableStore()
  }

  override getSheetApi(): Promise<SheetApi> {
    return loadPatiently(() => import('#sheet/grid/engine/sheet-engine.ts'))
  }
}
