import { sum } from 'es-toolkit'
import type { Size } from '#common/size.ts'
import type { NodeJson } from '../../document-json.ts'
import { countOn, type StoredList } from '../../measuring/count-on.ts'
import { fillRooms, heightOf, measureParagraph } from '../../measuring/fill-rooms.ts'
import { engineLook } from '../../measuring/usual-look.ts'

export type ListMap = Record<string, StoredList>

/** What stands in one column of a text. */
export interface TextColumn {
  readonly paragraphs: NodeJson[]
  readonly listMap?: ListMap
}

/** the factor by which columns that are too short grow at a time */
const growth = 1.02

/**
 * Spreads a text over at most `most` columns of that size in px, each of which is filled before the next one begins.
 * Where the text is too long for them, all get as much longer as it takes. A long paragraph goes on in the next column.
 */
export function spreadOverColumns(
  text: TextColumn,
  { width, height }: Size,
  most: number,
): TextColumn[] {
  const look = { ...engineLook, lists: text.listMap }
  const paragraphs = text.paragraphs.map(one => measureParagraph(one, width, look))
  const needed = sum(paragraphs.map(heightOf))
  let room = Math.max(height, needed / most, 1)
  let columns = fillRooms(paragraphs, () => room)
  while (columns.length > most) {
    room *= growth
    columns = fillRooms(paragraphs, () => room)
  }
  const earlier: NodeJson[] = []
  return columns.map(column => {
    const lists = new Map(Object.entries(text.listMap ?? {}))
    const paragraphs = [...countOn(column, earlier, lists)]
    earlier.push(...column)
    return { paragraphs, ...(text.listMap && { listMap: Object.fromEntries(lists) }) }
  })
}
