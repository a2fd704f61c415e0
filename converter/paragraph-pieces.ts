import { liesOverText } from '#office/drawing/geometry/drawing-config.ts'
import type { AttrsJson, FootnoteReferenceJson, NodeJson } from './document-json.ts'
import { goingOn } from './going-on.ts'
import { configOf } from './node-attrs.ts'

/** A part of a paragraph that becomes one of its own. */
export interface Piece {
  /** letters and other signs before it */
  readonly from: number
  readonly inlines: NodeJson[]
  /** Its last line goes on in the next piece. */
  goesOn?: boolean
}

/**
 * Several paragraphs that look like one, cut behind so many letters and other signs. The places are in order, and within the
 * text.
 */
export function piecesFrom(node: NodeJson, places: readonly number[]): NodeJson[] {
  const pieces: Piece[] = [{ from: 0, inlines: [] }]
  let signs = 0
  let next = 0
  for (const inline of node.content ?? []) {
    const { text } = inline
    const end = signs + (text?.length ?? signsOf(inline))
    let from = signs
    for (; next < places.length && places[next]! < end; next++) {
      const place = places[next]!
      const before = pieces.at(-1)!
      if (text && place > from) {
        before.inlines.push({ ...inline, text: text.slice(from - signs, place - signs) })
      }
      // The end of the piece ends the line, too.
      if (before.inlines.at(-1)?.type === 'hard_break') before.inlines.pop()
      else before.goesOn = true
      pieces.push({ from: place, inlines: [] })
      from = place
    }
    pieces
      .at(-1)!
      .inlines.push(text && from > signs ? { ...inline, text: text.slice(from - signs) } : inline)
    signs = end
  }
  return asParagraphs(node, pieces)
}

/** As how many characters a node without text counts, when places in a paragraph are counted: 0 for a drawing over the text. */
export function signsOf(inline: NodeJson): number {
  const config = configOf(inline)
  return config && liesOverText(config) ? 0 : 1
}

/** A paragraph for each piece. Together, they look like `node`. */
export function asParagraphs(node: NodeJson, pieces: readonly Piece[]): NodeJson[] {
  const { attrs = {}, content: _content, ...paragraph } = node
  return pieces.map(({ from, inlines, goesOn }, index) => {
    const isLast = index === pieces.length - 1
    const to = isLast ? Number.POSITIVE_INFINITY : pieces[index + 1]!.from
    return {
      ...paragraph,
      attrs: {
        ...(index === 0 ? attrs : belowFirst(attrs, index)),
        ...placesWithin(attrs, from, to),
        ...(!isLast && { paddingBottom: 0 }),
        ...(goesOn && { goesOn }),
      },
      content: inlines,
    }
  })
}

function belowFirst(attrs: AttrsJson<'paragraph'>, index: number): AttrsJson<'paragraph'> {
  const others = goingOn(attrs, `.${index}`)
  return { ...others, indentFirst: others.indentLeft ?? 0, paddingTop: 0 }
}

/** Places in a paragraph's text are counted from where the piece begins. */
function placesWithin(attrs: AttrsJson<'paragraph'>, from: number, to: number) {
  const pageStarts = attrs.pageStarts as readonly number[] | undefined
  const footnotes = attrs.footnotes as readonly FootnoteReferenceJson[] | undefined
  const isWithin = (at: number) => at >= from && at < to
  return {
    ...(pageStarts && { pageStarts: pageStarts.filter(isWithin).map(at => at - from) }),
    ...(footnotes && {
      footnotes: footnotes
        .filter(({ at }) => isWithin(at))
        .map(footnote => ({ ...footnote, at: footnote.at - from })),
    }),
  }
}
