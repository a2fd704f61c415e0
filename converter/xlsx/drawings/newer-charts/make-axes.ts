import { readFlag } from '../../../drawing/read-values.ts'
import { makeElement, value } from '../../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import { makeTitle } from './make-title.ts'
import { makeTextLook, renamed } from './text-look.ts'

/** By which columns, lines and axes name each other */
export const axisId = { across: 1, up: 2, acrossShares: 3, shares: 4 } as const

/** An axis of the usual kind `name`, which looks as the `cx:axis` says; a hidden one without that. */
export function makeAxis(
  name: string,
  axis: XmlElement | undefined,
  place: {
    readonly id: number
    readonly crossed: number
    readonly isReversed?: boolean
    /** It stands at the end of the other one. */
    readonly isAtEnd?: boolean
  },
): XmlElement {
  const isHidden = !axis || readFlag(axis.attributes.hidden)
  const scale = childElement(axis, 'cx:valScaling')?.attributes
  const format = childElement(axis, 'cx:numFmt')
  const hasLines = childElement(axis, 'cx:majorGridlines') !== undefined
  return makeElement(name, {}, [
    value('c:axId', place.id),
    makeElement('c:scaling', {}, [
      value('c:orientation', place.isReversed ? 'maxMin' : 'minMax'),
      ...(['max', 'min'] as const).map(end =>
        scale?.[end] && scale[end] !== 'auto' ? value(`c:${end}`, scale[end]) : undefined,
      ),
    ]),
    value('c:delete', isHidden ? 1 : 0),
    hasLines ? makeElement('c:majorGridlines') : undefined,
    makeTitle(childElement(axis, 'cx:title')),
    format && renamed(format, 'c:numFmt'),
    makeTextLook(axis),
    value('c:majorTickMark', 'none'),
    // Names stand below all columns, also those below zero.
    value('c:tickLblPos', name === 'c:catAx' ? 'low' : 'nextTo'),
    value('c:crossAx', place.crossed),
    value('c:crosses', place.isAtEnd ? 'max' : 'autoZero'),
  ])
}

/** The axes of shares, which run from 0 to 100 % at the other side. */
export const makeShareAxes = (): XmlElement[] => [
  makeElement('c:catAx', {}, [
    value('c:axId', axisId.acrossShares),
    value('c:delete', 1),
    value('c:crossAx', axisId.shares),
  ]),
  makeElement('c:valAx', {}, [
    value('c:axId', axisId.shares),
    makeElement('c:scaling', {}, [value('c:max', 1), value('c:min', 0)]),
    value('c:delete', 0),
    makeElement('c:numFmt', { formatCode: '0%', sourceLinked: 0 }),
    value('c:majorTickMark', 'none'),
    value('c:crossAx', axisId.acrossShares),
    value('c:crosses', 'max'),
  ]),
]
