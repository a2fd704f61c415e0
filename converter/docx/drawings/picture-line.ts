import type { LineBox } from '#common/text/lines/line-box.ts'
import type { NodeJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'
import { onGrid } from '../lines/spaced-line.ts'
import type { LineSpacing } from '../styles/paragraph-spacing.ts'

const drawn = new Set(['picture', 'shape', 'connector', 'chart'])

/**
 * A line with nothing but pictures ends where they do: it has no room for letters below them, only the spacing that
 * was asked for. Undefined where there are letters, or what is drawn is no higher than they. `letters` is the line that
 * these would have. Where the page's lines are `grid` px apart, the line takes whole ones of them.
 */
export function pictureLine(
  parts: readonly (readonly NodeJson[])[],
  letters: Pick<LineBox, 'height' | 'baseline'>,
  line: LineSpacing | undefined,
  grid?: number,
): LineBox | undefined {
  if (line?.rule === 'exact') return undefined
  const nodes = parts.flat()
  const highest = Math.max(0, ...nodes.filter(({ type }) => drawn.has(type)).map(heightOf))
  if (highest <= letters.height || !nodes.every(node => drawn.has(node.type) || isBlank(node)))
    return undefined
  const { height, baseline } = letters
  const spacing = line?.rule === 'multiple' ? (Math.max(line.value, 1) - 1) * height : 0
  const below = grid ? onGrid(highest, grid) - highest : 0
  // Pictures stand on the baseline, so the line has nothing below that but the spacing and the rest of the grid's line.
  return { height: baseline + spacing + below, baseline, ...(spacing && { spacing }) }
}

function heightOf(node: NodeJson): number {
  return Number.parseFloat(String(configOf(node)?.height ?? node.attrs?.height)) || 0
}

function isBlank({ type, text = '' }: NodeJson): boolean {
  return type === 'text' && !text.trim()
}
