import type { MarkJson } from '../document-json.ts'

type LineStyle = 'solid' | 'double' | 'dotted' | 'dashed' | 'wavy'

export type Underline = 'none' | LineStyle | `thick ${LineStyle}`

/** `name` is that of the line in Word files (`w:u`) or in drawings (`u`). */
export function readUnderline(name: string): Underline {
  if (name === 'none') return 'none'
  const style = readStyle(name)
  return name === 'thick' || /heavy$/i.test(name) ? `thick ${style}` : style
}

/** The engine has no dashes of several lengths. */
function readStyle(name: string): LineStyle {
  if (name === 'dbl' || name === 'double') return 'double'
  if (/^wav[ey]/.test(name)) return 'wavy'
  if (name.startsWith('dotted')) return 'dotted'
  return /^d(?:ash|ot)/.test(name) ? 'dashed' : 'solid'
}

/** A line without `color` has the colour of its text. */
export function underlineMarks(line: Underline | undefined, color?: string): readonly MarkJson[] {
  if (line === undefined || line === 'none') return []
  const mark: MarkJson = { _: 'underline' }
  const style = line.replace('thick ', '')
  if (style !== 'solid') mark.style = style
  if (style !== line) mark.thick = true
  if (color) mark.color = color
  return [mark]
}
