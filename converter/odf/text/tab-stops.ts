import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'

const tabKinds: ReadonlyMap<string, string> = new Map([
  ['right', 'right'],
  ['center', 'center'],
  ['char', 'decimal'],
])

/** `indent` is how far the stops' origin lies behind the margin, from which modern files measure them. 1/20 pt. */
export function makeTabs(
  style: string | undefined,
  styles: OdfStyles,
  indent: number,
): XmlElement | undefined {
  const path = ['style:paragraph-properties', 'style:tab-stops']
  const stops = childrenNamed(styles.findIn('paragraph', style, path), 'style:tab-stop')
  if (stops.length === 0) return undefined
  return makeElement(
    'w:tabs',
    {},
    stops.map(({ attributes }) =>
      makeElement('w:tab', {
        'w:val': tabKinds.get(attributes['style:type'] ?? '') ?? 'left',
        'w:pos': indent + (readTwips(attributes['style:position']) ?? 0),
        'w:leader': leaderOf(attributes),
      }),
    ),
  )
}

/** The sign that fills a tab's room; older files only name the line that it makes. */
function leaderOf(stop: XmlElement['attributes']): string | undefined {
  const style = stop['style:leader-style'] ?? 'none'
  if (style === 'none') return undefined
  return leaders.get(stop['style:leader-text'] ?? '') ?? (style === 'dotted' ? 'dot' : 'underscore')
}

const leaders: ReadonlyMap<string, string> = new Map([
  ['.', 'dot'],
  ['-', 'hyphen'],
  ['_', 'underscore'],
  ['·', 'middleDot'],
])
