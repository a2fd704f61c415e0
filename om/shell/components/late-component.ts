import { type Component, defineAsyncComponent } from 'vue'
import { loadLatePart } from '#common/waiting/load-patiently.ts'

/** A component that loads when it is first drawn, as soon as the network gives it. */
export const lateComponent = <Late extends Component>(load: () => Promise<Late>): Late =>
  defineAsyncComponent(() => loadLatePart(load)) as Late
