import { convertCssUnit } from '#common/css-units.ts'
import { own } from '#common/own.ts'
import { type PaperSize, paperSizes } from '#common/paper-sizes.ts'
import { AttrSpec } from '#office/model/attrs/attr-spec.ts'
import type { AttrMap } from '#office/model/attrs/attr-values.ts'
import type { PageSides, PageSize } from '../node-state.ts'
import { paperSize } from './page-sections.ts'

/** What a document says of its pages. */
export interface PageSetupRecord {
  /** the margins in cm */
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
  readonly orientation: string
  /** a key of `PAGE_SIZE_DEFINE` */
  readonly page_type: string
  /** px, for pages of any other size; `page_type` is then the nearest one */
  readonly paper?: PageSize
}

const defaultPageSetup: PageSetupRecord = {
  left: 2.54,
  top: 2.54,
  right: 2.54,
  bottom: 2.54,
  orientation: 'portrait',
  page_type: 'a4',
}

const margin = AttrSpec.create({ default: defaultPageSetup.left, normalizer: 'nonNegativeNumber' })

/** The attributes are computed to a `PageSetupRecord`. */
export const pageSetupAttrs = {
  left: margin,
  top: margin,
  right: margin,
  bottom: margin,
  orientation: AttrSpec.create({ default: defaultPageSetup.orientation }),
  page_type: AttrSpec.create({ default: defaultPageSetup.page_type }),
  paper: paperSize,
} satisfies Record<keyof PageSetupRecord, AttrMap[string]>

/** From a document's page setup to the sizes that pages are drawn in, all in px. */
export const PageSetup = {
  PAGE_SIZE_DEFINE: paperSizes,
  getPageSizeByType,
  getPageSize,
  getPagePadding,
  getPageContentSize,
  getDecorateMaxHeight,
  getDefaultPageSetup: (): PageSetupRecord => ({ ...defaultPageSetup }),
}

// Layout compares sizes by identity, so each exists once.
const portraits = new Map<PaperSize, PageSize>()
const landscapes = new Map<PaperSize, PageSize>()

/** An unknown type of paper counts as a4. */
function getPageSizeByType(pageType: string, orientation: string): PageSize {
  const isLandscape = orientation === 'landscape'
  const cache = isLandscape ? landscapes : portraits
  const paper = own(paperSizes, pageType) ?? paperSizes.a4!
  const known = cache.get(paper)
  if (known) return known

  const [shortSide, longSide] = paper
  const short = round2(convertCssUnit(shortSide, 'mm', 'px'))
  const long = round2(convertCssUnit(longSide, 'mm', 'px'))
  const size = isLandscape ? { width: long, height: short } : { width: short, height: long }
  cache.set(paper, size)
  return size
}

function getPageSize({ paper, page_type, orientation }: PageSetupRecord): PageSize {
  return paper ?? getPageSizeByType(page_type, orientation)
}

function getPagePadding(setup: PageSetupRecord): PageSides {
  const { width, height } = getPageSize(setup)
  const [top, bottom] = fitMargins(setup.top, setup.bottom, height)
  const [left, right] = fitMargins(setup.left, setup.right, width)
  return { top, bottom, left, right }
}

/** px, an inch: what margins leave of a page at the least, each way. Margins that leave less are shrunk. */
const smallestContent = 96

/** Two opposite margins, given in cm, in px. `length` is that of the page between them. */
function fitMargins(start: number, end: number, length: number): readonly [number, number] {
  const toPixels = (margin: number) => Math.min(round2(convertCssUnit(margin, 'cm', 'px')), length)
  const first = toPixels(start)
  const last = toPixels(end)
  const room = Math.max(0, length - smallestContent)
  const share = room / (first + last)
  return share < 1 ? [round2(first * share), round2(last * share)] : [first, last]
}

function getPageContentSize({ width, height }: PageSize, padding: PageSides): PageSize {
  return {
    width: round2(width - padding.left - padding.right),
    height: round2(height - padding.top - padding.bottom),
  }
}

/** The most that a header or a footer may take: half the page's content, since letterheads are higher than any margin. */
function getDecorateMaxHeight(content: PageSize): number {
  return round2(content.height / 2)
}

function round2(value: number): number {
  return Number(value.toFixed(2))
}
