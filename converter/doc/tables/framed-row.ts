import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { RowFormat } from './row-format.ts'

const names: readonly (readonly [frame: string, table: string])[] = [
  ['w:hAnchor', 'w:horzAnchor'],
  ['w:vAnchor', 'w:vertAnchor'],
  ['w:x', 'w:tblpX'],
  ['w:y', 'w:tblpY'],
  ['w:xAlign', 'w:tblpXSpec'],
  ['w:yAlign', 'w:tblpYSpec'],
  ['w:hSpace', 'w:leftFromText'],
  ['w:hSpace', 'w:rightFromText'],
  ['w:vSpace', 'w:topFromText'],
  ['w:vSpace', 'w:bottomFromText'],
]

/**
 * A table that was put into a frame doesn't say so itself: the paragraphs in it do, of which those in the first cell of a row
 * count. A frame in that cell, such as a large initial, has a paragraph behind it that stands in none. Gives the row with
 * the table's place, and takes the frames from its cells.
 */
export function placedByFrames(row: RowFormat, cells: readonly XmlElement[][]): RowFormat {
  const [first = []] = cells
  const place = first[0] && frameOf(first[0])?.attributes
  const isWhole = first.every(block => block.name !== 'w:p' || frameOf(block))
  if (!place || !isWhole || row.table.find('w:tblpPr')) return row
  const said = names.filter(([frame]) => place[frame] !== undefined)
  for (const blocks of cells) blocks.splice(0, blocks.length, ...blocks.map(withoutFrame))
  const table = row.table.copy()
  table.set('w:tblpPr', Object.fromEntries(said.map(([frame, own]) => [own, place[frame]!])))
  return { ...row, table }
}

const frameOf = (block: XmlElement) => childElement(childElement(block, 'w:pPr'), 'w:framePr')

function withoutFrame(block: XmlElement): XmlElement {
  const frame = frameOf(block)
  if (!frame) return block
  const children = block.children.map(child => {
    if (typeof child === 'string' || child.name !== 'w:pPr') return child
    return { ...child, children: child.children.filter(property => property !== frame) }
  })
  return { ...block, children }
}
