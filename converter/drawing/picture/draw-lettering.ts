import { escapeXml } from '#common/escape-xml.ts'
import { cssFamilies } from '#common/fonts/css-families.ts'
import { drawnFont } from '#common/fonts/drawn-font.ts'
import { measuringContext } from '#common/measuring-context.ts'
import type { Size } from '#common/size.ts'
import type { DrawnImages } from '../../container/office-package.ts'
import { namedFamily } from '../../images/metafile/svg-drawing.ts'
import { round } from '../../round.ts'
import { type CastCopy, isPicture, type WordArt } from '../figure.ts'
import { drawFilling } from './draw-fill.ts'

export interface LetteringPicture extends Size {
  /** the name by which the page asks for it */
  readonly name: string
}

/** px in which letters are measured */
const trialSize = 100
/** in sizes of the font */
const lineDistance = 1.2

/** Of letters themselves, without the space that lines have around them; px at the trial size */
interface Ink {
  readonly left: number
  readonly width: number
  readonly ascent: number
  readonly descent: number
}

/**
 * Letters that fill a box of this size, however much that stretches them. Their picture has the same middle, and is
 * larger where they throw something beyond the box.
 */
export function drawLettering(
  art: WordArt,
  box: Size,
  images: DrawnImages,
): LetteringPicture | undefined {
  const { fill, line, shadows = [] } = art
  const letters = setLetters(art, box)
  if (!letters) return undefined
  const stroke = (color: string, opacity: number) =>
    line ? ` stroke="${color}" stroke-opacity="${round(opacity)}" stroke-linejoin="round"` : ''
  const copies = shadows.map(({ color, opacity, matrix }) => {
    const place = matrix.map(round).join(' ')
    return `<g transform="matrix(${place})" opacity="${round(opacity)}" fill="${color}"${stroke(color, 1)}>${letters}</g>`
  })
  // What has several colours would be stretched with each line of letters.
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

const fontOf = ({ font = 'Arial', isBold, isItalic }: WordArt) =>
  `font-family="${namedFamily(drawnFont(font))}sans-serif"${isBold ? ' font-weight="bold"' : ''}${isItalic ? ' font-style="italic"' : ''}`

/** The lines as SVG: the widest as wide as the box, and all together as high. */
function setLetters(art: WordArt, { width, height }: Size): string | undefined {
  const lines = art.words.split(/\r\n?|\n/).map(line => line.trim())
  const inks = lines.map(line => measureInk(line, art))
  const widest = Math.max(...inks.map(ink => ink.width))
  const [first, last] = [inks[0]!, inks.at(-1)!]
  const tall = first.ascent + last.descent + (lines.length - 1) * lineDistance * trialSize
  if (!(widest > 0 && tall > 0)) return undefined
  const size = (trialSize * height) / tall
  const across = width / widest
  return lines
    .map((line, index) => {
      const ink = inks[index]!
      const x = (width - ink.width * across) / 2 + ink.left * across
      const y = (first.ascent / trialSize + index * lineDistance) * size
      const stretch = (across * trialSize) / size
      // Stretched with its letters, a line would be too thin at their sides: it is as much too thick above and below.
      const pen = art.line ? ` stroke-width="${round(art.line.width / Math.sqrt(stretch))}"` : ''
      return `<text transform="matrix(${stretch.toFixed(4)} 0 0 1 ${round(x)} ${round(y)})" font-size="${round(size)}"${pen}>${escapeXml(line)}</text>`
    })
    .join('')
}

function measureInk(line: string, { font = 'Arial', isBold, isItalic }: WordArt): Ink {
  const context = measuringContext()
  if (!context || !line) {
    return { left: 0, width: (line.length * trialSize) / 2, ascent: 72, descent: 21 }
  }
  context.font = `${isItalic ? 'italic ' : ''}${isBold ? 'bold ' : ''}${trialSize}px ${cssFamilies(drawnFont(font))}`
  const metrics = context.measureText(line)
  const { actualBoundingBoxLeft: left, actualBoundingBoxRight: right } = metrics
  const { actualBoundingBoxAscent: ascent, actualBoundingBoxDescent: descent } = metrics
  return { left, width: left + right, ascent, descent }
}

/** px on each side of the box */
function marginOf(shadows: readonly CastCopy[], { width, height }: Size, lineWidth: number) {
  let [x, y] = [0, 0]
  for (const { matrix } of shadows) {
    const [a, b, c, d, e, f] = matrix
    for (const [left, top] of [
      [0, 0],
      [width, 0],
      [0, height],
      [width, height],
    ] as const) {
      const [right, down] = [a * left + c * top + e, b * left + d * top + f]
      x = Math.max(x, -right, right - width)
      y = Math.max(y, -down, down - height)
    }
  }
  return { x: x + lineWidth, y: y + lineWidth }
}
