import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { readTwips } from '../lengths.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { numberFormats } from './list-level.ts'
import { makePageBorders } from './page-borders.ts'
import { findPages, layoutOf, pageLook, type SectionPages } from './page-masters.ts'
import { readMargin, usualHeight, usualWidth } from './page-size.ts'
import { hasOwnFirst, makeReferences, type PageTextWriter } from './page-text-references.ts'
import {
  pageTextKinds,
  placeOfWords,
  readDistance,
  readEnd,
  readHeight,
  readPageTextLook,
} from './page-text-room.ts'
import { makeColumns } from './text-columns.ts'

/** Whether the text of these pages runs in columns. */
export function hasColumns(master: string | undefined, styles: OdfStyles): boolean {
  const { sized } = findPages(master, styles, false)
  return Number(findColumns(layoutOf(sized), styles)?.attributes['fo:column-count']) > 1
}

const findColumns = (layout: string | undefined, styles: OdfStyles) =>
  styles.findIn('style:page-layout', layout, ['style:page-layout-properties', 'style:columns'])

interface PageSequence {
  /** what the first page counts as */
  readonly firstNumber?: number
  /** whether the first page is the only one */
  readonly isAlone: boolean
}

/** Writes the pages of a master: their size, margins, headers and footers. */
export function makeSection(
  master: string | undefined,
  styles: OdfStyles,
  addPageText: PageTextWriter,
  { firstNumber, isAlone }: PageSequence,
): XmlElement {
  const pages = findPages(master, styles, isAlone)
  const { first, sized } = pages
  const layout = layoutOf(sized)
  const properties = pageLook(sized, styles)
  const width = readTwips(properties.get('fo:page-width')) ?? usualWidth
  const columns = findColumns(layout, styles)
  return makeElement('w:sectPr', {}, [
    ...pageTextKinds.flatMap(kind => {
      const look = readPageTextLook(kind, layout, styles)
      // The file may let a long text use up the distance.
      const distance = look.get('style:dynamic-spacing') === 'true' ? 0 : readDistance(kind, look)
      const height = Math.max(0, readHeight(look) - readDistance(kind, look))
      return makeReferences(kind, pages, styles, (text, page) =>
        addPageText(kind, text, { distance, height, look, page }),
      )
    }),
    hasOwnFirst(pages) ? makeElement('w:titlePg') : undefined,
    makeElement('w:type', { 'w:val': beginningOf(first, styles) }),
    makeElement('w:pgSz', {
      'w:w': width,
      'w:h': readTwips(properties.get('fo:page-height')) ?? usualHeight,
    }),
    makeMargins(pages, properties, styles),
    makePageBorders(properties),
    runsLeft(properties) ? makeElement('w:bidi') : undefined,
    makeColumns(columns, width - readMargin('left', properties) - readMargin('right', properties)),
    makeElement('w:pgNumType', {
      'w:start': firstNumber,
      'w:fmt': numberFormats.get(properties.get('style:num-format') ?? ''),
    }),
    makeGrid(properties),
    makeLineNumbers(styles),
  ])
}

function makeLineNumbers(styles: OdfStyles): XmlElement | undefined {
  // If the configuration names a style for the numbers, it is found by that.
  const [found] = ['Line_20_numbering', ''].flatMap(
    name => styles.find('text:linenumbering-configuration', name) ?? [],
  )
  const lines = found?.attributes
  if (!lines || lines['text:number-lines'] === 'false') return undefined
  return makeElement('w:lnNumType', {
    'w:countBy': lines['text:increment'] ?? 1,
    'w:restart': lines['text:restart-on-page'] === 'true' ? 'newPage' : 'continuous',
  })
}

/** Pages that are only for one side of the paper may have an empty one before them, which counts as a page. */
function beginningOf(page: XmlElement | undefined, styles: OdfStyles): string {
  const usage = styles.attributeOf('style:page-layout', layoutOf(page), 'style:page-usage')
  return usage === 'right' ? 'oddPage' : usage === 'left' ? 'evenPage' : 'nextPage'
}

/** East Asian texts may have all lines equally far apart, with room for readings between them. */
function makeGrid(page: Properties): XmlElement | undefined {
  if (!/^(?:line|both)$/.test(page.get('style:layout-grid-mode') ?? '')) return undefined
  const heightOf = (part: string) => readTwips(page.get(`style:layout-grid-${part}-height`)) ?? 0
  const linePitch = heightOf('base') + heightOf('ruby')
  return makeElement('w:docGrid', { 'w:type': 'lines', 'w:linePitch': linePitch })
}

function makeMargins(pages: SectionPages, properties: Properties, styles: OdfStyles): XmlElement {
  return makeElement('w:pgMar', {
    // Headers and footers lie inside the margins here, and outside of them in modern files.
    'w:top': readEnd('header', pages.sized, styles).text,
    'w:bottom': readEnd('footer', pages.sized, styles).text,
    'w:left': readMargin('left', properties),
    'w:right': readMargin('right', properties),
    'w:header': placeOfWords('header', pages, styles),
    'w:footer': placeOfWords('footer', pages, styles),
  })
}
