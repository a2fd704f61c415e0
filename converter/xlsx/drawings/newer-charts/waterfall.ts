import { writeNumber } from '#office/drawing/chart/number-shape.ts'
import { readLabels } from '../../../drawing/chart/category-labels.ts'
import { makePoint } from '../../../drawing/chart/make-point.ts'
import { plainNumbers, readNumberShape } from '../../../drawing/chart/number-shape.ts'
import { readFormat, readNumbers } from '../../../drawing/chart/read-cache.ts'
import { readInteger } from '../../../drawing/read-values.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  type XmlElement,
} from '../../../xml/xml-element.ts'
import { makeName, makeNames, makeNumbers, makeUnseen } from './literals.ts'

/** A column of a waterfall, which begins where the one before it ends. */
interface Step {
  readonly change: number
  readonly low: number
  readonly high: number
  /** It begins at zero. */
  readonly isTotal: boolean
}

function readSteps(described: XmlElement, cells: XmlElement | undefined): Step[] {
  const totals = new Set(
    childrenNamed(descendant(described, 'cx:layoutPr', 'cx:subtotals'), 'cx:idx').map(one =>
      readInteger(one.attributes.val),
    ),
  )
  let height = 0
  return readNumbers(cells).map((number, at) => {
    const change = number ?? 0
    const start = totals.has(at) ? 0 : height
    height = start + change
    const [low, high] = [Math.min(start, height), Math.max(start, height)]
    return { change, low, high, isTotal: totals.has(at) }
  })
}

/** The kinds of steps, each in a colour of its own. */
const kinds: readonly { readonly name: string; readonly has: (step: Step) => boolean }[] = [
  { name: 'Increase', has: ({ change, isTotal }) => !isTotal && change > 0 },
  { name: 'Decrease', has: ({ change, isTotal }) => !isTotal && change < 0 },
  { name: 'Total', has: ({ isTotal }) => isTotal },
]

/** One side of zero, with the part of each step that lies there. Below zero, sizes are negative. */
interface Side {
  readonly sizeOf: (step: Step) => number
  /** what it stands on */
  readonly baseOf: (step: Step) => number
}

const above: Side = {
  sizeOf: ({ low, high }) => Math.max(0, high) - Math.max(0, low),
  baseOf: ({ low }) => Math.max(0, low),
}
const below: Side = {
  sizeOf: ({ low, high }) => Math.min(0, low) - Math.min(0, high),
  baseOf: ({ high }) => Math.min(0, high),
}

/** A series of the stacked chart: the steps of one kind at one side of zero, or what all steps stand on there. */
interface Stack {
  readonly name: string
  /** the place of its colour among those of the chart */
  readonly color: number
  readonly side: Side
  readonly isBase: boolean
  readonly heightOf: (step: Step) => number
}

function listStacks(steps: readonly Step[]): readonly Stack[] {
  const used = kinds.filter(({ name, has }) => name !== 'Total' || steps.some(has))
  const sides = steps.some(({ low }) => low < 0) ? [above, below] : [above]
  return sides.flatMap(side => [
    { name: '', color: 0, side, isBase: true, heightOf: side.baseOf },
    ...used.map(({ name, has }, color) => {
      const heightOf = (step: Step) => (has(step) ? side.sizeOf(step) : 0)
      return { name, color, side, isBase: false, heightOf }
    }),
  ])
}

/** Whether the label of a step stands at the part with this height: where most of the step is. */
const isLabelled = ({ low, high }: Step, height: number): boolean =>
  height !== 0 && Math.abs(height) >= (high - low) / 2

/** A waterfall as stacks on what can't be seen; `unnamed` are the places of those that the legend leaves out. */
export function makeWaterfall(
  described: XmlElement,
  series: XmlElement,
): { readonly series: readonly XmlElement[]; readonly unnamed: readonly number[] } {
  const cells = childElement(series, 'c:val')
  const steps = readSteps(described, cells)
  const names = makeNames(readLabels(childElement(series, 'c:cat')))
  const format = readFormat(cells)
  const labels = childElement(series, 'c:dLbls')
  const stacks = listStacks(steps)
  const made = stacks.map(({ name, color, side, isBase, heightOf }, order) => {
    const heights = steps.map(heightOf)
    const labelled = steps.flatMap((step, at) =>
      isLabelled(step, heights[at]!) ? [{ at, change: step.change }] : [],
    )
    return makeElement('c:ser', {}, [
      value('c:idx', color),
      value('c:order', order),
      makeName(name),
      isBase ? makeUnseen() : undefined,
      !isBase && labels ? labelChanges(labels, labelled, format, side === below) : undefined,
      names,
      makeNumbers(
        heights.map(height => height || null),
        format,
      ),
    ])
  })
  // What lies below zero has the same names once more.
  const unnamed = stacks.flatMap(({ isBase, side }, at) => (isBase || side === below ? [at] : []))
  return { series: made, unnamed }
}

/** Labels that tell the changes themselves: a column may show only a part of one, and not that it falls. */
function labelChanges(
  labels: XmlElement,
  changes: readonly { readonly at: number; readonly change: number }[],
  format: string | undefined,
  isBelow: boolean,
): XmlElement {
  const shape = readNumberShape(format) ?? plainNumbers
  const look = elements(labels).filter(({ name }) => name === 'c:spPr' || name === 'c:txPr')
  const own = changes.map(({ at, change }) =>
    makeElement('c:dLbl', {}, [
      value('c:idx', at),
      makeElement('c:tx', {}, [
        makeElement('c:strRef', {}, [
          makeElement('c:strCache', {}, [makePoint(0, writeNumber(change, shape) ?? '')]),
        ]),
      ]),
      ...look,
      // Below zero they would stand on the names.
      value('c:dLblPos', isBelow ? 'ctr' : 't'),
      value('c:showVal', 1),
    ]),
  )
  return makeElement('c:dLbls', {}, [...own, value('c:showVal', 0)])
}
