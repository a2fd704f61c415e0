import type { Block } from './blocks.ts'
import { type BlockInfo, type ReplacedText, replaceTouchedBlocks } from './replaced-text.ts'

/** Places in the text of the area; `start` isn't after `end`. */
export interface CaretRange {
  readonly start: number
  readonly end: number
  readonly collapsed: boolean
}

/**
 * The caret of an editable area as a place in its text: the area is drawn anew after every edit, so
 * no place in the document lasts. Hosts know it by this name; the browser's own is
 * `globalThis.Selection`.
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

  /** The blocks that the caret or selection touches, in order: between two blocks, the caret touches both. */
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

  /** `replaceTouchedBlocks` by another name */
  replaceTextByBlocks(...change: Parameters<typeof replaceTouchedBlocks>): ReplacedText {
    return replaceTouchedBlocks(...change)
  }
}
