import { own } from '#common/own.ts'
import { fieldText, type GroupHeaders, type SelectOption } from './select-option.ts'

/** How a field shows what is chosen. */
export interface DisplayTextFormat {
  /** the shown field; the select's display field by default */
  readonly key?: string
  /** for an option of a group, with "{group}" and "{option}" */
  readonly group: string
  /** for any other, with "{option}" */
  readonly option: string
  /** between several options */
  readonly delimiter: string
}

export const defaultDisplayTextFormat: DisplayTextFormat = {
  group: '{group}:{option}',
  option: '{option}',
  delimiter: ',',
}

export function displayTextOf(
  option: SelectOption | undefined,
  { key, group, option: single }: DisplayTextFormat,
  displayField: string,
  headers: GroupHeaders,
): string {
  if (!option) return ''
  const field = key ?? displayField
  const text = fieldText(option, field)
  if (option.inGroup === undefined) return fill(single, '{option}', text)
  const header = fieldText(own(headers, option.inGroup), field)
  return fill(fill(group, '{group}', header), '{option}', text)
}

/** Fills in the first placeholder. Given a plain text, `replace` would take "$&" in it for a pattern. */
function fill(pattern: string, placeholder: string, text: string): string {
  return pattern.replace(placeholder, () => text)
}
