/*
 * Turns the plan of a diagram into a tree of `dsp` elements, the form in which a file would store
 * its shapes. Places come first, then each shape is given a style by its label and its rank among
 * shapes of that label, and is written with both. Bare shapes take part in the drawing but not in
 * the ranking.
 */
import { makeElement } from '../xml/make-element.ts'
import { elements, type XmlElement } from '../xml/xml-element.ts'
import { writeText } from './diagram-text.ts'
import type { Box } from './figure.ts'
import { type PlacedShape, placeDiagram } from './place-diagram.ts'
import type { DiagramPlan } from './read-diagram.ts'
import { emuFromPx } from './units.ts'

/**
 * The shapes of a diagram that a file stores without them, as its author's program would have stored them: the usual
 * layouts look as there, others have their texts in blocks.
 */
export function layOutDiagram(plan: DiagramPlan, box: Box): XmlElement {
  const shapes = placeDiagram(plan, box)
  // The totals have to be complete before the first style is asked for, since `styleOf` takes rank
  // and total together: three shapes of one label ask with 0, 1 and 2 of 3. A label that only bare
  // shapes have falls back to a total of 1.
  const counts = new Map<string, number>()
  const countUp = (label: string) => counts.set(label, (counts.get(label) ?? 0) + 1)
  for (const { label, isBare } of shapes) if (!isBare) countUp(label)
  const seen = new Map<string, number>()
  return makeElement(
    'dsp:spTree',
    {},
    shapes.map(shape => {
      const { label, isBare } = shape
      const at = seen.get(label) ?? 0
      // A bare shape gets the rank of the next painted one without using it up.
      if (!isBare) seen.set(label, at + 1)
      const style = plan.style.styleOf(label, at, counts.get(label) ?? 1)
      return writeShape(shape, isBare ? withoutPaint(style) : style, box)
    }),
  )
}

function writeShape(shape: PlacedShape, style: XmlElement, box: Box): XmlElement {
  const { place, preset, adjust = {}, deg = 0, point, text, size = 18 } = shape
  // Places are relative to `box`, so its corner is added before px become EMU. Angles are in
  // 1/60000 degree: 90 degrees give 5400000.
  const properties = makeElement('dsp:spPr', {}, [
    makeElement(
      'a:xfrm',
      { rot: Math.round(deg * 60000), flipH: shape.isMirrored ? 1 : undefined },
      [
        makeElement('a:off', {
          x: emuFromPx(box.left + place.left),
          y: emuFromPx(box.top + place.top),
        }),
        makeElement('a:ext', { cx: emuFromPx(place.width), cy: emuFromPx(place.height) }),
      ],
    ),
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
    text?.paragraphs.length ? writeText(text, size) : undefined,
  ])
}

/**
 * Keeps the font alone, in a copy, so the style that was passed in stays as it is.
 */
const withoutPaint = (style: XmlElement): XmlElement => ({
  ...style,
  children: elements(style).filter(({ name }) => name === 'a:fontRef'),
})
