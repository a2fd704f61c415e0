import { findFont } from '#common/fonts/font-table.ts'
import { unitsFromShare } from '../../../drawing/units.ts'
import { solidLineFactor } from '../../../fonts/font-lines.ts'
import { makeElement } from '../../../xml/make-element.ts'
import { childrenNamed, type XmlElement } from '../../../xml/xml-element.ts'
import { hundredthsOfPt, readEmu, readPt, readShare } from '../../lengths.ts'
import type { Properties } from '../../properties.ts'
import { runsLeft } from '../../runs-left.ts'
import { repeatsIndents } from '../usual-drawing-look.ts'
import type { ListLevel } from './list-level.ts'

/** Programs write "start" for the left side, whichever way a text runs. */
const alignments: ReadonlyMap<string, string> = new Map([
  ['start', 'l'],
  ['left', 'l'],
  ['end', 'r'],
  ['right', 'r'],
  ['center', 'ctr'],
  ['justify', 'just'],
])

/** EMU: 1.25 cm, half of what it is elsewhere */
const usualTabDistance = 450_000
/** Enough for the widest page */
const mostTabs = 40
/** counted from 0 */
const deepestLevel = 8
/** EMU: 2 pt. Behind a wide number, a text begins a little later here, and would miss a stop that it just reaches. */
const slack = 25_400

const noBullet = makeElement('a:buNone')

export interface ParagraphPlace {
  readonly level: number
  readonly list: ListLevel | undefined
  /** The first paragraph of an item alone has its sign, that of a list's header has none. */
  readonly hasSign: boolean
  readonly hasTabs: boolean
}

/** Writes `a:pPr`. `tabs` is `style:tab-stops`, `font` that of the first text. */
export function makeParagraphLook(
  properties: Properties,
  { level, list, hasSign, hasTabs }: ParagraphPlace,
  tabs: XmlElement | undefined,
  font: string | undefined,
): XmlElement {
  const get = (name: string) => properties.get(name)
  const isLeftward = runsLeft(properties)
  const align = get('fo:text-align') ?? (isLeftward ? 'right' : 'left')
  const own = readEmu(get('fo:margin-left')) ?? 0
  const indent = readEmu(get('fo:text-indent')) ?? 0
  // The sign of a list and the text behind it both move with the first line.
  const movesList = list !== undefined && indent < 0
  const isToldTwice =
    movesList && properties.has(repeatsIndents) && own === list.left && indent === list.hanging
  const left = isToldTwice ? own : (movesList ? own + indent : own) + (list?.left ?? 0)
  const isFontFree = get('style:font-independent-line-spacing') === 'true'
  const line = isFontFree ? undefined : singleLineOf(font ?? '')
  const hanging = hasSign ? (list?.hanging ?? 0) : 0
  // The room of a sign stays empty in lists that have none. Without a list, `hanging` is 0 anyway.
  const hasBullets = list?.bullet[0]?.name !== noBullet.name
  const tabDistance = readEmu(get('style:tab-stop-distance')) || usualTabDistance
  return makeElement(
    'a:pPr',
    {
      lvl: Math.min(level, deepestLevel),
      algn: alignments.get(align),
      rtl: isLeftward ? 1 : 0,
      marL: left,
      marR: readEmu(get('fo:margin-right')) ?? 0,
      indent: movesList ? hanging : indent + (hasBullets ? hanging : 0),
      defTabSz: tabDistance,
      // No slide file has this one.
      foot: line?.foot,
    },
    [
      makeLineHeight(get('fo:line-height'), line ? line.factor / fontFreeLine : 1),
      makeSpace('a:spcBef', get('fo:margin-top')),
      makeSpace('a:spcAft', get('fo:margin-bottom')),
      hasTabs ? makeTabs(tabs, list?.left ?? 0, tabDistance) : undefined,
      ...(hasSign && list ? list.bullet : [noBullet]),
    ],
  )
}

/** Lines of slides are as high in every font, in sizes of the text. */
const fontFreeLine = 1.2

/**
 * Fonts that count a part of their height as a gap between lines, which texts in drawings don't have. A quarter of the
 * rest is below the baseline.
 */
const gapped = /^(?:calibri|carlito|candara|constantia|corbel)\b/i

/** Its `factor` is in sizes of the text, its `foot` what of that is below the baseline, in 1/1000. */
function singleLineOf(font: string): { readonly factor: number; readonly foot?: number } {
  return gapped.test(font)
    ? { factor: 1, foot: 250 }
    : { factor: solidLineFactor(font), foot: findFont(font)?.descent }
}

function makeLineHeight(text: string | undefined, scale: number): XmlElement {
  const points = readPt(text)
  const height = points
    ? makeElement('a:spcPts', { val: hundredthsOfPt(points) })
    : makeElement('a:spcPct', { val: unitsFromShare((readShare(text) ?? 1) * scale) })
  return makeElement('a:lnSpc', {}, [height])
}

function makeSpace(name: string, text: string | undefined): XmlElement {
  const points = Math.max(0, readPt(text) ?? 0)
  return makeElement(name, {}, [makeElement('a:spcPts', { val: hundredthsOfPt(points) })])
}

/** Tabs of a list count from its text on, here all do from the side of the shape. */
function makeTabs(tabs: XmlElement | undefined, start: number, distance: number): XmlElement {
  const own = childrenNamed(tabs, 'style:tab-stop')
    .slice(0, mostTabs)
    .map(({ attributes }) => {
      const position = readEmu(attributes['style:position']) ?? 0
      return {
        // A text stands at its beginning from the start: a tab goes on to the stop after it.
        pos: start + position + (position > 0 ? slack : 0),
        algn: alignments.get(attributes['style:type'] ?? 'left') ?? 'l',
      }
    })
  const last = Math.max(start, ...own.map(({ pos }) => pos))
  const usual = Array.from({ length: start ? mostTabs : 0 }, (_, at) => ({
    pos: start + slack + distance * (at + 1),
    algn: 'l',
  }))
  const stops = [...own, ...usual.filter(({ pos }) => pos > last)]
  return makeElement(
    'a:tabLst',
    {},
    stops.map(stop => makeElement('a:tab', stop)),
  )
}
