/*
 * Fills a page with drawings to look over, as soon as the module loads: samples, boxes in a group,
 * arrow heads and presets. The calls at the end map each list to cards and append them as
 * sections, in the order in which they stand. A card gets its outline as a render spec, which
 * `createCanvas` turns into an SVG node. Preset cards alone stay live: their sliders write into a
 * shared record and draw the shape again from it.
 */
import { presetNames } from '#office/drawing/presets/all-presets.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import { drawingSpecs } from '../drawing-specs.ts'
import { arrowHeads } from '../geometry/arrow-heads.ts'
import type { DrawingConfig } from '../geometry/drawing-config.ts'
import { DrawingGeometryInfo } from '../geometry/drawing-geometry-info.ts'
import { wholeTurn } from '../geometry/guides.ts'
import { LineGeometry } from '../geometry/line-geometry.ts'
import { shapeTypeOfPreset } from '../geometry/shape-types.ts'
import { TransformedGeometryInfo } from '../geometry/transformed-geometry-info.ts'
import type { TransformRecord } from '../math/transform-record.ts'
import { TransformUtil } from '../math/transform-util.ts'
import { sampleDrawings } from './sample-drawings.ts'

/** Room around a shape whose tail or callout leaves its box. */
const pageMargin = 20

/** An SVG whose content starts at the margin. */
function createCanvas(width: number, height: number, ...content: readonly RenderSpec[]): Node {
  // The view box grows by the same margins as the size, so one unit stays one px: a box of 90 by
  // 90 gives an SVG of 130 by 130 whose view starts at -20.
  const attrs = {
    class: 'canvas',
    width: width + 2 * pageMargin,
    height: height + 2 * pageMargin,
    viewBox: `${-pageMargin} ${-pageMargin} ${width + 2 * pageMargin} ${height + 2 * pageMargin}`,
    'fill-rule': 'evenodd',
    fill: 'none',
  }
  return renderDomSpec(['svg', attrs, ...content])
}

function drawShape(info: DrawingGeometryInfo): RenderSpec {
  const paths = info.drawPathAttrs().map((attrs): RenderSpec => ['path', { ...attrs }])
  return drawingSpecs.createGroupWithAttrs({ transform: info.renderTransform() }, ...paths)
}

/** Its text, which stays readable however the shape is mirrored. */
function drawLabel(info: DrawingGeometryInfo, text: string): RenderSpec {
  const { l, t, w, h } = info.getTextRect()
  // The middle of the text's rectangle, which need not be the middle of the shape.
  const attrs = { x: l + w / 2, y: t + h / 2, fill: '#2e3133', 'text-anchor': 'middle' }
  const transform = info.renderTransform({ flipMode: 'vertical' })
  return ['g', { transform }, ['text', attrs, text]]
}

function addSection(title: string, cards: readonly HTMLElement[]): void {
  const section = document.createElement('section')
  const heading = document.createElement('h2')
  heading.textContent = title
  section.append(heading, ...cards)
  document.body.append(section)
}

function createCard(title: string, ...content: readonly Node[]): HTMLElement {
  const card = document.createElement('figure')
  const caption = document.createElement('figcaption')
  caption.textContent = title
  card.append(caption, ...content)
  return card
}

/**
 * A square and a box twice as wide as high: they show whether an adjust value goes by the width,
 * the height or the shorter side.
 */
const presetSizes = [
  { width: 90, height: 90 },
  { width: 132, height: 66 },
]

/** Adjust values are either angles or shares of a side. This is a whole side. */
const wholeSide = 100_000

