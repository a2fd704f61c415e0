import type { TextLineType } from '#office/schema/paragraph/text-line.ts'
import {
  isOffsetElement,
  lineClass,
  readOffset,
  readSize,
  writeOffset,
} from '#office/view/core/pm-element/element-kinds.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'

/** Start and end in px from the start of the paragraph's lines. */
export type LineRange = readonly [start: number, end: number]

/** What is known of a line once it was broken; lengths in px. */
export interface LineValues {
  /** of the line's first position in the paragraph */
  readonly offset?: number
  /** how many positions the line holds */
  readonly size?: number
  readonly index?: number
  readonly height?: number
  /** what of it is below the baseline, where the fonts don't decide that */
  readonly depth?: number | undefined
  /** the CSS line height that it was measured with */
  readonly lineHeight?: number
  /** with the margins on both sides */
  readonly lineLength?: number
  /** the line's room, without them */
  readonly lineContentRange?: LineRange
  /** what the line's content covers, a list's marker included */
  readonly inlineRange?: LineRange
  /** what its text covers */
  readonly inlineContentRange?: LineRange
}

export class LineCreator {
  readonly #type: TextLineType
  readonly #renderLine: () => Element

  constructor(type: TextLineType, renderLine: () => Element) {
    this.#type = type
    this.#renderLine = renderLine
  }

  /** An empty line. */
  renderLine(): HTMLElement {
    return this.#renderLine() as HTMLElement
  }

  getLineLocationEl(line: Element): HTMLElement | null {
    return this.#type.getLocationDOM(line) as HTMLElement | null
  }

  createLine(fragment: DocumentFragment, values: LineValues): HTMLElement {
    const line = this.renderLine()
    const size = this.resetBaseOffset(fragment, values.offset ?? 0)
    const element = new PmElement(line)
    const container = element.childContainer()!
    element.setChildContainer(container)
    container.append(fragment)
    element.bumpVersion()
    element.updatePaddingSize(true)
    this.setupLine(line, { ...values, size })
    return line
  }

  /** Has the elements count from the line's start, and gives the number of positions they take up. */
  resetBaseOffset(fragment: DocumentFragment, offset: number): number {
    let size = 0
    for (const child of fragment.children) {
      if (!isOffsetElement(child)) continue
      writeOffset(child, (readOffset(child) ?? 0) - offset)
      size += readSize(child) ?? 0
    }
    return size
  }

  setupLine(line: HTMLElement, values: LineValues): void {
    const element = new PmElement(line)
    if (values.offset !== undefined) element.setOffset(values.offset)
    if (values.size !== undefined) element.setSize(values.size)
    if (values.height !== undefined) {
      // A line box gives an exact height. Without one the browser decides it, and whole px are noted down.
      const isExact = values.depth !== undefined
      element._setContentHeight(isExact ? values.height : Math.round(values.height))
    }
    if (values.depth !== undefined) {
      line.classList.add(`${lineClass}-boxed`)
      line.style.setProperty('--orli-o-line-ascent', `${(values.height ?? 0) - values.depth}px`)
    }
    for (const [name, field] of dataNames) {
      if (values[field] !== undefined) element.setData(name, values[field])
    }
    // Once the line's length is noted down: the margins follow from it.
    if (values.lineContentRange) this.#placeLine(line, values.lineContentRange)
  }

  #placeLine(line: HTMLElement, [start, end]: LineRange): void {
    const location = this.getLineLocationEl(line)
    if (!location) return
    const length = new PmElement(line).getData('line_length') ?? 0
    location.style.marginLeft = `${start}px`
    location.style.marginRight = `${length - end}px`
  }
}

/** The names under which a line's element keeps its values. */
const dataNames = [
  ['line_index', 'index'],
  ['line_height', 'lineHeight'],
  ['line_length', 'lineLength'],
  ['line_content_range', 'lineContentRange'],
  ['inline_range', 'inlineRange'],
  ['inline_content_range', 'inlineContentRange'],
] as const
