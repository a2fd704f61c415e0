import { engineLook } from '../../measuring/usual-look.ts'
import { engineMarks } from '../flat-paragraph.ts'
import type { LineSpacing } from '../styles/paragraph-properties.ts'
import type { ParagraphContent } from './paragraph-content.ts'
import type { RunFormat } from './run-formats.ts'
import { spacedLine } from './spaced-line.ts'

/** px; the engine's own letters make lower lines higher that are of another size */
const lowLine = 10

/** How a paragraph's end looks. Low lines without text only part others, or are lines of colour in tables. */
export function endFormat(
  format: RunFormat,
  content: ParagraphContent,
  line: LineSpacing | undefined,
): RunFormat {
  const { latin } = format
  const isEmpty = content.parts.every(nodes => nodes.length === 0)
  if (!isEmpty || spacedLine(latin.lineHeight, line) >= lowLine) return format
  const { family, size } = engineLook.font
  return { ...format, marks: engineMarks, latin: { ...latin, name: String(family), size } }
}
