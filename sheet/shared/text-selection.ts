/** Offsets into an input's text, in UTF-16 units. */
export interface TextRange {
  readonly start: number
  readonly end: number
}

interface SelectableInput {
  setSelection(range: TextRange): void
}

/** Remembers what was selected in an input while the focus is elsewhere. */
export class SelectionSaver<Input extends SelectableInput = SelectableInput> {
  range: TextRange | null = null
  input: Input | null = null

  save(range: TextRange | null, input: Input): void {
    this.range = range && { ...range }
    this.input = input
  }

  /** Selects once: the next call does nothing. */
  restore(): void {
    const { range, input } = this
    if (range) input?.setSelection(range)
    this.clear()
  }

  clear(): void {
    this.range = null
    this.input = null
  }

  hasRange(): boolean {
    return this.range !== null && this.input !== null
  }
}

/** For apps that embed the engine. Firefox answers `contains` wrongly for some text nodes, so a text counts by its parent. */
export function containsNode(element: Element, node: Node | null): boolean {
  return element.contains(node instanceof Text ? node.parentElement : node)
}
