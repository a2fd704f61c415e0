import { defineComponent } from 'vue'
import { PanelClass } from '../panel-class.ts'
import { useViewStore } from '../stores/view.ts'
import './mask.css'

/** Covers the view while the host carries out an action. */
export const OMMask = defineComponent({
  name: 'OMMask',
  setup() {
    const view = useViewStore()
    return () => view.mask && <div class={['mask', PanelClass.MASK]} />
  },
})