/** One preset at two sizes, with a slider for each adjust value. */
function createPresetCard(preset: string): HTMLElement {
  const type = shapeTypeOfPreset(preset)
  const infos = presetSizes.map(
    size => DrawingGeometryInfo.createFromShape({ schema: 'shape', type, ...size })!,
  )
  const canvases = infos.map(info =>
    createCanvas(info.getRectWidth(), info.getRectHeight(), drawShape(info)),
  )
  // A copy that both sizes share, so one slider changes both drawings. Its names and first values
  // come from the first size.
  const values: Record<string, number> = { ...infos[0]!.getAdjustData() }
  // Works out each size from its first info and all current values, so that moving one slider
  // keeps what the others have set. Only the content of an SVG is replaced; the node in the page,
  // with its size and view box, stays.
  const redraw = () => {
    for (const [index, info] of infos.entries()) {
      const changed = info.updateGeometryData(null, values)
      ;(canvases[index] as Element).replaceChildren(renderDomSpec(drawShape(changed)))
    }
  }
  // A preset without adjust values gets no sliders.
  const sliders = Object.entries(values).map(([name, value]) => {
    const slider = document.createElement('input')
    // No share of a side is as large as an angle.
    const reach = Math.abs(value) > 2 * wholeSide ? wholeTurn : wholeSide
    // The order of the members counts: a range input holds its value between its ends, and its
    // upper end is 100 at first, so 25000 set before `max` would become 100. A value of -20000
    // gets a slider from -100000 to 100000.
    Object.assign(slider, { type: 'range', min: value < 0 ? -reach : 0, max: reach, value })
    slider.addEventListener('input', () => {
      // As a number, since `value` of an input is a text.
      values[name] = slider.valueAsNumber
      redraw()
    })
    const label = document.createElement('label')
    label.append(name, slider)
    return label
  })
  return createCard(preset, ...canvases, ...sliders)
}

function createArrowCard(kind: string): HTMLElement {
  const geometry = new LineGeometry()
  const groups = [1, 2, 4].map((strokeWidth, index) => {
    const data = geometry.createGeometryData({ w: 120, h: 20 })
    const { line, arrow } = geometry.getLineArrowPaths(data, kind, kind, strokeWidth)
    // Colours the paths in place, so it has to come before they go into the group.
    geometry.fillAllPathsColor(arrow, '#2e3133')
    const attrs = { stroke: '#2e3133', 'stroke-width': strokeWidth }
    return drawingSpecs.createGroupWithAttrs(
      { transform: `translate(0 ${index * 30})` },
      drawingSpecs.createLineGroup(attrs, line),
      drawingSpecs.createArrowGroup(attrs, arrow),
    )
  })
  return createCard(kind, createCanvas(120, 80, ...groups))
}

function createSampleCard([title, config]: readonly [string, DrawingConfig]): HTMLElement {
  // Every sample has to give an info: the `!` checks nothing at run time, and the lines below
  // would throw.
  const info = DrawingGeometryInfo.createFromShape(config)!
  const content = [drawShape(info), drawLabel(info, 'Text')]
  return createCard(title, createCanvas(info.getRectWidth(), info.getRectHeight(), ...content))
}

/** Two boxes in a slide's group, which is turned and mirrored as a whole. */
function createGroupCard(title: string, group: TransformRecord): HTMLElement {
  // Places within the group. Together they reach from 0 to 70 + 60 = 130 across, the width of the
  // groups below.
  const children: readonly (readonly [string, TransformRecord])[] = [
    ['rect_round', { left: 0, top: 0, width: 60, height: 40, deg: 0, skewY: 0 }],
    ['arrow', { left: 70, top: 10, width: 60, height: 30, deg: 15, skewY: 0 }],
  ]
  const boxes = children.map(([type, own]) => {
    const transform = TransformUtil.merge(group, own)
    // The outline has the box's own size; the matrix of the merged transform then puts it in its
    // place in the group.
    const size = { w: own.width, h: own.height }
    const info = TransformedGeometryInfo.create(type, size, null, null, null, null, { transform })!
    const paths = info.drawPathAttrs().map((attrs): RenderSpec => ['path', { ...attrs }])
    return drawingSpecs.createGroupWithAttrs(
      { transform: String(info.getTransformMatrix()) },
      ...paths,
    )
  })
  return createCard(title, createCanvas(140, 90, ...boxes))
}

// These calls must come after the constants above, which can't be read before their own lines have
// run.
addSection('Drawings of a document', sampleDrawings.map(createSampleCard))
// The mirrored group has a negative width: from 130 it reaches back to 130 - 130 = 0.
addSection('Boxes of a slide', [
  createGroupCard('group', { left: 0, top: 20, width: 130, height: 50, deg: 0, skewY: 0 }),
  createGroupCard('turned', { left: 20, top: 0, width: 130, height: 50, deg: 20, skewY: 0 }),
  createGroupCard('mirrored', { left: 130, top: 20, width: -130, height: 50, deg: 0, skewY: 0 }),
])
addSection('Arrow heads', [...arrowHeads.keys()].map(createArrowCard))
addSection('Preset shapes', presetNames.map(createPresetCard))
