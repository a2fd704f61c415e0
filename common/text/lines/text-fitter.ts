import { isAnySpace, isAsciiSpace, isIdeographicSpace } from '../characters/code-units.ts'
import { hasGapBetween } from '../characters/script-gaps.ts'
import type { ScriptRules } from '../characters/script-rules.ts'
import { type CanvasTextStyle, toCanvasTextStyle } from '../measuring/canvas-text-style.ts'
import type { TextMeasures } from '../measuring/text-measures.ts'
import type { TextMetricsInfo } from '../measuring/text-metrics-info.ts'
import type { TextRuler } from '../measuring/text-ruler.ts'
import type { DrawingStyle } from './drawing-style.ts'
import { type HangingPart, widthOfHanging } from './hanging-marks.ts'
import { addJoiners, type DisplayTextResult, type JoiningRule } from './joining.ts'
import { endsInSoftHyphen } from './line-results.ts'
import { findClusterEnd, findLongestFit } from './longest-fit.ts'
import type { TextMeta } from './text-segmenter.ts'
import {
  resolveWhiteSpaceRule,
  type WhiteSpaceOption,
  type WhiteSpaceRule,
} from './white-space-rule.ts'

/** Whether a word that is wider than its line may be cut. */
export type OverflowWrapType = 'normal' | 'break-word'

/**
 * How a piece is placed that doesn't fit whole: absent, not at all; "allow_overflow", at least its first
 * character; "prevent_overflow", only what fits.
 */
export type OverflowWrapMode = 'allow_overflow' | 'prevent_overflow' | undefined

export interface TextMeasureResult {
  /** without joiners */
  readonly text: string
  readonly displayTextResult: DisplayTextResult
  readonly displayStyle: CanvasTextStyle
  readonly metrics: TextMetricsInfo
}

export interface MeasureOptions {
  readonly style?: DrawingStyle
  readonly joiningRule?: JoiningRule
}

export interface FitOptions extends MeasureOptions {
  readonly enableOverflowWrap?: OverflowWrapMode
}

export interface TextFitterOptions {
  readonly scripts: ScriptRules | undefined
  readonly measures: TextMeasures
  readonly whiteSpaceRule?: WhiteSpaceOption
  readonly overflowWrapType?: OverflowWrapType
  /** the share of a line's width by which a word may reach beyond it with its last letter, and stays whole */
  readonly wordOverhang?: number
  /** Without it, East Asian points have to fit into their line. */
  readonly hangingPoints?: HangingPart
  /** under every style */
  readonly defaultStyle?: DrawingStyle
}

/** Hardly a letter is narrower than this share of its font's size. */
const narrowLetter = 0.2

/**
 * Of a line's width. A word that reaches no further beyond it stays whole: the font that stands in for its own may
 * be a little wider.
 */
export const smallOverhang = 0.01

/**
 * Where a line may end, kerning only moves letters of European scripts, which come before `firstHebrew`, closer to the ASCII space
 * or hyphen before them. Of other pairs, only East Asian marks are measured (`markBefore`).
 */
const lastAscii = 0x7f
const firstHebrew = 0x590

const openingMark = /[（［｛〈《「『【〔〖“‘]/
/** Between these and an opening mark the browser leaves out one of two gaps, and a line may end. */
const markBefore = /[\u3000、。，．：；！？）］｝〉》」』】〕〗”’]/

/** Decides how much of a text fits into a width. */
export class TextFitter {
  readonly #scripts: ScriptRules | undefined
  readonly #whiteSpaceRule: WhiteSpaceRule
  readonly #overflowWrapType: OverflowWrapType
  readonly #wordOverhang: number
  readonly #hangingPoints: HangingPart | undefined
  readonly #defaultStyle: DrawingStyle | undefined
  readonly #isHangingSpace: ((unit: number) => boolean) | undefined
  readonly #ruler: TextRuler
  /** The last style and what came of it: pieces of one text follow each other. */
  #lastStyle: DrawingStyle | undefined
  #lastCanvasStyle: CanvasTextStyle | undefined

