import { drawnFont } from '#common/fonts/drawn-font.ts'
import { mapped } from '#common/matrix.ts'
import { layoutCosts } from '#common/painting/costs.ts'
import type { PageBudget } from '#common/painting/page-budget.ts'
import type { Size } from '#common/size.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import { namedFamily } from '../../fonts/named-family.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { round } from '../../round.ts'
import { type CastCopy, isPicture, type WordArt } from '../figure.ts'
import { setLetters } from '../lettering/set-letters.ts'
import { drawFilling } from './draw-fill.ts'

export interface LetteringPicture extends Size {
  /** the name by which the page asks for it */
  readonly name: string
}

/**
 * Letters that fill a box of this size, however much that stretches and bends them. Their picture has the same middle as
 * the box, and is larger where shadows reach beyond that. Undefined where the page's budget doesn't admit it, and for
 * letters that can't be drawn one by one.
 */
export function drawLettering(
  art: WordArt,
  box: Size,
  { images, paint: budget }: { readonly images: DrawnImages; readonly paint: PageBudget },
): LetteringPicture | undefined {
  const { fill, line, shadows = [] } = art
  // Each shadow draws all letters once more.
  const count = (1 + shadows.length) * art.words.length
  const cost = layoutCosts.font + count * layoutCosts.stretchedLetter
  if (!budget.layOut('lettering', cost)) return undefined
  const letters = setLetters(art, box)
  if (!letters) return undefined
  const stroke = (color: string, opacity: number) =>
    line ? ` stroke="${color}" stroke-opacity="${round(opacity)}" stroke-linejoin="round"` : ''
  const copies = shadows.map(({ color, opacity, matrix }) => {
    const place = matrix.map(round).join(' ')
    return `<g transform="matrix(${place})" opacity="${round(opacity)}" fill="${color}"${stroke(color, 1)}>${letters}</g>`
  })
  // A gradient or picture would fill each text element anew: so it fills the box, and is cut out along the letters.
  const filling = fill && drawFilling(fill, box, 'p')
  const filled = filling
    ? `<clipPath id="l">${letters}</clipPath><g clip-path="url(#l)">${filling}</g>`
    : ''
  const paint = fill && !isPicture(fill) && !filling ? fill : undefined
  const inside = paint
    ? `fill="${paint.color}" fill-opacity="${round(paint.opacity)}"`
    : 'fill="none"'
  const own = `${filled}<g ${inside}${line ? stroke(line.color, line.opacity) : ''}>${letters}</g>`
  const margin = marginOf(shadows, box, line?.width ?? 0)
  const [wide, high] = [round(box.width + 2 * margin.x), round(box.height + 2 * margin.y)]
  const view = `viewBox="${round(-margin.x)} ${round(-margin.y)} ${wide} ${high}"`
  const name = images.nameOfDrawing(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${wide}" height="${high}" ${view} ${fontOf(art)}>${copies.join('')}${own}</svg>`,
  )
  return { name, width: wide, height: high }
}

const fontOf = ({ font = usualFont.family, isBold, isItalic }: WordArt) =>
  `font-family="${namedFamily(drawnFont(font))}sans-serif"${isBold ? ' font-weight="bold"' : ''}${isItalic ? ' font-style="italic"' : ''}`

/** px on each side of the box */
function marginOf(shadows: readonly CastCopy[], { width, height }: Size, lineWidth: number) {
  let [x, y] = [0, 0]
  for (const { matrix } of shadows) {
    for (const [left, top] of [
      [0, 0],
      [width, 0],
      [0, height],
      [width, height],
    ] as const) {
      const corner = mapped(matrix, { x: left, y: top })
      x = Math.max(x, -corner.x, corner.x - width)
      y = Math.max(y, -corner.y, corner.y - height)
    }
  }
  return { x: x + lineWidth, y: y + lineWidth }
}
