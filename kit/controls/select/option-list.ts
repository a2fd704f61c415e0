import { isList } from '#common/is-list.ts'
import { own } from '#common/own.ts'
import {
  divider,
  type GroupHeaders,
  isChoice,
  isGroupHeader,
  isOption,
  type OptionEntry,
  type OptionFields,
  type Options,
  type SelectOption,
} from './select-option.ts'

interface Grouping extends OptionFields {
  readonly groupOptions?: GroupHeaders
  /** whether the options of a group are indented where `groupOptions` doesn't say it */
  readonly indent: boolean
}

/** One list of all options, groups behind their headers. It is a new list in any case. */
export function flattenGroups(
  options: Options,
  { displayField, valueField, groupOptions = {}, indent }: Grouping,
): OptionEntry[] {
  if (isList(options)) return [...options]
  const list: OptionEntry[] = []
  for (const [key, group] of Object.entries(options)) {
    const header = own(groupOptions, key)
    const ofMember = { indent: header?.indent ?? indent, inGroup: key }
    list.push({ type: 'group-label', [valueField]: key, [displayField]: key, ...header })
    for (const entry of group.options) {
      list.push(isOption(entry) ? { ...entry, ...ofMember } : divider)
    }
  }
  return list
}

/** Options that a value can stand for, unless they are hidden, and the lines between them. */
export function choicesAndLines(entries: readonly OptionEntry[]): readonly OptionEntry[] {
  return entries.filter(entry => !isOption(entry) || (isChoice(entry) && !entry.hide))
}

/**
 * The entries to show. `isShown` is asked for each option that isn't hidden, in order, with the number
 * of those shown before it. Headers without members and lines without neighbours go.
 */
export function filterOptions(
  entries: readonly OptionEntry[],
  valueField: string,
  isShown: (option: SelectOption, shownBefore: number, index: number) => boolean,
): OptionEntry[] {
  const groupsWithMembers = new Set<unknown>()
  let shownBefore = 0
  const shown = entries.filter((entry, index) => {
    if (!isOption(entry)) return true
    if (entry.hide || !isShown(entry, shownBefore, index)) return false
    shownBefore += 1
    if (entry.inGroup !== undefined) groupsWithMembers.add(entry.inGroup)
    return true
  })
  const isFilled = (entry: OptionEntry) =>
    !isOption(entry) || !isGroupHeader(entry) || groupsWithMembers.has(entry[valueField])
  return withoutStrayDividers(shown.filter(isFilled))
}

/** Leaves one line where some follow each other, and none at either end. */
export function withoutStrayDividers(entries: readonly OptionEntry[]): OptionEntry[] {
  const kept: OptionEntry[] = []
  let isLineDue = false
  for (const entry of entries) {
    if (!isOption(entry)) {
      isLineDue = kept.length > 0
      continue
    }
    if (isLineDue) kept.push(divider)
    isLineDue = false
    kept.push(entry)
  }
  return kept
}