  constructor(options: TextFitterOptions) {
    this.#scripts = options.scripts
    this.#whiteSpaceRule = resolveWhiteSpaceRule(options.whiteSpaceRule)
    this.#overflowWrapType = options.overflowWrapType ?? 'normal'
    this.#wordOverhang = options.wordOverhang ?? smallOverhang
    this.#hangingPoints = options.hangingPoints
    this.#defaultStyle = options.defaultStyle
    this.#isHangingSpace = findHangingTest(this.#whiteSpaceRule)
    const ruler = options.measures.getRuler()
    if (!ruler) throw new Error('The canvas does not have 2D context.')
    this.#ruler = ruler
  }

  getOverflowWrapType(): OverflowWrapType {
    return this.#overflowWrapType
  }

  generateEffectiveTextDrawingStyle(style?: DrawingStyle): CanvasTextStyle {
    if (!this.#lastCanvasStyle || style !== this.#lastStyle) {
      const defaults = this.#defaultStyle
      this.#lastStyle = style
      this.#lastCanvasStyle = toCanvasTextStyle(defaults ? { ...defaults, ...style } : style)
    }
    return this.#lastCanvasStyle
  }

  measureText(text: string, options: MeasureOptions = {}): TextMeasureResult {
    this.#ruler.setStyle(this.generateEffectiveTextDrawingStyle(options.style))
    return this.#measure(text, options.joiningRule)
  }

  /** px of the hyphen that is drawn where a line ends behind the text */
  measureHyphen(text: string, style?: DrawingStyle): number {
    return endsInSoftHyphen(text, 'overflow') ? this.measureText('-', { style }).metrics.width : 0
  }

  /** px between a piece and what stands before it in its line. It begins at the offset, in the given item. */
  measureDistance(text: string, offset: number, { from, style }: TextMeta): number {
    if (offset === from) return this.findScriptGap(text, offset, style)
    return this.measureKerning(text, offset, style)
  }

  /** px between the characters around the offset, of which the second one is in this style */
  findScriptGap(text: string, offset: number, style?: DrawingStyle): number {
    const { scriptGap } = this.generateEffectiveTextDrawingStyle(style)
    if (scriptGap === 0) return 0
    return hasGapBetween(text.charCodeAt(offset - 1), text.charCodeAt(offset)) ? scriptGap : 0
  }

  /** How much wider the characters around a break opportunity are together than each alone. */
  measureKerning(text: string, offset: number, style?: DrawingStyle): number {
    const gap = this.findScriptGap(text, offset, style)
    if (gap > 0) return gap
    const before = text.charCodeAt(offset - 1)
    const after = text.charCodeAt(offset)
    const isInLatin = before <= lastAscii && after < firstHebrew
    if (!isInLatin && !(openingMark.test(text[offset]!) && markBefore.test(text[offset - 1]!)))
      return 0
    this.#ruler.setStyle(this.generateEffectiveTextDrawingStyle(style))
    return this.#ruler.measureKerning(before, after)
  }

