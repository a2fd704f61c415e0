import type { NodeJson } from '../../document-json.ts'
import { readBox } from '../../drawing/box.ts'
import { localChild, localName } from '../../drawing/names.ts'
import { round } from '../../round.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { toNodes } from '../objects/object-nodes.ts'
import type { PageObject } from '../objects/page-object.ts'
import { readObjects } from '../objects/read-objects.ts'
import type { TransformJson } from '../objects/transform.ts'
import type { DeckPage } from './deck-page.ts'
import type { PageContext } from './page-context.ts'
import { placeholderOf } from './placeholders.ts'

/** More of them can't be told apart on a slide, but would take minutes to draw. */
const MOST_OBJECTS = 5000

/** Each takes a browser some milliseconds, whenever it comes into view. */
const MOST_SHADOWS = 300

/**
 * How far all outlines of a page may lead up and down, in px: a browser stands still while it paints more.
 * Detailed maps have tens of thousands of lines, but short ones.
 */
const MOST_CLIMB = 3_000_000

/** All that a page shows on its background, back to front. */
export function contentNodes(context: PageContext): NodeJson[] {
  const numbered = context.page.level === 'slide' ? [] : numberedShapes(context.page)
  const shapes = shapesOf(context.page).filter(shape => !numbered.includes(shape))
  return shapeNodes(shapes, context)
}

/** What stands on a layout or master and shows a slide's number: each slide has its own. */
export function numberedNodes(context: PageContext): NodeJson[] {
  return shapeNodes(numberedShapes(context.page), context)
}

function shapesOf({ xml }: DeckPage): XmlElement[] {
  const tree = descendant(xml, 'p:cSld', 'p:spTree')
  return tree ? elements(tree) : []
}

/** They are written for every slide. */
const MOST_NUMBERED = 20

const knownNumbered = new WeakMap<XmlElement, readonly XmlElement[]>()

function numberedShapes(page: DeckPage): readonly XmlElement[] {
  let found = knownNumbered.get(page.xml)
  if (!found) {
    found = shapesOf(page)
      .filter(shape => !placeholderOf(shape) && holdsNumber(shape))
      .slice(0, MOST_NUMBERED)
    knownNumbered.set(page.xml, found)
  }
  return found
}

function holdsNumber(element: XmlElement): boolean {
  if (element.name === 'a:fld' && element.attributes.type === 'slidenum') return true
  return elements(element).some(holdsNumber)
}

function shapeNodes(shapes: readonly XmlElement[], context: PageContext): NodeJson[] {
  const nodes: NodeJson[] = []
  let shadows = 0
  let climb = 0
  for (const shape of shapes) {
    if (nodes.length >= MOST_OBJECTS) break
    const objects = readObjects(shape, context).slice(0, MOST_OBJECTS)
    const found = objects.flatMap(whole => {
      const added = climbOf(whole)
      const fits = climb + added <= MOST_CLIMB
      if (fits) climb += added
      const object = fits ? whole : withoutPaths(whole)
      if (hasShadow(object)) shadows++
      return toNodes(shadows > MOST_SHADOWS ? withoutShadow(object) : object, context)
    })
    if (localName(shape) === 'grpSp') nodes.push(...groupNodes(shape, found))
    else nodes.push(...found)
  }
  return nodes
}

const hasShadow = ({ figure }: PageObject) => 'shadow' in figure && figure.shadow !== undefined

function withoutShadow(object: PageObject): PageObject {
  const { figure } = object
  return 'shadow' in figure ? { ...object, figure: { ...figure, shadow: undefined } } : object
}

/** Lines that lead far out of the page cost no more than those that cross it. */
const MOST_STEP = 1000

function climbOf({ figure }: PageObject): number {
  if (figure.kind !== 'shape') return 0
  let climb = 0
  for (const { h, paths } of figure.outline.definition?.pathList ?? []) {
    const scale = figure.box.height / (h || 1)
    let from = 0
    for (const { point, points = [] } of paths) {
      for (const { y } of point ? [point] : points) {
        climb += Math.min(Math.abs(Number(y) - from) * scale, MOST_STEP)
        from = Number(y)
      }
    }
  }
  return climb
}

/** Its text stays where it is. */
function withoutPaths(object: PageObject): PageObject {
  const { figure } = object
  if (figure.kind !== 'shape') return object
  const definition = { ...figure.outline.definition, pathList: [] }
  return { ...object, figure: { ...figure, outline: { ...figure.outline, definition } } }
}

const groupable: ReadonlySet<string> = new Set([
  'text_box',
  'shape_box',
  'line_box',
  'image_box',
  'chart_box',
])

/** Members are placed from the group's corner. The engine groups two or more, and no tables. */
function groupNodes(group: XmlElement, members: NodeJson[]): NodeJson[] {
  const box = readBox(childElement(localChild(group, 'grpSpPr'), 'a:xfrm'))
  if (!box || members.length < 2 || !members.every(({ type }) => groupable.has(type))) {
    return members
  }
  const { left, top, width, height } = box
  const content = members.map(member => {
    const transform = member.attrs?.transform as TransformJson
    const moved = {
      ...transform,
      left: round(transform.left - left),
      top: round(transform.top - top),
    }
    return { ...member, attrs: { ...member.attrs, transform: moved } }
  })
  const transform = {
    left: round(left),
    top: round(top),
    width: round(width),
    height: round(height),
  }
  return [{ type: 'object_group', attrs: { transform }, content }]
}
