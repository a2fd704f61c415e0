import type { Mark } from '#office/model/marks/mark.ts'
import {
  bulletFont,
  drawsBullets,
  isBulletFormat,
} from '#office/schema/lists/formats/list-formats.ts'
import { chineseFormats } from '#office/schema/lists/formats/number-formats.ts'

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
