import { newTab } from '#common/markup/new-tab.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { AnnotationMarkType } from '#office/model/marks/annotation-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import { filterSet, type MarkSet, setFrom } from '#office/model/marks/mark-set.ts'
import type { MarkMatcher } from '#office/model/marks/mark-type.ts'
import type { RenderAttrs, RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import type { Schema } from '#office/model/schema/schema.ts'

export const linkAttrs = {
  href: new AttrSpec({
    normalizer: value => (typeof value === 'string' ? sanitizeLink(value) : ''),
  }),
} satisfies AttrMap

/**
 * An address that a link may have: within the document, or with one of the schemes of `isSafeLink`, none of which runs
 * script in the page. Anything else is taken for a site: `example.com` → `http://example.com`. The empty text when there is
 * nothing to go to.
 */
export function sanitizeLink(text: string): string {
  const address = text.trim().replaceAll(/[\t\n\r]/g, '')
  if (address === '' || /^javascript:/i.test(address)) return ''
  return /^(?:#|mailto:|tel:|(?:https?|s?ftp):\/\/)/i.test(address) ? address : `http://${address}`
}

/** Where a text leads. Colour and underline are marks of their own. */
export class LinkType extends AnnotationMarkType {
  #styleMarks: MarkSet | undefined

  static getSelfPropertyName(): string {
    return 'Link'
  }

  override get attrs(): AttrMap {
    return linkAttrs
  }

  override get valueKey(): string {
    return 'href'
  }

  override get inclusiveBefore(): boolean {
    return false
  }

  get linkColor(): string {
    return '#0F7BE9'
  }

  get linkUnderline(): boolean {
    return true
  }

  sanitizeLink(text: string): string {
    return sanitizeLink(text)
  }

  /** How links look that don't bring a style. */
  getLinkStyleMarks(): MarkSet {
    this.#styleMarks ??= setFrom([
      this.schema.mark('color', { value: this.linkColor }),
      this.schema.mark('underline', { value: this.linkUnderline }),
    ])
    return this.#styleMarks
  }

  /**
   * Takes a link out of the set, with the colour and underline of its text. When `exact`, those stay that differ from what
   * links have by themselves (`getLinkStyleMarks`).
   */
  removeLinkMarks(marks: MarkSet, exact = false): MarkSet {
    const rest = this.removeFromSet(marks)
    if (rest === marks) return marks
    const style = this.getLinkStyleMarks()
    return filterSet(rest, mark =>
      exact ? !mark.isInSet(style) : !style.some(({ type }) => type === mark.type),
    )
  }

  override toDOM(mark: Mark, { target }: RenderOptions): RenderSpec {
    const href = mark.getValue<string>()
    const attrs: RenderAttrs = { class: this.className }
    if (href === '') return ['a', attrs]
    // While a document is edited, a click on a link only puts the cursor there.
    if (target !== 'viewer' && target !== 'clipboard') return ['a', { ...attrs, orlihref: href }]
    if (href.startsWith('#')) return ['a', { ...attrs, href }]
    return ['a', { ...attrs, href, ...newTab }]
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element, ParseContext]>>> {
    return {
      'a[href]': (dom, { parser }) => {
        const href = sanitizeLink(dom.getAttribute('orlihref') ?? dom.getAttribute('href')!)
        if (href === '') return false
        parser?.addMarks(this.getLinkStyleMarks())
        return { href }
      },
    }
  }
}

/** The marks without a link and its look: those that a parsed block takes over from the elements around it. */
export function withoutLinks(marks: MarkSet, schema: Schema): MarkSet {
  const type = schema.maybeMarkType('link')
  return type instanceof LinkType ? type.removeLinkMarks(marks) : marks
}
