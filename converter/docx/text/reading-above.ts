import { pxFromPt } from '#common/css-units.ts'
import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import {
  boxAround,
  type EquationBox,
  type EquationLook,
  type PlacedBox,
  textBox,
} from '../../equations/equation-box.ts'
import { equationOf } from '../../node-attrs.ts'
import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { spacedLine } from '../lines/spaced-line.ts'
import { propertyValue } from '../property-values.ts'
import type { LineSpacing } from '../styles/paragraph-spacing.ts'
import { readSize } from '../styles/run-properties.ts'

/** Letters: a word with more of them could not break where its line ends. */
const mostLetters = 12

/** How far letters reach up and down, in terms of their size. Those that stand in for a missing font may be tall. */
const [mostAscent, mostDescent] = [0.88, 0.12]

/** The height of a line in terms of the letters and equations in it. */
const singleSpacing = 1.3

export interface ReadingAbove {
  readonly box: EquationBox
  /** with the reading in brackets, for whoever doesn't see it */
  readonly text: string
}

/**
 * A word with its reading above it (`w:ruby`); undefined where more than short text stands in it. `lookOf` says how a
 * letter of a run is drawn.
 */
export function readingAbove(
  ruby: XmlElement,
  lookOf: (run: XmlElement, letter: string) => EquationLook,
): ReadingAbove | undefined {
  const properties = childElement(ruby, 'w:rubyPr')
  const base = readRuns(childElement(ruby, 'w:rubyBase'), lookOf)
  // The letters' own size may be that of the text below: who gives all of it another font changes both.
  const ownSize = pointsIn(properties, 'w:hps')
  const reading = readRuns(childElement(ruby, 'w:rt'), (run, letter) => {
    const look = lookOf(run, letter)
    return ownSize ? { ...look, size: pxFromPt(ownSize) } : look
  })
  if (!base || !reading) return undefined
  const align = propertyValue(properties, 'w:rubyAlign')
  const width = Math.max(widthOf(base), widthOf(reading))
  const raise = pointsIn(properties, 'w:hpsRaise') ?? 0
  const least = mostAscent * sizeOf(base) + mostDescent * sizeOf(reading)
  const y = -Math.max(pxFromPt(raise), least)
  const parts = [...place(base, width, 0, 'center'), ...place(reading, width, y, align)]
  const text = `${textOf(base)}(${textOf(reading)})`
  return { box: { ...boxAround(parts), width }, text }
}

/**
 * A line with a reading is higher than others like `box`, unless the file says how high it is. Where the page's lines are
 * `grid` px apart, it takes whole ones of them.
 */
export function makeRoomForReadings(
  readings: readonly NodeJson[],
  box: LineBox,
  line: LineSpacing | undefined,
  grid: number | undefined,
): void {
  for (const node of readings) {
    const { height, depth } = equationOf(node)
    const room = spacedLine(singleSpacing * (height + depth), line, grid)
    const above = Math.floor(Math.max(room, box.height) - (box.height - box.baseline))
    node.attrs = { ...node.attrs, height: above }
  }
}

function pointsIn(properties: XmlElement | undefined, name: string): number | undefined {
  const property = childElement(properties, name)
  return property && readSize(property)
}

/** The letters, one by one. */
function readRuns(
  parent: XmlElement | undefined,
  lookOf: (run: XmlElement, letter: string) => EquationLook,
): EquationBox[] | undefined {
  const boxes: EquationBox[] = []
  for (const run of parent ? elements(parent) : []) {
    if (run.name !== 'w:r') return undefined
    for (const child of elements(run)) {
      if (child.name === 'w:rPr') continue
      if (child.name !== 'w:t') return undefined
      const letters = Array.from(ownText(child))
      if (boxes.length + letters.length > mostLetters) return undefined
      for (const letter of letters) boxes.push(textBox(letter, lookOf(run, letter)))
    }
  }
  return boxes.length > 0 ? boxes : undefined
}

const sizeOf = (boxes: readonly EquationBox[]) => Math.max(...boxes.map(({ look }) => look!.size))
const widthOf = (boxes: readonly EquationBox[]) => boxes.reduce((sum, { width }) => sum + width, 0)
const textOf = (boxes: readonly EquationBox[]) => boxes.map(({ text }) => text).join('')

/** px before the first letter, and between two */
type Gaps = readonly [before: number, between: number]

/** Where they have more room than they need, they are spread over it as the file says. */
function place(
  boxes: readonly EquationBox[],
  width: number,
  y: number,
  align: string | undefined,
): PlacedBox[] {
  const free = width - widthOf(boxes)
  const { length } = boxes
  const gaps: ReadonlyMap<string | undefined, Gaps> = new Map([
    ['left', [0, 0]],
    ['right', [free, 0]],
    ['distributeSpace', [free / length / 2, free / length]],
    ['distributeLetter', length > 1 ? [0, free / (length - 1)] : [free / 2, 0]],
  ])
  const [before, between] = gaps.get(align) ?? [free / 2, 0]
  let x = before
  return boxes.map(box => {
    const placed = { box, x, y }
    x += box.width + between
    return placed
  })
}
