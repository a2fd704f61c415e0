/*
 * Times how long a browser takes to paint generated SVG drawings, with the ms that the cost tables
 * predict in the name of each benchmark. The small builders at the top make markup, which `svgOf`
 * wraps, `load` decodes and `paint` draws on a canvas part by part. The first group compares with
 * sums written out by hand from `paintingCosts` and loads its pictures beforehand, so only
 * painting is timed. The second takes its prediction from `redrawSvg` and loads the drawing anew
 * in each run, so reading counts too.
 */
import { bench, describe } from 'vitest'
import { drawingUrl } from '../pictures/data-address.ts'
import type { Size } from '../size.ts'
import { redrawSvg } from '../svg/redraw-svg.ts'
import { paintingCosts as costs, svgCosts } from './costs.ts'

const [width, height] = [1000, 800]
/**
 * One fill of all is 800,000 px² × 2.5e-7 = 0.2 ms, so 200 of them with 0.005 ms each for the
 * shape are predicted at 41 ms.
 */
const area = width * height
const diagonal = Math.hypot(width, height)

/**
 * Nothing is put between the pieces, so those that are coordinates have to end with a space.
 */
const times = (count: number, draw: (at: number) => string): string =>
  Array.from({ length: count }, (_, at) => draw(at)).join('')
/**
 * Steps far through the colours so that neighbours differ: 0 gives #000000 and 1 gives #001eef.
 * Without the padding, small numbers would have too few digits.
 */
const color = (at: number): string => `#${((at * 7919) % 0xffffff).toString(16).padStart(6, '0')}`
/**
 * Scatters things but keeps their origin within the drawing: 30 gives x = 1110 % 1000 = 110 and y
 * = 2730 % 800 = 330.
 */
const place = (at: number): string => `x="${(at * 37) % width}" y="${(at * 91) % height}"`
/**
 * Each line goes from top to bottom or back, so a row of points meets nearly all of them. That is
 * why the estimate for 2000 lines squares their number: 2000² × 800 rows × 2e-7 = 640 ms.
 */
const zigzag = (count: number): string =>
  `M${times(count, at => `${(at * width) / count} ${(at % 2) * height} `)}`
/** Goes from point to point in small steps, as the outlines of countries do. */
const coast = (count: number): string =>
  `M${times(count, at => `${500 + 400 * Math.sin(at / 50) + (at % 7)} ${400 + 300 * Math.cos(at / 41) + (at % 5)} `)}`

const whole = (look: string): string => `<rect width="${width}" height="${height}" ${look}/>`
/**
 * Its corners touch all four sides of the drawing, so a mask, blur or layer around it has to cover
 * the whole area, as the estimates assume.
 */
const star = (look: string): string => `<path d="M0 300L1000 300L200 800L500 0L800 800Z" ${look}/>`
/**
 * All of these cross in the middle. The first is the longest, about 1281 px, and `diagonal` stands
 * for the length of each in the estimates.
 */
const line = (at: number, lineWidth: number): string =>
  `<path d="M0 ${at}L${width} ${height - at}" stroke="#123" stroke-width="${lineWidth}"/>`
/**
 * `look` must not set fill or stroke again: an attribute given twice makes the XML invalid, and
 * the picture would not load.
 */
const outline = (path: string, look: string): string =>
  `<path d="${path}" fill="none" stroke="#123" ${look}/>`
/**
 * Twelve points make eleven lines of some 804 px. With 1 px of dash and 1 px of gap, that is about
 * 4400 dashes, near the `dashCount` of the estimates.
 */
const dashed = (cap: string): string =>
  outline(zigzag(12), `stroke-width="2" stroke-linecap="${cap}" stroke-dasharray="1 1"`)
const greyMask = `<mask id="m">${whole('fill="#888"')}</mask>`

const dashCount = 5000
/** What office files draw, and what that costs according to `costs` */
const shapes: Readonly<Record<string, readonly [svg: string, cost: number]>> = {
  '1000 small shapes': [
    times(1000, at => `<circle cx="${at}" cy="${at % 700}" r="3" fill="${color(at)}"/>`),
    1000 * costs.shape,
  ],
  '500 thin lines across': [
    times(500, at => line(at, 2)),
    500 * (costs.shape + diagonal * (costs.lineLength + 2 * costs.area)),
  ],
  '500 wide lines across': [
    times(500, at => line(at, 50)),
    500 * (costs.shape + diagonal * (costs.lineLength + 50 * costs.area)),
  ],
  '200 fills of all': [
    times(200, at => whole(`fill="${color(at)}" fill-opacity=".9"`)),
    200 * (costs.shape + area * costs.area),
  ],
  'a shape that crosses itself 2000 times': [
    `<path d="${zigzag(2000)}"/>`,
    2000 ** 2 * height * costs.meeting,
  ],
  '5000 dashes': [dashed('butt'), dashCount * costs.dash],
  '5000 round dashes': [dashed('round'), dashCount * costs.roundDash],
  '10 faded shapes over all': [
    greyMask + times(10, at => star(`fill="${color(at)}" mask="url(#m)"`)),
    10 * area * costs.fadedArea,
  ],
  '5 blurred shapes over all': [
    times(5, at => star(`fill="${color(at)}" style="filter:drop-shadow(3px 3px 10px #123)"`)),
    5 * area * costs.blurArea,
  ],
}

const words = 'lorem ipsum dolor sit amet consetetur '.repeat(100)
const filtered = (step: string): string =>
  `<filter id="f">${step}</filter>${star('filter="url(#f)"')}`
