import { isList } from '#common/is-list.ts'
import { htmlEncode } from '#kit/core/dom/markup.ts'
import { htmlOf } from './block-list.ts'
import { Block, isWord } from './blocks.ts'
import { joinListText, MULTIPLE_DELIMETER, MULTIPLE_OPEN_BRACKET } from './list-text.ts'

/** A block that the caret or the selection touches */
export interface BlockInfo {
  readonly block: Block
  /** The caret's place within the block; -1 where the selection covers the block wholly */
  readonly offset: number
  readonly covered: boolean
  /** The one behind the block, where the caret stands between the two */
  readonly overlappedBlock: Block | undefined
}

/** Whether what is chosen becomes one item of a list, or stands for itself */
export type ReplaceStrategy = 'multiple' | 'none'

export interface ReplacedText {
  readonly html: string
  /** Place in the area's text */
  readonly caretPos: number
}

const caretMarker = '|'
const blank = '&nbsp;'

/**
 * The area's new markup, and where the caret then belongs: at the first "|" of the suffix, or else
 * behind it. The text is markup where it stands for itself ('none'), so the caller has to
 * escape what people wrote. As an item of a list it is plain.
 */
export function replaceTouchedBlocks(
  text: string,
  area: HTMLElement,
  infos: readonly BlockInfo[],
  blocks: readonly Block[],
  suffix: string | undefined,
  strategy: ReplaceStrategy,
  value?: unknown,
): ReplacedText {
  const [first] = infos
  const last = infos.at(-1)
  const before = first ? blocks.slice(0, blocks.indexOf(first.block)) : blocks
  const after = last ? blocks.slice(blocks.indexOf(last.block) + 1) : []
  const head = htmlOf(before) + (isWord(before.at(-1)) ? blank : '')
  const tail = htmlOf(after)
  const gap = isWord(after[0]) ? blank : ''
  if (strategy === 'multiple') {
    const { html, caret } = replaceItem(first, text, value)
    return { html: head + html + gap + tail, caretPos: lengthIn(area, head) + caret }
  }
  const isFollowed = Boolean(first?.block.getNextNonEmptyBlock()?.text)
  const [beforeCaret, behindCaret] = splitAtCaret(isFollowed ? '' : (suffix ?? ''))
  const start = head + text + blank + htmlEncode(beforeCaret)
  // `blank` already parts the text from a word behind it, so the gap goes to the end, to type on.
  const html = start + htmlEncode(behindCaret) + tail + gap
  return { html, caretPos: lengthIn(area, start) }
}

/** Of the text of the markup, read as the area reads it, but where nothing in it is loaded or run. */
function lengthIn(area: HTMLElement, html: string): number {
  const inert = document.implementation.createHTMLDocument().importNode(area)
  inert.innerHTML = html
  return inert.textContent?.length ?? 0
}

function splitAtCaret(suffix: string): readonly [before: string, behind: string] {
  const marker = suffix.indexOf(caretMarker)
  return marker < 0 ? [suffix, ''] : [suffix.slice(0, marker), suffix.slice(marker + 1)]
}

interface ReplacedList {
  readonly html: string
  /** Place within the text of the markup */
  readonly caret: number
}

/** Replaces an item of the list at the caret. Behind the last one, a new item begins. */
function replaceItem(info: BlockInfo | undefined, text: string, value: unknown): ReplacedList {
  const block = info?.block
  const isInList = block?.isMultipleTexts() ?? false
  const [index] = isInList && info ? (block?.findMultipleTextIndex(info.offset) ?? [0]) : [0]
  const items = isInList ? (block?.getMultipleTexts({ trim: false }) ?? []) : []
  const known = (isList(block?.value) ? block.value : []).values()
  // Only items that aren't empty have a value.
  const values = items.map(item => (item ? known.next().value : undefined))
  values[index] = value
  items[index] = text
  const before = MULTIPLE_OPEN_BRACKET + joinListText(items.slice(0, index + 1), false)
  const isLast = index === items.length - 1
  if (isLast) items.push('')
  const caret = before.length + (isLast ? MULTIPLE_DELIMETER.length : 0)
  const ofItems = values.filter((_, at) => items[at])
  return { html: Block.toHtml(joinListText(items), ofItems), caret }
}
