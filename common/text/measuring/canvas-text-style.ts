import { parseCssLength } from '#common/css-units.ts'
import { type FontStyle, toCssFont } from '../../fonts/css-font.ts'
import { scriptGap } from '../characters/script-gaps.ts'
import type { LetterFit } from './letter-fit.ts'

export interface TextStyle extends FontStyle {
  readonly direction?: CanvasDirection
  /** px, or a CSS length */
  readonly letterSpacing?: number | string
  /** "joined" when absent */
  readonly letterFit?: LetterFit
  /** words and numbers stand a little apart from the East Asian text around them */
  readonly hasScriptGaps?: boolean
}

/** What a canvas has to know to measure a text. */
export interface CanvasTextStyle {
  readonly direction: CanvasDirection
  readonly font: string
  readonly fontStretch: CanvasFontStretch
  /** px after every letter; not all canvases know it, so it is added to what they measure */
  readonly letterSpacing: number
  /** px between scripts, which no canvas knows */
  readonly scriptGap: number
  readonly letterFit: LetterFit
}

export function toCanvasTextStyle(style?: TextStyle | null): CanvasTextStyle {
  return {
    direction: style?.direction ?? 'ltr',
    font: toCssFont(style),
    fontStretch: (style?.fontStretch || 'normal') as CanvasFontStretch,
    letterSpacing: toPixels(style?.letterSpacing),
    scriptGap: style?.hasScriptGaps ? scriptGap * toPixels(style.fontSize) : 0,
    letterFit: style?.letterFit ?? 'joined',
  }
}

function toPixels(length: number | string | undefined): number {
  if (typeof length === 'number') return length
  return (length && parseCssLength(length, 'px')) || 0
}

export function isSameStyle(a: CanvasTextStyle, b: CanvasTextStyle): boolean {
  if (a === b) return true
  return (
    a.font === b.font &&
    a.direction === b.direction &&
    a.fontStretch === b.fontStretch &&
    a.letterSpacing === b.letterSpacing &&
    a.scriptGap === b.scriptGap &&
    a.letterFit === b.letterFit
  )
}
