import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { onGrid } from '../lines/spaced-line.ts'
import type { LineSpacing } from '../styles/paragraph-spacing.ts'

const drawn = new Set(['picture', 'shape', 'connector', 'chart'])

/** Of a font's line, what letters have above their baseline. */
const ascent = 0.8

/**
 * A line with nothing but pictures ends where they do: it has no room for letters below them, only the spacing that
 * was asked for. Undefined where there are letters, or what is drawn is no higher than they. `single` is how many px a
 * line of these is high. Where the page's lines are `grid` px apart, the line takes whole ones of them.
 */
export function pictureLine(
  parts: readonly (readonly NodeJson[])[],
  single: number,
  line: LineSpacing | undefined,
  grid?: number,
): LineBox | undefined {
  if (line?.rule === 'exact') return undefined
  const nodes = parts.flat()
  const highest = Math.max(0, ...nodes.filter(({ type }) => drawn.has(type)).map(heightOf))
  if (highest <= single || !nodes.every(node => drawn.has(node.type) || isBlank(node)))
    return undefined
  const spacing = line?.rule === 'multiple' ? Math.max(line.value, 1) - 1 : 0
  const below = grid ? onGrid(highest, grid) - highest : 0
  const baseline = ascent * single
  return { height: baseline + spacing * single + below, baseline }
}

function heightOf({ attrs }: NodeJson): number {
  const config = attrs?.config as { readonly height?: unknown } | undefined
  return Number.parseFloat(String(config?.height ?? attrs?.height)) || 0
}

function isBlank({ type, text = '' }: NodeJson): boolean {
  return type === 'text' && !text.trim()
}
