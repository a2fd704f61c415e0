import type { TabStopJson } from '../../document-json.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readPx } from '../property-values.ts'

/** `pos` in px from the text's edge */
export type TabStop = TabStopJson & Required<Pick<TabStopJson, 'type' | 'leader'>>

/** The engine names them as files do. */
const leaders = ['dot', 'hyphen', 'underscore', 'middleDot', 'heavy'] as const

export const readLeader = (tab: XmlElement['attributes']): TabStop['leader'] =>
  leaders.find(name => name === tab['w:leader']) ?? 'none'

/** of a paragraph, by the format's own limits */
const mostStops = 64

const stopsIn = (element: XmlElement) => childrenNamed(element, 'w:tab').slice(0, mostStops)

export function readTabs(element: XmlElement): ReadonlyMap<number, TabStop | null> {
  const stops = new Map<number, TabStop | null>()
  for (const { attributes } of stopsIn(element)) {
    const pos = readPx(attributes['w:pos'])
    const type = attributes['w:val']
    if (pos === undefined || type === 'bar') continue
    const stop: TabStop = {
      pos,
      type: tabType(type),
      leader: readLeader(attributes),
    }
    stops.set(pos, type === 'clear' ? null : stop)
  }
  return stops
}

/** The places of the stops at which numbers have their points, from the text's edge on. */
export function findDecimalStops(element: XmlElement): readonly number[] {
  const places = stopsIn(element).flatMap(({ attributes }) => {
    const pos = attributes['w:val'] === 'decimal' ? readPx(attributes['w:pos']) : undefined
    return pos ?? []
  })
  return places.sort((a, b) => a - b)
}

/** The engine has no decimal stops. Numbers line up best where they end at the stop. */
function tabType(type: string | undefined): TabStop['type'] {
  if (type === 'center') return 'center'
  return type === 'right' || type === 'end' || type === 'decimal' ? 'right' : 'left'
}
