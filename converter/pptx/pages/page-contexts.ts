import { PageBudget } from '#common/painting/page-budget.ts'
import type { Size } from '#common/size.ts'
import { readInteger } from '../../drawing/read-values.ts'
import type { DrawnImages } from '../../images/image-names.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import type { DeckLinks } from '../text/links.ts'
import type { Deck } from './deck.ts'
import type { DeckPage } from './deck-page.ts'
import { LayoutTime } from './layout-time.ts'
import type { PageContext } from './page-context.ts'

interface DeckFacts {
  readonly slideCount: number
  /** See `ordersByRuns` of `TextSource`. */
  readonly ordersByRuns: boolean
}

/** Gives each page what the readers of its objects need to know of the deck. */
export class PageContexts {
  readonly size: Size
  readonly #images: DrawnImages
  readonly #links: DeckLinks
  readonly #defaults: XmlElement | undefined
  readonly #ordersByRuns: boolean
  readonly #tableStyles: XmlElement | undefined
  /** the number of the first slide */
  readonly #firstNumber: number
  readonly #layoutTime: LayoutTime

  constructor(
    { xml, size, tableStyles, images }: Deck,
    links: DeckLinks,
    { slideCount, ordersByRuns }: DeckFacts,
  ) {
    this.size = size
    this.#images = images
    this.#links = links
    this.#defaults = childElement(xml, 'p:defaultTextStyle')
    this.#ordersByRuns = ordersByRuns
    this.#tableStyles = tableStyles
    this.#firstNumber = readInteger(xml?.attributes.firstSlideNum ?? '1')
    this.#layoutTime = new LayoutTime(slideCount)
  }

  /** `index` is that of the slide that the page is or stands behind. */
  of(page: DeckPage, index = 0): PageContext {
    const name = page.level === 'slide' ? `Slide ${index + 1}` : `A ${page.level}`
    return {
      page,
      images: this.#images,
      size: this.size,
      paint: new PageBudget(name, this.size, this.#layoutTime.allowanceOf(page)),
      tableStyles: this.#tableStyles,
      text: {
        colors: page.source,
        drawing: page.source,
        links: this.#links,
        ordersByRuns: this.#ordersByRuns,
        defaults: this.#defaults,
        // The engine counts from 1.
        ...(this.#firstNumber !== 1 && { pageNumber: this.#firstNumber + index }),
      },
    }
  }

  /** Has to hear of each slide that was read: what it took of the time for layout is missing for the others. */
  noteRead({ paint }: PageContext): void {
    this.#layoutTime.add(paint.laidOut)
  }
}
