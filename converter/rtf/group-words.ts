import type { PageText } from './sections/section-format.ts'

/** Groups with well-known names, of which nothing is shown. */
export const ignoredGroups: readonly string[] = [
  'info',
  'nonshppict',
  'shprslt',
  'atnid',
  'template',
  'filetbl',
  'revtbl',
  'rsidtbl',
  'tc',
  'xe',
  'txe',
  'rxe',
  'objdata',
  'falt',
  'panose',
  'themedata',
  'datastore',
  'bkmkend',
  'pntxtb',
  'pntxta',
  // For readers that know no tables in tables.
  'nonesttables',
  // For readers that know no formulas: a picture of the one before it.
  'mmathPict',
]

/**
 * Marked as optional for older readers, but read like any other group: what they hold belongs to the text around
 * them.
 */
export const plainGroups = new Set(['shppict', 'nesttableprops', 'fldrslt'])

/** A header or footer, and the pages that have it. */
export type PageTextKind = readonly [kind: PageText['kind'], pages: PageText['pages']]

export const pageTexts: ReadonlyMap<string, PageTextKind> = new Map([
  ['header', ['header', 'default']],
  ['headerr', ['header', 'default']],
  ['headerl', ['header', 'even']],
  ['headerf', ['header', 'first']],
  ['footer', ['footer', 'default']],
  ['footerr', ['footer', 'default']],
  ['footerl', ['footer', 'even']],
  ['footerf', ['footer', 'first']],
])

/** The element of modern files for a mark, and the attribute that has its name. */
export type TextMark = readonly [element: string, attribute: string]

/** Groups that mark a place between letters. */
export const textMarks: ReadonlyMap<string, TextMark> = new Map([
  ['bkmkstart', ['w:bookmarkStart', 'w:name']],
  ['atrfstart', ['w:commentRangeStart', 'w:id']],
  ['atrfend', ['w:commentRangeEnd', 'w:id']],
])
