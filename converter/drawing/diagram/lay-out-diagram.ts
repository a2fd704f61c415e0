import type { Relationship } from '../../container/office-package.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import type { DrawingSource } from '../drawing-source.ts'
import type { Box } from '../figure.ts'
import { angleFromDegrees, emuFromPx } from '../units.ts'
import { writeText } from './diagram-text.ts'
import { KnownOfPage } from './known-of-page.ts'
import { placeDiagram } from './place-diagram.ts'
import type { PlacedShape } from './placed-shape.ts'
import { type DiagramPlan, readDiagramPlan } from './read-diagram.ts'

/** The shapes of a diagram, which refer to other parts by these relationships. */
export interface LaidOutDiagram {
  readonly tree: XmlElement
  readonly relationships: ReadonlyMap<string, Relationship>
}

/** What frames of a page show of one diagram. */
interface KnownDiagram {
  /** undefined without any text */
  readonly plan: DiagramPlan | undefined
  /** by the size of the frame */
  readonly sizes: Map<string, LaidOutDiagram>
}

const known = new KnownOfPage<KnownDiagram>('r:dm', 'r:cs', 'r:qs')

/**
 * A diagram is laid out for so many sizes of frames, and left out of frames with yet another one. Office programs give
 * each frame a diagram of its own, so only damaged files need more.
 */
const mostSizes = 3

/**
 * Undefined for a diagram without any text, a frame without width or height, and one with a size too many (`mostSizes`). All frames of a page that show the
 * same have the same shapes.
 */
export function readLaidOutDiagram(
  ids: XmlElement,
  source: DrawingSource,
  room: Box,
): LaidOutDiagram | undefined {
  if (room.width <= 0 || room.height <= 0) return undefined
  const { plan, sizes } = known.find(ids, source, () => {
    return { plan: readDiagramPlan(ids, source), sizes: new Map() }
  })
  const size = `${room.width} ${room.height}`
  const found = sizes.get(size)
  if (found || !plan || sizes.size >= mostSizes) return found
  const diagram = { tree: layOutDiagram(plan, room), relationships: plan.relationships }
  sizes.set(size, diagram)
  return diagram
}

/**
 * The shapes of a diagram that a file stores without them, as its author's program would have stored them: the usual
 * layouts look as there, others have their texts in blocks.
 */
function layOutDiagram(plan: DiagramPlan, box: Box): XmlElement {
  const shapes = placeDiagram(plan, box)
  const counts = new Map<string, number>()
  const countUp = (label: string) => counts.set(label, (counts.get(label) ?? 0) + 1)
  for (const { label, isBare } of shapes) if (!isBare) countUp(label)
  const seen = new Map<string, number>()
  return makeElement(
    'dsp:spTree',
    {},
    shapes.map(shape => {
      const { label, isBare, point } = shape
      const at = seen.get(label) ?? 0
      if (!isBare) seen.set(label, at + 1)
      const style = point?.style
        ? { ...point.style, name: 'dsp:style' }
        : plan.style.styleOf(label, at, counts.get(label) ?? 1)
      return writeShape(shape, isBare ? withoutPaint(style) : style, box)
    }),
  )
}

function writeShape(shape: PlacedShape, style: XmlElement, box: Box): XmlElement {
  const { place, preset, adjust = {}, deg = 0, point, text, size } = shape
  const properties = makeElement('dsp:spPr', {}, [
    makeElement('a:xfrm', { rot: angleFromDegrees(deg), flipH: shape.isMirrored ? 1 : undefined }, [
      makeElement('a:off', {
        x: emuFromPx(box.left + place.left),
        y: emuFromPx(box.top + place.top),
      }),
      makeElement('a:ext', { cx: emuFromPx(place.width), cy: emuFromPx(place.height) }),
    ]),
    makeElement('a:prstGeom', { prst: preset }, [
      makeElement(
        'a:avLst',
        {},
        Object.entries(adjust).map(([name, value]) =>
          makeElement('a:gd', { name, fmla: `val ${value}` }),
        ),
      ),
    ]),
    ...(point?.properties && !shape.isBare ? elements(point.properties) : []),
  ])
  return makeElement('dsp:sp', {}, [
    properties,
    style,
    text?.paragraphs.length && size ? writeText(text, size) : undefined,
  ])
}

const withoutPaint = (style: XmlElement): XmlElement => ({
  ...style,
  children: elements(style).filter(({ name }) => name === 'a:fontRef'),
})
