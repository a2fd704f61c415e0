import type { MarkJson } from '../document-json.ts'

/** The mark for text in one font, whatever its script. */
export const fontMark = (name: string): MarkJson => ({
  _: 'font_family',
  value: name,
  eastAsia: name,
  complexScript: name,
})
