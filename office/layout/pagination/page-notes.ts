import type { ElementData } from '#office/view/core/pm-element/element-data.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'

/** What is kept on the element of a page. All but the index is only known once the page is filled; lengths are px. */
export interface PageNotes {
  readonly page_index: number
  /** The author ended the page by a break. */
  readonly page_break: boolean
  /** The page ends where its author saw it end. */
  readonly ends_as_noted: boolean
  readonly has_columns: boolean
  /** of its text, together with the footnotes */
  readonly page_content_height: number
  /** from the top of its text to the end of all that stands there, drawings included */
  readonly page_content_bottom: number
}

declare module '#office/view/core/pm-element/element-data.ts' {
  interface ElementData extends PageNotes {}
}

export function getPageNote<Name extends keyof PageNotes>(
  page: Element,
  name: Name,
): ElementData[Name] | undefined {
  return peekRecord(page)?.data?.[name]
}

/** Tells whether the value differs from the one that the page had. */
export function setPageNote<Name extends keyof PageNotes>(
  page: Element,
  name: Name,
  value: ElementData[Name],
): boolean {
  return new PmElement(page).syncData(name, value)
}
