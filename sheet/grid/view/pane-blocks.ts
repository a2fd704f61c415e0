import { createDiv } from '../../shared/create-div.ts'
import type { LayoutPx } from '../geometry.ts'

const corners = ['top left', 'top right', 'bottom left', 'bottom right'] as const
type Corner = (typeof corners)[number]

interface Block {
  readonly element: HTMLElement
  /** Holds what lies over the cells, placed in layout offsets. Scrolling moves this element alone. */
  readonly scrollable: HTMLElement
}

interface LayoutSize {
  readonly width: LayoutPx
  readonly height: LayoutPx
}

/** The four parts of the view that frozen rows and columns make, each cutting off what reaches out of it. */
export class PaneBlocks {
  readonly #blocks: Readonly<Record<Corner, Block>>

  constructor(root: HTMLElement) {
    const blocks = corners.map(corner => [corner, createBlock(corner)] as const)
    this.#blocks = Object.fromEntries(blocks) as Record<Corner, Block>
    root.append(...blocks.map(([, { element }]) => element))
  }

  get scrollableTopLeft(): HTMLElement {
    return this.#blocks['top left'].scrollable
  }

  get scrollableTopRight(): HTMLElement {
    return this.#blocks['top right'].scrollable
  }

  get scrollableBottomLeft(): HTMLElement {
    return this.#blocks['bottom left'].scrollable
  }

  get scrollableBottomRight(): HTMLElement {
    return this.#blocks['bottom right'].scrollable
  }

  resize(view: LayoutSize, frozen: LayoutSize): void {
    for (const corner of corners) {
      const { style } = this.#blocks[corner].element
      const isTop = corner.startsWith('top')
      const isLeft = corner.endsWith('left')
      style.width = `${isLeft ? frozen.width : view.width - frozen.width}px`
      style.height = `${isTop ? frozen.height : view.height - frozen.height}px`
    }
  }

  /** Moves what lies over the cells as far as these are scrolled. `place` knows from which side the sheet runs. */
  scroll(
    top: LayoutPx,
    left: LayoutPx,
    place: (element: HTMLElement, top: number, left: number) => void,
  ): void {
    place(this.scrollableTopLeft, 0, 0)
    place(this.scrollableTopRight, 0, -left)
    place(this.scrollableBottomLeft, -top, 0)
    place(this.scrollableBottomRight, -top, -left)
  }

  setRtl(isRtl: boolean): void {
    for (const corner of corners) this.#blocks[corner].element.classList.toggle('rtl', isRtl)
  }
}

function createBlock(corner: Corner): Block {
  const element = createDiv(`orli-o-sh-view-corner-container ${corner}`)
  const scrollable = createDiv('orli-o-sh-view-corner-scrollable')
  element.append(scrollable)
  return { element, scrollable }
}
