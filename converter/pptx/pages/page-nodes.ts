import { attempt } from '../../attempt.ts'
import type { NodeJson, SlideAttrsJson, TransformJson } from '../../document-json.ts'
import { readBox } from '../../drawing/box.ts'
import { localChild, localName } from '../../drawing/names.ts'
import { PaintBudget } from '../../drawing/paint-budget.ts'
import { round } from '../../round.ts'
import { childElement, descendant, elements, type XmlElement } from '../../xml/xml-element.ts'
import { toNodes } from '../objects/object-nodes.ts'
import type { PageObject } from '../objects/page-object.ts'
import { readObjects } from '../objects/read-objects.ts'
import type { DeckPage } from './deck-page.ts'
import type { PageContext } from './page-context.ts'
import { placeholderOf } from './placeholders.ts'

/** More of them can't be told apart on a slide, but would take minutes to draw. */
const mostObjects = 5000
/**
 * Each slide has a copy of those on its layout and its master. People make these of some fifty, or draw a map of
 * thousands.
 */
const mostCopies = 50_000
const fewBehindSlides = 300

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
  const parts = ['p:spTree', 'p:controls'].map(name => descendant(xml, 'p:cSld', name))
  return parts.flatMap(part => (part ? elements(part) : []))
}

/** They are written for every slide. */
const mostNumbered = 20

const knownNumbered = new WeakMap<XmlElement, readonly XmlElement[]>()

function numberedShapes(page: DeckPage): readonly XmlElement[] {
  let found = knownNumbered.get(page.xml)
  if (!found) {
    found = shapesOf(page)
      .filter(shape => !placeholderOf(shape) && holdsNumber(shape))
      .slice(0, mostNumbered)
    knownNumbered.set(page.xml, found)
  }
  return found
}

function holdsNumber(element: XmlElement): boolean {
  if (element.name === 'a:fld' && element.attributes.type === 'slidenum') return true
  return elements(element).some(holdsNumber)
}

function mostObjectsOf({ page, slideCount }: PageContext): number {
  if (page.level === 'slide') return mostObjects
  return Math.min(mostObjects, Math.max(fewBehindSlides, Math.floor(mostCopies / slideCount)))
}

function shapeNodes(shapes: readonly XmlElement[], context: PageContext): NodeJson[] {
  const nodes: NodeJson[] = []
  const paint = new PaintBudget(context.size)
  let room = mostObjectsOf(context)
  for (const shape of shapes) {
    if (room <= 0) break
    const found =
      attempt('A shape', () => {
        const objects = readObjects(shape, context).slice(0, room)
        room -= objects.length
        return objects.flatMap(object => toNodes(reduce(object, paint), context))
      }) ?? []
    if (localName(shape) === 'grpSp') nodes.push(...groupNodes(shape, found))
    else nodes.push(...found)
  }
  return nodes
}

function reduce(object: PageObject, paint: PaintBudget): PageObject {
  const { figure } = object
  return figure.kind === 'shape' ? { ...object, figure: paint.reduce(figure) } : object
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
    const attrs: SlideAttrsJson<'text_box'> = { ...member.attrs, transform: moved }
    return { ...member, attrs }
  })
  const transform = {
    left: round(left),
    top: round(top),
    width: round(width),
    height: round(height),
  }
  return [
    {
      type: 'object_group',
      attrs: { transform } satisfies SlideAttrsJson<'object_group'>,
      content,
    },
  ]
}
