import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import { numberFormats } from '../lists/formats/number-formats.ts'
import type { PageSize } from '../node-state.ts'

/**
 * The types of the headers or footers that the pages of a section show; "" for none. Without one of their own, the
 * first page and even ones are like all others.
 */
export interface ShownTypes {
  readonly cover?: string
  readonly even?: string
  readonly normal?: string
}

/** Pages with headers, footers and numbers of their own. */
export interface PageSection {
  /** the place of its first block in the edit area */
  readonly block: number
  /** what its first page counts as; absent where numbers go on */
  readonly number?: number
  /** a key of `numberFormats`, for the page numbers in the text; absent for the usual one */
  readonly numberFormat?: string
  /** Its pages are counted with those before: only their headers or footers change here. */
  readonly isWithin?: boolean
  /** which side of the paper its first page is on: where it would be the other, a page number is left out */
  readonly side?: 'even' | 'odd'
  /**
   * The section begins with a heading that its headers repeat. A page on which the heading stands further down has these headers
   * already, if no other chapter begins above it there.
   */
  readonly isChapter?: boolean
  /** px between its text and the paper's edges, where these aren't the document's */
  readonly margins?: { readonly top: number; readonly bottom: number }
  /** px: the size of its pages, where it isn't the document's. Their text begins at the document's left margin. */
  readonly paper?: PageSize
  readonly header: ShownTypes
  readonly footer: ShownTypes
}

const shownTypes = AttrSpec.createOptional({
  deep: {
    cover: AttrSpec.optional,
    even: AttrSpec.optional,
    normal: AttrSpec.optional,
  },
})

const length = AttrSpec.create({ default: 0, normalizer: 'nonNegativeNumber' })

export const paperSize = AttrSpec.createOptional({ deep: { width: length, height: length } })

const sectionAttrs = {
  block: AttrSpec.create({ default: 0, normalizer: 'integer' }),
  number: AttrSpec.createOptional({ normalizer: 'integer' }),
  numberFormat: AttrSpec.createOptional({ normalizer: [...numberFormats.keys()] }),
  isWithin: AttrSpec.createOptional({ normalizer: 'boolean' }),
  side: AttrSpec.createOptional({ normalizer: ['even', 'odd'] }),
  isChapter: AttrSpec.createOptional({ normalizer: 'boolean' }),
  margins: AttrSpec.createOptional({ deep: { top: length, bottom: length } }),
  paper: paperSize,
  header: shownTypes,
  footer: shownTypes,
} satisfies AttrMap

/**
 * In the order of the text. Without any, the flags of `decorateAttrs` say what pages show. Only pagination reads sections, so
 * headers aren't drawn anew when these change (`hidden`).
 */
export const pageSections = AttrSpec.createOptional({
  hidden: true,
  array: AttrSpec.create({ deep: sectionAttrs }),
})
