import { pxFromPt } from '#common/css-units.ts'
import { indentOfItem, markerIndent } from '#common/text/engine-measures.ts'
import type { NodeJson, SlideAttrsJson } from '../../document-json.ts'
import type { Sides } from '../../drawing/figure.ts'
import { round } from '../../round.ts'
import { bulletMarks, fittingBulletMarks, markerWidth } from './bullet-marks.ts'
import type { BulletProperties } from './bullets.ts'
import type { Lists } from './lists.ts'
import { drawnSize } from './marks.ts'
import type { ParagraphProperties } from './paragraph-properties.ts'
import { movePointStops } from './point-stops.ts'
import type { TextRun } from './read-runs.ts'
import type { RunProperties } from './run-properties.ts'
import { tabStopsFor, type WrittenMarker } from './tab-stops.ts'

/** px that a marker may stand nearer to its text than the engine draws it, and still be left to the engine */
const nearer = 2

/** px that a marker may stand further from its text than the engine draws it, before a tab fills the gap */
const further = 4

/** A paragraph that is being written */
interface OpenParagraph {
  readonly attrs: SlideAttrsJson<'paragraph'>
  readonly content: NodeJson[]
}

/** Writes where the lines of paragraphs begin and end, and the markers before them. */
export class IndentWriter {
  readonly #lists: Lists
  readonly #margins: Sides
  readonly #isDrawnApart: boolean

  /**
   * `margins` are px that the text itself keeps free around it. `isDrawnApart` tells of text that the engine doesn't draw: all
   * of its markers are written as text.
   */
  constructor(lists: Lists, margins: Sides, isDrawnApart: boolean) {
    this.#lists = lists
    this.#margins = margins
    this.#isDrawnApart = isDrawnApart
  }

  /** Changes all of the paragraph. `runs` are what it was made of. */
  write(
    { attrs, content }: OpenParagraph,
    style: ParagraphProperties,
    level: number,
    runs: readonly TextRun[],
  ): void {
    const { left = 0, right = 0, readsLeft } = style
    // No line begins outside of its box.
    const indent = Math.max(style.first ?? 0, -left)
    const first = style.bullet.bullet?.kind === 'blank' ? Math.max(indent, 0) : indent
    const placed = { ...style, first }
    const look = runs[0] && lookBehindLink(runs[0])
    const marker = look && this.#writeMarker(placed, level, look)
    const hasTabs = runs.some(({ text }) => text === '\t')
    if (marker) content.unshift(...markerNodes(marker, style.bullet, look, -first, hasTabs))
    const shift =
      look && !marker ? this.#joinList({ attrs, content }, placed, level, look) : undefined
    const [leftSide, rightSide] = readsLeft ? [right, left] : [left, right]
    const { left: leftMargin, right: rightMargin } = this.#margins
    const listIndent = shift === undefined ? 0 : indentOfItem(level)
    const start = leftSide + leftMargin - listIndent
    attrs.indentLeft = round(start)
    attrs.indentFirst = round(start + (shift ?? first))
    attrs.indentRight = round(rightSide + rightMargin)
    if (content.some(({ type }) => type === 'tab')) {
      // Stops are counted from where lines begin, even if that is at the right. There, a written marker doesn't hang out of
      // the engine's line but begins it, so its text stands `-first` px behind the line's start.
      const tabs = movePointStops(style.tabs ?? [], runs)
      const places = {
        ...placed,
        tabs,
        left: marker ? leftSide - (readsLeft ? first : 0) : left,
      }
      attrs.tabStops = tabStopsFor(places, hasTabs, leftMargin, marker)
    }
  }

  /**
   * Makes the paragraph an item of a list, whose marker the engine draws. Gives the px by which its first line begins
   * further in than the others; undefined for one without a marker.
   */
  #joinList(
    { attrs, content }: OpenParagraph,
    { bullet, first = 0, readsLeft }: ParagraphProperties,
    level: number,
    look: RunProperties,
  ): number | undefined {
    const marks = bulletMarks(bullet, look)
    const listId = this.#lists.takeId(bullet, level, marks)
    if (!listId) return undefined
    attrs.listId = listId
    attrs.listLevel = level
    // Where the marker hangs further out than the engine's markers do, a tab leads from it to the text.
    const hangsFar = !readsLeft && first < -markerIndent - further
    if (hangsFar) content.unshift({ type: 'tab', marks })
    // A picture that is wider than its room moves the text.
    const isCrowded = isPictureBullet(bullet) && -first < markerWidth(pictureStandIn, marks)
    return hangsFar || isCrowded ? first + markerIndent : 0
  }

  /**
   * The engine's markers stand well before their text, at its left. One that belongs elsewhere, has less room or needs
   * more is a part of the text. Pictures can't be that: where the engine doesn't draw the text, a sign stands in for
   * them.
   */
  #writeMarker(
    { bullet, first = 0, readsLeft }: ParagraphProperties,
    level: number,
    look: RunProperties,
  ): WrittenMarker | undefined {
    if (isPictureBullet(bullet) && !this.#isDrawnApart) return undefined
    const isFarOut = first <= nearer - markerIndent && !readsLeft && !this.#isDrawnApart
    if (isFarOut && !this.#isWide(bullet, level, look)) return undefined
    const text = this.#lists.takeText(bullet, level)
    return text === undefined ? undefined : { text, size: pxFromPt(drawnSize(look)) }
  }

  #isWide(bullet: BulletProperties, level: number, look: RunProperties): boolean {
    const text = this.#lists.nextText(bullet, level)
    return text !== undefined && markerWidth(text, bulletMarks(bullet, look)) > markerIndent
  }
}

/** A marker as a part of the text, which has `room` px before that. */
function markerNodes(
  { text }: WrittenMarker,
  bullet: BulletProperties,
  look: RunProperties,
  room: number,
  hasTabs: boolean,
): NodeJson[] {
  const marks = fittingBulletMarks(bullet, look, text, room)
  // Without the joiner, a first word that is longer than a line would begin below its marker.
  const marker: NodeJson = { type: 'text', text: text + joiner, marks }
  const hasGap = !hasTabs || markerWidth(text, marks) <= room
  return hasGap ? [marker, { type: 'tab', marks }] : [marker]
}

/** The engine draws pictures as wide as this sign. */
const pictureStandIn = '■'

const isPictureBullet = ({ bullet }: BulletProperties): boolean =>
  bullet?.kind === 'sign' && bullet.picture !== undefined

/** Nobody sees it, and no line ends beside it. */
const joiner = '\u2060'

/** A marker doesn't belong to the link that follows it. */
function lookBehindLink({ look, unlinked }: TextRun): RunProperties {
  return unlinked ? { ...look, color: unlinked.color, underline: undefined } : look
}
