import { bench, describe } from 'vitest'
import { drawingUrl } from '../data-address.ts'
import { redrawSvg } from '../svg/redraw-svg.ts'
import { paintingCosts as costs, svgCosts } from './costs.ts'

const [width, height] = [1000, 800]
/** px. Browsers paint in tiles of about that height. */
const tileHeight = 256
const area = width * height

const canvas = Object.assign(document.createElement('canvas'), { width, height })
const context = canvas.getContext('2d', { willReadFrequently: true })!

const times = (count: number, draw: (at: number) => string): string =>
  Array.from({ length: count }, (_, at) => draw(at)).join('')
const color = (at: number): string => `#${((at * 7919) % 0xffffff).toString(16).padStart(6, '0')}`
const zigzag = (count: number): string =>
  `M${times(count, at => `${(at * width) / count} ${(at % 2) * height} `)}`
const star = (look: string): string => `<path d="M0 300L1000 300L200 800L500 0L800 800Z" ${look}/>`

const whole = (look: string): string => `<rect width="${width}" height="${height}" ${look}/>`
const line = (at: number, lineWidth: number): string =>
  `<path d="M0 ${at}L${width} ${height - at}" stroke="#123" stroke-width="${lineWidth}"/>`
const dashed = (cap: string): string =>
  `<path d="${zigzag(12)}" fill="none" stroke="#123" stroke-width="2" stroke-linecap="${cap}" stroke-dasharray="1 1"/>`

const diagonal = Math.hypot(width, height)
const dashCount = 5000
/** What is drawn, and what that costs according to `costs` */
const drawings: Readonly<Record<string, readonly [svg: string, cost: number]>> = {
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
    `<mask id="m">${whole('fill="#888"')}</mask>${times(10, at => star(`fill="${color(at)}" mask="url(#m)"`))}`,
    10 * area * costs.fadedArea,
  ],
  '5 blurred shapes over all': [
    times(5, at => star(`fill="${color(at)}" style="filter:drop-shadow(3px 3px 10px #123)"`)),
    5 * area * costs.blurArea,
  ],
}

const pictures = new Map<string, CanvasImageSource>()
for (const [name, [content, cost]] of Object.entries(drawings)) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`
  const picture = new Image(width, height)
  picture.src = drawingUrl(svg)
  await picture.decode()
  const inFile = redrawSvg(new TextEncoder().encode(svg))
  const costInFile = inFile ? (inFile.pointCount * svgCosts.point).toFixed(1) : 'too much'
  pictures.set(`${name}: ${cost.toFixed(1)}, as a drawing of a file ${costInFile}`, picture)
}

function paint(picture: CanvasImageSource): void {
  for (let top = 0; top < height; top += tileHeight) {
    context.save()
    context.beginPath()
    context.rect(0, top, width, tileHeight)
    context.clip()
    context.drawImage(picture, 0, 0, width, height)
    context.restore()
  }
  // Only now is it painted.
  context.getImageData(0, 0, 1, 1)
}

describe('ms to paint, and what the code counts', () => {
  for (const [name, picture] of pictures) {
    bench(name, () => paint(picture), { time: 200 })
  }
})
