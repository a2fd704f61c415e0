import type { TextDirection } from '#common/text/characters/text-direction.ts'
import { endsInSoftHyphen, type LineResult } from '#common/text/lines/line-results.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { setLineResult } from './element-results.ts'
import { isStretchedLetter } from './first-letters.ts'
import { findEndOf, measureHangingSpaces } from './hanging-spaces.ts'
import type { LineCreator } from './line-creator.ts'
import type { LineDecorations } from './line-decorator.ts'
import { findLineRanges } from './line-spaces.ts'
import { getCssLineHeight, getLineBox } from './paragraph-line-height.ts'
import { noteScriptGaps } from './script-gaps.ts'
import { spreadKoreanWords, spreadLetters } from './spread-letters.ts'
import type { TextAligner } from './text-aligner.ts'
import {
  findTextAroundTabs,
  keepFromStretching,
  stretchSpaces,
  widenSpaces,
} from './text-around-tabs.ts'

/** Where a line stands in its paragraph, and what it takes over from that. */
interface LineSetting {
  readonly paragraph: Node
  readonly aligner: TextAligner
  readonly direction: TextDirection
  readonly index: number
  /** of the line's first position in the paragraph */
  readonly offset: number
  /** the list's marker, before the first line */
  readonly prefix: LineDecorations['prefix']
  readonly before: LineResult | undefined
}

/** Takes the inline elements of the next line, which has `room` px for them. */
type InlineTaker = (result: LineResult, room: number) => DocumentFragment

/** Makes the elements of a paragraph's lines. `first` is the setting of the first one. */
export function makeLines(
  creator: LineCreator,
  results: readonly LineResult[],
  takeInlines: InlineTaker,
  first: Omit<LineSetting, 'index' | 'before'>,
): HTMLElement[] {
  let { offset } = first
  /** px above the line; those that stand beside it have the same */
  let above = 0
  return results.map((result, index) => {
    const { total, margin } = result.space
    // Tabs may reach into the room that the paragraph leaves at its end.
    const inlines = takeInlines(result, total + Math.max(margin[1], 0))
    if (endsInSoftHyphen(result.inlines.at(-1)?.text, result.reason)) {
      inlines.lastElementChild?.setAttribute('data-hyphenated', '')
    }
    const line = makeLine(creator, inlines, result, {
      ...first,
      index,
      offset,
      prefix: index === 0 ? first.prefix : undefined,
      before: results[index - 1],
    })
    if (first.paragraph.attrs.hasScriptGaps) noteScriptGaps(line)
    if (!isBesideLast(result)) above = result.space.above
    leaveSpace(line, above, isBesideLast(results[index + 1]))
    offset += new PmElement(line).getSize()
    return line
  })
}

/** Whether the line stands beside the one before, at the same height: it is moved up again for that. */
function isBesideLast(line: LineResult | undefined): boolean {
  return line !== undefined && line.space.above < 0
}

/** Makes the element of a line that holds these inline elements, and puts them where they are to stand. */
function makeLine(
  creator: LineCreator,
  inlines: DocumentFragment,
  result: LineResult,
  setting: LineSetting,
): HTMLElement {
  const { paragraph, aligner, direction, index, offset, prefix } = setting
  const { metrics, space, narrowedBy = 0 } = result
  const reason = isRestOfLine(result, setting.before) ? 'end' : result.reason
  const isStretched = aligner.stretches(reason)
  const end = findEndOf(inlines)
  const width = findDrawnWidth(result, measureHangingSpaces(end))
  const aroundTabs = isStretched || narrowedBy > 0 ? findTextAroundTabs(inlines) : undefined
  // In a line from right to left, browsers would change the order of texts that are kept from stretching. So its spaces are
  // widened here, and the browser doesn't justify it.
  const isStretchedHere = aroundTabs !== undefined && direction === 'rtl'
  if (isStretched && aroundTabs) {
    if (isStretchedHere) stretchSpaces(aroundTabs.behind, space.total - width)
    else keepFromStretching(aroundTabs.before)
  }
  const first = aroundTabs ? aroundTabs.behind[0] : prefix && inlines.firstElementChild
  if (isStretched && direction === 'ltr' && first && isStretchedLetter(first)) {
    keepFromStretching([first as HTMLElement])
  }
  const line = creator.createLine(inlines, {
    offset,
    index,
    height: metrics.height,
    depth: getLineBox(paragraph) && metrics.lineBoxDescent,
    lineHeight: getCssLineHeight(paragraph),
    lineLength: space.width,
    ...findLineRanges(width, space, aligner, direction, prefix),
  })
  if (!isStretchedHere) aligner.applyTextAlign(line, reason)
  const location = creator.getLineLocationEl(line)!
  if (direction === 'rtl') location.dir = direction
  if (isStretched) {
    const spread = paragraph.attrs.spreadsLetters ? spreadLetters : spreadKoreanWords
    spread(location, result, space.total - width)
  }
  if (narrowedBy > 0) widenSpaces(aroundTabs?.behind ?? [location], -narrowedBy)
  if (end.isBlank) keepBlankEnd(location, space.total - width)
  setLineResult(line, result)
  const { first_text_rect_info, text_rect_info } = paragraphState(paragraph)
  const textRect = index === 0 ? first_text_rect_info : text_rect_info
  new PmElement(line).setData('text_rect_info', textRect)
  return line
}

/** px of the line without the spaces that hang over its end. Narrowed spaces make it fit its room. */
function findDrawnWidth({ metrics, space, narrowedBy = 0 }: LineResult, hanging: number): number {
  const width = metrics.width - hanging
  return narrowedBy > 0 ? Math.min(width, space.total) : width
}

/** Keeps a blank of underlined spaces inside of its line, which browsers would have hang over. `free` is in px. */
function keepBlankEnd({ style }: HTMLElement, free: number): void {
  style.whiteSpace = 'pre'
  // Cut off at both sides, and nowhere above or below.
  if (free < 0) style.clipPath = 'inset(-100vh 0)'
}

/**
 * A few words before a break, which the line above had no room for. Their author mostly had them in that line, so they
 * aren't stretched like a line of their own.
 */
function isRestOfLine(
  { reason, metrics, space }: LineResult,
  before: LineResult | undefined,
): boolean {
  return reason === 'break' && before?.reason === 'overflow' && metrics.width < space.total / 2
}

/**
 * px between the line and what is above. Lines at one height go on a page together: all but the last of them
 * count as without height.
 */
function leaveSpace(line: HTMLElement, above: number, isNextBeside: boolean): void {
  if (above === 0 && !isNextBeside) return
  const element = new PmElement(line)
  const below = isNextBeside ? -above - element.getContentHeight() : 0
  line.style.paddingTop = `${above}px`
  line.style.marginBottom = `${below}px`
  element._setPaddingHeight([above, below])
}
