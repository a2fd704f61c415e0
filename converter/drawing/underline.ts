import type { MarkJson } from '../document-json.ts'

export type Underline = 'none' | 'solid' | 'double' | 'dotted' | 'dashed' | 'wavy'

/** By its name in texts or in drawings. The engine has no heavy lines, and no dashes of several lengths. */
export function readUnderline(name: string): Underline {
  if (name === 'none') return 'none'
  if (name === 'dbl' || name === 'double') return 'double'
  if (/^wav[ey]/.test(name)) return 'wavy'
  if (name.startsWith('dotted')) return 'dotted'
  return /^d(?:ash|ot)/.test(name) ? 'dashed' : 'solid'
}

/** Without a colour the line has that of its text. */
export function underlineMarks(style: Underline | undefined, color?: string): readonly MarkJson[] {
  if (style === undefined || style === 'none') return []
  const mark: MarkJson = { _: 'underline' }
  if (style !== 'solid') mark.style = style
  if (color) mark.color = color
  return [mark]
}
