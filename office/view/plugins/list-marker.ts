import type { Mark } from '#office/model/marks/mark.ts'
import {
  bulletFont,
  drawsBullets,
  findBulletPicture,
  formatListNumber,
  isBulletFormat,
} from '#office/schema/lists/formats/list-formats.ts'
import { chineseFormats } from '#office/schema/lists/formats/number-formats.ts'
import type { ListConfigs } from '#office/schema/node-state.ts'

/** A piece of a list's marker. */
export interface MarkerPiece {
  readonly text: string
  /** the number format, for what isn't literal text */
  readonly format?: string
}

/** As wide as the picture that is drawn in its place. */
const pictureStandIn = '■'

/**
 * Fills the template of a list item's level. The path has the item's number in each level down to its own: with [2, 3], the
 * template "%1.%2)" of the second level gives "2.3)".
 */
export function fillMarkerTemplate(levels: ListConfigs, path: readonly number[]): MarkerPiece[] {
  const template = levels[path.length - 1]?.text ?? ''
  const pieces = template.split(/(%\d)/).map((part, index): MarkerPiece => {
    if (index % 2 === 0) return { text: part }
    const level = Number(part[1]) - 1
    const format = levels[level]?.format
    const number = path[level]
    if (format === undefined || number === undefined) return { text: '' }
    const isPicture = findBulletPicture(format) !== undefined
    return { text: isPicture ? pictureStandIn : formatListNumber(format, number), format }
  })
  return pieces.filter(({ text }) => text !== '')
}

/** A font for a piece of a marker where the marker's own isn't right. */
export interface MarkerFont {
  readonly name: string
  readonly weight?: string
}

/** The font for a number or bullet that the main font of `mark` has no signs for; nothing where that font will do. */
export function findCounterFont(format: string, mark: Mark): MarkerFont | undefined {
  const main = mark.getValue<string>()
  if (isBulletFormat(format)) {
    return drawsBullets(main) ? undefined : { name: bulletFont, weight: 'normal' }
  }
  const eastAsian = mark.getAttrValue<string>('eastAsia')!
  return chineseFormats.has(format) && eastAsian !== main ? { name: eastAsian } : undefined
}
