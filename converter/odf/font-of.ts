import { firstFamily } from '../fonts/first-family.ts'
import type { OdfStyles } from './odf-styles.ts'
import type { Properties } from './properties.ts'

/** For which letters a property is, by the end of its name: Latin ones, East Asian ones, or Hebrew, Arabic and the like. */
export type LettersSuffix = '' | '-asian' | '-complex'

/** The font that a look names: by a name of the file's own (`style:font-name`), or as a CSS list, whose first counts. */
export function fontOf(
  suffix: LettersSuffix,
  properties: Properties,
  styles: OdfStyles,
): string | undefined {
  const name = properties.get(`style:font-name${suffix}`)
  if (name !== undefined) return styles.fontNamed(name)
  const family =
    properties.get(`fo:font-family${suffix}`) ?? properties.get(`style:font-family${suffix}`)
  return firstFamily(family) || undefined
}
