import { defineComponent } from 'vue'
import { paperBarProps, zoomProps } from '#om/framework/bars/bar-props.ts'
import { PaperFloatingBar } from '#om/framework/bars/paper-floating-bar.tsx'
import { useXlsxPasswordStore, xlsxStores } from './stores.ts'

/** px: the sheet's tabs (33, `tab-bar.css`), the scrollbar above them (15, `grid.css`) and a gap. */
const aboveTabs = { lowerInset: 56 }

/** Waits until no password is asked for. */
export const FloatingBar = defineComponent({
  name: 'FloatingBar',
  setup() {
    const zoom = xlsxStores.useZoomableStore()
    const password = useXlsxPasswordStore()
    return () =>
      !password.config && (
        <PaperFloatingBar {...zoomProps(zoom)} {...paperBarProps(xlsxStores)} {...aboveTabs} />
      )
  },
})
