import { defineComponent } from 'vue'
import { handToolProps, zoomProps } from '#om/framework/bars/bar-props.ts'
import { PaperFloatingBar } from '#om/framework/bars/paper-floating-bar.tsx'
import { xlsxStores } from './stores.ts'

export const FloatingBar = defineComponent({
  name: 'FloatingBar',
  setup() {
    const zoom = xlsxStores.useZoomableStore()
    return () => <PaperFloatingBar {...zoomProps(zoom)} {...handToolProps()} />
  },
})
