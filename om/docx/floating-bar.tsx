import { defineComponent } from 'vue'
import { usePaperFloat } from '#om/framework/bars/bar-props.ts'
import { PageFloatingBar } from '#om/framework/bars/page-floating-bar.tsx'
import { docxStores, useDocxPasswordStore } from './stores.ts'

export const FloatingBar = defineComponent({
  name: 'FloatingBar',
  setup() {
    const password = useDocxPasswordStore()
    return () => !password.config && <PageFloatingBar {...usePaperFloat(docxStores)} />
  },
})
