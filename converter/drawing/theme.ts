import type { Relationship } from '../container/office-package.ts'
import type { XmlElement } from '../xml/xml-element.ts'

export interface ThemeFonts {
  readonly latin?: string
  readonly eastAsia?: string
  readonly complexScript?: string
  /** by script, such as "Jpan", for texts in its languages */
  readonly scripts?: ReadonlyMap<string, string>
}

/** The file's named colours and fonts. */
export interface Theme {
  /** "#rrggbb" by scheme name: dk1, lt1, dk2, lt2, accent1 … accent6, hlink, folHlink */
  readonly colors: ReadonlyMap<string, string>
  readonly majorFonts: ThemeFonts
  readonly minorFonts: ThemeFonts
  /** what shapes name by number, from the subtlest to the most intense */
  readonly lineStyles?: readonly XmlElement[]
  readonly fillStyles?: readonly XmlElement[]
  readonly effectStyles?: readonly XmlElement[]
  readonly backgroundStyles?: readonly XmlElement[]
  /** what these styles refer to, such as pictures */
  readonly relationships?: ReadonlyMap<string, Relationship>
}

/** References to fills from this number on mean those for backgrounds. */
const firstBackgroundStyle = 1001

/** The theme's fill that shapes, tables and slides name by number; 0 is none. */
export function themeFill(
  { fillStyles, backgroundStyles }: Theme,
  number: number,
): XmlElement | undefined {
  return number >= firstBackgroundStyle
    ? backgroundStyles?.[number - firstBackgroundStyle]
    : fillStyles?.[number - 1]
}
