import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'

/** What slots of the week can be painted with */
export interface ScheduleOption {
  readonly label?: string
  /** "blue", "green", "orange", "red", "yellow", or any colour of style sheets */
  readonly color?: string
  /** Takes the colour away. */
  readonly clear?: boolean
  /** Its button looks disabled, and can be chosen all the same. */
  readonly disabled?: boolean
  /** Has no button, but shows in the table. */
  readonly hidden?: boolean
  /** Name of the slot that stands for the label */
  readonly labelSlot?: string
  /** Shows a pen beside the label: always, or (true means so, too) while the pointer is there. */
  readonly editable?:
    | boolean
    | { readonly trigger?: 'always' | 'hover'; readonly tooltip?: TooltipValue }
  /** Name of the slot that draws each slot of the week with this option */
  readonly customCellSlot?: string
}
