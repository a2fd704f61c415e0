import type { TextDirection } from '../characters/text-direction.ts'
import type { DrawingStyle } from './drawing-style.ts'

interface StyledItem {
  readonly style?: DrawingStyle
}

interface OrderedItem extends StyledItem {
  readonly order?: TextOrder | undefined
}

export interface TextItem extends OrderedItem {
  readonly type: 'text'
  /** never empty */
  readonly text: string
}

/** How letters, signs and drawings follow each other, where their author told. */
export interface TextOrder {
  readonly direction: TextDirection
  /** "10-20" are two numbers, of which the first stands at the right. */
  readonly partsNumbers: boolean
}

/** A hard line break. */
export interface BreakItem extends StyledItem {
  readonly type: 'break'
  /** The next line stands below what the text flows around. */
  readonly goesBelow?: boolean
}

export interface TabItem extends StyledItem {
  readonly type: 'tab'
}

/** px on each side */
export interface InlineBorder {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

/** px */
export interface InlineObjectSize {
  readonly width?: number
  /** above the baseline */
  readonly height?: number
  /** what reaches below it */
  readonly depth?: number
}

export interface ObjectItem extends OrderedItem {
  readonly type: 'object'
  readonly size?: InlineObjectSize
  readonly border?: Partial<InlineBorder>
  /** when given, the object is as large as this text */
  readonly inlineText?: string
}

/** What stands in a paragraph, piece by piece. */
export type InlineItem = TextItem | BreakItem | TabItem | ObjectItem

export function getInlineBorder(item?: InlineItem): InlineBorder {
  const border = item && 'border' in item ? item.border : undefined
  return {
    left: border?.left ?? 0,
    top: border?.top ?? 0,
    right: border?.right ?? 0,
    bottom: border?.bottom ?? 0,
  }
}

/** what a drawing is in a joined text */
export const objectCharacter = '\ufffc'

/** What stands for an item in the text of its paragraph, which is searched for places where lines may end. */
export function toJoinedText(item: InlineItem): string {
  switch (item.type) {
    case 'text':
      if (!item.text) throw new Error('Inline text item should not be empty.')
      return item.text
    case 'break':
      return '\n'
    case 'tab':
      return '\t'
    case 'object':
      return objectCharacter
    default:
      throw new Error(`Unknown inline item: ${(item as { type: unknown }).type}`)
  }
}
