import { uniq } from 'es-toolkit'
import type { DrawingJson, NodeJson } from './document-json.ts'
import { configOf } from './node-attrs.ts'
import { piecesFrom } from './paragraph-pieces.ts'

/*
 * Drawings over the text are anchored at a place in a paragraph. If that place is on a further page of the paragraph,
 * the drawing counts from the part there. But here, such drawings come first in their paragraph. So the paragraph is
 * cut where its author saw that page begin.
 */

/** What such drawings say while a file is read: how many letters and other signs of the paragraph stand before their page. */
interface OnFurtherPage extends DrawingJson {
  readonly startOfPage?: number
}

/** A drawing whose page begins behind so many letters and other signs of its paragraph. */
export const onPageFrom = (drawing: NodeJson, startOfPage: number): NodeJson =>
  startOfPage > 0 ? withStart(drawing, startOfPage) : drawing

/** Cuts the paragraph where those of its pages begin that have such drawings, and puts each drawing first in its part. */
export function partsOnPages(paragraph: NodeJson): readonly NodeJson[] {
  const content = paragraph.content ?? []
  const drawings = content.filter(node => startOf(node) > 0)
  if (drawings.length === 0) return [paragraph]
  const text = content.filter(node => startOf(node) === 0)
  const places = uniq(drawings.map(startOf)).sort((a, b) => a - b)
  const parts = piecesFrom({ ...paragraph, content: text }, places)
  const onParts = parts.map((): NodeJson[] => [])
  for (const drawing of drawings) {
    // No part begins behind the last letter: such a drawing goes to the last part.
    const part = Math.min(places.indexOf(startOf(drawing)) + 1, parts.length - 1)
    onParts[part]!.push(withStart(drawing, undefined))
  }
  return parts.map((part, index) => ({ ...part, content: [...onParts[index]!, ...part.content!] }))
}

const startOf = (node: NodeJson): number =>
  (configOf(node) as OnFurtherPage | undefined)?.startOfPage ?? 0

function withStart(drawing: NodeJson, startOfPage: number | undefined): NodeJson {
  const config: OnFurtherPage = { ...configOf(drawing), startOfPage }
  return { ...drawing, attrs: { ...drawing.attrs, config } }
}
