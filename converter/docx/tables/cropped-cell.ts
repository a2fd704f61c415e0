import type { NodeJson } from '../../document-json.ts'
import { round } from '../../round.ts'

/**
 * Whether a cell in a row of exact height loses what is taller: a picture, or an empty line that is only there to
 * keep a distance. Text is never cropped. Its authors saw it whole, but other fonts may need another line.
 */
export function isCroppedTo(height: number, content: readonly NodeJson[]): boolean {
  const drawings = drawingsIn(content)
  // Drawings over the text reach out of their row.
  if (drawings.some(({ alignment }) => alignment !== undefined)) return false
  return drawings.some(drawing => Number(drawing.height) > height) || !hasText(content)
}

/** Takes off what the cell's last paragraph leaves below itself, as far as the row has no room for it. */
export function cropSpaceBelow(
  height: number,
  content: readonly NodeJson[],
  measure: () => number,
): void {
  const last = content.at(-1)
  const space = Number(last?.attrs?.paddingBottom ?? 0)
  if (last?.type !== 'paragraph' || space === 0) return
  const over = measure() - height
  if (over > 0) last.attrs = { ...last.attrs, paddingBottom: round(Math.max(space - over, 0)) }
}

interface DrawingConfig {
  readonly alignment?: unknown
  readonly height?: unknown
}

/** Those in the lines, without what is in them. */
function drawingsIn(nodes: readonly NodeJson[]): DrawingConfig[] {
  return nodes.flatMap(({ attrs, content = [] }) => {
    const config = attrs?.config as DrawingConfig | undefined
    return config ? [config] : drawingsIn(content)
  })
}

function hasText(nodes: readonly NodeJson[]): boolean {
  return nodes.some(({ text, content }) => text?.trim() || (content && hasText(content)))
}