  /** The longest leading part that fits; undefined when nothing may be placed. */
  fitText(width: number, text: string, options: FitOptions = {}): TextMeasureResult | undefined {
    this.#ruler.setStyle(this.generateEffectiveTextDrawingStyle(options.style))
    const mode = options.enableOverflowWrap
    const whole = () => this.#measure(text, options.joiningRule)
    if (this.#overflowWrapType !== 'break-word' && mode === 'allow_overflow') return whole()

    const hangingFrom = this.findHangingSpaceOffset(text)
    if (hangingFrom === 0) return whole()
    if (this.#overflowWrapType === 'break-word' && mode) {
      return this.#fitCutWord(width, text, hangingFrom, options)
    }
    if (width < 0) return undefined
    const fit = whole()
    if (hangingFrom === text.length) {
      if (fit.metrics.width <= width) return fit
    } else {
      if (this.#fitsWithSpaces(fit, width)) return fit
      const part = this.#measurePart(text, hangingFrom, options.joiningRule)
      if (part.metrics.width <= width) return fit
    }
    return this.#fitsWithoutPoint(text, hangingFrom, width) ? fit : undefined
  }

  /** East Asian marks that close what stands before them may stand behind the line's end, or at least their blank half. */
  #fitsWithoutPoint(text: string, end: number, width: number): boolean {
    const part = this.#hangingPoints
    if (!part) return false
    const hanging = widthOfHanging(part, text[end - 1] ?? '', this.#ruler)
    if (hanging === undefined) return false
    if (part === 'whole' && end === 1) return true
    // Marks in a row stand closer: the ones before it have less room than they would at a text's end.
    return this.#measurePart(text, end).metrics.width - hanging <= width
  }

  /** Whether a text fits with the spaces at its end. Then it does without them, too, which needn't be measured. */
  #fitsWithSpaces({ metrics, displayStyle }: TextMeasureResult, width: number): boolean {
    // Spaces that stand closer than they are wide would make the text shorter.
    return metrics.width <= width && displayStyle.letterSpacing >= 0
  }

  /** Where the spaces begin that may hang over the line's end. */
  findHangingSpaceOffset(text: string): number {
    const isHanging = this.#isHangingSpace
    let offset = text.length
    while (isHanging && offset > 0 && isHanging(text.charCodeAt(offset - 1))) offset--
    return offset
  }

  /** For a text that may be cut between any two characters, where it doesn't fit. */
  #fitCutWord(
    width: number,
    text: string,
    hangingFrom: number,
    { style, joiningRule, enableOverflowWrap }: FitOptions,
  ): TextMeasureResult | undefined {
    const expected = guessUnits(width, style)
    if (hangingFrom < text.length && text.length <= expected && width >= 0) {
      const whole = this.#measure(text, joiningRule)
      if (this.#fitsWithSpaces(whole, width)) return whole
    }
    const word = text.slice(0, hangingFrom)
    const measure = (end: number) => this.#measurePart(text, end, joiningRule)
    const fit = width < 0 ? undefined : findLongestFit(word, width, expected, measure)
    const isNearlyWhole = ({ text: { length } }: TextMeasureResult) =>
      enableOverflowWrap === 'allow_overflow' &&
      findClusterEnd(text, length) >= hangingFrom &&
      measure(hangingFrom).metrics.width <= width * (1 + this.#wordOverhang)
    if (fit && fit.text.length < hangingFrom && !isNearlyWhole(fit)) return fit
    if (fit) return fit.text.length === text.length ? fit : this.#measure(text, joiningRule)
    if (enableOverflowWrap !== 'allow_overflow') return undefined

    const end = findClusterEnd(text, 0)
    return this.#measurePart(text, end < hangingFrom ? end : text.length, joiningRule)
  }

  /** After a leading part the line ends, or its spaces begin: only the whole text joins what follows. */
  #measurePart(text: string, end: number, rule?: JoiningRule): TextMeasureResult {
    if (end === text.length) return this.#measure(text, rule)
    return this.#measure(text.slice(0, end), { preceding: rule?.preceding })
  }

  #measure(text: string, rule?: JoiningRule): TextMeasureResult {
    const displayTextResult = addJoiners(text, this.#scripts, rule)
    return {
      text,
      displayTextResult,
      displayStyle: this.#ruler.style,
      metrics: this.#ruler.measure(displayTextResult.text),
    }
  }
}

function findHangingTest(rule: WhiteSpaceRule): ((unit: number) => boolean) | undefined {
  const asciiHangs = rule.endOfLineSpace === 'hang'
  const ideographicHangs = rule.endOfLineOtherSpace === 'hang'
  if (asciiHangs && ideographicHangs) return isAnySpace
  if (asciiHangs) return isAsciiSpace
  return ideographicHangs ? isIdeographicSpace : undefined
}

/**
 * Roughly how many code units have room, and some more: short words are measured in one go. A style without a size in px
 * counts as a small one, so that the guess is too high rather than too low.
 */
function guessUnits(width: number, style?: DrawingStyle): number {
  const size = typeof style?.fontSize === 'number' && style.fontSize > 0 ? style.fontSize : 10
  return Math.ceil(width / (size * narrowLetter)) + 8
}
