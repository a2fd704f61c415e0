import type { ColorSource } from '../../drawing/color/read-color.ts'
import type { DrawingSource } from '../../drawing/drawing-source.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DeckLinks } from './links.ts'

/** What a text needs to know of the page and the deck around it. */
export interface TextSource {
  readonly colors: ColorSource
  /** what the page's texts refer to */
  readonly drawing?: DrawingSource
  readonly links: DeckLinks
  /** the list style of the whole deck */
  readonly defaults?: XmlElement
  /** Whether the language of a run, not its letters alone, says in which direction its punctuation runs. */
  readonly ordersByRuns?: boolean
  /** The number of the page, where the engine doesn't count it the same way. */
  readonly pageNumber?: number
}
