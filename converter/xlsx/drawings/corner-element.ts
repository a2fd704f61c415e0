import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { CellPlace } from '../sheet-xml.ts'

/** A corner of a drawing, for files of other kinds: a cell, and EMU in it. */
export function cornerElement(
  name: 'xdr:from' | 'xdr:to',
  { row, col }: CellPlace,
  { x, y }: { readonly x: number; readonly y: number },
): XmlElement {
  const part = (element: string, value: number) =>
    makeElement(element, {}, [String(Math.round(value))])
  return makeElement(name, {}, [
    part('xdr:col', col),
    part('xdr:colOff', x),
    part('xdr:row', row),
    part('xdr:rowOff', y),
  ])
}
