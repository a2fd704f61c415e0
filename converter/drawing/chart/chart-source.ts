import type { ColorSource } from '../color/read-color.ts'
import type { AutomaticLook } from './automatic-look.ts'

/** What the colours of a chart refer to, and what its series look like by themselves. */
export interface ChartSource extends ColorSource {
  readonly look: AutomaticLook
  /** Lines go on over cells with #N/A. */
  readonly skipsErrors: boolean
}
