import type { NodeJson } from '../../document-json.ts'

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
