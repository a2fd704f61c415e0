/*
 * Turns the shapes of a slide, layout or master into the engine's nodes, back to front. Each shape
 * is read into objects, and each object has to pass the page's paint budget before it becomes
 * nodes; what came from a group shape is then joined into one group node where the engine can take
 * it. All objects draw on the one budget in the context, so those at the back are served first and
 * a refusal cuts off what lies in front.
 */
import { layoutCosts } from '#common/painting/costs.ts'
import type { PageBudget } from '#common/painting/page-budget.ts'
import { attempt } from '../../attempt.ts'
import type { NodeJson, SlideAttrsJson, TransformJson } from '../../document-json.ts'
import { admitChart, reduceFigure } from '../../drawing/affordable-figure.ts'
import { readBox } from '../../drawing/box.ts'
import { transformOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import { localChild, localName } from '../../xml/local-name.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readLegacyInk } from '../objects/legacy-ink.ts'
import { toNodes } from '../objects/object-nodes.ts'
import type { PageObject, ShownObject } from '../objects/page-object.ts'
import { readObjects } from '../objects/read-objects.ts'
import { closeSeams } from './close-seams.ts'
import { ownShapes, shapesOf } from './own-shapes.ts'
import type { PageContext } from './page-context.ts'

/** All that a page shows on its background, back to front. */
export function contentNodes(context: PageContext): NodeJson[] {
  // On a layout or master, the shapes that `ownNodes` gives to each slide are left out here, or
  // they would be drawn twice. A slide keeps all of its shapes.
  const own = context.page.level === 'slide' ? [] : ownShapes(context.page)
  const shapes = shapesOf(context.page).filter(shape => !own.includes(shape))
  return [...shapeNodes(shapes, context), ...inkNodes(context)]
}

function inkNodes(context: PageContext): NodeJson[] {
  // Ink that can't be read counts as no strokes, so the shapes of the page still appear.
  const strokes = attempt('Handwriting', () => readLegacyInk(context.page.source)) ?? []
  return strokes.flatMap(figure => shownNodes({ figure }, context))
}

/** The objects of a layout or master that each slide has a copy of: see `ownShapes`. */
export function ownNodes(context: PageContext): NodeJson[] {
  return shapeNodes(ownShapes(context.page), context)
}

function shapeNodes(shapes: readonly XmlElement[], context: PageContext): NodeJson[] {
  const nodes: NodeJson[] = []
  for (const shape of shapes) {
    // The budget has refused an object (see `shownNodes`): all further ones are left out, too.
    if (context.paint.refusals > 0) break
    // Each shape has its own attempt: one that fails adds no nodes, and the loop goes on with the
    // next.
    const found =
      attempt('A shape', () =>
        readObjects(shape, context).flatMap(object => shownNodes(object, context)),
      ) ?? []
    if (localName(shape) === 'grpSp') nodes.push(...groupNodes(shape, closeSeams(found)))
    else nodes.push(...found)
  }
  return closeSeams(nodes)
}

function shownNodes({ figure, ...object }: PageObject, context: PageContext): NodeJson[] {
  // A box is charged for before its figure is looked at, so even an object that is dropped below
  // has used some of the budget.
  if (!context.paint.layOut('objects', layoutCosts.box)) return []
  const paint = context.paint.ofObject()
  const shown = admit(figure, paint)
  return shown ? toNodes({ ...object, figure: shown }, { ...context, paint }) : []
}

function admit(figure: PageObject['figure'], paint: PageBudget): ShownObject['figure'] | undefined {
  if (figure.kind === 'table') return figure
  return figure.kind === 'shape' ? reduceFigure(figure, paint) : admitChart(figure, paint)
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
  // Members that can't be grouped are returned as they are: their places still count from the
  // page's corner, so they stand right without a group.
  if (!box || members.length < 2 || !members.every(({ type }) => groupable.has(type))) {
    return members
  }
  const { left, top, width, height } = box
  const content = members.map(member => {
    const transform = transformOf(member)!
    // With a group at left 100, a member at 130 gets 30. Its size stays, and the member itself
    // isn't changed but copied.
    const moved: TransformJson = {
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
  return [
    {
      type: 'object_group',
      attrs: { transform } satisfies SlideAttrsJson<'object_group'>,
      content,
    },
  ]
}
