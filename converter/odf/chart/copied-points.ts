import { makePoint } from '../../drawing/chart/make-point.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** Of a series, and of the whole copy: a few bytes may stand for many equal cells in many equal rows. */
export const mostPoints = 100_000

export interface ChartCell {
  readonly number: number | undefined
  readonly text: string
  /** A copy of other cells begins here. */
  readonly isStart: boolean
}

/** How modern files have the copy of some cells. */
export interface CopiedPoints {
  /** what the names of the elements around it begin with */
  readonly kind: 'str' | 'num'
  readonly points: readonly (XmlElement | undefined)[]
}

const countPoints = (cells: readonly ChartCell[]) => makeElement('c:ptCount', { val: cells.length })

export const makeWords = (cells: readonly ChartCell[]): CopiedPoints => ({
  kind: 'str',
  points: [
    countPoints(cells),
    ...cells.slice(0, mostPoints).map(({ text }, idx) => makePoint(idx, text)),
  ],
})

export const makeNumbers = (cells: readonly ChartCell[], format?: string): CopiedPoints => ({
  kind: 'num',
  points: [
    format ? makeElement('c:formatCode', {}, [format]) : undefined,
    countPoints(cells),
    ...cells
      .slice(0, mostPoints)
      .flatMap(({ number }, idx) => (number === undefined ? [] : makePoint(idx, number))),
  ],
})
