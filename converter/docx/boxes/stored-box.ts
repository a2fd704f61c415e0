import type { Size } from '#common/size.ts'
import type { AttrsJson, NodeJson } from '../../document-json.ts'
import type { Sides } from '../../drawing/figure.ts'
import { configOf } from '../../node-attrs.ts'

/** A shape with text, as the file has it. Lengths are px. */
export interface StoredBox extends Size {
  readonly blocks: readonly NodeJson[]
  /** between its edges and the text */
  readonly insets: Sides
  /** Such a box keeps its height: it turns around its middle, so growing would move it. */
  readonly isTurned: boolean
  /** False where its text stands in the middle or at the bottom. */
  readonly beginsAtTop: boolean
}

/** Less than this share of a box in use means that its stored size was never that of its text. */
export const leastUse = 0.6

/** Undefined for other drawings. */
export function storedBoxOf(node: NodeJson): StoredBox | undefined {
  const config = configOf(node)
  const box = node.content?.[0]
  if (node.type !== 'shape' || !box) return undefined
  const inset = (name: keyof AttrsJson<'text_box'>) => Number(box.attrs?.[name]) || 0
  return {
    width: Number(config?.width),
    height: Number(config?.height),
    blocks: box.content ?? [],
    insets: {
      left: inset('lIns'),
      top: inset('tIns'),
      right: inset('rIns'),
      bottom: inset('bIns'),
    },
    isTurned: Boolean(config?.deg),
    beginsAtTop: box.attrs?.anchor === 't',
  }
}

/** px of the lines of its text */
export function lineWidthOf({ width, insets }: StoredBox): number {
  return width - insets.left - insets.right
}

/** What is to be different about a box; the rest stays as it is. */
export interface BoxChange extends Partial<Size> {
  readonly blocks?: readonly NodeJson[]
  readonly insets?: Pick<AttrsJson<'text_box'>, 'tIns' | 'bIns' | 'anchor' | 'isOpen'>
}

/** `shape` must be one for which `storedBoxOf` gives a box. */
export function changeBox(shape: NodeJson, { blocks, insets, ...size }: BoxChange): NodeJson {
  const config = configOf(shape)
  const box = shape.content![0]!
  return {
    ...shape,
    attrs: { ...shape.attrs, config: { ...config, ...size } },
    content: [
      { ...box, attrs: { ...box.attrs, ...insets }, content: [...(blocks ?? box.content ?? [])] },
    ],
  }
}

/** For a shape that the document has already, so that it can't be replaced by a changed one. */
export function fillBox(shape: NodeJson, blocks: readonly NodeJson[]): void {
  shape.content![0]!.content = [...blocks]
}

export function hasText({ type, content = [] }: NodeJson): boolean {
  return type === 'paragraph' && content.some(({ text }) => text?.trim())
}
