import { numberFormats } from './number-formats.ts'

// A list level's format is the name of a number format, "bullet_" and the bullet itself, or "picture_" and
// the id of the file that shows it. "bullet" alone stands for the usual bullet.

const bulletPrefix = 'bullet_'
const defaultBullet = '●'
const picturePrefix = 'picture_'

/** The file id of a bullet that is a picture. */
export function findBulletPicture(format: string): string | undefined {
  return format.startsWith(picturePrefix) ? format.slice(picturePrefix.length) : undefined
}

export function isBulletFormat(format: string): boolean {
  return format === 'bullet' || format.startsWith(bulletPrefix)
}

/** draws the bullets of texts in all other fonts than `symbolFonts` */
export const bulletFont = 'Arial'

/** Fonts that have signs in the place of letters: no other font draws these bullets. */
const symbolFonts = /^(?:marlett|webdings|wingdings(?: [23])?)$|dingbats|symbol/i

/** Whether bullets of a text in that font are drawn in it. */
export function drawsBullets(font: string): boolean {
  return symbolFonts.test(font)
}

/** Whether a level of the format has numbers, or bullets, which may also be pictures. */
export function listTypeOf(format: string): 'ol' | 'ul' {
  return isBulletFormat(format) || findBulletPicture(format) !== undefined ? 'ul' : 'ol'
}

export function bulletFormatName(text: string): string {
  return bulletPrefix + text
}

export const defaultBulletFormat = bulletFormatName(defaultBullet)

/** The number, or the bullet, as it stands in a marker; empty where nothing can be written. */
export function formatListNumber(format: string, n: number): string {
  if (isBulletFormat(format)) return format.slice(bulletPrefix.length) || defaultBullet
  return n >= 0 ? (numberFormats.get(format)?.write(n) ?? '') : ''
}

/** What follows the number in a marker without a template, by number format */
export const numFmtSeparators: ReadonlyMap<string, string> = new Map([
  ['decimal', '.'],
  ['decimalZero', '.'],
  ['lowerLetter', '.'],
  ['upperLetter', '.'],
  ['lowerRoman', '.'],
  ['upperRoman', '.'],
  ['chineseCounting', '、'],
  ['chineseCountingThousand', '、'],
  ['chineseLegalSimplified', '、'],
  ['ideographDigital', '、'],
  ['ideographLegalTraditional', '、'],
  ['taiwaneseCounting', '、'],
  ['taiwaneseCountingThousand', '、'],
  ['taiwaneseDigital', '、'],
])

/** What stands for the number of a level in a marker's template */
export const levelPlaceholder = /%(\d)/g

/** The marker's template: "%1" stands for the number of the first level, "%9" for that of the ninth. */
export function defaultListText(format: string | null | undefined, level = 0): string {
  const place = Math.min(Math.max(level + 1, 1), 9)
  return `%${place}${numFmtSeparators.get(format ?? '') ?? ''}`
}
