import type { BinaryView } from '../container/binary-view.ts'
import { makeElement } from '../xml/make-element.ts'
import type { PropertySet } from './property-set.ts'

const tabTypes = ['left', 'center', 'right', 'decimal', 'bar']
const leaders = ['none', 'dot', 'hyphen', 'underscore', 'heavy', 'middleDot']

/**
 * First the places of the stops that are taken away, then the new ones with their kinds. Where `clearedSize` is more than the
 * 2 bytes of a place, a second list stands between them, which nobody needs.
 */
export function readTabs(properties: PropertySet, value: BinaryView, clearedSize: number): void {
  const add = (pos: number, attributes: Readonly<Record<string, string>>) => {
    const stop = makeElement('w:tab', { ...attributes, 'w:pos': String(pos) })
    properties.setInside('w:tabs', stop, String(pos))
  }
  const clearedCount = value.u8(0)
  for (let index = 0; index < clearedCount; index++) {
    add(value.i16(1 + index * 2), { 'w:val': 'clear' })
  }
  const added = 1 + clearedCount * clearedSize
  const count = value.u8(added)
  for (let index = 0; index < count; index++) {
    const kind = value.u8(added + 1 + count * 2 + index)
    add(value.i16(added + 1 + index * 2), {
      'w:val': tabTypes[kind & 7] ?? 'left',
      'w:leader': leaders[(kind >> 3) & 7] ?? 'none',
    })
  }
}
