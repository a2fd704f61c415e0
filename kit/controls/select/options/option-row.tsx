import { isFunction } from 'es-toolkit'
import { type Component, h, type Slots, toRaw, type VNodeChild } from 'vue'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import {
  type DefaultRow,
  isGroupHeader,
  type OptionType,
  type OptionValue,
  type RowComponent,
  type SelectOption,
} from '../select-option.ts'
import { SelectBaseOption } from './base-option.tsx'
import { SelectCheckOption } from './check-option.tsx'
import { SelectGroupOption } from './quiet-options.tsx'
import { SelectTickOption } from './tick-option.tsx'

/** What a row is given whatever its state: the same objects as long as the list has the same options. */
export interface LastingRowProps {
  readonly id: string
  readonly customClass: ClassValue
  readonly tooltip: TooltipValue
  readonly active: () => void
  readonly toggle: () => void
  readonly hover: () => void
}

/** What a row is given; slots that draw options get it, too. */
interface RowProps extends LastingRowProps {
  readonly option: SelectOption
  readonly display: string
  readonly value: OptionValue
  readonly disabled: boolean
  readonly activated: boolean
  readonly isSelected: boolean
  readonly selectable: boolean
}

interface OwningList {
  readonly $slots: Slots
  readonly orliId?: string
  readonly options: readonly unknown[]
  readonly virtualScrollbar: boolean
  readonly defaultOption: DefaultRow
  readonly useOptionSlot?: boolean | string
}

const rowComponents: Readonly<Record<OptionType, Component>> = {
  base: SelectBaseOption,
  tick: SelectTickOption,
  check: SelectCheckOption,
}

/** Slots of the list that every row gets */
const slotsOfRows = ['tooltip-portal', 'inner-option', 'suffix']

/** Draws an option as its list or the option itself wants it. */
export function optionRow(row: RowProps, index: number, list: OwningList): VNodeChild {
  const { option, display, value } = row
  const { $slots, orliId } = list
  const { useSlot = true } = option
  const slotName = useSlot === true ? list.useOptionSlot : useSlot
  const slot = slotName ? $slots[String(slotName)] : undefined
  if (slot) return slot({ ...row, role: 'option', orliId: `${orliId}-option-${value}` })

  const key = `${index}-${value}`
  if (isGroupHeader(option)) return <SelectGroupOption key={key} {...{ display, value, orliId }} />
  const slots = Object.entries($slots).filter(([name]) => slotsOfRows.includes(name))
  // Of a long list only some rows are there to be counted.
  const place = list.virtualScrollbar && {
    'aria-posinset': index + 1,
    'aria-setsize': list.options.length,
  }
  return h(
    rowComponent(option.useComponent ?? list.defaultOption),
    { key, ...row, ...place, orliId },
    // Without slots the row can see that nothing has changed.
    slots.length > 0 ? Object.fromEntries(slots) : undefined,
  )
}

function rowComponent(wanted: RowComponent | OptionType): Component {
  if (typeof wanted === 'string') return rowComponents[wanted]
  // Out of a reactive option comes a proxy of the component, which the framework warns of.
  return toRaw(isFunction(wanted) ? (wanted as () => Component)() : wanted)
}
