import { pxFromPt } from '#common/css-units.ts'
import type { Size } from '#common/size.ts'
import { gainOfContrast } from '../../drawing/color/contrast.ts'
import { noFill, noLine } from '../../drawing/color/no-paint.ts'
import { unitsFromShare } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu, readPt, readShare } from '../lengths.ts'
import type { Properties } from '../properties.ts'
import { sideOf } from '../side-of.ts'
import { presetGeometry } from './geometry/preset-geometry.ts'
import { makeEffects } from './paint/effects.ts'
import { makeFill } from './paint/fill.ts'
import { makeLine } from './paint/line.ts'
import { type Place, transformElement } from './place.ts'
import { makeNames } from './shape-names.ts'
import type { ShapeSource } from './shape-source.ts'
import type { ShapeStyle } from './shape-style.ts'

/** The first of the frame's pictures that can be shown; files have the best one first. */
export function makePicture(
  frame: XmlElement,
  place: Place,
  { properties }: ShapeStyle,
  { styles, parts }: ShapeSource,
): XmlElement | undefined {
  const isObject = childrenNamed(frame, 'draw:object').length > 0
  const name = frame.attributes['draw:style-name']
  const changes = styles.changesOf('graphic', name)
  // Embedded objects have a line where their own style says so: those of its parents are meant for shapes.
  const hasLine = !isObject || styles.ownPropertiesOf('graphic', name).has('draw:stroke')
  const pictures = childrenNamed(frame, 'draw:image')
  const shown = addFirst(pictures, parts)
  if (!shown) return undefined
  return makeElement('p:pic', {}, [
    makeNames('p:nvPicPr', frame, parts),
    makeElement('p:blipFill', {}, [
      makeElement('a:blip', { 'r:embed': shown.id }, [
        ...makeColors(properties),
        ...drawnPart(pictures, parts),
      ]),
      makeCrop(properties.get('fo:clip'), parts.sizeOfPicture(shown.path)),
      makeElement('a:stretch', {}, [makeInset(properties, place)]),
    ]),
    makeElement('p:spPr', {}, [
      transformElement(mirrored(place, properties.get('style:mirror'))),
      presetGeometry('rect'),
      // What the file says of the ground of all drawings isn't meant for pictures.
      isObject ? noFill : makeFill(changes, styles, parts, 'frame'),
      hasLine ? makeLine(properties, styles, 'frame') : noLine,
      makeEffects(properties),
    ]),
  ])
}

/** Adds the first picture that can be shown to the new file. */
function addFirst(pictures: readonly XmlElement[], parts: ShapeSource['parts']) {
  for (const { attributes } of pictures) {
    const path = attributes['xlink:href'] ?? ''
    const id = parts.addPicture(path)
    if (id !== undefined) return { path, id }
  }
  return undefined
}

const mirrored = (place: Place, mirror = ''): Place => ({
  ...place,
  flipH: mirror.includes('horizontal') !== Boolean(place.flipH),
  flipV: mirror.includes('vertical') !== Boolean(place.flipV),
})

/** The room between a picture and the line around it */
function makeInset(properties: Properties, { width, height }: Place): XmlElement | undefined {
  const roomAt = (side: string) => {
    const line = sideOf(properties, 'frame:border', side) ?? 'none'
    const room = sideOf(properties, 'frame:padding', side)
    return line === 'none' ? 0 : (readEmu(room) ?? 0)
  }
  const [l, t, r, b] = [roomAt('left'), roomAt('top'), roomAt('right'), roomAt('bottom')]
  if (!(l || t || r || b) || l + r >= width || t + b >= height) return undefined
  return makeElement('a:fillRect', {
    l: unitsFromShare(l / width),
    t: unitsFromShare(t / height),
    r: unitsFromShare(r / width),
    b: unitsFromShare(b / height),
  })
}

/** Beside a picture of dots, some programs keep the drawing that it was made from. */
function drawnPart(pictures: readonly XmlElement[], parts: ShapeSource['parts']): XmlElement[] {
  const paths = pictures.slice(1).map(({ attributes }) => attributes['xlink:href'] ?? '')
  const path = paths.find(name => /\.svg$/i.test(name))
  const id = path && parts.addPicture(path)
  if (!id) return []
  const drawn = makeElement('asvg:svgBlip', { 'r:embed': id })
  return [makeElement('a:extLst', {}, [makeElement('a:ext', {}, [drawn])])]
}

/** What a picture loses of its contrast, and gains in light, that is pale enough to be written on */
const washedOut = { contrast: 0.7, luminance: 0.5 } as const

/** How the picture's own colours change. */
function makeColors(properties: Properties): XmlElement[] {
  const share = (name: string, usual: number) => readShare(properties.get(name)) ?? usual
  const opacity = share('draw:image-opacity', 1)
  const mode = properties.get('draw:color-mode')
  const isWashedOut = mode === 'watermark'
  const contrast = share('draw:contrast', 0) - (isWashedOut ? washedOut.contrast : 0)
  // OpenDocument adds all of it after the contrast has changed, modern files half of it before.
  const luminance = share('draw:luminance', 0) + (isWashedOut ? washedOut.luminance : 0)
  const bright = (2 * luminance) / (1 + gainOfContrast(contrast))
  return [
    ...(opacity < 1 ? [makeElement('a:alphaModFix', { amt: unitsFromShare(opacity) })] : []),
    ...(mode === 'greyscale' ? [makeElement('a:grayscl')] : []),
    ...(mode === 'mono' ? [makeElement('a:biLevel', { thresh: 50_000 })] : []),
    ...(bright || contrast
      ? [
          makeElement('a:lum', {
            bright: unitsFromShare(bright),
            contrast: unitsFromShare(contrast),
          }),
        ]
      : []),
  ]
}

/** What is cut away: "rect(0cm, 1cm, 0cm, 0.5cm)", from the top on clockwise. */
function makeCrop(text: string | undefined, size: Size | undefined): XmlElement | undefined {
  const sides = /^rect\((.*)\)$/.exec(text ?? '')?.[1]?.split(/[\s,]+/)
  if (!sides || !size) return undefined
  const [t, r, b, l] = sides.map((side, at) => {
    const whole = at % 2 === 0 ? size.height : size.width
    return unitsFromShare(pxFromPt(readPt(side) ?? 0) / whole)
  })
  return t || r || b || l ? makeElement('a:srcRect', { l, t, r, b }) : undefined
}
