import type { DrawingStyle } from './drawing-style.ts'

interface StyledItem {
  readonly style?: DrawingStyle
}

export interface TextItem extends StyledItem {
  readonly type: 'text'
  /** never empty */
  readonly text: string
}

/** A hard line break. */
export interface BreakItem extends StyledItem {
  readonly type: 'break'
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

export interface ObjectItem extends StyledItem {
  readonly type: 'object'
  readonly size?: { readonly width?: number; readonly height?: number }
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
