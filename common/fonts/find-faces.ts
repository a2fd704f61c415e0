import type { StandIn } from './device-fonts.ts'
import { findRelative } from './find-relative.ts'
import type { FittedFace } from './fitted-face.ts'
import { type FontFigures, hasHalfWidths } from './font-figures.ts'
import { boldCut } from './font-names.ts'
import { relatedFonts, successorOf } from './font-table.ts'
import { scalesOf } from './letter-scales.ts'
import { findStandIn } from './stand-ins.ts'

/* Which fonts of the device are drawn in place of one that it lacks, and how large */

/** What is known of letters of other scripts, once there is a text with such */
export type OtherLetterFinder = Pick<
  typeof import('./other-letters.ts'),
  'findOtherLetters' | 'findStrongLetters'
>

type FindLetters = OtherLetterFinder['findOtherLetters']

/** As `boldCut` numbers them */
export const cuts = [
  { weight: 'normal', style: 'normal' },
  { weight: 'bold', style: 'normal' },
  { weight: 'normal', style: 'italic' },
  { weight: 'bold', style: 'italic' },
] as const

/** For fonts that are made for Latin letters. */
export function facesOf(name: string, font: FontFigures): readonly FittedFace[] {
  const { kind } = font
  // No other font has the same signs in the same places.
  if (kind === 'signs') return []
  const related = relatedFonts(name)
  // Looking for a font takes time. One that lacks its normal cut isn't there.
  const hasRelative = findRelative(related, 0) !== undefined
  const relatives = cuts.map((_, at) =>
    hasRelative ? findRelative(related, at | font.cut) : undefined,
  )
  const successor = successorOf(name)
  const found = relatives.map((relative, at) =>
    relative?.hasLatin ? relative : findStandIn(kind, at | font.cut),
  )
  const [normal] = found
  const largestScale = normal
    ? (mostLarger * font.widths[0]!) / normal.width
    : Number.POSITIVE_INFINITY
  return cuts.flatMap((cut, at) => {
    const standIn = found[at]
    if (!standIn) return []
    const widths = font.widths.map(width => Math.min(width, largestScale * standIn.width))
    const scales = scalesOf({ ...font, widths }, at, standIn)
    const isSuccessor = successor !== undefined && standIn.source.startsWith(successor)
    const faces = scales.map(({ scale, range }) => ({
      ...cut,
      scale,
      range: isSuccessor ? withoutArrows(range) : range,
      source: standIn.source,
    }))
    const relative = relatives[at]
    // Browsers ask the last one first.
    return !relative || relative.hasLatin
      ? faces
      : [...faces, { ...cut, source: relative.source, scale: 1 }]
  })
}

/** Caladea, which was made to take Cambria's place, has arrows that look like minus signs. Those of any other font are better. */
const withoutArrows = (range = 'U+0-10ffff') => range.replace(/-10ffff$/, '-218f,U+2200-10ffff')

/**
 * How much larger a font's bold and italic letters are drawn than its normal ones, at the most. Bold letters of Georgia and
 * Verdana are much wider than those of their stand-ins: made as wide, they would look a size larger than the words beside them.
 */
const mostLarger = 1.05

/**
 * For fonts that are made for letters of another script. Browsers thicken normal letters by themselves, but not where there
 * is a bold face for any letters of the font: it has bold ones for all scripts, or for none.
 */
export function facesWithOtherLetters(
  name: string,
  font: FontFigures,
  findLetters: FindLetters | undefined,
): readonly FittedFace[] {
  const normal = findLetters?.(name, font, 'normal')
  const bold = findLetters?.(name, font, 'bold')
  const hasOwnLatin = isOwnLatinNearer(font, normal?.latin)
  const facesIn = (letters: ReturnType<FindLetters>, cut: number) => [
    ...(letters?.marked ? [letters.marked] : []),
    ...latinFaces(font, cut, hasOwnLatin ? letters?.latin : undefined),
    ...(letters?.faces ?? []),
  ]
  // Until letters of other scripts are looked for, there are Latin ones alone, which are there in bold.
  const hasBold = bold !== undefined || !findLetters
  const boldFaces = hasBold ? facesIn(bold, boldCut) : []
  const isBoldByItself = (font.cut & boldCut) > 0
  const usualFaces = isBoldByItself && hasBold ? boldFaces : facesIn(normal, 0)
  return [
    ...boldFaces.map(face => ({ ...face, weight: 'bold', style: 'normal' }) as const),
    ...usualFaces.map(face => ({ ...face, weight: 'normal', style: 'normal' }) as const),
  ]
}

/** East Asian fonts have quotes and dashes as wide as a sign. */
const latinPoints = 'U+2010-2027'

/** The usual font for its Latin letters */
function findLatin(font: FontFigures, cut: number): StandIn | undefined {
  const kind = hasHalfWidths(font) ? 'mono' : font.kind
  return kind === 'signs' ? undefined : findStandIn(kind, cut)
}

/**
 * `own` are the Latin letters of the device's font for the other script. Whether their width is closer to that in the missing
 * font than the width of the usual ones. Normal letters decide for bold ones, too: words of both weights stand side by side.
 */
function isOwnLatinNearer(font: FontFigures, own: StandIn | undefined): boolean {
  const usual = findLatin(font, 0)
  if (!own || !usual || hasHalfWidths(font)) return false
  const unlike = ({ width }: StandIn) => Math.abs(Math.log(font.widths[0]! / width))
  return unlike(own) < unlike(usual)
}

/** `own` is the device's font for the other script, where its Latin letters are to be taken as well. */
function latinFaces(
  font: FontFigures,
  cut: number,
  own: StandIn | undefined,
): readonly Omit<FittedFace, 'weight' | 'style'>[] {
  const usual = findLatin(font, cut)
  if (!usual) return []
  const facesIn = (standIn: StandIn) =>
    scalesOf(font, cut, standIn).map(scale => ({ ...scale, source: standIn.source }))
  if (!own) return facesIn(usual)
  const scale = font.widths[cut]! / usual.width
  const points = { source: usual.source, scale, range: latinPoints }
  return [...facesIn(own), points]
}
