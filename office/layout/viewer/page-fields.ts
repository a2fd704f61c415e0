import { firstDescendant } from '#office/model/dom/tree.ts'
import { formatListNumber } from '#office/schema/lists/formats/list-formats.ts'
import { maxStart } from '#office/schema/lists/formats/max-start.ts'
import { adjustTabs, findInline } from './adjust-tabs.ts'

/** What the texts of the mark `page_field` show on one page. */
export interface PageNumbers {
  readonly page: number
  /** undefined until all pages are there: until then, the number from the file is shown */
  readonly pages: number | undefined
  /** how many its section has; undefined until all pages are there */
  readonly sectionPages: number | undefined
}

/** Fields that depend on the number of pages: they show it, or have another sign on the last or only page. */
const pageCounts =
  '[data-page-field="pages"], [data-page-field="sectionPages"], [data-last-sign], [data-only-sign]'

export function showsPageCount(copy: Element): boolean {
  return copy.querySelector(pageCounts) !== null
}

/** Writes the numbers of its page into the copy of a header or footer. */
export function fillPageFields(copy: Element, numbers: PageNumbers): void {
  fill(copy.querySelectorAll('[data-page-field]'), field => signOn(numbers, field.dataset))
}

/** A page that the text names. */
export interface NamedPage extends PageNumbers {
  /** in which its section writes page numbers */
  readonly format: string | undefined
}

/** Tells on which pages places in the text are; undefined for what hasn't changed. */
interface PlacesInText {
  pageAround(field: Element): NamedPage | undefined
  /** that of the element with the id */
  pageNamed(id: string): NamedPage | undefined
  /** by their ids: the numbers of those that each page counts anew */
  readonly footnotes: ReadonlyMap<string, number>
}

/**
 * Writes into a part of the text on which pages its targets are, as far as they are there, and the numbers of its own
 * pages.
 */
export function fillPageReferences(
  container: Element,
  { pageAround, pageNamed, footnotes }: PlacesInText,
): void {
  fill(container.querySelectorAll('.orli-o-doc-pm-page-content [data-page-field]'), field => {
    const { pageTarget, pageField, numberFormat } = field.dataset
    if (pageField === 'footnote') {
      const number = footnotes.get(pageTarget ?? '')
      return number === undefined ? undefined : writeNumber(number, field.dataset)
    }
    const page = pageTarget === undefined ? pageAround(field) : pageNamed(pageTarget)
    const isPlain = pageField === 'page' && numberFormat === 'decimal'
    const format = isPlain ? { numberFormat: page?.format ?? numberFormat } : undefined
    return page && signOn(page, { ...field.dataset, ...format })
  })
}

/** Numbers the footnotes that begin on a page from 1 on, where the text counts them anew on each. */
export function countFootnotes(foot: Element, numbers: Map<string, number>): void {
  const ids = Array.from(
    foot.querySelectorAll<HTMLElement>('[data-page-field="footnote"]'),
    field => field.dataset.pageTarget ?? '',
  )
  for (const [index, id] of [...new Set(ids)].entries()) numbers.set(id, index + 1)
}

/** Writes the signs into their fields, and adjusts the tabs of those lines in which one has changed. */
function fill(
  fields: Iterable<HTMLElement>,
  signFor: (field: HTMLElement) => string | undefined,
): void {
  const formerTexts = new Map<Element, string>()
  for (const field of fields) {
    const sign = signFor(field)
    const text = firstDescendant(field)
    if (sign === undefined || !text || text.textContent === sign) continue
    const inline = findInline(field)
    if (inline && !formerTexts.has(inline)) formerTexts.set(inline, inline.textContent)
    text.textContent = sign
  }
  const lines = new Set(Array.from(formerTexts.keys(), inline => inline.parentElement))
  for (const line of lines) if (line) adjustTabs(line, formerTexts)
}

/** What the field shows; undefined as long as the number isn't known. */
function signOn(numbers: PageNumbers, field: DOMStringMap): string | undefined {
  const { lastSign, onlySign, pageField } = field
  if (onlySign !== undefined && numbers.pages === 1) return onlySign
  if (lastSign !== undefined && numbers.page === numbers.pages) return lastSign
  const number = numbers[(pageField ?? 'page') as keyof PageNumbers]
  return number === undefined ? undefined : writeNumber(number, field)
}

/** Numbers written in letters get as long as they are large, so those beyond what lists count to are written in digits. */
function writeNumber(number: number, { numberFormat = '', numberSigns }: DOMStringMap): string {
  const sign = numberSigns?.split('\n')[number - 1]
  return sign ?? ((number <= maxStart && formatListNumber(numberFormat, number)) || String(number))
}
