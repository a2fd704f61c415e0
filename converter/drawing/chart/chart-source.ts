import type { ColorSource } from '../color/read-color.ts'
import type { AutomaticLook } from './automatic-look.ts'

/** What the colours of a chart refer to, and how its series look where the file says nothing of it. */
export interface ChartSource extends ColorSource {
  readonly look: AutomaticLook
  /** Lines go on over cells with #N/A. */
  readonly skipsErrors: boolean
}
