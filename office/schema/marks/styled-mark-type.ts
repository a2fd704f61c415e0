/*
 * Lets a mark state its CSS once: `styleOf` feeds both the declarations for the style of a text
 * and the `span` that is drawn, so the two agree. An empty record is allowed and gives no
 * declarations.
 */
import type { Mark } from '#office/model/marks/mark.ts'
import { type MarkCssStyle, MarkType } from '#office/model/marks/mark-type.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'

/** A mark whose effect takes several CSS properties. */
export abstract class StyledMarkType extends MarkType {
  override get hasCss(): boolean {
    return true
  }

  /** By CSS property. */
  protected abstract styleOf(mark: Mark): Readonly<Record<string, string>>

  override getCssStyle(mark: Mark): readonly MarkCssStyle[] {
    const declarations = Object.entries(this.styleOf(mark))
    return declarations.map(([key, value]) => ({ type: 'overwrite', key, value }))
  }

  override toDOM(mark: Mark): RenderSpec {
    return ['span', { inline_style: this.styleOf(mark) }]
  }
}
