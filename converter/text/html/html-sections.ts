import { flatSpacing } from '../../word-elements.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { type CssSide, cssSides, readCssLength } from '../css-length.ts'
import type { Css } from './html-types.ts'
import type { PageTexts } from './page-texts.ts'

/** 1/20 pt, upright */
const papers: ReadonlyMap<string, readonly [width: number, height: number]> = new Map([
  ['a3', [16_838, 23_811]],
  ['a4', [11_906, 16_838]],
  ['a5', [8391, 11_906]],
  ['letter', [12_240, 15_840]],
  ['legal', [12_240, 20_160]],
])

/** 1/20 pt around the text of a page that doesn't say it, and from the paper's edge to its header or footer */
const [usualMargin, usualDecoration] = [1440, 720]

/** What a page rule of a style sheet says, as `w:sectPr`. */
export function makeSection(page: ReadonlyMap<string, string>, texts: PageTexts): XmlElement {
  const words = page.get('size')?.split(/\s+/) ?? []
  const lengths = words.flatMap(word => readCssLength(word) || [])
  const named = words.map(word => papers.get(word)).find(Boolean)
  const isWide = words.includes('landscape') || page.get('mso-page-orientation') === 'landscape'
  const [width, height = width] = lengths.length > 0 ? lengths : (named ?? papers.get('a4')!)
  const mustTurn = isWide && width! < height!
  const hasSize = words.length > 0 || isWide
  const size = { 'w:w': mustTurn ? height : width, 'w:h': mustTurn ? width : height }
  const marginOf = (side: CssSide) => readCssLength(page.get(`margin-${side}`))
  const margins = cssSides.map(side => [`w:${side}`, marginOf(side) ?? usualMargin] as const)
  return makeElement('w:sectPr', {}, [
    texts.find(page.get('mso-header')),
    texts.find(page.get('mso-footer')),
    hasSize ? makeElement('w:pgSz', size) : undefined,
    makeElement('w:pgMar', {
      ...Object.fromEntries(margins),
      'w:header': readCssLength(page.get('mso-header-margin')) ?? usualDecoration,
      'w:footer': readCssLength(page.get('mso-footer-margin')) ?? usualDecoration,
    }),
  ])
}

/** Where the pages of one kind end, among all blocks */
export interface SectionEnd {
  readonly at: number
  readonly page: string
}

/** The blocks of a page with what describes the paper for them: `ends` are in order, `pages` by the names of their kinds. */
export function inSections(
  blocks: readonly XmlElement[],
  ends: readonly SectionEnd[],
  pages: ReadonlyMap<string, Css>,
  texts: PageTexts,
): XmlElement[] {
  const last = ends.at(-1)
  const usual = pages.get(last?.page ?? '') ?? [...pages.values()][0]
  const parted: XmlElement[] = []
  let from = 0
  for (const { at, page } of ends.slice(0, -1)) {
    const section = makeSection(pages.get(page) ?? new Map(), texts)
    const end = makeElement('w:p', {}, [makeElement('w:pPr', {}, [flatSpacing, section])])
    for (; from < at; from++) parted.push(blocks[from]!)
    parted.push(end)
  }
  for (; from < blocks.length; from++) parted.push(blocks[from]!)
  return usual ? [...parted, makeSection(usual, texts)] : parted
}
