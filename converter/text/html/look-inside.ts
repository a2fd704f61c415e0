import { lineElements } from '#common/markup/line-elements.ts'
import { readPlainColor } from '../../drawing/color/read-color.ts'
import { plainGround, property } from '../../word-elements.ts'
import { cssGround } from '../css-ground.ts'
import { isHiddenElement } from '../page-style.ts'
import { blockLook } from './html-block-look.ts'
import { type HtmlLook, plainLook } from './html-look.ts'
import { fontSize, linkLook, looks, runOf, sizeOfFont } from './html-run-look.ts'
import { type Attributes, type Css, wordIn } from './html-types.ts'

const tableParts = new Set(['table', 'thead', 'tbody', 'tfoot', 'tr', 'td', 'th'])

/** Begin and end on lines of their own. */
export const htmlBlocks: ReadonlySet<string> = new Set([
  'html',
  'body',
  ...lineElements,
  ...tableParts,
])

/** `css` is what the page says of the element. */
export function lookInside(
  name: string,
  attributes: Attributes,
  css: Css,
  outer: HtmlLook,
): HtmlLook {
  const isBlock = htmlBlocks.has(name)
  const ground = cssGround(css)
  const size = fontSize(css.get('font-size') ?? sizeOfFont(name, attributes), outer.size)
  const own = [...(looks.get(name) ?? []), ...runOf(css, name === 'font' ? attributes : {})]
  if (size) own.push(property('w:sz', size))
  if (ground && !isBlock) own.push(plainGround(ground))
  const link = name === 'a' ? attributes.href : undefined
  // In front, so that what the page says of the link comes later, and counts.
  if (link) own.unshift(...linkLook)
  const ownByName = own.map(element => [element.name, element] as const)
  const run = own.length > 0 ? new Map([...outer.run, ...ownByName]) : outer.run
  const space = css.get('white-space')
  const direction = css.get('direction') ?? wordIn(attributes, 'dir')
  const look: HtmlLook = {
    ...outer,
    run,
    size: Number(run.get('w:sz')?.attributes['w:val'] ?? outer.size),
    link: link || outer.link,
    // The attribute comes first: word processors write it for each paragraph, and the style sheet for all of them.
    align:
      wordIn(attributes, 'align') ?? css.get('text-align') ?? usualAligns.get(name) ?? outer.align,
    runsLeft: direction ? direction === 'rtl' : outer.runsLeft,
    isPreformatted: space ? space.startsWith('pre') : name === 'pre' || outer.isPreformatted,
    isHidden: outer.isHidden || isHiddenElement(name, css),
    isMarker: outer.isMarker || css.get('mso-list') === 'ignore',
    isTableHead: name === 'thead' || (name !== 'table' && outer.isTableHead),
  }
  if (!isBlock) return look
  if (!tableParts.has(name)) return { ...look, ...blockLook(name, css, ground, look, outer) }
  const cellGround = ground ?? readPlainColor(attributes.bgcolor)?.slice(1) ?? outer.cellGround
  return { ...look, ...tablePartLook(name, look), cellGround }
}

/** Cells don't take over the margins and borders of the block that their table stands in. */
function tablePartLook(name: string, { align }: HtmlLook): Partial<HtmlLook> {
  const { before, after, indent, indentRight } = plainLook
  // Where a table stands says nothing of its texts.
  const ownAlign = name === 'table' ? undefined : align
  return {
    align: ownAlign,
    before,
    after,
    indent,
    indentRight,
    borders: undefined,
    ground: undefined,
  }
}

const usualAligns: ReadonlyMap<string, string> = new Map([
  ['center', 'center'],
  ['th', 'center'],
  ['caption', 'center'],
])
