/*
 * Draws and reads small raised or lowered text. The base class does the work for both kinds, and a
 * subclass adds its place and its tag. That place is the CSS value written and also what a parsed
 * `vertical-align` is compared with.
 */
import { scriptSize } from '#common/text/engine-measures.ts'
import { ToggleableCssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'

type Place = 'super' | 'sub' | 'base'

/**
 * Folds the CSS keywords into three places. Lengths and percentages aren't listed, so they match
 * nothing.
 */
const placesByCss: ReadonlyMap<string, Place> = new Map([
  ['baseline', 'base'],
  ['middle', 'base'],
  ['text-top', 'base'],
  ['text-bottom', 'base'],
  ['super', 'super'],
  ['top', 'super'],
  ['sub', 'sub'],
  ['bottom', 'sub'],
])

/** On these elements the property places the content of table cells. */
const tableTags: readonly string[] = ['td', 'th', 'tr', 'thead', 'tbody', 'tfoot']

/** Small text above or below the line. */
export abstract class ScriptType extends ToggleableCssMarkType {
  static override getSelfPropertyName(): string {
    return 'Script'
  }

  /**
   * Must be a value of `placesByCss`, or no style would ever turn the mark on.
   */
  abstract get scriptType(): 'super' | 'sub'

  override get fontSizeRatio(): number {
    return scriptSize
  }

  override get cssName(): string {
    return 'vertical-align'
  }

  override get cssValue(): string {
    return this.scriptType
  }

  override get cssDefaultValue(): string {
    return 'baseline'
  }

  override toDOM(mark: Mark, options: RenderOptions): RenderSpec {
    // Programs that text is pasted into make such letters smaller by themselves.
    const size =
      options.target === 'clipboard' ? {} : { 'font-size': `${this.fontSizeRatio * 100}%` }
    return ['span', { inline_style: { 'vertical-align': this.getCssValue(mark), ...size } }]
  }

  override get matchDOMStyle(): Readonly<Record<string, MarkMatcher<[string, Element]>>> {
    return {
      'vertical-align': (css, dom) => {
        const place = placesByCss.get(css)
        if (!place || tableTags.includes(dom.localName)) return false
        // `null` takes the mark as it is, and `{ value: false }` stores that the text is not of
        // this kind. Both subclasses answer for one style: `top` gives superscript true and
        // subscript false, while `baseline` gives false for both.
        return place === this.scriptType ? null : { value: false }
      },
    }
  }
}

export class SuperscriptType extends ScriptType {
  static override getSelfPropertyName(): string {
    return 'Superscript'
  }

  override get scriptType(): 'super' {
    return 'super'
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    // The tag alone is enough; no attributes are read from it.
    return { sup: null }
  }
}

export class SubscriptType extends ScriptType {
  static override getSelfPropertyName(): string {
    return 'Subscript'
  }

  override get scriptType(): 'sub' {
    return 'sub'
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element]>>> {
    return { sub: null }
  }
}
