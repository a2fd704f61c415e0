import { isList } from '#common/is-list.ts'
import { htmlEncode } from '#kit/core/dom/markup.ts'
import { Block, Empty } from './blocks.ts'
import { joinListText, MULTIPLE_DELIMETER, MULTIPLE_OPEN_BRACKET } from './list-text.ts'

/** Places in the text of the area; `start` isn't after `end`. */
export interface CaretRange {
  readonly start: number
  readonly end: number
  readonly collapsed: boolean
}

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

const caretMarker = '|'
const blank = '&nbsp;'

const htmlOf = (blocks: readonly Block[]) => blocks.map(block => block.getDecoratedHtml()).join('')

/**
 * The caret of an editable area as a place in its text: the area is drawn anew after every edit, so
 * no place in the document lasts.
 */
export class Selection {
  readonly el: HTMLElement
  /** Where the caret was when `save` was called last */
  saveRange: CaretRange = { start: 0, end: 0, collapsed: true }

  constructor(element: HTMLElement) {
    this.el = element
  }

  getSelection(): globalThis.Selection | null {
    return window.getSelection()
  }

  /** Only while the person is in the area */
  getNative(): Range | undefined {
    const selection = this.getSelection()
    if (document.activeElement !== this.el || !selection?.rangeCount) return undefined
    return selection.getRangeAt(0)
  }

  getRange(): CaretRange {
    const native = this.getNative()
    const collapsed = this.getSelection()?.isCollapsed ?? true
    if (!native) return { start: 0, end: 0, collapsed }
    const before = document.createRange()
    before.selectNodeContents(this.el)
    before.setEnd(native.startContainer, native.startOffset)
    const start = before.toString().length
    return { start, end: start + native.toString().length, collapsed }
  }

  getCursorRect(): { readonly left: number; readonly right: number; readonly top: number } {
    return this.getNative()?.getBoundingClientRect() ?? { left: 0, right: 0, top: 0 }
  }

  save(): void {
    this.saveRange = this.getRange()
  }

  restore(): void {
    this.setCaretPosByRange(this.saveRange)
  }

  setCaretPosByRange({ start, end }: CaretRange): void {
    this.setCaretPos(start, end)
  }

  setCaretPos(start: number, end: number): void {
    const range = document.createRange()
    range.setStart(this.el, 0)
    range.collapse(true)
    const texts = document.createTreeWalker(this.el, NodeFilter.SHOW_TEXT)
    let offset = 0
    let hasStart = false
    for (let node = texts.nextNode(); node; node = texts.nextNode()) {
      const next = offset + (node.textContent?.length ?? 0)
      if (!hasStart && start <= next) {
        range.setStart(node, start - offset)
        hasStart = true
      }
      if (hasStart && end <= next) {
        range.setEnd(node, end - offset)
        break
      }
      offset = next
    }
    const selection = this.getSelection()
    selection?.removeAllRanges()
    selection?.addRange(range)
  }

  findBlockTextIndex(blocks: readonly Block[], block: Block) {
    const blockIndex = blocks.indexOf(block)
    if (blockIndex < 0) return { start: -1, end: -1, blockIndex }
    const start = blocks.slice(0, blockIndex).reduce((sum, other) => sum + other.length(), 0)
    return { start, end: start + block.length(), blockIndex }
  }

  getCurrentBlockInfo(blocks: readonly Block[]): BlockInfo[] {
    const range = this.getRange()
    const infos: BlockInfo[] = []
    let start = 0
    for (const [index, block] of blocks.entries()) {
      const end = start + block.length()
      const isInside = (place: number) => start <= place && place <= end
      if (range.start <= start && end <= range.end) {
        infos.push({ block, offset: -1, covered: true, overlappedBlock: undefined })
      } else if (isInside(range.start)) {
        const overlappedBlock = range.start === end ? blocks[index + 1] : undefined
        infos.push({ block, offset: range.start - start, covered: false, overlappedBlock })
      } else if (isInside(range.end)) {
        const offset = range.end - start
        infos.push({ block, offset, covered: false, overlappedBlock: undefined })
      }
      start = end
    }
    return infos
  }

  /**
   * The area's new markup, and where the caret then belongs: at the first "|" of the suffix, or else
   * behind it. The text is markup where it stands for itself, and plain as an item of a list.
   */
  replaceTextByBlocks(
    text: string,
    area: HTMLElement,
    infos: readonly BlockInfo[],
    blocks: readonly Block[],
    suffix: string | undefined,
    strategy: ReplaceStrategy,
    value?: unknown,
  ): { readonly html: string; readonly caretPos: number } {
    const [first] = infos
    const last = infos.at(-1)
    const before = first ? blocks.slice(0, blocks.indexOf(first.block)) : blocks
    const after = last ? blocks.slice(blocks.indexOf(last.block) + 1) : []
    const isWord = (block: Block | undefined) => block !== undefined && !(block instanceof Empty)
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
    const html = start + htmlEncode(behindCaret) + tail + gap
    return { html, caretPos: lengthIn(area, start) }
  }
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
