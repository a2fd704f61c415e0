import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'

/** What slots of the week can be painted with */
export interface ScheduleOption {
  readonly label?: string
  /** "blue", "green", "orange", "red", "yellow", or any colour of style sheets */
  readonly color?: string
  /** Takes the colour away. */
  readonly clear?: boolean
  readonly disabled?: boolean
  /** Has no button, but shows in the table. */
  readonly hidden?: boolean
  readonly labelSlot?: string
  readonly editable?: boolean | { readonly trigger?: string; readonly tooltip?: TooltipValue }
  readonly customCellSlot?: string
}
