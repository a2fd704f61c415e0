import type { NodeJson } from '../../document-json.ts'
import type { LineSpacing } from '../styles/paragraph-properties.ts'
import { onGrid } from './spaced-line.ts'

const drawn = new Set(['picture', 'shape', 'connector', 'chart'])

/** Of a font's line, what letters have below the baseline, together with as much above them. */
const depths = 0.4

/**
 * A line with nothing but pictures ends where they do: it has no room for letters below them, only the spacing that
 * was asked for. The engine puts half of a line's spacing below the baseline. Gives how high such lines are to be,
 * in the unit of `single`; undefined where there are letters, or what is drawn is no higher than they. Where the page's
 * lines are `grid` px apart, it takes whole ones of them.
 */
export function pictureLineHeight(
  parts: readonly (readonly NodeJson[])[],
  single: number,
  line: LineSpacing | undefined,
  grid?: number,
): number | undefined {
  if (line?.rule === 'exact') return undefined
  const nodes = parts.flat()
  const highest = Math.max(0, ...nodes.filter(({ type }) => drawn.has(type)).map(heightOf))
  if (highest <= single || !nodes.every(node => drawn.has(node.type) || isBlank(node)))
    return undefined
  const spacing = line?.rule === 'multiple' ? Math.max(line.value, 1) - 1 : 0
  const height = single * (1 + 2 * spacing - depths)
  if (!grid) return height
  const whole = onGrid(highest, grid)
  // What is little higher than the letters would be raised by as much room above them as below.
  return Math.min(height + 2 * (whole - highest), Math.max(height, whole))
}

function heightOf({ attrs }: NodeJson): number {
  const config = attrs?.config as { readonly height?: unknown } | undefined
  return Number.parseFloat(String(config?.height ?? attrs?.height)) || 0
}

function isBlank({ type, text = '' }: NodeJson): boolean {
  return type === 'text' && !text.trim()
}
