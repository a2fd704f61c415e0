import { makePoint } from '../../../drawing/chart/make-point.ts'
import { noFill } from '../../../drawing/color/no-paint.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import type { XmlElement } from '../../../xml/xml-element.ts'

/** `c:cat` with names that no cells have. */
export const makeNames = (names: readonly (string | null)[]): XmlElement =>
  makeElement('c:cat', {}, [
    makeElement(
      'c:strLit',
      {},
      names.map((name, at) => makePoint(at, name ?? '')),
    ),
  ])

/** `c:val` with numbers that no cells have; nothing is drawn for null. */
export const makeNumbers = (numbers: readonly (number | null)[], format?: string): XmlElement =>
  makeElement('c:val', {}, [
    makeElement('c:numLit', {}, [
      format ? makeElement('c:formatCode', {}, [format]) : undefined,
      value('c:ptCount', numbers.length),
      ...numbers.flatMap((number, at) => (number === null ? [] : makePoint(at, number))),
    ]),
  ])

/** `c:tx` with a name of its own. */
export const makeName = (name: string): XmlElement =>
  makeElement('c:tx', {}, [makeElement('c:v', {}, [name])])

/** The look of a series that can't be seen, but takes its room. */
export const makeUnseen = (): XmlElement => makeElement('c:spPr', {}, [noFill])
