import type { CellsJson } from '#sheet/model/workbook/snapshot.ts'
import { makeElement } from '../../xml/make-element.ts'
import { replaceChildren } from '../../xml/replace-children.ts'
import { childElement, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import { cellText } from './cell-text.ts'
import { type ChartCells, findBlock } from './chart-cells.ts'

export interface LinkedCells extends ChartCells {
  /** of the sheet that the drawing lies on */
  readonly ownCells: CellsJson
}

/** A shape may show the text of a cell. Programs that didn't know that text left it empty: it is read from the cell. */
export function fillLinkedText(shape: XmlElement, source: LinkedCells): XmlElement {
  const { textlink } = shape.attributes
  const body = textlink && childElement(shape, 'xdr:txBody')
  const text = body ? readLinked(textlink, source) : undefined
  if (!body || !text) return shape
  const filled = replaceChildren(body, paragraph =>
    replaceChildren(paragraph, field => {
      const stored = field.name === 'a:fld' ? childElement(field, 'a:t') : undefined
      if (!stored || ownText(stored)) return field
      return replaceChildren(field, one => (one === stored ? makeElement('a:t', {}, [text]) : one))
    }),
  )
  return replaceChildren(shape, one => (one === body ? filled : one))
}

function readLinked(reference: string, source: LinkedCells): string | undefined {
  const block = reference.includes('!')
    ? findBlock(reference, source.cells)
    : { sheet: source.ownCells, area: readArea(reference) }
  const cell = block?.area && block.sheet[block.area.top]?.[block.area.left]
  return cell ? cellText(cell, source.codeOf) : undefined
}