/** What the code says of these by itself */
const drawingsOfFiles: Readonly<Record<string, string>> = {
  '1000 small shapes': shapes['1000 small shapes']![0],
  '1000 signs that are drawn once': `<defs><path id="a" d="M0 0l5 3l-4 2z"/></defs>${times(1000, at => `<use href="#a" ${place(at)}/>`)}`,
  '50 texts of 60 letters': times(
    50,
    at => `<text ${place(at)}>${words.slice(at, at + 60)}</text>`,
  ),
  '500 letters with places': `<text y="50" x="${times(500, at => `${at} `)}">${words.slice(0, 500)}</text>`,
  '500 letters along a line': `<path id="a" d="${coast(500)}"/><text><textPath href="#a">${words.slice(0, 500)}</textPath></text>`,
  '100 thin lines across': times(100, at => line(at, 1)),
  '100 wide lines across': times(100, at => line(at, 50)),
  'a thin line of 20,000 corners': outline(coast(20_000), ''),
  'a wide line of 20,000 corners': outline(coast(20_000), 'stroke-width="3"'),
  'a shape that crosses itself 4000 times': `<path d="${zigzag(4000)}"/>`,
  '15,000 dashes': outline(coast(3000), 'stroke-width="2" stroke-dasharray="1"'),
  '100 fills of all': times(100, at => whole(`fill="${color(at)}" fill-opacity=".9"`)),
  '10 gradients over all': `<linearGradient id="g" x2=".9" y2=".5">${times(5, at => `<stop offset="${at ** 2 / 16}" stop-color="${color(at)}"/>`)}</linearGradient>${times(10, () => whole('fill="url(#g)"'))}`,
  '20 layers over all': times(20, at => `<g opacity=".9">${star(`fill="${color(at)}"`)}</g>`),
  '20 clips': `<clipPath id="c">${star('')}</clipPath>${times(20, at => whole(`fill="${color(at)}" clip-path="url(#c)"`))}`,
  '20 masks over all': greyMask + times(20, at => star(`fill="${color(at)}" mask="url(#m)"`)),
  'a short blur': filtered('<feGaussianBlur stdDeviation="5"/>'),
  'a wide blur': filtered('<feGaussianBlur stdDeviation="50"/>'),
  'a wider shape': filtered('<feMorphology operator="dilate" radius="20"/>'),
  'a matrix of 25 points': filtered(
    `<feConvolveMatrix order="5" kernelMatrix="${'1 '.repeat(25)}"/>`,
  ),
  light: filtered('<feDiffuseLighting><feDistantLight elevation="9"/></feDiffuseLighting>'),
}

/**
 * A picture is parsed as XML by itself, so it needs the namespace to be taken for SVG at all.
 */
const svgOf = (content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`

async function load(svg: string): Promise<HTMLImageElement> {
  const picture = new Image(width, height)
  picture.src = svg
  // Waits until the picture can be drawn, and rejects if it is broken, so a faulty drawing fails
  // instead of being timed as an empty one.
  await picture.decode()
  return picture
}

/**
 * A page's elements that fade or are blurred get layers as large as themselves, which take far more time than the same
 * on a small canvas.
 */
const stripSize = { width, height: 256 }
/** Pictures are painted in such parts, with all that is in them. */
const tileSize = { width: 256, height: 256 }

/**
 * Covers the whole picture with one canvas of the size of `part`: four strips one below the other,
 * or 4 × 4 = 16 tiles.
 */
function paint(picture: CanvasImageSource, part: Size): void {
  const canvas = Object.assign(document.createElement('canvas'), part)
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  const across = Math.ceil(width / part.width)
  const count = across * Math.ceil(height / part.height)
  for (let at = 0; at < count; at++) {
    // Goes row by row: tile 6 of four across starts at left 2 × 256 = 512 and top 1 × 256 = 256.
    const [left, top] = [(at % across) * part.width, Math.floor(at / across) * part.height]
    // Moves the picture rather than the canvas. It keeps its full size, and what lies beyond the
    // canvas is cut off.
    context.drawImage(picture, -left, -top, width, height)
    // Only now is it painted.
    context.getImageData(0, 0, 1, 1)
  }
}

/**
 * Awaited before the benchmarks are declared, which keeps loading out of their times.
 */
const loaded = await Promise.all(
  Object.entries(shapes).map(async ([name, [content, cost]]) => {
    return [`${name}: ${cost.toFixed(1)}`, await load(drawingUrl(svgOf(content)))] as const
  }),
)
describe('ms to paint, and what the code counts', () => {
  for (const [name, picture] of loaded) {
    bench(name, () => paint(picture, stripSize), { time: 200 })
  }
})

describe('the same for drawings of files, with reading them', () => {
  for (const [name, content] of Object.entries(drawingsOfFiles)) {
    // Done once and not timed: it only gives the prediction. What is painted below is the drawing
    // as written, not this result.
    const drawing = redrawSvg(new TextEncoder().encode(svgOf(content)))
    const cost = drawing ? (drawing.pointCount * svgCosts.point).toFixed(1) : 'too much'
    let count = 0
    const readAndPaint = async () => {
      // Counts up before the address is made, so that each run has a new one and the browser has
      // to read the drawing again.
      count += 1
      // Browsers keep those that they know.
      const picture = await load(drawingUrl(svgOf(`<g id="n${count}"/>${content}`)))
      paint(picture, tileSize)
    }
    bench(`${name}: ${cost}`, readAndPaint, { time: 200 })
  }
})
