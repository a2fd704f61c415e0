import type { PropType } from 'vue'
import type { EnterHint } from '#kit/core/field/enter-hint.ts'
import type { TooltipValue } from '#kit/core/tooltip/tooltip-options.ts'
import type { DisplayTextFormat } from './display-text.ts'
import type { DefaultRow, OptionValue, QueryKind, SelectOption } from './select-option.ts'

const length = { type: [Number, String] as PropType<number | string> }

/** px: the height of a list's rows. options.css has both, too, for lists that are drawn as a whole. */
export const rowHeight = 28
export const rowHeightForFingers = 40

/** What every select takes beside its options and icons, and the place of its list; each may have other defaults. */
export const baseSelectProps = {
  modelValue: {
    type: [Array, Number, String, Boolean] as PropType<readonly unknown[] | OptionValue | null>,
    default: undefined,
  },
  width: { ...length, default: 250 },
  height: { ...length, default: 'auto' },
  /** Of the list; "none" for no limit */
  maxHeight: { ...length, default: 200 },
  customDropdownCls: { type: String, default: '' },
  disabled: Boolean,
  placeholder: { type: String, default: '' },
  loadingText: String,
  notFoundText: String,
  showNotFound: { type: Boolean, default: true },
  mapOptionToTooltip: Function as PropType<(option: SelectOption) => TooltipValue>,
  clearable: Boolean,
  closeOnSelect: { type: Boolean, default: true },
  inputTooltip: {
    type: [Object, String, Boolean] as PropType<TooltipValue>,
    default: () => ({ disabled: true }),
  },
  /** The name of the slot that draws the options, unless they say otherwise; a boolean names none. */
  useOptionSlot: { type: [Boolean, String], default: undefined },
  /** Which options a click on the field offers */
  triggerQueryAction: { type: String as PropType<QueryKind>, default: 'all' },
  virtualScrollbar: Boolean,
  /** px */
  virtualItemHeight: { type: Number, default: rowHeight },
  /** Accepted from callers; nothing depends on it. */
  virtualBufferSize: { type: Number, default: 200 },
  displayTextFormat: {
    type: Object as PropType<Partial<DisplayTextFormat>>,
    default: () => ({}),
  },
  /**
   * "none" for a text field, "label" for a label of each chosen option with a text field behind them.
   * "text" and "html" show the chosen options as text or markup, and nothing can be typed.
   */
  displayMode: { type: String, default: 'none' },
  defaultOption: {
    type: [Function, String] as PropType<DefaultRow>,
    default: 'base',
  },
  /** What on-screen keyboards write on Enter; by default "search" with `search`, else "enter" */
  enterKey: { type: String as PropType<EnterHint | ''>, default: undefined },
}
