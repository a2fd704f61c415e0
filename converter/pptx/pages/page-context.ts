import type { PageBudget } from '#common/painting/page-budget.ts'
import type { Size } from '#common/size.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { TextSource } from '../text/text-source.ts'
import type { SlideComments } from './comments.ts'
import type { DeckPage } from './deck-page.ts'

/** What the readers of a page's objects share. */
export interface PageContext {
  readonly page: DeckPage
  readonly text: TextSource
  readonly images: DrawnImages
  readonly size: Size
  /** of all that is drawn on the page */
  readonly paint: PageBudget
  readonly comments?: SlideComments
  /** the table styles that the file brings along */
  readonly tableStyles?: XmlElement
}
