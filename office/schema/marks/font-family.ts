/*
 * Reads, keeps and draws the fonts of a text, with one family for each of three groups of scripts.
 * A CSS list or a `face` is narrowed down to one name by `readFontFamily`, and that name is stored
 * for all three. When marks meet on one text, they are joined or taken apart attribute by
 * attribute. `#styleOf` turns the stored values into CSS, where a single family has a place. The
 * clipboard therefore also carries the whole set as JSON, which the style matcher takes back
 * before it falls back on the name.
 */
import { isEqual } from 'es-toolkit'
import { cssFamilies } from '#common/fonts/css-families.ts'
import { own } from '#common/own.ts'
import { usualFont } from '#common/text/engine-measures.ts'
import { fitStyles, type LetterFit, letterFits } from '#common/text/measuring/letter-fit.ts'
import type { CustomParser } from '#office/editing/parsing/parse-options.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap, AttrValues } from '#office/model/attrs/attr-values.ts'
import { CSS_WIDE_KEYWORDS } from '#office/model/dom/css-values.ts'
import {
  firstFontFamily,
  splitFontFamilies,
  unquoteFontName,
} from '#office/model/dom/font-families.ts'
import { CssMarkType } from '#office/model/marks/css-mark-type.ts'
import type { Mark } from '#office/model/marks/mark.ts'
import type { MarkCssStyle, MarkMatcher } from '#office/model/marks/mark-type.ts'
import type { RenderSpec } from '#office/model/rendering/render-spec.ts'
import type { ParseContext } from '#office/model/schema/parse-context.ts'
import type { RenderOptions } from '#office/model/schema/render-options.ts'
import { parseJsonObjectSafe, stringifyJsonSafe } from '#office/model/values/safe-json.ts'

/** The parser "font" of a parse, which knows the fonts at hand. */
interface FontParser extends CustomParser {
  isSupported(family: string): boolean
}

const defaultFamily: string = usualFont.family

/**
 * Shared by the three scripts. One that isn't set reads as the default family through
 * `getAttrValue`, though the mark doesn't store it.
 */
const family = AttrSpec.createOptional({
  empty_value: defaultFamily,
  // `||` turns both the `false` of a value that isn't text and a name left empty without its
  // quotes into `undefined`.
  normalizer: value => (typeof value === 'string' && unquoteFontName(value)) || undefined,
})

export const fontFamilyAttrs = {
  value: family,
  eastAsia: family,
  complexScript: family,
  /** which of the three takes characters that any of them could */
  hint: AttrSpec.createOptional({
    empty_value: 'default',
    normalizer: ['default', 'eastAsia', 'complexScript'],
  }),
  /** whether some letters stand closer together than others, or become one sign */
  fit: AttrSpec.createOptional({ empty_value: 'joined', normalizer: [...letterFits] }),
} satisfies AttrMap

/**
 * `#keep` and the clipboard copy go through this list, so an attribute added above takes part in
 * both by itself.
 */
const keys = Object.keys(fontFamilyAttrs)

/** One font a script. Marks that tell of different scripts go together on one text. */
export class FontFamilyType extends CssMarkType {
  static override getSelfPropertyName(): string {
    return 'FontFamily'
  }

  override get attrs(): AttrMap {
    return fontFamilyAttrs
  }

  override get cssName(): string {
    return 'font-family'
  }

  override get cssDefaultValue(): string {
    return defaultFamily
  }

  override getCssValue(mark: Mark): string {
    return this.ensureFontFamilyCssValue(mark.getValue())
  }

  ensureFontFamilyCssValue(name: string): string {
    return cssFamilies(name)
  }

