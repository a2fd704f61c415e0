import type { Component } from 'vue'
import type { ClassValue } from '#kit/core/popup/target-content.tsx'

export type OptionValue = string | number | boolean

/** What a query looks for: every option, or those that match the typed text. */
export type QueryKind = 'all' | 'keyword'

/** In a list of options: a line between its neighbours. */
export const divider = '-'

/** The kinds of rows in which a list shows its options by default. */
export const OPTION_TYPE = { TICK: 'tick', CHECK: 'check', BASE: 'base' } as const
export type OptionType = (typeof OPTION_TYPE)[keyof typeof OPTION_TYPE]

/** A row component, or a function that gives one: a functional component needs such a function around it. */
export type RowComponent = Component | (() => Component)

/** How a list draws each option that names no component of its own. */
export type DefaultRow = OptionType | (() => Component)

/** An option. Its text and its value stand in the fields that the select names. */
export interface SelectOption {
  /**
   * "group-label" for the header of a group. A select gives the labels of its chosen options "normal",
   * "search" for what a search has found, or "invalid" for a typed text that was refused.
   */
  readonly type?: string
  readonly disabled?: boolean
  /** False: the option shows, but neither clicks nor keys reach it. */
  readonly selectable?: boolean
  readonly hide?: boolean
  readonly indent?: boolean
  /** Deprecated: use `indent`. */
  readonly child?: boolean
  /** the key of the option's group */
  readonly inGroup?: string
  readonly closeOnSelect?: boolean
  /** Decides itself whether the option shows. */
  readonly filter?: (
    text: string,
    option: SelectOption,
    shownBefore: number,
    query: { readonly query: QueryKind },
  ) => boolean
  /** a name, or all properties of the icon */
  readonly icon?: string | Readonly<Record<string, unknown>>
  readonly desc?: string
  /** properties of the tick, in place of its usual ones */
  readonly tickIcon?: Readonly<Record<string, unknown>>
  readonly class?: ClassValue
  readonly useComponent?: RowComponent
  /** the list's slot that draws the option; true for the one that the select names */
  readonly useSlot?: boolean | string
  readonly [field: string]: unknown
}

export type OptionEntry = SelectOption | typeof divider

/** Options by the keys of their groups. */
export type GroupedOptions = Readonly<Record<string, { readonly options: readonly OptionEntry[] }>>

export type Options = readonly OptionEntry[] | GroupedOptions

/** More fields for the headers of groups, by key. */
export type GroupHeaders = Readonly<Record<string, SelectOption | undefined>>

/** The names of the fields in which options keep their text and their value. */
export interface OptionFields {
  readonly displayField: string
  readonly valueField: string
}

export function isOption(entry: OptionEntry | undefined): entry is SelectOption {
  return entry !== undefined && entry !== divider
}

export function isGroupHeader(option: SelectOption): boolean {
  return option.type === 'group-label'
}

/**
 * Whether the entry is an option that can be the select's value. The header of a group can't, even where its
 * key equals the value.
 */
export function isChoice(entry: OptionEntry | undefined): entry is SelectOption {
  return isOption(entry) && !isGroupHeader(entry)
}

/** Whether keys and clicks can make it the active row. */
export function isReachable(entry: OptionEntry | undefined): entry is SelectOption {
  return isChoice(entry) && (entry.selectable ?? true)
}

/** Whether its text, typed in full, chooses it. */
export function isChosenByText(entry: OptionEntry): entry is SelectOption {
  return isReachable(entry) && !entry.disabled
}

/** A field of an option as text; empty without one. */
export function fieldText(option: SelectOption | undefined, field: string): string {
  return String(option?.[field] ?? '')
}
