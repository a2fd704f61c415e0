import { attempt } from '../attempt.ts'
import type { BinaryView } from '../container/binary-view.ts'
import type { DocumentHead } from './document-head.ts'

/** by number */
const kinds = [undefined, 'paragraph', 'character', 'table', 'numbering'] as const

export interface StoredStyle {
  readonly name: string
  readonly kind: NonNullable<(typeof kinds)[number]>
  /** the number of the style that it builds on, or `noStyle` */
  readonly base: number
  /** Lists of modifiers: a paragraph style has one for paragraphs and one for characters, a character style only the latter. */
  readonly formats: readonly BinaryView[]
}

/** By number; undefined where no style has it. `general` is the head of the table, before all styles. */
export function readStoredStyles(
  table: BinaryView,
  general: BinaryView,
  head: DocumentHead,
): (StoredStyle | undefined)[] {
  const count = general.u16(0)
  const headSize = general.u16(2)
  const styles: (StoredStyle | undefined)[] = []
  for (let at = 2 + general.length; styles.length < count && at + 2 <= table.length; ) {
    const size = table.u16(at)
    const style = table.part(at + 2, Math.min(size, table.length - at - 2))
    const isUsed = style.length > headSize + 2
    styles.push(
      isUsed ? attempt('A style', () => readStoredStyle(style, headSize, head)) : undefined,
    )
    at += 2 + size + (size & 1)
  }
  return styles
}

/**
 * The head of a style has its number among the built-in ones (12 bits) and flags, its kind (4 bits) and the style that it
 * builds on, and how many formats it has (4 bits).
 */
function readStoredStyle(
  style: BinaryView,
  headSize: number,
  head: DocumentHead,
): StoredStyle | undefined {
  const kind = kinds[style.u16(2) & 15]
  if (!kind) return undefined
  const { name, end } = readName(style, headSize, head)
  const formats: BinaryView[] = []
  const count = style.u16(4) & 15
  // Each begins at an even place.
  for (let at = end + (end & 1); formats.length < count && at + 2 <= style.length; ) {
    const size = Math.min(style.u16(at), style.length - at - 2)
    const format = style.part(at + 2, size)
    const hasStyle = kind === 'paragraph' && formats.length === 0
    formats.push(hasStyle ? head.modernFormat(format) : head.modernList(format))
    at += 2 + size + (size & 1)
  }
  return {
    name: builtInName(style.u16(0) & 0xfff) ?? name,
    kind,
    base: style.u16(2) >> 4,
    formats,
  }
}

/** A zero ends the name, whose length stands before it. */
function readName(
  style: BinaryView,
  at: number,
  { isOlder, charset }: DocumentHead,
): { name: string; end: number } {
  if (!isOlder) {
    const length = style.u16(at)
    return { name: style.text(at + 2, length), end: at + 4 + length * 2 }
  }
  const bytes = style.part(at + 1, style.u8(at)).bytes
  return { name: new TextDecoder(charset).decode(bytes), end: at + 2 + bytes.length }
}

/** Programs in other languages store other names for these. */
function builtInName(number: number): string | undefined {
  if (number >= 1 && number <= 9) return `heading ${number}`
  if (number >= 19 && number <= 27) return `toc ${number - 18}`
  return builtInNames.get(number)
}

const builtInNames = new Map([
  [0, 'Normal'],
  [62, 'Title'],
  [65, 'Default Paragraph Font'],
  [85, 'Hyperlink'],
  [86, 'FollowedHyperlink'],
])
