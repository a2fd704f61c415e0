import type { MarkJson } from '#office/model/marks/mark-json.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { holderLevelCount, holderListId } from '../holder-list.ts'

// What the JSON of the default master and its layouts is put together of

/** px of a slide of 960 by 540; degrees */
export type Rect = readonly [left: number, top: number, width: number, height: number, deg?: number]

export interface LetterStyle {
  /** pt */
  readonly size?: number
  readonly bold?: boolean
  /** a CSS colour */
  readonly color?: string
}

export function node(
  type: string,
  attrs: NodeJson['attrs'] = {},
  content?: readonly NodeJson[],
): NodeJson {
  return { type, attrs, ...(content && { content }) }
}

export const grey = '#727272'
export const arial: MarkJson = {
  _: 'font_family',
  value: 'Arial',
  eastAsia: 'Arial',
  complexScript: 'Arial',
}

export function marksOf({ size, bold, color }: LetterStyle): readonly MarkJson[] {
  return [
    ...(size ? [{ _: 'font_size', value: size }] : []),
    ...(bold === undefined ? [] : [bold ? { _: 'strong' } : { _: 'strong', value: false }]),
    ...(color ? [{ _: 'color', value: color }] : []),
  ]
}

export const transformOf = ([left, top, width, height, deg = 0]: Rect) => ({
  transform: { left, top, width, height, deg, skewY: 0 },
})

/** The place in a placeholder's list that the paragraph for each of its levels has */
export const levels = Array.from({ length: holderLevelCount }, (_, listLevel) => ({
  listId: holderListId,
  listLevel,
}))
