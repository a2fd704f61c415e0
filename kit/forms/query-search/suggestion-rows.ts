import { own } from '#common/own.ts'
import { pushTo } from '#common/push-to.ts'
import type { HintTitle, QueryHint } from './hints.ts'
import { quoteIfNeeded } from './list-text.ts'
import { type HintOptions, usualPriority } from './query-options.ts'
import type { ReplaceStrategy } from './replaced-text.ts'

/** The head of a group of suggestions */
export interface GroupInfo {
  readonly display: string
  readonly value?: unknown
  readonly prompt?: string
  readonly useSlot?: boolean
  readonly hintObj?: HintOptions
  readonly priority?: number
}

/** By the names that hints give as `grouping.by` */
export type GroupingInfo = Readonly<Record<string, GroupInfo>>

/** One row of the list, and what choosing it puts into the query */
export interface SuggestionEntry {
  readonly blockType: string
  readonly display: string
  readonly value: unknown
  readonly prompt?: string | undefined
  readonly useSlot?: boolean | undefined
  readonly autoPatch?: string | undefined
  readonly hintObj?: HintOptions | undefined
  /** `display` as it goes into the query: in quotation marks where it needs them */
  readonly blockText?: string
  readonly hasQuote: boolean
  readonly replaceStrategy: ReplaceStrategy
  /** The head of a group, which can't be chosen */
  readonly isGroup: boolean
  readonly inGroup: boolean
  readonly selectable: boolean
}

const byPriority = (a: { priority?: number }, b: { priority?: number }) =>
  (b.priority || usualPriority) - (a.priority || usualPriority)

function toRow(title: HintTitle, type: QueryHint['type'], inGroup: boolean): SuggestionEntry {
  const { blockType, display, value, prompt, useSlot, autoPatch, hintObj } = title
  const blockText = quoteIfNeeded(display)
  return {
    blockType,
    display,
    value,
    prompt,
    useSlot,
    autoPatch,
    hintObj,
    blockText,
    inGroup,
    hasQuote: blockText !== display,
    replaceStrategy: type === 'multiple' ? 'multiple' : 'none',
    isGroup: false,
    selectable: true,
  }
}

function toHead({ display, value, prompt, useSlot, hintObj }: GroupInfo): SuggestionEntry {
  return {
    display,
    value,
    prompt,
    useSlot,
    hintObj,
    blockType: 'unknown',
    hasQuote: false,
    replaceStrategy: 'none',
    isGroup: true,
    inGroup: false,
    selectable: false,
  }
}

/** Single titles and groups by priority; equal ones stay in order, groups behind the single ones. */
export function listSuggestions(hint: QueryHint, groups: GroupingInfo): SuggestionEntry[] {
  const { titles } = hint.data
  const single = titles
    .filter(({ grouping }) => !grouping)
    .map(title => ({ priority: title.priority, rows: [toRow(title, hint.type, false)] }))
  const grouped = new Map<string, HintTitle[]>()
  for (const title of titles) {
    if (title.grouping) pushTo(grouped, title.grouping.by, title)
  }
  const lists = [...grouped].map(([name, members]) => {
    const group = own(groups, name)
    const rows = members.sort(byPriority).map(title => toRow(title, hint.type, true))
    return { priority: group?.priority, rows: group ? [toHead(group), ...rows] : rows }
  })
  const rows = [...single, ...lists].sort(byPriority).flatMap(entry => entry.rows)
  return hint.limit ? rows.slice(0, hint.limit.num) : rows
}
