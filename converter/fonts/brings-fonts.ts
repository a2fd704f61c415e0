import { findRelated } from '../container/find-related.ts'
import type { OfficePackage, Relationship } from '../container/office-package.ts'

/** Whether there are fonts in the file itself. Few files have any. */
export function bringsFonts(file: OfficePackage): boolean {
  return fontPartsOf(file, file.mainPart).length > 0 || tableWithFonts(file) !== undefined
}

/** The part of a text that lists its fonts, if any of them are in the file. */
export function tableWithFonts(file: OfficePackage): string | undefined {
  const table = fontTableOf(file)
  return table && fontPartsOf(file, table).length > 0 ? table : undefined
}

/** The part of a text that lists the fonts it names. Decks have none. */
export function fontTableOf(file: OfficePackage): string | undefined {
  return findRelated(file.relationshipsOf(file.mainPart), 'fontTable')
}

const fontPartsOf = (file: OfficePackage, part: string): Relationship[] =>
  [...file.relationshipsOf(part).values()].filter(({ type }) => type === 'font')
