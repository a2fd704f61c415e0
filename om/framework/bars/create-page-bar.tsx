import { defineComponent } from 'vue'
import type { ZoomableComponent } from '../components/zoomable-component.ts'
import type { PasswordDialogStore } from '../password/password-store.ts'
import type { TypeStores } from '../stores/type-stores.ts'
import { usePaperFloat } from './bar-props.ts'
import { PageFloatingBar } from './page-floating-bar.tsx'

/** The floating bar of a type with pages. It waits until no password is asked for. */
export function createPageBar(
  stores: TypeStores<ZoomableComponent>,
  usePasswordStore: () => PasswordDialogStore,
) {
  return defineComponent({
    name: 'FloatingBar',
    setup() {
      const password = usePasswordStore()
      return () => !password.config && <PageFloatingBar {...usePaperFloat(stores)} />
    },
  })
}