  override getCssStyle(mark: Mark): MarkCssStyle[] {
    return Object.entries(this.#styleOf(mark)).map(([key, value]) => ({
      type: this.cssType,
      key,
      value,
    }))
  }

  #styleOf(mark: Mark): Readonly<Record<string, string>> {
    // Without a fit the spread below adds nothing, and the family is the whole style.
    const fit = own(mark.attrs, 'fit') as LetterFit | undefined
    return { 'font-family': this.getCssValue(mark), ...(fit && fitStyles[fit]) }
  }

  override get supportMerge(): boolean {
    return true
  }

  /**
   * What `added` sets wins, and the rest of `present` stays: `{ value: 'Calibri' }` and `{
   * eastAsia: 'SimSun' }` become one mark with both.
   */
  override merge(present: Mark, added: Mark): Mark {
    const attrs = { ...present.attrs, ...added.attrs }
    return isEqual(attrs, present.attrs) ? present : this.create(attrs)
  }

  /**
   * Takes away just the attributes that have the same value in both marks. Removing `{ eastAsia:
   * 'SimSun' }` leaves a `value` of Calibri, and removing a `value` of Arial leaves it too.
   */
  override split(present: Mark, removed: Mark): Mark | null {
    return this.#keep(present, key => own(present.attrs, key) !== own(removed.attrs, key))
  }

  override intersect(a: Mark, b: Mark): Mark | null {
    return this.#keep(a, key => own(a.attrs, key) === own(b.attrs, key))
  }

  /**
   * Drops unset attributes before it asks the predicate; otherwise two marks without a `hint`
   * would seem to share one. Gives null when nothing stays, and the mark itself when nothing falls
   * away.
   */
  #keep(mark: Mark, predicate: (key: string) => boolean): Mark | null {
    const present = keys.filter(key => own(mark.attrs, key) != null)
    const kept = present.filter(predicate)
    if (kept.length === 0) return null
    if (kept.length === present.length) return mark
    return this.create(Object.fromEntries(kept.map(key => [key, mark.attrs[key]])))
  }

  override toDOM(mark: Mark, options: RenderOptions): RenderSpec {
    if (options.target !== 'clipboard') return ['span', { inline_style: this.#styleOf(mark) }]
    const attrs = { inline_style: { 'font-family': this.getCssValue(mark) } }
    // `getAttrValue` fills the gaps, so the copy names unset attributes too, with their defaults.
    // The fit travels here alone, as the style above leaves it out.
    const all = Object.fromEntries(keys.map(key => [key, mark.getAttrValue(key)]))
    return ['span', { ...attrs, 'data-orli-attrs': stringifyJsonSafe(all) }]
  }

  override get matchDOMTag(): Readonly<Record<string, MarkMatcher<[Element, ParseContext]>>> {
    return {
      'font[face]': (dom, context) =>
        forAllScripts(this.readFontFamily(dom.getAttribute('face')!, context)),
    }
  }

  override get matchDOMStyle(): Readonly<
    Record<string, MarkMatcher<[string, Element, ParseContext]>>
  > {
    return {
      'font-family': (css, dom, context) => {
        const name = this.readFontFamily(css, context)
        // An empty name skips the copied attributes and ends as `false`, which is no match.
        return (name && copiedAttrs(dom, name)) || forAllScripts(name)
      },
    }
  }

  /** The family to take of a CSS list: one that is at hand, where the parse knows the fonts. */
  readFontFamily(families: string, { parser }: ParseContext): string {
    const fonts = parser?.getCustomParser('font') as FontParser | null | undefined
    const name = fonts
      ? chooseFamily(splitFontFamilies(families), fonts)
      : firstFontFamily(families)
    // `inherit` and its like name no font. As an empty name they give no mark.
    return CSS_WIDE_KEYWORDS.includes(name.toLowerCase()) ? '' : name
  }
}

/**
 * The first family at hand, or else the first of the list: of `Foo, Arial` it takes Arial if just
 * that is supported, and Foo if neither is.
 */
function chooseFamily(families: readonly string[], fonts: FontParser): string {
  return families.find(name => fonts.isSupported(name)) ?? families[0] ?? ''
}

function forAllScripts(name: string): AttrValues | false {
  return name !== '' && { value: name, eastAsia: name, complexScript: name }
}

/** All that the engine itself copied, if the style still says the same. */
function copiedAttrs(dom: Element, name: string): AttrValues | undefined {
  const attrs = parseJsonObjectSafe(dom.getAttribute('data-orli-attrs'))
  // Any of the three names will do. Where no attributes could be read, the list holds nothing but
  // `undefined`, which no name equals.
  const names = [attrs?.value, attrs?.eastAsia, attrs?.complexScript]
  return names.includes(name) ? attrs : undefined
}
