import { defineComponent } from 'vue'
import { usePaperFloat } from '#om/framework/bars/bar-props.ts'
import { PageFloatingBar } from '#om/framework/bars/page-floating-bar.tsx'
import { pdfStores, usePdfPasswordStore } from './stores.ts'

export const FloatingBar = defineComponent({
  name: 'FloatingBar',
  setup() {
    const password = usePdfPasswordStore()
    return () => !password.config && <PageFloatingBar {...usePaperFloat(pdfStores)} />
  },
})
